using Platform.Scene;

using var world = new World(new WorldOptions { Templates = new TemplateCatalogue().AddFrom(typeof(Brelun.Core.Layers).Assembly) });
world.Step(1 / 72f);
Console.WriteLine("Brelun XR");
