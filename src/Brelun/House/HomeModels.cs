using System.Collections.Concurrent;

namespace Brelun.House;

/// <summary>The furniture, with its books, its plant and its shades.</summary>
public sealed class HomeModels() : ShapeLibrary(ShapePalette.Colours, typeof(HomeModels).Assembly.GetManifestResourceStream("Home.shapes")!)
{
    internal static readonly Material s_surface = new(Shading.Lit, Colour.White) { Roughness = 0.9f, HasBakedShade = true };

    /// <summary>The material of what encloses all else. It is drawn last, so that little of it is drawn in vain.</summary>
    internal static readonly Material s_shell = new(Shading.Lit, Colour.White) { Roughness = 0.9f, HasBakedShade = true, DrawOrder = 2100 };

    /// <summary>Where the fronts of books are: at the back of their boards, so that there is room for toys before them.</summary>
    private const float k_bookFronts = 0.02f;

    /// <summary>How much light comes to books, deep in the shade or not: they are there to be seen.</summary>
    private const float k_bookOpenness = 0.9f;

    private const float k_shelfBack = 0.137f, k_shelfBackOpenness = 0.6f;

    private static readonly string[] s_bookColours = ["rose", "honey", "felt", "iris", "terra", "linen", "frame"];

    /// <summary>The shade of a piece takes long to work out, and is the same in every world.</summary>
    private static readonly ConcurrentDictionary<string, Mesh> s_shaded = new();

    /// <summary>A piece of furniture with its shade in its colours. All of it is drawn with <see cref="s_surface"/>.</summary>
    internal Mesh GetShaded(string name) => s_shaded.GetOrAdd(name, MakeShaded);

    private Mesh MakeShaded(string name)
    {
        var builder = new MeshBuilder();
        builder.Add(Get(name).Mesh);
        IReadOnlyList<SolidBox> solids = BoxesOf(name);
        builder.RemoveTriangles((a, b, c) => solids.Any(solid => Hides(solid, a) && Hides(solid, b) && Hides(solid, c)));
        if (name == "table")
            builder.RemoveTriangles((a, b, c) => MathF.Min(builder.Normals[a].Y, MathF.Min(builder.Normals[b].Y, builder.Normals[c].Y)) > 0.99f);
        if (name == "shelf")
            AddBooks(builder);
        if (name == "pot")
            AddLeaves(builder);
        if (name == "frames")
        {
            AddRainbow(builder);
            // The pictures are too flat to shade each other.
            solids = [];
        }
        for (int i = 0; i < builder.VertexCount; i++)
        {
            bool isShelfFront = name == "shelf" && builder.Normals[i].Z < -0.9f;
            float open = isShelfFront && builder.Vertices[i].Z == k_bookFronts ? k_bookOpenness
                : isShelfFront && builder.Vertices[i].Z > k_shelfBack ? k_shelfBackOpenness
                : OpennessAt(name, builder.Vertices[i]) * OpennessBetween(solids, builder.Vertices[i], builder.Normals[i]);
            builder.Colours[i] = builder.Colours[i] with { A = (byte)(255 * open) };
        }
        return builder.ToMesh(name);

        bool Hides(SolidBox solid, int vertex) => solid.DistanceTo(builder.Vertices[vertex]) < -0.0005f;
    }

    private static float OpennessAt(string name, Vector3 place) => name switch
    {
        "shelf" when MathF.Abs(place.X) < 0.4705f && place.Y < 1.85f => Scalar.Lerp(0.95f, 0.55f, (place.Z + 0.23f) / 0.18f),
        "pot" => Scalar.Lerp(0.62f, 0.85f, place.Y / 0.8f),
        "table" when place.Y < 0.8f => Scalar.Lerp(0.6f, 0.9f, place.Y),
        _ => 1,
    };

    /// <summary>How much light comes to a surface: it is dark where other parts stand close before it.</summary>
    private static float OpennessBetween(IReadOnlyList<SolidBox> solids, Vector3 place, Vector3 normal)
    {
        float open = 1;
        foreach (float reach in (ReadOnlySpan<float>)[0.04f, 0.12f, 0.3f])
        {
            Vector3 before = place + normal * reach;
            float free = reach;
            foreach (SolidBox solid in solids)
                free = MathF.Min(free, solid.DistanceTo(before));
            open -= 0.32f * (1 - MathF.Max(free, 0) / reach);
        }
        return MathF.Max(open, 0.2f);
    }

    /// <summary>Makes the table's top: six boards along it with fine seams between them. It is a mesh by itself, as all of it lies in the sun.</summary>
    internal static Mesh MakeTableTop()
    {
        var builder = new MeshBuilder();
        const float length = 1.88f, width = 0.83f / 6, top = 0.92f;
        Colour oak = ShapePalette.Colours["oak"].Colour;
        for (int i = 0; i < 6; i++)
        {
            float z = -0.415f + i * width;
            builder.Colour = (oak * (0.97f + i * 7 % 4 * 0.014f)).ToBytes();
            builder.AddFace(new(-length / 2, top, z + 0.001f), new(-length / 2, top, z + width - 0.001f), new(length / 2, top, z + width - 0.001f),
                new(length / 2, top, z + 0.001f));
            if (i == 0)
                continue;
            builder.Colour = (oak * 0.8f).ToBytes();
            builder.AddFace(new(-length / 2, top, z - 0.001f), new(-length / 2, top, z + 0.001f), new(length / 2, top, z + 0.001f), new(length / 2, top, z - 0.001f));
        }
        return builder.ToMesh("table top");
    }

    private static void AddBooks(MeshBuilder builder)
    {
        var random = new Random(4);
        int colour = 0;
        foreach ((float board, float from, float to) in (ReadOnlySpan<(float, float, float)>)[(0.473f, -0.46f, 0.46f), (0.873f, -0.46f, 0.13f), (1.253f, -0.17f, 0.46f)])
            for (float x = from; x < to - 0.044f;)
            {
                float thickness = 0.022f + 0.022f * random.NextSingle(), height = 0.18f + 0.09f * random.NextSingle();
                // Never twice the same, or two would look like one; and no gap, which would break into dots from afar.
                colour = (colour + 1 + random.Next(s_bookColours.Length - 1)) % s_bookColours.Length;
                builder.Colour = ShapePalette.Colours[s_bookColours[colour]].Colour.ToBytes();
                AddBook(builder, new(x, board, k_bookFronts), new(x + thickness + 0.0002f, board + height, 0.138f));
                x += thickness;
            }
    }

    /// <summary>Adds the sides of a book that show in a shelf.</summary>
    private static void AddBook(MeshBuilder builder, Vector3 min, Vector3 max)
    {
        builder.AddFace(min, min with { Y = max.Y }, max with { Z = min.Z }, max with { Y = min.Y, Z = min.Z });
        builder.AddFace(min with { Y = max.Y }, max with { X = min.X }, max, max with { Z = min.Z });
        builder.AddFace(min with { Z = max.Z }, max with { X = min.X }, min with { Y = max.Y }, min);
        builder.AddFace(max with { Y = min.Y, Z = min.Z }, max with { Z = min.Z }, max, max with { Y = min.Y });
    }

    /// <summary>Adds the plant's leaves: broad, folded, bent outward, and each of a slightly different green.</summary>
    private static void AddLeaves(MeshBuilder builder)
    {
        const int leaves = 10, steps = 6;
        var random = new Random(4);
        for (int leaf = 0; leaf < leaves; leaf++)
        {
            int first = builder.VertexCount;
            float length = 0.66f + 0.16f * random.NextSingle(), bend = 15 + 80f * leaf / leaves;
            Colour green = Colour.Hex("93B08C") * (0.88f + 0.16f * random.NextSingle());
            (Vector3 Spine, Vector3 Lift, float Width) from = (new Vector3(0, 0.2f, 0.02f), -Vector3.UnitZ, 0.012f);
            for (int i = 1; i <= steps; i++)
            {
                float t = (float)i / steps;
                Quaternion turn = Rotation.FromEuler(8 + bend * t, 0, 0);
                (Vector3 Spine, Vector3 Lift, float Width) to = (
                    from.Spine + turn.Rotate(Vector3.UnitY) * (length / steps),
                    turn.Rotate(-Vector3.UnitZ),
                    0.085f * MathF.Sin(MathF.PI * MathF.Pow(t, 0.8f)) + 0.012f * (1 - t));
                builder.Colour = green.ToBytes();
                AddHalf(from, to, -1);
                builder.Colour = (green * 0.86f).ToBytes();
                AddHalf(from, to, 1);
                from = to;
            }
            builder.Transform(Matrix4x4.CreateRotationY(leaf * 2.4f + 0.5f), first);
        }

        void AddHalf((Vector3 Spine, Vector3 Lift, float Width) from, (Vector3 Spine, Vector3 Lift, float Width) to, float side)
        {
            Vector3 a = Edge(from), b = Edge(to);
            builder.AddFace(from.Spine, to.Spine, b, a);
            builder.AddFace(a, b, to.Spine, from.Spine);

            Vector3 Edge((Vector3 Spine, Vector3 Lift, float Width) row) => row.Spine + (Vector3.UnitX * side + row.Lift * 0.35f) * row.Width;
        }
    }

    /// <summary>Adds the four half rings in the third picture.</summary>
    private static void AddRainbow(MeshBuilder builder)
    {
        const int steps = 16;
        ReadOnlySpan<string> colours = ["DFA18C", "EBC07F", "A4BAB4", "8C98BD"];
        for (int ring = 0; ring < colours.Length; ring++)
        {
            builder.Colour = Colour.Hex(colours[ring]).ToBytes();
            float outer = 0.12f - ring * 0.026f, inner = outer - 0.021f;
            for (int i = 0; i < steps; i++)
                builder.AddFace(At(inner, i), At(outer, i), At(outer, i + 1), At(inner, i + 1));
        }

        static Vector3 At(float radius, int step)
        {
            (float sin, float cos) = MathF.SinCos(MathF.PI * (1 - step / (float)steps));
            return new Vector3(1.5f + radius * cos, 1.46f + radius * sin, -0.0175f);
        }
    }
}
