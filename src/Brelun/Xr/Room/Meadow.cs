namespace Brelun.Xr;

/// <summary>
/// Open country in place of the room. Its light is worked out once: it is drawn as it is painted. In pieces by direction,
/// so that what lies behind the user isn't drawn.
/// </summary>
internal static class Meadow
{
    private const int k_sectors = 8;

    /// <summary>Metres from the table's middle to both edges of the road round it.</summary>
    private const float k_roadFrom = 3.1f, k_roadTo = 3.7f;

    private const float k_rim = 150;

    internal static readonly Material s_material = new(Shading.Unlit, Colour.White);
    internal static readonly Material s_shade = new(Shading.Unlit, Colour.Hex("#3E6B3A").WithAlpha(0.3f)) { IsTransparent = true, DrawOrder = 2501 };

    private static readonly Vector3 s_toSun = Vector3.Normalize(new Vector3(-0.638f, 0.658f, -0.399f));
    private static readonly Colour s_grass = Colour.Hex("#B1D089"), s_farGrass = Colour.Hex("#9AC27A"), s_path = Colour.Hex("#EFE6D3"), s_trunk = Colour.Hex("#94694C");

    private static readonly Colour[] s_crowns =
        [Colour.Hex("#86B98C"), Colour.Hex("#97C37E"), Colour.Hex("#A4CB8C"), Colour.Hex("#97C37E"), Colour.Hex("#E7B36E"), Colour.Hex("#86B98C"), Colour.Hex("#E6A594")];

    /// <summary>Ring by ring: how far, how high, how wide, and in which colour.</summary>
    private static readonly (float Distance, float Height, float Radius, int Count, Colour Colour)[] s_hills =
        [(27, 1.5f, 13, 9, Colour.Hex("#A6C884")), (47, 4, 20, 11, Colour.Hex("#96C09A")), (82, 8.6f, 34, 12, Colour.Hex("#8DBBBC"))];

    private static readonly Vector3 s_middle = HomeRoom.TableTop with { Y = 0 };
    private static readonly Vector3 s_mill = new(11.5f, 0, 22.5f), s_pond = new(5.6f, 0, 6.6f), s_balloon = new(-6.5f, 5.6f, 15);

    private static readonly Lazy<(Mesh[] Land, Mesh Shades)> s_meshes = new(Build);

    internal static Mesh[] Land => s_meshes.Value.Land;
    internal static Mesh Shades => s_meshes.Value.Shades;

    /// <summary>Places and heights; the same on every machine.</summary>
    internal static IReadOnlyList<(Vector3 Foot, float Height)> Trees { get; } = PlantTrees();

    private static List<(Vector3, float)> PlantTrees()
    {
        var random = new Random(5);
        var trees = new List<(Vector3 Foot, float Height)>();
        while (trees.Count < 30)
        {
            float distance = 5 + 17 * MathF.Pow(random.NextSingle(), 1.2f), angle = random.NextSingle() * MathF.Tau;
            Vector3 foot = s_middle + new Vector3(MathF.Sin(angle), 0, MathF.Cos(angle)) * distance;
            bool isFree = Vector3.Distance(foot, s_pond) > 3.2f && DistanceToPath(foot) > 1.1f && trees.TrueForAll(tree => Vector3.Distance(tree.Foot, foot) > 2.2f);
            // Straight ahead one looks far.
            if (isFree && !(foot.Z > 0 && MathF.Abs(foot.X - s_middle.X) < 1.6f && distance < 12))
                trees.Add((foot, 1.2f + 1.1f * random.NextSingle()));
        }
        return trees;
    }

    private static (Mesh[], Mesh) Build()
    {
        MeshBuilder[] sectors = [.. Enumerable.Range(0, k_sectors).Select(_ => new MeshBuilder())];
        for (int i = 0; i < k_sectors; i++)
            AddGround(sectors[i], i);
        foreach ((float distance, float height, float radius, int count, Colour colour) in s_hills)
            for (int i = 0; i < count; i++)
            {
                float angle = (i + 0.37f * distance) * MathF.Tau / count;
                var way = new Vector3(MathF.Sin(angle), 0, MathF.Cos(angle));
                // Low where the first view looks.
                float rise = height * (way.Z > 0.8f ? 0.55f : 0.8f + 0.2f * MathF.Sin(i * 2.4f));
                AddHill(SectorOf(way), way * distance, new Vector2(radius * (1 + 0.25f * MathF.Sin(i * 1.7f)), rise), colour);
            }
        var shades = new MeshBuilder();
        Mesh shade = SoftDisc.Make("Shade", 16, (0.7f, 1), (1.1f, 0));
        var random = new Random(9);
        foreach ((Vector3 foot, float height) in Trees)
        {
            AddTree(SectorOf(foot), foot, height, s_crowns[random.Next(s_crowns.Length)]);
            AddShade(shades, shade, foot + new Vector3(0.638f, 0, 0.399f) * height * 0.6f, height * 0.42f);
        }
        for (int i = 0; i < 16; i++)
        {
            float angle = i * 2.4f, distance = i < 6 ? 7 + i : 26 + i * 2.5f;
            var place = new Vector3(MathF.Sin(angle) * distance, i < 6 ? 2.7f + 0.25f * i : 8 + i * 0.9f, MathF.Cos(angle) * distance);
            AddCloud(SectorOf(place), place, i < 6 ? 0.42f : 2.4f, random);
        }
        AddMill(SectorOf(s_mill));
        AddBalloon(SectorOf(s_balloon));
        AddFlowers(sectors);
        return ([.. sectors.Select(sector => sector.ToMesh("Land"))], shades.ToMesh("Shades of trees"));

        MeshBuilder SectorOf(Vector3 way) => sectors[(int)(Scalar.Repeat(MathF.Atan2(way.X, way.Z) / MathF.Tau, 1) * k_sectors) % k_sectors];
    }

    private static Colour Lit(Colour colour, Vector3 normal) => colour * (0.80f + 0.24f * MathF.Max(Vector3.Dot(normal, s_toSun), 0) + 0.06f * normal.Y);

    /// <summary>Grass, and on it the road, the way to the mill and the pond.</summary>
    private static void AddGround(MeshBuilder builder, int sector)
    {
        const int steps = 8;
        ReadOnlySpan<(float Radius, Colour Colour)> rings =
        [
            (0, s_grass), (k_roadFrom, s_grass), (k_roadFrom, s_path), (k_roadTo, s_path), (k_roadTo, s_grass), (12, s_grass), (40, s_farGrass), (k_rim, Colour.Hex("#A9C9A6")),
        ];
        for (int ring = 0; ring + 1 < rings.Length; ring++)
            for (int i = 0; i < steps; i++)
            {
                (float inner, float outer) = (rings[ring].Radius, rings[ring + 1].Radius);
                if (inner == outer)
                    continue;
                int first = builder.VertexCount;
                builder.AddFace(At(inner, i), At(outer, i), At(outer, i + 1), At(inner, i + 1));
                for (int corner = 0; corner < 4; corner++)
                    builder.Colours[first + corner] = rings[corner is 0 or 3 ? ring : ring + 1].Colour.ToBytes();
            }
        if (sector == 0)
        {
            AddPath(builder);
            AddDisc(builder, s_pond + Vector3.UnitY * 0.004f, 2.35f, s_path);
            AddDisc(builder, s_pond + Vector3.UnitY * 0.008f, 2.1f, Colour.Hex("#A5D0E4"));
            AddDisc(builder, s_pond + new Vector3(0.2f, 0.012f, 0.1f), 1.3f, Colour.Hex("#B8DCEB"));
        }

        Vector3 At(float radius, int step)
        {
            (float sine, float cosine) = MathF.SinCos((sector + (float)step / steps) * MathF.Tau / k_sectors);
            return s_middle + new Vector3(sine, 0, cosine) * radius;
        }
    }

    private static Vector3 PathAt(float t) =>
        Vector3.Lerp(s_middle + new Vector3(1.6f, 0, 3), s_mill, t) + new Vector3(MathF.Sin(t * 9) * 0.9f * (1 - t * 0.4f), 0, 0);

    private static float DistanceToPath(Vector3 place) => Enumerable.Range(0, 21).Min(i => Vector3.Distance(PathAt(i / 20f), place));

    private static void AddPath(MeshBuilder builder)
    {
        const int steps = 28;
        builder.Colour = s_path.ToBytes();
        var up = new Vector3(0, 0.004f, 0);
        for (int i = 0; i < steps; i++)
        {
            (Vector3 from, Vector3 to) = (PathAt((float)i / steps) + up, PathAt((i + 1f) / steps) + up);
            Vector3 side = SideAt(i), next = SideAt(i + 1);
            builder.AddFace(from - side, to - next, to + next, from + side);
        }

        static Vector3 SideAt(int i)
        {
            Vector3 way = PathAt((i + 0.5f) / steps) - PathAt((i - 0.5f) / steps);
            return Vector3.Normalize(new Vector3(way.Z, 0, -way.X)) * 0.32f;
        }
    }

    private static void AddDisc(MeshBuilder builder, Vector3 middle, float radius, Colour colour)
    {
        const int sides = 28;
        builder.Colour = colour.ToBytes();
        for (int i = 0; i < sides; i++)
            builder.AddFace(middle, At(i), At(i + 1), At(i + 1));

        Vector3 At(int step)
        {
            (float sine, float cosine) = MathF.SinCos(step * MathF.Tau / sides);
            return middle + new Vector3(sine * 1.15f, 0, cosine) * radius;
        }
    }

    private static void AddHill(MeshBuilder builder, Vector3 middle, Vector2 size, Colour colour)
    {
        const int sides = 20, rings = 5;
        for (int ring = 0; ring < rings; ring++)
            for (int i = 0; i < sides; i++)
            {
                int first = builder.VertexCount;
                builder.AddFace(At(ring, i), At(ring + 1, i), At(ring + 1, i + 1), At(ring, i + 1));
                for (int corner = first; corner < builder.VertexCount; corner++)
                    builder.Colours[corner] = Lit(colour, NormalAt(builder.Vertices[corner])).ToBytes();
            }

        Vector3 At(int ring, int step)
        {
            float reach = (float)ring / rings;
            (float sine, float cosine) = MathF.SinCos(step * MathF.Tau / sides);
            return middle + new Vector3(sine * reach * size.X, size.Y * (0.5f + 0.5f * MathF.Cos(reach * MathF.PI)) - 0.02f, cosine * reach * size.X);
        }

        Vector3 NormalAt(Vector3 place)
        {
            Vector3 way = (place - middle) with { Y = 0 };
            float steep = size.Y / size.X * MathF.PI / 2 * MathF.Sin(way.Length() / size.X * MathF.PI);
            return Vector3.Normalize(way.NormalisedOrZero() * steep + Vector3.UnitY);
        }
    }

    private static void AddTree(MeshBuilder builder, Vector3 foot, float height, Colour colour)
    {
        int first = builder.VertexCount;
        builder.Colour = s_trunk.ToBytes();
        Solids.AddRod(builder, height * 0.035f, foot, foot + Vector3.UnitY * height * 0.5f);
        builder.Colour = colour.ToBytes();
        Solids.AddBall(builder, new Vector3(0.27f, 0.26f, 0.27f) * height, foot + Vector3.UnitY * height * 0.62f, 9);
        Solids.AddBall(builder, new Vector3(0.19f, 0.17f, 0.19f) * height, foot + new Vector3(0.04f, 0.84f, 0.02f) * height, 8);
        Paint(builder, first);
    }

    private static void AddCloud(MeshBuilder builder, Vector3 place, float size, Random random)
    {
        int first = builder.VertexCount;
        builder.Colour = Colour.White.ToBytes();
        for (int i = 0; i < 4; i++)
        {
            float part = 1 - 0.22f * MathF.Abs(i - 1.4f);
            var middle = new Vector3((i - 1.5f) * size * 0.8f, 0.1f * size * random.NextSingle(), 0.25f * size * random.NextSingle());
            Solids.AddBall(builder, new Vector3(0.62f, 0.36f, 0.5f) * size * part, place + middle, 10);
        }
        for (int i = first; i < builder.VertexCount; i++)
            builder.Colours[i] = Colour.Lerp(Colour.Hex("#D9E2F0"), Colour.White, 0.5f + 0.6f * builder.Normals[i].Y).ToBytes();
    }

    private static void AddMill(MeshBuilder builder)
    {
        int first = builder.VertexCount;
        builder.Colour = Colour.Hex("#F1E8DA").ToBytes();
        Solids.AddLathe(builder, [new(1.15f, 0), new(0.75f, 3.4f), new(0, 3.4f)], s_mill, Quaternion.Identity, 12);
        builder.Colour = Colour.Hex("#D98F7E").ToBytes();
        Solids.AddLathe(builder, [new(0.85f, 3.4f), new(0, 4.3f)], s_mill, Quaternion.Identity, 12);
        builder.Colour = Colour.Hex("#E9DCC3").ToBytes();
        for (int i = 0; i < 4; i++)
        {
            Quaternion turn = Rotation.FromEuler(0, 25, 25 + 90 * i);
            Solids.AddBox(builder, new Vector3(0.34f, 1.9f, 0.04f), s_mill + new Vector3(-0.4f, 3.5f, -0.95f) + turn.Rotate(new Vector3(0, 1.05f, 0)), turn);
        }
        Paint(builder, first);
    }

    private static void AddBalloon(MeshBuilder builder)
    {
        const float radius = 1.15f;
        int first = builder.VertexCount;
        Solids.AddBall(builder, new Vector3(radius, radius * 1.12f, radius), s_balloon, 20);
        for (int i = first; i < builder.VertexCount; i++)
        {
            Vector3 way = builder.Vertices[i] - s_balloon;
            bool isStripe = (int)(Scalar.Repeat(MathF.Atan2(way.X, way.Z) / MathF.Tau, 1) * 10 + 0.01f) % 2 == 0;
            builder.Colours[i] = (MathF.Abs(way.Y) < 0.16f ? Colour.Hex("#EBD9B0") : isStripe ? Colour.Hex("#E38A76") : Colour.Hex("#F4ECE0")).ToBytes();
        }
        builder.Colour = Colour.Hex("#B98D62").ToBytes();
        Vector3 basket = s_balloon - Vector3.UnitY * 1.95f;
        Solids.AddBox(builder, new Vector3(0.36f, 0.24f, 0.36f), basket, Quaternion.Identity);
        foreach ((float x, float z) in (ReadOnlySpan<(float, float)>)[(1, 1), (1, -1), (-1, 1), (-1, -1)])
            Solids.AddRod(builder, 0.012f, basket + new Vector3(0.16f * x, 0.1f, 0.16f * z), s_balloon + new Vector3(0.42f * x, -1, 0.42f * z));
        Paint(builder, first);
    }

    private static void AddFlowers(MeshBuilder[] sectors)
    {
        var random = new Random(3);
        ReadOnlySpan<string> colours = ["FFFFFF", "F6E3A0", "F3BFC0"];
        for (int i = 0; i < 420; i++)
        {
            float angle = random.NextSingle() * MathF.Tau, distance = 4 + 13 * random.NextSingle(), size = 0.02f + 0.03f * random.NextSingle();
            Vector3 place = s_middle + new Vector3(MathF.Sin(angle) * distance, 0.006f, MathF.Cos(angle) * distance), x = new(size, 0, 0), z = new(0, 0, size * 0.7f);
            if (Vector3.Distance(place, s_pond) < 2.7f || DistanceToPath(place) < 0.6f)
                continue;
            MeshBuilder builder = sectors[(int)(angle / MathF.Tau * k_sectors) % k_sectors];
            builder.Colour = Colour.Hex(colours[random.Next(colours.Length)]).ToBytes();
            builder.AddFace(place - x, place + z, place + x, place - z);
        }
    }

    private static void AddShade(MeshBuilder builder, Mesh shade, Vector3 middle, float radius)
    {
        int first = builder.VertexCount;
        builder.Add(shade);
        builder.Transform(Matrix4x4.CreateScale(1.5f * radius, 1, radius) * Matrix4x4.CreateTranslation(middle with { Y = 0.01f }), first);
    }

    private static void Paint(MeshBuilder builder, int first)
    {
        for (int i = first; i < builder.VertexCount; i++)
            builder.Colours[i] = Lit(Colour.FromBytes(builder.Colours[i].R, builder.Colours[i].G, builder.Colours[i].B), builder.Normals[i]).ToBytes();
    }
}
