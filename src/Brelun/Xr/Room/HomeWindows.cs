/*
 * Makes what belongs to the two windows in the wall at least x: a painted view, curtains and
 * frames, each as a mesh in room coordinates. MakeSky, MakeCurtains and MakeFrames don't depend on
 * each other's calls, but all read s_windows, so a window moved there takes its view, bars and
 * sill along. Depth is kept by small distances from the wall: sky, then hills, then the bars, with
 * the curtains in front of those.
 */
namespace Brelun.Xr;

/// <summary>The two windows in the wall to the left, which the room's light seems to come from.</summary>
internal static class HomeWindows
{
    private const float k_bar = 0.045f, k_depth = 0.03f;

    /// <summary>Bright morning air: shown as it is, whatever the light.</summary>
    internal static readonly Material s_sky = new(Shading.Unlit, Colour.White);

    private static readonly Colour s_horizon = Colour.Hex("#FFF4E0"), s_zenith = Colour.Hex("#CFE3F2"), s_frame = Colour.Hex("#F7EFE0");

    private static readonly Colour s_curtain = Colour.Hex("#F3E6D1");

    /// <summary>From far to near: colour, height, how much they rise and how long they are, and where they begin.</summary>
    private static readonly (Colour, float, float, float, float)[] s_hills =
        [(Colour.Hex("#B4CFCB"), 1.34f, 0.08f, 2.3f, 0.4f), (Colour.Hex("#A9C89A"), 1.20f, 0.07f, 1.7f, 2.1f), (Colour.Hex("#B1D089"), 1.00f, 0.06f, 2.9f, 4)];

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
            // Only the two upper corners lie above place.Z, so the colour blends from horizon at
            // the bottom to zenith at the top.
            for (int i = first; i < builder.VertexCount; i++)
                builder.Colours[i] = (builder.Vertices[i].Y > place.Z ? s_zenith : s_horizon).ToBytes();
        }
        foreach ((Vector4 place, _, _) in s_windows)
            for (int hill = 0; hill < s_hills.Length; hill++)
                AddHill(builder, x + 0.0005f * (hill + 1), place, s_hills[hill]);
        return builder.ToMesh("Sky in the windows");
    }

    /// <summary>
    /// Draws one hill as 14 strips standing on the window's lower edge. Nothing cuts it off at the
    /// top, so Height plus Rise has to stay below window.W; the highest now reaches 1.42 of 2.45.
    /// </summary>
    private static void AddHill(MeshBuilder builder, float x, Vector4 window, (Colour Colour, float Height, float Rise, float Length, float Shift) hill)
    {
        const int steps = 14;
        builder.Colour = hill.Colour.ToBytes();
        for (int i = 0; i < steps; i++)
        {
            float from = Scalar.Lerp(window.X, window.Y, (float)i / steps), to = Scalar.Lerp(window.X, window.Y, (i + 1f) / steps);
            // Strips without any height are left out. In the small window, which begins at 1.28,
            // only the farthest hill shows: the others reach no more than 1.27 and 1.06.
            if (HeightAt(from) > window.Z || HeightAt(to) > window.Z)
                builder.AddFace(new(x, window.Z, from), new(x, HeightAt(from), from), new(x, HeightAt(to), to), new(x, window.Z, to));
        }

        // Length is one whole wave in metres and Shift its phase in radians. As z is the room's
        // and not the window's, a hill seen in one window goes on in the other.
        float HeightAt(float z) => MathF.Max(hill.Height + hill.Rise * MathF.Sin(z / hill.Length * MathF.Tau + hill.Shift), window.Z);
    }

    /// <summary>Beside the large window, in folds.</summary>
    internal static Mesh MakeCurtains()
    {
        const int folds = 10, steps = folds * 6;
        const float width = 0.44f, top = 2.56f, foot = 0.10f, off = 0.07f, depth = 0.022f;
        var builder = new MeshBuilder();
        Vector4 window = s_windows[0].Place;
        // Each curtain covers the outer 0.06 of the window and hangs beside it for the rest: z
        // from -1.93 to -1.49, and from 0.29 to 0.73.
        foreach (float from in (ReadOnlySpan<float>)[window.X - width + 0.06f, window.Y - 0.06f])
        {
            int first = builder.VertexCount;
            for (int i = 0; i <= steps; i++)
            {
                (float sine, float cosine) = MathF.SinCos(MathF.Tau * folds * i / steps);
                // Six steps to a fold, as a sine across the wall. The normal below comes from its
                // slope, so it has to follow any change to this curve.
                float z = from + width * i / steps, x = HomeShell.s_min.X + off + depth * sine;
                Vector3 normal = Vector3.Normalize(new Vector3(1, 0, -cosine * depth * MathF.Tau * folds / width));
                // Light reaches little of what lies between two folds.
                builder.Colour = s_curtain.WithAlpha(0.78f + 0.2f * sine).ToBytes();
                builder.AddVertex(new Vector3(x, foot, z), normal);
                builder.AddVertex(new Vector3(x, top, z), normal);
            }
            // Vertices come in pairs, foot and then top, so each quad joins a pair to the next
            // one.
            for (int i = 0; i < steps; i++)
                builder.AddQuad(first + 2 * i, first + 2 * i + 1, first + 2 * i + 3, first + 2 * i + 2);
        }
        // The builder still has the colour of the last fold. The rod reaches 0.06 past the
        // curtains at both ends.
        builder.Colour = s_frame.ToBytes();
        Solids.AddBox(builder, new(0.025f, 0.025f, window.Y - window.X + 2 * width), new(HomeShell.s_min.X + off, top, (window.X + window.Y) / 2), Quaternion.Identity);
        return builder.ToMesh("Curtains");
    }

    internal static Mesh MakeFrames()
    {
        var builder = new MeshBuilder { Colour = s_frame.ToBytes() };
        foreach ((Vector4 place, int columns, int rows) in s_windows)
        {
            Vector2 middle = new Vector2(place.X + place.Y, place.Z + place.W) / 2, size = new(place.Y - place.X, place.W - place.Z);
            // One bar more than there are panes, as both edges get one. For the large window they
            // stand at z -1.55, -0.92, -0.28 and 0.35. HomeRoom.LetSunIn has the middle two
            // written out in LargeWindowBars, so light and frames have to be changed together.
            for (int i = 0; i <= columns; i++)
                AddBar(new(place.X + size.X * i / columns, middle.Y), new(k_bar, size.Y + k_bar));
            for (int i = 0; i <= rows; i++)
                AddBar(new(middle.X, place.Z + size.Y * i / rows), new(size.X + k_bar, k_bar));
            // The sill.
            Solids.AddBox(builder, new(0.12f, 0.03f, size.X + 0.16f), new(HomeShell.s_min.X + 0.06f, place.Z - 0.035f, middle.X), Quaternion.Identity);
        }
        return builder.ToMesh("Window frames");

        // Takes z and y, in that order. The back of a bar lies on the wall and its front 0.03
        // before it, well clear of the painted view.
        void AddBar(Vector2 at, Vector2 size) =>
            Solids.AddBox(builder, new(k_depth, size.Y, size.X), new(HomeShell.s_min.X + k_depth / 2, at.Y, at.X), Quaternion.Identity);
    }
}
