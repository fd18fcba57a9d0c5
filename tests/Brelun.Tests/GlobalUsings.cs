global using System.Numerics;
global using Brelun.Controls;
global using Brelun.Core;
global using Brelun.Menus;
global using Brelun.Previews;
global using Brelun.Services;
global using Brelun.Sharing;
global using Brelun.Startup;
global using PropertyTable = System.Collections.Generic.Dictionary<string, object?>;
