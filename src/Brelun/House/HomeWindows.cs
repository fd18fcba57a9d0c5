namespace Brelun.House;

/// <summary>The two windows in the wall to the left: holes with bars in them, through which one sees the country outside.</summary>
internal static class HomeWindows
{
    /// <summary>How deep the holes in the wall are, and where in them the bars stand.</summary>
    private const float k_deep = 0.10f, k_barsAt = 0.07f;

    private const float k_bar = 0.045f, k_barDepth = 0.03f, k_casing = 0.05f, k_besideSill = k_casing + 0.002f;

    /// <summary>Width of a curtain, and how far from the wall and how high both hang.</summary>
    private const float k_curtain = 0.44f, k_rodAt = 0.15f, k_rodHeight = 2.56f;

    private static readonly Colour s_frame = Colour.Hex("#F7EFE0"), s_curtain = Colour.Hex("#F3E6D1"), s_rod = Colour.Hex("#B07A5E");

    /// <summary>The windows: least z, most z, least y, most y, and how many panes along each way.</summary>
    private static readonly (Vector4 Place, int Columns, int Rows)[] s_windows = [(new(-1.55f, 0.35f, 0.55f, 2.45f), 3, 2), (new(2.28f, 3.39f, 1.28f, 2.45f), 2, 2)];

    internal static IEnumerable<Vector4> Holes => s_windows.Select(window => window.Place);

    /// <summary>The boards below the windows, which stand out from the wall.</summary>
    internal static (Vector3 Size, Vector3 Center)[] Sills => [.. Holes.Select(static hole => (
        new Vector3(0.12f + k_deep, 0.03f, hole.Y - hole.X + 2 * k_casing),
        new Vector3(HomeShell.s_min.X + 0.06f - k_deep / 2, hole.Z - 0.014f, (hole.X + hole.Y) / 2)))];

    /// <summary>Makes the curtains beside the large window, in folds. They are meshes of their own, as hardly any sun falls on the left one.</summary>
    internal static IEnumerable<Mesh> MakeCurtains()
    {
        Vector4 window = s_windows[0].Place;
        return [MakeCurtain(window.X - k_besideSill - k_curtain), MakeCurtain(window.Y + k_besideSill)];
    }

    private static Mesh MakeCurtain(float from)
    {
        const int folds = 10, steps = folds * 4;
        const float foot = 0.10f, depth = 0.022f;
        var builder = new MeshBuilder();
        for (int i = 0; i <= steps; i++)
        {
            (float sine, float cosine) = MathF.SinCos(MathF.Tau * folds * i / steps);
            float z = from + k_curtain * i / steps, x = HomeShell.s_min.X + k_rodAt + depth * sine;
            Vector3 normal = Vector3.Normalize(new Vector3(1, 0, -cosine * depth * MathF.Tau * folds / k_curtain));
            // Light reaches little of what lies between two folds.
            builder.Colour = s_curtain.WithAlpha(0.78f + 0.2f * sine).ToBytes();
            builder.AddVertex(new Vector3(x, foot, z), normal);
            builder.AddVertex(new Vector3(x, k_rodHeight, z), normal);
        }
        for (int i = 0; i < 2 * steps; i += 2)
            builder.AddQuad(i, i + 1, i + 3, i + 2);
        return builder.ToMesh("Curtain");
    }

    internal static Mesh MakeFrames()
    {
        var builder = new MeshBuilder { Colour = s_frame.ToBytes() };
        float wall = HomeShell.s_min.X;
        foreach ((Vector4 place, int columns, int rows) in s_windows)
        {
            Vector2 middle = new Vector2(place.X + place.Y, place.Z + place.W) / 2, size = new(place.Y - place.X, place.W - place.Z);
            for (int i = 0; i <= columns; i++)
                AddBar(k_barsAt, new(place.X + size.X * i / columns, middle.Y), new(k_bar, size.Y));
            for (int i = 0; i <= rows; i++)
                AddBar(k_barsAt, new(middle.X, place.Z + size.Y * i / rows), new(size.X, k_bar));
            for (int side = -1; side <= 1; side += 2)
                AddBar(0, new(middle.X + side * (size.X + k_casing) / 2, middle.Y), new(k_casing, size.Y + 2 * k_casing));
            AddBar(0, new(middle.X, place.W + k_casing / 2), new(size.X, k_casing));
            AddSides(place);
        }
        foreach ((Vector3 size, Vector3 center) in Sills)
            Solids.AddBox(builder, size, center, Quaternion.Identity);
        Vector4 large = s_windows[0].Place;
        builder.Colour = s_rod.ToBytes();
        Solids.AddBox(builder, new(0.025f, 0.025f, large.Y - large.X + 2 * (k_besideSill + k_curtain + 0.06f)),
            new(wall + k_rodAt, k_rodHeight, (large.X + large.Y) / 2), Quaternion.Identity);
        return builder.ToMesh("Window frames");

        void AddBar(float deep, Vector2 at, Vector2 size) =>
            Solids.AddBox(builder, new(k_barDepth, size.Y, size.X), new(wall - deep + k_barDepth / 4, at.Y, at.X), Quaternion.Identity);

        // Left, right and above; the sill lies below.
        void AddSides(Vector4 place)
        {
            float far = wall - k_deep;
            builder.AddFace(new(wall, place.Z, place.X), new(wall, place.W, place.X), new(far, place.W, place.X), new(far, place.Z, place.X));
            builder.AddFace(new(far, place.Z, place.Y), new(far, place.W, place.Y), new(wall, place.W, place.Y), new(wall, place.Z, place.Y));
            builder.AddFace(new(far, place.W, place.X), new(wall, place.W, place.X), new(wall, place.W, place.Y), new(far, place.W, place.Y));
        }
    }
}
