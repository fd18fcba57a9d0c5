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
        // The sun shines along x, so that a thing's z says which windows it comes through, and its height whether others may stand in it.
        var light = world.Service<Lighting>();
        (light.ToSun, light.WindowWall, light.ShadowCenter, light.ShadowRadius) = (Vector3.Normalize(new Vector3(-1, 1, 0)), -3, new Vector3(0, 9, 5), 9);
        (light.Opening, light.LargeWindow) = (new Vector4(1, 3, -9, 9), new Vector4(3, 5, -9, 9));
        (light.PaneColumns, light.PaneRows) = ([new Vector2(5, 7)], [new Vector2(-9, 9)]);
        // No power of two, as photographs are: shaders differ by that.
        var photo = new Texture(3, 3, new byte[36]);
        MipMaps.AddTo(photo);
        var shaded = new Material(Shading.Lit, Colour.White) { HasBakedShade = true };
        foreach (float place in (ReadOnlySpan<float>)[2, 3, 4, 6, 8])
        {
            Show(place, 0.3f, shaded);
            Show(place, -0.3f, shaded);
        }
        Show(2, 0.3f, new Material(Shading.Lit, Colour.White) { Roughness = 1 });
        Show(2, 0.3f, new Material(Shading.Rim, Colour.White));
        Show(2, 0.3f, new Material(Shading.Interface, Colour.White));
        Show(2, 0.3f, new Material(Shading.Unlit, Colour.White));
        Show(2, 0.3f, new Material(Shading.Unlit, Colour.White) { IsTransparent = true });
        Show(2, 0.3f, new Material(Shading.Unlit, Colour.White) { Texture = photo });
        return world;

        void Show(float place, float height, Material material)
        {
            SceneObject thing = world.CreateObject(material.Shading.ToString());
            (thing.Transform.LocalPosition, thing.Transform.LocalScale) = (new Vector3(0, height, place), new Vector3(0.1f));
            thing.Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.Material) = (Primitives.Quad, material));
        }
    }
}
