namespace Brelun.Xr;

/// <summary>The two windows in the wall to the left, which the room's light seems to come from.</summary>
internal static class HomeWindows
{
    private const float k_bar = 0.045f, k_depth = 0.03f;

    /// <summary>Bright morning air: shown as it is, whatever the light.</summary>
    internal static readonly Material s_sky = new(Shading.Unlit, Colour.White);

    private static readonly Colour s_horizon = Colour.Hex("#FFF4E0"), s_zenith = Colour.Hex("#CFE3F2"), s_frame = Colour.Hex("#F7EFE0");

    /// <summary>Least z, most z, least y, most y, and how many panes along each way.</summary>
    private static readonly (Vector4 Place, int Columns, int Rows)[] s_windows = [(new(-1.55f, 0.35f, 0.55f, 2.45f), 3, 2), (new(2.28f, 3.39f, 1.28f, 2.45f), 2, 2)];

    internal static Mesh MakeSky()
    {
        var builder = new MeshBuilder();
        float x = HomeShell.s_min.X + 0.004f;
        foreach ((Vector4 place, _, _) in s_windows)
        {
            int first = builder.VertexCount;
            builder.AddFace(new(x, place.Z, place.X), new(x, place.W, place.X), new(x, place.W, place.Y), new(x, place.Z, place.Y));
            for (int i = first; i < builder.VertexCount; i++)
                builder.Colours[i] = (builder.Vertices[i].Y > place.Z ? s_zenith : s_horizon).ToBytes();
        }
        return builder.ToMesh("Sky in the windows");
    }

    internal static Mesh MakeFrames()
    {
        var builder = new MeshBuilder { Colour = s_frame.ToBytes() };
        foreach ((Vector4 place, int columns, int rows) in s_windows)
        {
            Vector2 middle = new Vector2(place.X + place.Y, place.Z + place.W) / 2, size = new(place.Y - place.X, place.W - place.Z);
            for (int i = 0; i <= columns; i++)
                AddBar(new(place.X + size.X * i / columns, middle.Y), new(k_bar, size.Y + k_bar));
            for (int i = 0; i <= rows; i++)
                AddBar(new(middle.X, place.Z + size.Y * i / rows), new(size.X + k_bar, k_bar));
            // The sill.
            Solids.AddBox(builder, new(0.12f, 0.03f, size.X + 0.16f), new(HomeShell.s_min.X + 0.06f, place.Z - 0.035f, middle.X), Quaternion.Identity);
        }
        return builder.ToMesh("Window frames");

        void AddBar(Vector2 at, Vector2 size) =>
            Solids.AddBox(builder, new(k_depth, size.Y, size.X), new(HomeShell.s_min.X + k_depth / 2, at.Y, at.X), Quaternion.Identity);
    }
}
