global using System.Numerics;
global using Brelun.Core;
global using PropertyTable = System.Collections.Generic.Dictionary<string, object?>;
