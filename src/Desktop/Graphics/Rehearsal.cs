namespace Desktop.Graphics;

/// <summary>
/// A small scene with the kinds of surfaces that every first picture has. Drawn while the real one is still being made, it
/// takes the compiling of shaders, and of the code here, off its way.
/// </summary>
internal static class Rehearsal
{
    internal static World MakeWorld()
    {
        var world = new World();
        using World.Visit visit = world.Enter();
        world.CreateObject("Eye").Add<Camera>();
        var light = world.Service<Lighting>();
        (light.WindowWall, light.Opening) = (-3, new Vector4(-1, 1, 0, 3));
        var shaded = new Material(Shading.Lit, Colour.White) { HasBakedShade = true };
        // Before the window and in the shade of things, before the window, and behind the wall.
        Show(new Vector3(0, 1, 1), shaded);
        Show(new Vector3(0, 1, 4), shaded);
        Show(new Vector3(0, 9, 9), shaded);
        Show(light.ShadowCenter, new Material(Shading.Lit, Colour.White));
        Show(Vector3.UnitZ, new Material(Shading.Unlit, Colour.White) { IsTransparent = true });
        Show(Vector3.UnitZ, new Material(Shading.Interface, Colour.White));
        return world;

        void Show(Vector3 place, Material material)
        {
            SceneObject thing = world.CreateObject(material.Shading.ToString());
            thing.Transform.LocalPosition = place;
            thing.Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.Material) = (Primitives.Quad, material));
        }
    }
}
