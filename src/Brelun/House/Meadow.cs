namespace Brelun.House;

/// <summary>
/// Open country in place of the room. Its light is worked out once: it is drawn as it is painted. In pieces by direction,
/// so that what lies behind the user isn't drawn.
/// </summary>
internal static partial class Meadow
{
    private const int k_sectors = 8;

    private const float k_rim = 150;

    /// <summary>Metres that the road lies above the grass. The shades of toys lie above it.</summary>
    private const float k_onGrass = 0.0004f;

    internal static readonly Material s_material = new(Shading.Unlit, Colour.White);
    internal static readonly Material s_shade = new(Shading.Unlit, GrassShades.s_colour.WithAlpha(0.36f)) { IsTransparent = true, DrawOrder = 2501 };

    /// <summary>The material of what is seen through windows. It is drawn last, as walls hide most of it.</summary>
    internal static readonly Material s_behindWindows = new(Shading.Unlit, Colour.White) { DrawOrder = 2200 };

    private static readonly Vector3 s_middle = HomeRoom.TableTop with { Y = 0 };
    /// <summary>Where a shade lies for each metre of height, roughly.</summary>
    internal static readonly Vector3 s_shadeWay = new(0.638f, 0, 0.399f);

    private static readonly Vector3 s_mill = Hills.s_ofMill, s_pond = new(5.6f, 0, 6.6f), s_balloon = new(-13.6f, 5, 19.6f);

    private static readonly Colour s_grass = Colour.Hex("#B2CF85"), s_brightGrass = Colour.Hex("#D3E1A3"), s_path = Colour.Hex("#EFE6D3"), s_stem = Colour.Hex("#86B468"),
        s_pathRim = Colour.Hex("#E5DDB8");

    private static readonly Lazy<(Mesh[] Land, Mesh Shades, Mesh[] Trees, List<Mesh> Flowers)> s_meshes = new(Build);
    private static readonly Lazy<Mesh[]> s_outside = new(() => [.. Land.Skip(k_sectors / 2), MakeFlowersBehindWindows(), MakeTreesBehindWindows(), MakeSky()]);

    internal static Mesh[] Land => s_meshes.Value.Land;
    internal static Mesh Shades => s_meshes.Value.Shades;

    /// <summary>Patches of flowers that one drives past.</summary>
    internal static IReadOnlyList<Mesh> Flowers => s_meshes.Value.Flowers;

    internal static IEnumerable<(Tree Tree, Mesh Mesh)> NearTrees => Trees.Where(IsNear).Zip(s_meshes.Value.Trees);

    /// <summary>What is seen through the room's windows, which are all in one wall.</summary>
    internal static IEnumerable<Mesh> BehindWindows => s_outside.Value;

    private static (Mesh[], Mesh, Mesh[], List<Mesh>) Build()
    {
        MeshBuilder[] sectors = [.. Enumerable.Range(0, k_sectors).Select(_ => new MeshBuilder())];
        for (int i = 0; i < k_sectors; i++)
            AddGround(sectors[i], i);
        AddPath(SectorOf(s_pond));
        AddPond(SectorOf(s_pond));
        AddReeds(SectorOf(s_pond));
        var shades = new MeshBuilder();
        Mesh near = SoftDisc.Make("Shade", 16, (0.7f, 1), (1.1f, 0)), far = SoftDisc.Make("Far shade", 8, (0.7f, 1), (1.1f, 0)),
            small = SoftDisc.Make("Small shade", 10, (0.35f, 1), (1.15f, 0));
        foreach (Tree tree in Trees)
        {
            AddShadeOf(tree);
            if (!IsNear(tree))
                AddTree(SectorOf(tree.Foot), tree, Crown.k_finest - 1);
        }
        AddGroves(SectorOf, AddShadeOf);
        AddClouds(SectorOf);
        AddMill(SectorOf(s_mill));
        AddBalloon(SectorOf(s_balloon));
        List<Mesh> flowers = AddFlowers(SectorOf, AddSmallShade);
        AddTufts(SectorOf, AddSmallShade);
        AddGrassAtTrunks(SectorOf, AddSmallShade);
        return ([.. sectors.Select(sector => sector.ToMesh("Land"))], shades.ToMesh("Shades of trees"), [.. Trees.Where(IsNear).Select(MakeTree)], flowers);

        void AddShadeOf(Tree tree) =>
            AddShade(shades, IsNear(tree) ? near : far, tree.Foot + s_shadeWay * tree.Height * 0.5f, tree.Height * 0.31f, 0.06f);

        void AddSmallShade(Vector3 place, float radius) => AddShade(shades, small, place, radius, 0.015f);

        MeshBuilder SectorOf(Vector3 way) => sectors[(int)(Scalar.Repeat(MathF.Atan2(way.X, way.Z) / MathF.Tau, 1) * k_sectors) % k_sectors];
    }

    /// <summary>Makes half a dome in the colours that the camera shows outdoors.</summary>
    private static Mesh MakeSky()
    {
        const float radius = 94;
        const int steps = 8;
        var builder = new MeshBuilder();
        ReadOnlySpan<(float Up, string Colour)> rows =
            [(-4, "#F4F5EE"), (0, "#F4F5EE"), (3, "#E4EFF0"), (7, "#CBE7F3"), (10, "#BEE2F4"), (22, "#A9D5EF"), (35, "#87BFE8"), (60, "#75B5E3")];
        foreach ((float up, string colour) in rows)
        {
            builder.Colour = Colour.Hex(colour).ToBytes();
            for (int i = 0; i <= steps; i++)
            {
                Vector3 way = Rotation.FromEuler(-up, 180 + 180f * i / steps, 0).Rotate(Vector3.UnitZ);
                builder.AddVertex(way * radius, -way);
            }
        }
        for (int row = 0; row + 1 < rows.Length; row++)
            for (int i = 0; i < steps; i++)
            {
                int at = row * (steps + 1) + i, above = at + steps + 1;
                builder.AddQuad(at, above, above + 1, at + 1);
            }
        return builder.ToMesh("Sky");
    }

    /// <summary>The colour of a surface in the sun, which shines from one side, with ever more air before what is farther from the table.</summary>
    private static Colour32 Paint(Colour colour, Vector3 normal, Vector3 place)
    {
        Colour lit = colour * (0.84f + 0.28f * MathF.Max(Vector3.Dot(normal, s_toSun), 0) + 0.06f * normal.Y);
        return InAir(lit, place);
    }

    private static Colour32 InAir(Colour colour, Vector3 place) => Colour.Lerp(colour, s_air, AirBefore(place)).ToBytes();

    private static float AirBefore(Vector3 place) => 1 - MathF.Exp(-0.0125f * Vector3.Distance(place, s_middle));

    /// <summary>Adds a shade that lies on the ground, more above it where that is bent.</summary>
    /// <param name="farAbove">Metres above the ground there: the wider a shade, the more.</param>
    private static void AddShade(MeshBuilder builder, Mesh shade, Vector3 middle, float radius, float farAbove)
    {
        int first = builder.VertexCount;
        builder.Add(shade);
        builder.Transform(Matrix4x4.CreateScale(1.5f * radius, 1, radius) * Matrix4x4.CreateTranslation(middle), first);
        float above = Scalar.Lerp(0.005f, farAbove, (Vector3.Distance(middle, s_middle) - 8) / 6);
        foreach (ref Vector3 place in builder.Vertices[first..])
            place.Y = Hills.HeightAt(place) + above;
    }
}
