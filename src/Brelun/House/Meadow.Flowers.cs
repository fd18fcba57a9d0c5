namespace Brelun.House;

/// <summary>What grows between the trees: flowers in patches of one kind each, and tufts of grass among them.</summary>
internal static partial class Meadow
{
    private const int k_patches = 62, k_inPatch = 9;

    /// <summary>
    /// Metres from the table's middle at which flowers begin, become simpler, and end. Beyond the second, petals and
    /// stems would be thinner than a point of the picture.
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

    private static void AddFlowers(Func<Vector3, MeshBuilder> sectorOf)
    {
        var random = new Random(3);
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
                    AddTuft(sectorOf(foot), foot + new Vector3(Spread(), 0, Spread()) * 0.1f, random);
                // Now and then one has come from another patch.
                Flower flower = s_flowers[random.Next(8) == 0 ? random.Next(s_flowers.Length) : kind];
                Vector3 face = Vector3.Normalize(new Vector3(0.35f * Spread(), 1, 0.35f * Spread()) + 0.5f * (s_middle - foot) / away);
                AddFlower(sectorOf(foot), flower, foot, face, 0.8f + 0.4f * random.NextSingle(), away > k_simplerFrom);
            }
        }

        float Spread() => 2 * random.NextSingle() - 1;
    }

    private static void AddFlower(MeshBuilder builder, Flower kind, Vector3 foot, Vector3 face, float size, bool isSimple)
    {
        Vector3 head = foot + face * (kind.Height * size);
        float radius = kind.Radius * size * (isSimple ? 1.3f : 1);
        Quaternion turn = Rotation.LookRotation(face, s_middle - foot);
        Colour petals = Colour.Hex(kind.Petals);
        if (!isSimple)
        {
            builder.Colour = InAir(Colour.Hex("#86B468"), foot);
            AddBlade(builder, foot, head, 0.005f);
        }
        float width = 180f / kind.Count;
        for (int i = 0; i < kind.Count; i++)
        {
            float angle = 360f * i / kind.Count;
            builder.Colour = InAir(petals * (i % 2 == 0 ? 1 : 0.94f), foot);
            if (isSimple)
            {
                builder.AddFace(head, At(angle - width, 0.8f, 0.12f), At(angle, 1, 0.18f), At(angle + width, 0.8f, 0.12f));
                continue;
            }
            // Each begins in the middle and shares its sides with the next: however a flower is tilted, nothing is seen between them.
            ReadOnlySpan<Vector3> petal =
                [head, At(angle - width, 0.7f, 0.1f), At(angle - 0.5f * width, 1, 0.18f), At(angle + 0.5f * width, 1, 0.18f), At(angle + width, 0.7f, 0.1f)];
            AddFan(builder, petal, face, isSeenFromBehind: true);
        }
        builder.Colour = InAir(Colour.Hex(kind.Heart), foot);
        int sides = isSimple ? 4 : 8;
        Span<Vector3> heart = stackalloc Vector3[sides];
        for (int i = 0; i < sides; i++)
            heart[i] = At(360f * i / sides, 0.32f, 0.12f);
        AddFan(builder, heart, face, isSeenFromBehind: false);

        Vector3 At(float angle, float reach, float rise)
        {
            (float sine, float cosine) = MathF.SinCos(angle * Scalar.k_degToRad);
            return head + turn.Rotate(new Vector3(cosine * reach, sine * reach, rise)) * radius;
        }
    }

    /// <summary>Adds a face of any number of corners, clockwise.</summary>
    private static void AddFan(MeshBuilder builder, ReadOnlySpan<Vector3> corners, Vector3 normal, bool isSeenFromBehind)
    {
        int first = builder.VertexCount;
        foreach (Vector3 corner in corners)
            builder.AddVertex(corner, normal);
        for (int i = first + 1; i + 1 < first + corners.Length; i++)
        {
            builder.AddTriangle(first, i, i + 1);
            if (isSeenFromBehind)
                builder.AddTriangle(first, i + 1, i);
        }
    }

    /// <summary>Adds tufts of grass where one drives.</summary>
    private static void AddTufts(Func<Vector3, MeshBuilder> sectorOf)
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
                AddTuft(sectorOf(foot), foot with { Y = Hills.HeightAt(foot) }, random);
        }
    }

    private static void AddTuft(MeshBuilder builder, Vector3 foot, Random random)
    {
        for (int i = 0; i < 4; i++)
        {
            float angle = (i + random.NextSingle()) * MathF.Tau / 4, height = 0.07f + 0.07f * random.NextSingle();
            var lean = new Vector3(MathF.Sin(angle), 0, MathF.Cos(angle));
            builder.Colour = InAir(GrassAt(foot) * (i % 2 == 0 ? 0.84f : 0.92f), foot);
            AddBlade(builder, foot + lean * 0.015f, foot + lean * (0.4f * height) + Vector3.UnitY * height, 0.013f);
        }
    }

    /// <summary>Adds reeds in two places at the pond's far shore, with leaves on the water before them.</summary>
    private static void AddReeds(MeshBuilder builder)
    {
        var random = new Random(8);
        Colour green = Colour.Hex("#86B468");
        for (int i = 0; i < 36; i++)
        {
            float angle = (i % 3 == 0 ? 1.1f : -0.35f) + 0.6f * (random.NextSingle() - 0.5f), height = 0.3f + 0.35f * random.NextSingle();
            Vector3 foot = PondAt(angle, 1.75f + 0.2f * random.NextSingle()), tip = foot + new Vector3(0.2f * (random.NextSingle() - 0.5f), 1, 0) * height;
            builder.Colour = InAir(green * (0.84f + 0.2f * random.NextSingle()), foot);
            AddBlade(builder, foot, tip, 0.022f);
            if (i % 5 != 0)
                continue;
            builder.Colour = InAir(s_trunk, foot);
            Solids.AddRod(builder, 0.017f, Vector3.Lerp(foot, tip, 0.8f), Vector3.Lerp(foot, tip, 1.05f));
        }
        foreach ((float angle, float away, float radius) in (ReadOnlySpan<(float, float, float)>)
            [(-0.75f, 1.4f, 0.15f), (-0.55f, 1.15f, 0.11f), (-1, 1.55f, 0.1f), (0.75f, 1.45f, 0.14f), (1, 1.25f, 0.1f)])
        {
            Vector3 place = PondAt(angle, away);
            builder.Colour = InAir(green, place);
            Solids.AddBall(builder, new Vector3(radius, 0.008f, radius), place, 12);
        }
    }

    /// <summary>Adds a blade that shows its width to whoever stands at the table.</summary>
    private static void AddBlade(MeshBuilder builder, Vector3 foot, Vector3 tip, float width)
    {
        Vector3 way = foot - s_middle;
        AddBlade(builder, foot, tip, Vector3.Normalize(new Vector3(way.Z, 0, -way.X)) * width);
    }

    /// <summary>Adds a pointed blade that is seen from both sides.</summary>
    private static void AddBlade(MeshBuilder builder, Vector3 foot, Vector3 tip, Vector3 side)
    {
        Vector3 middle = Vector3.Lerp(foot, tip, 0.5f);
        builder.AddFace(foot - side / 2, middle - side / 2, tip, middle + side / 2);
        builder.AddFace(foot + side / 2, middle + side / 2, tip, middle - side / 2);
    }
}
