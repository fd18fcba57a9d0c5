using App;
using Platform.Scene;

if (args is ["rooms", ..])
    return RoomsCommand.Run(args.AsSpan(1));

using var world = new World(new WorldOptions { Templates = new TemplateCatalogue().AddFrom(typeof(Brelun.Core.Layers).Assembly) });
world.Step(1 / 72f);
Console.WriteLine("Brelun XR");
return 0;
