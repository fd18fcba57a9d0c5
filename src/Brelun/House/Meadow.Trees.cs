namespace Brelun.House;

/// <summary>
/// Trees and bushes. One flies closely past those near the table, so each is a thing of its own that is drawn as finely as
/// it looks large. Groves farther out belong to the land.
/// </summary>
internal static partial class Meadow
{
    private const int k_trees = 34, k_bushes = 7, k_groves = 22;

    /// <summary>
    /// Metres from the table's middle up to which trees are near, and from which on groves stand. No walls of a scene
    /// reach as far as the second.
    /// </summary>
    private const float k_near = 15, k_grovesFrom = 23;

    private static readonly Colour s_trunk = Colour.Hex("#A06E4E"), s_sunlight = Colour.Hex("#FFF2B8"), s_shadow = Colour.Hex("#4F7C86");

    private static readonly Crown s_round = new(new(0.32f, 0.29f, 0.32f), 15, 0.22f), s_tall = new(new(0.19f, 0.37f, 0.19f), 22, 0.15f),
        s_broad = new(new(0.39f, 0.27f, 0.37f), 17, 0.25f), s_egg = new(new(0.27f, 0.32f, 0.27f), 18, 0.19f), s_bush = new(new(0.72f, 0.52f, 0.66f), 13, 0.24f);

    private static readonly (string Colour, Crown Crown)[] s_kinds =
    [
        ("#97C37E", s_round), ("#7FB58B", s_tall), ("#A8CC84", s_egg), ("#EBB870", s_egg), ("#97C37E", s_broad), ("#86B98C", s_round), ("#EBA798", s_broad),
    ];

    private static readonly (string Colour, Crown Crown)[] s_bushes = [("#8FBF7C", s_bush), ("#A8CC84", s_bush), ("#9AC58A", s_bush)];

    private static readonly Lazy<List<Tree>> s_trees = new(PlantTrees);

    /// <summary>All single trees and bushes, the same on every machine.</summary>
    internal static IReadOnlyList<Tree> Trees => s_trees.Value;

    /// <param name="Turn">In degrees.</param>
    internal readonly record struct Tree(Vector3 Foot, float Height, Crown Crown, Colour Colour, float Turn)
    {
        internal Vector3 Middle => Foot + Vector3.UnitY * (Height * (1 - Crown.Size.Y));

        /// <summary>Boxes for whoever flies or drives against it.</summary>
        internal (Vector3 Size, Vector3 Center)[] Solids =>
            [(new Vector3(0.07f, 0.5f, 0.07f) * Height, Foot + Vector3.UnitY * 0.25f * Height), (1.5f * Height * Crown.Size, Middle)];
    }

    /// <summary>Whether one flies closely past it: few scenes have walls that stand farther out.</summary>
    private static bool IsNear(Tree tree) => Vector3.Distance(tree.Foot, s_middle) < k_near;

    private static Tree Plant(Vector3 foot, float height, (string Colour, Crown Crown) kind, float turn) =>
        new(foot with { Y = Hills.HeightAt(foot) }, height, kind.Crown, Colour.Hex(kind.Colour), turn);

    private static List<Tree> PlantTrees()
    {
        // What the first view shows is composed.
        List<Tree> trees =
        [
            Plant(new Vector3(-3, 0, 6.2f), 1.7f, s_kinds[0], 0), Plant(new Vector3(-9.5f, 0, 12.6f), 1.5f, s_kinds[1], 137),
            Plant(new Vector3(0.2f, 0, 14.5f), 1.7f, s_kinds[2], 274), Plant(new Vector3(1.5f, 0, 8.1f), 1.55f, s_kinds[3], 51),
        ];
        var random = new Random(5);
        Scatter(trees, k_trees, s_kinds, (1.2f, 2.3f), 2.2f, random);
        Scatter(trees, k_bushes, s_bushes, (0.35f, 0.6f), 0.9f, random);
        return trees;
    }

    /// <param name="apart">Metres to the next tree.</param>
    private static void Scatter(List<Tree> trees, int count, (string, Crown)[] kinds, (float Least, float Most) heights, float apart, Random random)
    {
        for (int until = trees.Count + count; trees.Count < until;)
        {
            float distance = 5 + 17 * MathF.Pow(random.NextSingle(), 1.2f), angle = random.NextSingle() * MathF.Tau;
            Vector3 foot = s_middle + new Vector3(MathF.Sin(angle), 0, MathF.Cos(angle)) * distance;
            bool isFree = Vector3.Distance(foot, s_pond) > 3.2f && Vector3.Distance(foot, s_mill) > 8 && DistanceToPath(foot) > 1.1f
                && trees.TrueForAll(tree => Vector3.Distance(tree.Foot with { Y = 0 }, foot) > apart);
            if (isFree && (MathF.Cos(angle) < 0.6f || distance > 16))
                trees.Add(Plant(foot, Scalar.Lerp(heights.Least, heights.Most, random.NextSingle()), kinds[trees.Count % kinds.Length], 137 * trees.Count));
        }
    }

    /// <summary>Makes a tree whose foot is at the origin.</summary>
    private static Mesh MakeTree(Tree tree)
    {
        var builder = new MeshBuilder();
        AddCrown(builder, tree, Crown.k_finest, tree.Foot);
        int leaves = builder.TriangleCount * 3;
        AddTrunk(builder, tree, isFine: true, tree.Foot);
        Mesh mesh = builder.ToMesh("Tree");
        int[] trunk = mesh.SubMeshes[0][leaves..];
        mesh.Coarser = [.. Crown.CoarserNets.Select(net => new CoarseShape([[.. net.Triangles, .. trunk]], net.Error * tree.Height * tree.Crown.Size.X))];
        return mesh;
    }

    /// <summary>Makes the trees that are seen through the windows, all in one: nobody comes near them.</summary>
    private static Mesh MakeTreesBehindWindows()
    {
        const float near = 8;
        var builder = new MeshBuilder();
        foreach (Tree tree in Trees)
            if (tree.Foot.X < 0 && IsNear(tree))
                AddTree(builder, tree, tree.Foot.Length() < near ? Crown.k_finest - 1 : Crown.k_coarsest);
        return builder.ToMesh("Trees");
    }

    /// <summary>Adds grass around the trunks that one sees from near by, and a shade in which they end.</summary>
    private static void AddGrassAtTrunks(Func<Vector3, MeshBuilder> sectorOf, Action<Vector3, float> addShade)
    {
        const int tufts = 7;
        var random = new Random(9);
        foreach (Tree tree in Trees.Where(IsNear))
        {
            addShade(tree.Foot, 0.12f * tree.Height);
            for (int i = 0; i < tufts; i++)
            {
                Vector3 aside = Rotation.FromEuler(0, 360f * (i + 0.6f * random.NextSingle()) / tufts, 0).Rotate(Vector3.UnitZ);
                AddTuft(sectorOf(tree.Foot), tree.Foot + 0.066f * tree.Height * aside, random, addShade);
            }
        }
    }

    /// <summary>Adds small woods up to the far hills.</summary>
    private static void AddGroves(Func<Vector3, MeshBuilder> sectorOf, Action<Tree> addShade)
    {
        const float to = 66, shadesTo = 29;
        var random = new Random(12);
        for (int i = 0; i < k_groves; i++)
        {
            float angle = i * 2.399963f + 0.5f * random.NextSingle(), distance = Scalar.Lerp(k_grovesFrom, to, MathF.Pow((i + 0.5f) / k_groves, 1.3f));
            Vector3 middle = s_middle + new Vector3(MathF.Sin(angle), 0, MathF.Cos(angle)) * distance;
            int count = random.Next(2, 5);
            for (int k = 0; k < count; k++)
            {
                (float sine, float cosine) = MathF.SinCos(k * 2.4f + i);
                Vector3 foot = middle + new Vector3(sine, 0, cosine) * (0.9f * MathF.Sqrt(k));
                if (Vector3.Distance(foot, s_mill) < 6 || DistanceToPath(foot) < 2)
                    continue;
                Tree tree = Plant(foot, 1.6f + random.NextSingle(), s_kinds[random.Next(3) == 0 ? random.Next(s_kinds.Length) : i % 3], 137 * k);
                // From afar long trunks look like pins.
                tree = tree with { Foot = tree.Foot - Vector3.UnitY * (0.15f * tree.Height) };
                AddTree(sectorOf(foot), tree, Crown.k_coarsest);
                if (distance < shadesTo)
                    addShade(tree);
            }
        }
    }

    private static void AddTree(MeshBuilder builder, Tree tree, int step)
    {
        AddCrown(builder, tree, step);
        AddTrunk(builder, tree, isFine: step > Crown.k_coarsest);
    }

    /// <summary>Adds the leaves of a tree: warm where the sun falls, cool below and in the hollows.</summary>
    /// <param name="from">What the mesh counts places from.</param>
    private static void AddCrown(MeshBuilder builder, Tree tree, int step, Vector3 from = default)
    {
        Colour leaf = tree.Colour, deep = new(leaf.R * leaf.R, leaf.G * leaf.G, leaf.B * leaf.B);
        float air = AirBefore(tree.Foot);
        Colour dark = Colour.Lerp(Colour.Lerp(Colour.Lerp(leaf, deep, 0.5f) * 0.86f, s_shadow, 0.12f), s_air, air);
        Colour bright = Colour.Lerp(Colour.Lerp(leaf * 1.06f, s_sunlight, 0.24f), s_air, air);
        Quaternion turn = Rotation.FromEuler(0, tree.Turn, 0);
        Crown crown = tree.Crown;
        Vector3 middle = tree.Middle - from;
        int first = builder.VertexCount, count = Crown.CornersOf(step);
        for (int i = 0; i < count; i++)
        {
            Vector3 normal = turn.Rotate(crown.Normals[i]), place = turn.Rotate(crown.Places[i]);
            float sun = 0.5f + 0.5f * Vector3.Dot(normal, s_toSun), up = 0.5f + 0.5f * place.Y / crown.Size.Y;
            float light = 0.48f * sun + 0.36f * crown.Openness[i] + 0.16f * up;
            builder.Colour = Colour.Lerp(dark, bright, Scalar.Ease(Scalar.InverseLerp(0.2f, 0.95f, light))).ToBytes();
            builder.AddVertex(middle + place * tree.Height, normal);
        }
        builder.AddTriangles(Crown.NetOf(step), first);
    }

    /// <summary>Adds the trunk of a tree: broader at its foot, where moss grows, and shaded by the leaves.</summary>
    private static void AddTrunk(MeshBuilder builder, Tree tree, bool isFine, Vector3 from = default)
    {
        int first = builder.VertexCount;
        ReadOnlySpan<Vector2> outline = [new(0.06f, -0.05f), new(0.043f, 0.02f), new(0.034f, 0.09f), new(0.029f, 0.3f), new(0.031f, 0.55f)];
        Solids.AddLathe(builder, isFine ? outline : [outline[0], outline[^1]], default, Quaternion.Identity, isFine ? 12 : 4);
        for (int i = first; i < builder.VertexCount; i++)
        {
            float shaded = Scalar.InverseLerp(0.15f, 0.45f, builder.Vertices[i].Y);
            float mossy = isFine ? Scalar.InverseLerp(0.07f, -0.03f, builder.Vertices[i].Y) : 0;
            builder.Colours[i] = Paint(Colour.Lerp(s_trunk * (1.02f - 0.3f * shaded), s_stem * 0.6f, mossy), builder.Normals[i], tree.Foot);
        }
        builder.Transform(Matrix4x4.CreateScale(tree.Height) * Matrix4x4.CreateTranslation(tree.Foot - from), first);
    }
}
