/*
 * Takes plain shapes by name from an embedded resource and finishes them in code. MakeShaded sends
 * a shape through Furnish, which adds books, leaves or a rainbow where the name calls for them and
 * then writes an openness into the alpha of each vertex colour. The table loses its upper faces
 * there, and MakeTableTop builds the boards that take their place as a separate mesh. Shape names
 * and colour names are plain strings that must match the resource and the palette.
 */
namespace Brelun.Xr;

/// <summary>The furniture, with its books, its plant and its shades.</summary>
public sealed class HomeModels() : ShapeLibrary(ShapePalette.Colours, typeof(HomeModels).Assembly.GetManifestResourceStream("Home.shapes")!)
{
    internal static readonly Material s_surface = new(Shading.Lit, Colour.White) { Roughness = 0.9f, HasBakedShade = true };

    /// <summary>What encloses all else is drawn last, so that little of it is drawn in vain.</summary>
    internal static readonly Material s_shell = new(Shading.Lit, Colour.White) { Roughness = 0.9f, HasBakedShade = true, DrawOrder = 2100 };

    private static readonly string[] s_bookColours = ["rose", "honey", "felt", "iris", "terra", "linen", "frame"];

    /// <summary>All of it is drawn with <see cref="s_surface"/>.</summary>
    internal Mesh MakeShaded(string name) => Furnish(name, Get(name).Mesh);

    private static Mesh Furnish(string name, Mesh plain)
    {
        var builder = new MeshBuilder();
        builder.Add(plain);
        // Takes away the triangles whose three normals all point straight up, as the boards of
        // MakeTableTop cover that place.
        if (name == "table")
            builder.RemoveTriangles((a, b, c) => MathF.Min(builder.Normals[a].Y, MathF.Min(builder.Normals[b].Y, builder.Normals[c].Y)) > 0.99f);
        if (name == "shelf")
            AddBooks(builder);
        if (name == "pot")
            AddLeaves(builder);
        if (name == "frames")
            AddRainbow(builder);
        // Comes after all additions, so that books and leaves get their openness too. An openness
        // of 1 is stored as 255, and 0.55 as 140.
        for (int i = 0; i < builder.VertexCount; i++)
            builder.Colours[i] = builder.Colours[i] with { A = (byte)(255 * OpennessAt(name, builder.Vertices[i], builder.Normals[i])) };
        return builder.ToMesh(name);
    }

    /// <summary>
    /// Worked out from place alone. A sofa seat falls from 0.9 at z = -0.4 to 0.55 at z = 0.1, the
    /// inside of the shelf from 1 at z = -0.15 to 0.45 at z = 0.01. Below the table top the height
    /// itself is the fraction: 0.4 m gives 0.72.
    /// </summary>
    private static float OpennessAt(string name, Vector3 place, Vector3 normal) => name switch
    {
        "sofa" when normal.Y > 0.5f && place.Y < 0.55f => Scalar.Lerp(0.9f, 0.55f, (place.Z + 0.4f) / 0.5f),
        "shelf" when MathF.Abs(place.X) < 0.486f => Scalar.Lerp(1, 0.45f, (place.Z + 0.15f) / 0.16f),
        "table" when place.Y < 0.8f => Scalar.Lerp(0.6f, 0.9f, place.Y),
        _ => 1,
    };

    /// <summary>Six boards along the table with fine seams between them. By itself, as all of it lies in the sun.</summary>
    internal static Mesh MakeTableTop()
    {
        var builder = new MeshBuilder();
        const float length = 1.88f, width = 0.83f / 6, top = 0.9204f;
        Colour oak = ShapePalette.Colours["oak"].Colour;
        for (int i = 0; i < 6; i++)
        {
            float z = -0.415f + i * width;
            // The remainder mixes the tones so that neighbours differ: boards 0 to 5 get 0.97,
            // 1.012, 0.998, 0.984, 0.97 and 1.012 times the oak.
            builder.Colour = (oak * (0.97f + i * 7 % 4 * 0.014f)).ToBytes();
            // Each board stops a millimetre short on both sides; the darker strip below fills the
            // two millimetres between neighbours.
            builder.AddFace(new(-length / 2, top, z + 0.001f), new(-length / 2, top, z + width - 0.001f), new(length / 2, top, z + width - 0.001f), new(length / 2, top, z + 0.001f));
            // The first board has no neighbour before it, so six boards have five seams.
            if (i == 0)
                continue;
            builder.Colour = (oak * 0.8f).ToBytes();
            builder.AddFace(new(-length / 2, top, z - 0.001f), new(-length / 2, top, z + 0.001f), new(length / 2, top, z + 0.001f), new(length / 2, top, z - 0.001f));
        }
        return builder.ToMesh("table top");
    }

    private static void AddBooks(MeshBuilder builder)
    {
        // A fixed seed gives the same books each time. Each draw shifts all that follow, so an
        // added or reordered one changes the whole shelf.
        var random = new Random(4);
        // Height of the board, then where its row begins and ends. The row stops 0.044 before the
        // end, the greatest thickness, so the last book still fits.
        foreach ((float board, float from, float to) in (ReadOnlySpan<(float, float, float)>)[(0.473f, -0.46f, 0.46f), (0.873f, -0.46f, 0.13f), (1.253f, -0.17f, 0.46f)])
            for (float x = from; x < to - 0.044f;)
            {
                float thickness = 0.022f + 0.022f * random.NextSingle(), height = 0.18f + 0.09f * random.NextSingle();
                builder.Colour = ShapePalette.Colours[s_bookColours[random.Next(s_bookColours.Length)]].Colour.ToBytes();
                // A millimetre narrower than its place, which leaves a gap to the next book. The
                // centre lies half the height above the board, so the book stands on it.
                Solids.AddBox(builder, new(thickness - 0.001f, height, 0.17f), new(x + thickness / 2, board + height / 2, -0.03f), Quaternion.Identity);
                x += thickness;
            }
    }

    /// <summary>Thirteen leaves that bend outward.</summary>
    private static void AddLeaves(MeshBuilder builder)
    {
        builder.Colour = Colour.Hex("93B08C").ToBytes();
        var random = new Random(9);
        for (int i = 0; i < 13; i++)
        {
            int first = builder.VertexCount;
            float lean = 0.25f + 0.6f * random.NextSingle(), length = 0.6f + 0.2f * random.NextSingle();
            var rows = new List<(Vector3, Vector2)>();
            for (int step = 0; step <= 5; step++)
            {
                // Narrow at both ends with 0.008 and widest, at about 0.058, a little below the
                // middle, near t = 0.42.
                float t = step / 5f, width = 0.008f + 0.05f * MathF.Sin(MathF.PI * MathF.Pow(t, 0.8f));
                // The squared terms bend the leaf: it moves outward ever faster and climbs ever
                // less. With a length of 0.7 and a lean of 0.5 the tip is at a height of 0.71 and
                // 0.38 out.
                rows.Add((new Vector3(0, 0.2f + length * (t - 0.55f * lean * t * t), 0.03f + length * lean * t * t), new Vector2(width, 0.003f)));
            }
            Limbs.AddTube(builder, rows);
            // Each leaf is built facing the same way and then turned by about 137.5 degrees more
            // than the last, which spreads them without two in line. Starting at first spares the
            // pot and the earlier leaves.
            builder.Transform(Matrix4x4.CreateRotationY(i * 2.4f), first);
        }
    }

    /// <summary>Four half rings in the third picture.</summary>
    private static void AddRainbow(MeshBuilder builder)
    {
        const int steps = 16;
        ReadOnlySpan<string> colours = ["DFA18C", "EBC07F", "A4BAB4", "8C98BD"];
        for (int ring = 0; ring < colours.Length; ring++)
        {
            builder.Colour = Colour.Hex(colours[ring]).ToBytes();
            // Rings shrink by 0.026 but are only 0.021 wide, so 5 mm of the picture shows between
            // them.
            float outer = 0.12f - ring * 0.026f, inner = outer - 0.021f;
            for (int i = 0; i < steps; i++)
                builder.AddFace(At(inner, i), At(outer, i), At(outer, i + 1), At(inner, i + 1));
        }

        // Runs from left to right over the top: step 0 is at 180 degrees, step 8 at the summit and
        // step 16 at 0.
        static Vector3 At(float radius, int step)
        {
            (float sin, float cos) = MathF.SinCos(MathF.PI * (1 - step / (float)steps));
            return new Vector3(1.5f + radius * cos, 1.46f + radius * sin, -0.0175f);
        }
    }
}
