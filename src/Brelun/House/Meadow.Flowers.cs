namespace Brelun.House;

/// <summary>What grows between the trees: flowers in patches of one kind each, and tufts of grass among them.</summary>
internal static partial class Meadow
{
    private const int k_patches = 62, k_inPatch = 9;

    /// <summary>
    /// Metres from the table's middle at which flowers begin, become simpler, and end. Beyond the second, nobody sees how
    /// petals are bowed.
    /// </summary>
    private const float k_flowersFrom = 4, k_simplerFrom = 10, k_flowersTo = 17;

    private static readonly Flower[] s_flowers =
    [
        new("#FFFFFF", "#F0BE4C", 7, 0.055f, 0.13f),
        new("#F8D667", "#E39A45", 5, 0.045f, 0.1f),
        new("#F4AFBF", "#FBE9B4", 6, 0.055f, 0.16f),
        new("#B3B8F0", "#FBF3D6", 5, 0.042f, 0.1f),
        new("#F0967C", "#FBE0A0", 5, 0.05f, 0.14f),
    ];

    /// <summary>Patches of flowers that the first view shows: they are placed by hand.</summary>
    private static readonly Vector3[] s_firstPatches = [new(-2.1f, 0, 5.4f), new(0.4f, 0, 5.9f), new(-0.9f, 0, 7.6f), new(3.6f, 0, 9.4f), new(-4.6f, 0, 8)];

    /// <summary>Patches of flowers below the large window.</summary>
    private static readonly Vector3[] s_lastPatches = [new(-5.2f, 0, -0.9f), new(-5.5f, 0, 0.5f), new(-7.2f, 0, -0.2f)];

    private readonly record struct Flower(string Petals, string Heart, int Count, float Radius, float Height);

    /// <param name="addShade">Called with the place and the radius of the shade that a flower or a near tuft throws.</param>
    /// <returns>Those that one drives past, a mesh for each patch.</returns>
    private static List<Mesh> AddFlowers(Func<Vector3, MeshBuilder> sectorOf, Action<Vector3, float> addShade)
    {
        var random = new Random(3);
        var near = new List<Mesh>();
        var blossoms = new List<Blossom>();
        for (int i = 0; i < k_patches + s_lastPatches.Length; i++)
        {
            float angle = random.NextSingle() * MathF.Tau, distance = Scalar.Lerp(k_flowersFrom, k_flowersTo, MathF.Pow(random.NextSingle(), 1.4f));
            Vector3 patch = i < s_firstPatches.Length ? s_firstPatches[i]
                : i >= k_patches ? s_lastPatches[i - k_patches]
                : s_middle + new Vector3(MathF.Sin(angle), 0, MathF.Cos(angle)) * distance;
            int kind = i % s_flowers.Length;
            for (int k = 0; k < k_inPatch; k++)
            {
                Vector3 foot = patch + new Vector3(Spread(), 0, Spread()) * (0.35f + 0.04f * distance);
                float away = Vector3.Distance(foot, s_middle);
                if (away < k_flowersFrom || Vector3.Distance(foot, s_pond) < 2.5f || DistanceToPath(foot) < 0.6f)
                    continue;
                foot.Y = Hills.HeightAt(foot);
                if (k % 3 == 0 && away < k_simplerFrom)
                    AddTuft(sectorOf(foot), foot + new Vector3(Spread(), 0, Spread()) * 0.1f, random, addShade);
                // Now and then one has come from another patch.
                Flower flower = s_flowers[random.Next(8) == 0 ? random.Next(s_flowers.Length) : kind];
                Vector3 face = Vector3.Normalize(new Vector3(0.35f * Spread(), 1, 0.35f * Spread()) + 0.5f * (s_middle - foot) / away);
                var blossom = new Blossom(flower, foot, face, Size: 0.8f + 0.4f * random.NextSingle());
                if (away > k_simplerFrom)
                {
                    AddDistant(sectorOf(foot), blossom);
                    addShade(foot + s_shadeWay * 0.04f, flower.Radius * blossom.Size);
                    continue;
                }
                blossoms.Add(blossom);
                addShade(foot + s_shadeWay * flower.Height * blossom.Size, flower.Radius * blossom.Size);
                addShade(foot + s_shadeWay * 0.02f, 0.027f);
            }
            if (blossoms.Count > 0)
                near.Add(MakeBlossoms(blossoms));
            blossoms.Clear();
        }
        return near;

        float Spread() => 2 * random.NextSingle() - 1;
    }

    /// <summary>Adds a flower that is never seen from near by: only the corners that its simpler shape needs, and a little larger.</summary>
    private static void AddDistant(MeshBuilder builder, Blossom blossom)
    {
        const float larger = 1.2f;
        Mesh flower = MakeBlossoms([blossom with { Kind = blossom.Kind with { Radius = larger * blossom.Kind.Radius } }]);
        int[] corners = flower.Coarser[0].SubMeshes[0], needed = [.. corners.Distinct()];
        int first = builder.VertexCount;
        foreach (int corner in needed)
        {
            builder.Colour = flower.Colours[corner];
            builder.AddVertex(flower.Vertices[corner], flower.Normals[corner]);
        }
        builder.AddTriangles(Array.ConvertAll(corners, corner => Array.IndexOf(needed, corner)), first);
    }

    /// <summary>Adds tufts of grass where one drives.</summary>
    private static void AddTufts(Func<Vector3, MeshBuilder> sectorOf, Action<Vector3, float> addShade)
    {
        const int count = 240;
        const float from = 1.5f, to = 16, besideRoad = 0.15f;
        var random = new Random(6);
        for (int i = 0; i < count; i++)
        {
            float angle = random.NextSingle() * MathF.Tau, distance = Scalar.Lerp(from, to, random.NextSingle());
            Vector3 foot = s_middle + new Vector3(MathF.Sin(angle), 0, MathF.Cos(angle)) * distance;
            bool isOnRoad = distance is > k_roadFrom - besideRoad and < k_roadTo + besideRoad;
            if (!isOnRoad && Vector3.Distance(foot, s_pond) > 2.5f && DistanceToPath(foot) > 0.6f)
                AddTuft(sectorOf(foot), foot with { Y = Hills.HeightAt(foot) }, random, addShade);
        }
    }

    private static void AddTuft(MeshBuilder builder, Vector3 foot, Random random, Action<Vector3, float> addShade)
    {
        if (Vector3.Distance(foot, s_middle) < k_simplerFrom)
            addShade(foot + s_shadeWay * 0.03f, 0.035f);
        for (int i = 0; i < 4; i++)
        {
            float angle = (i + random.NextSingle()) * MathF.Tau / 4, height = 0.07f + 0.07f * random.NextSingle();
            var lean = new Vector3(MathF.Sin(angle), 0, MathF.Cos(angle));
            builder.Colour = InAir(Colour.Lerp(GrassAt(foot), s_stem, i % 2 == 0 ? 0.9f : 0.7f), foot);
            AddBlade(builder, foot + lean * 0.015f, foot + lean * (0.4f * height) + Vector3.UnitY * height, 0.013f);
        }
    }

    /// <summary>Adds reeds in two places at the pond's far shore, with leaves on the water before them.</summary>
    private static void AddReeds(MeshBuilder builder)
    {
        var random = new Random(8);
        for (int i = 0; i < 36; i++)
        {
            float angle = (i % 3 == 0 ? 1.1f : -0.35f) + 0.6f * (random.NextSingle() - 0.5f), height = 0.3f + 0.35f * random.NextSingle();
            Vector3 foot = PondAt(angle, 1.75f + 0.2f * random.NextSingle()), tip = foot + new Vector3(0.2f * (random.NextSingle() - 0.5f), 1, 0) * height;
            builder.Colour = InAir(s_stem * (0.84f + 0.2f * random.NextSingle()), foot);
            AddBlade(builder, foot, tip, 0.022f);
            if (i % 5 != 0)
                continue;
            AddReedHead(builder, Vector3.Lerp(foot, tip, 0.8f), Vector3.Lerp(foot, tip, 1.05f));
        }
        foreach ((float angle, float away, float radius) in (ReadOnlySpan<(float, float, float)>)
            [(-0.75f, 1.4f, 0.15f), (-0.55f, 1.15f, 0.11f), (-1, 1.55f, 0.1f), (0.75f, 1.45f, 0.14f), (1, 1.25f, 0.1f)])
        {
            Vector3 place = PondAt(angle, away);
            builder.Colour = InAir(s_stem, place);
            Solids.AddBall(builder, new Vector3(radius, 0.008f, radius), place, 12);
        }
    }

    /// <summary>Adds the brown head of a reed: soft, round at both ends, with light on the sun's side.</summary>
    private static void AddReedHead(MeshBuilder builder, Vector3 from, Vector3 to)
    {
        const float radius = 0.016f;
        float length = Vector3.Distance(from, to);
        int first = builder.VertexCount;
        Solids.AddLathe(builder,
        [
            new(0, 0), new(0.6f * radius, 0.2f * radius), new(0.9f * radius, 0.6f * radius), new(radius, 1.2f * radius), new(radius, length - 1.2f * radius),
            new(0.9f * radius, length - 0.6f * radius), new(0.6f * radius, length - 0.2f * radius), new(0, length),
        ], from, Rotation.FromTo(Vector3.UnitY, to - from), 12);
        for (int i = first; i < builder.VertexCount; i++)
            builder.Colours[i] = InAir(s_trunk * (0.62f + 0.6f * MathF.Max(Vector3.Dot(builder.Normals[i], s_toSun), 0)), from);
    }

    /// <summary>Adds a blade that shows its width to whoever stands at the table.</summary>
    private static void AddBlade(MeshBuilder builder, Vector3 foot, Vector3 tip, float width) => AddBlade(builder, foot, tip, SideOf(foot) * width);

    /// <summary>Direction in which something shows its width to whoever stands at the table.</summary>
    private static Vector3 SideOf(Vector3 foot) => Vector3.Normalize(new Vector3(foot.Z - s_middle.Z, 0, s_middle.X - foot.X));

    /// <summary>Adds a pointed, bowed blade that is folded along its middle and seen from both sides. It grows lighter from foot to tip.</summary>
    private static void AddBlade(MeshBuilder builder, Vector3 foot, Vector3 tip, Vector3 side)
    {
        Colour32 colour = builder.Colour;
        Colour bright = Colour.FromBytes(colour.R, colour.G, colour.B);
        // The half that bows, and the one in its shade.
        AddHalf(bright, [foot, Vector3.Lerp(foot, tip, 0.4f) - 0.6f * side, tip]);
        AddHalf(bright * 0.86f, [foot, tip, Vector3.Lerp(foot, tip, 0.25f) + 0.4f * side]);
        builder.Colour = colour;

        void AddHalf(Colour half, ReadOnlySpan<Vector3> corners)
        {
            int first = builder.VertexCount;
            foreach (Vector3 corner in corners)
            {
                builder.Colour = (half * (corner == tip ? 1.14f : corner == foot ? 0.8f : 1)).ToBytes();
                builder.AddVertex(corner, Vector3.UnitY);
            }
            builder.AddTriangle(first, first + 1, first + 2);
            builder.AddTriangle(first, first + 2, first + 1);
        }
    }
}
