global using System.Numerics;
global using Brelun.Core;
global using Brelun.Players;
global using Brelun.Services;
global using Brelun.Startup;
global using PropertyTable = System.Collections.Generic.Dictionary<string, object?>;
