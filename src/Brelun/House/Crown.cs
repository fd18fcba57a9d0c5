namespace Brelun.House;

/// <summary>Leaves around a middle: in clumps, and these in smaller ones. It is round from everywhere, also from above.</summary>
internal sealed class Crown
{
    /// <summary>Numbers of the coarsest net that still looks like leaves, and of the finest.</summary>
    internal const int k_coarsest = 0, k_finest = 2;

    private static readonly RoundNet s_net = new(k_finest);

    /// <param name="halfAxes">Of the egg that it fills, with a height of one metre for the whole tree.</param>
    /// <param name="clumps">How many of them there are.</param>
    /// <param name="depth">Of the hollows between them, as a share.</param>
    internal Crown(Vector3 halfAxes, int clumps, float depth)
    {
        const float leaves = 0.05f;
        var random = new Random(clumps);
        Vector3[] large = Scatter(clumps, random), small = Scatter(clumps * 9, random);
        Places = new Vector3[s_net.Corners.Length];
        Openness = new float[Places.Length];
        for (int i = 0; i < Places.Length; i++)
        {
            Vector3 way = s_net.Corners[i];
            float clump = Rise(way, large), leaf = Rise(way, small);
            Openness[i] = 0.6f * clump + 0.4f * leaf;
            Places[i] = halfAxes * way * (1 - depth * (1 - clump) - leaves * (1 - leaf));
        }
        Normals = new Mesh { Vertices = Places, SubMeshes = [s_net.Nets[k_finest]] }.ComputeNormals();
        Size = halfAxes;
    }

    internal Vector3 Size { get; }
    internal Vector3[] Places { get; }
    internal Vector3[] Normals { get; }

    /// <summary>How much light comes to each place: from 0 in the hollows to 1 where it comes from everywhere.</summary>
    internal float[] Openness { get; }

    /// <summary>
    /// The coarser nets, each with how far it strays from the finest, for a crown of one metre to each side. That is
    /// less than a clump's height: a few bent ones aren't missed.
    /// </summary>
    internal static IEnumerable<(int[] Triangles, float Error)> CoarserNets
    {
        get
        {
            for (int step = k_finest - 1; step >= k_coarsest; step--)
                yield return (NetOf(step), 0.0017f * MathF.Pow(3.3f, k_finest - step));
        }
    }

    internal static int[] NetOf(int step) => s_net.Nets[step];

    /// <summary>How many corners, counted from the first, a net uses.</summary>
    internal static int CornersOf(int step) => 2 + NetOf(step).Length / 6;

    /// <summary>Directions spread evenly around a middle, but for a little chance.</summary>
    private static Vector3[] Scatter(int count, Random random)
    {
        const float golden = 2.399963f;
        var ways = new Vector3[count];
        float jitter = 1.1f / MathF.Sqrt(count);
        for (int i = 0; i < count; i++)
        {
            float up = 1 - (2 * i + 1f) / count, reach = MathF.Sqrt(1 - up * up);
            (float sine, float cosine) = MathF.SinCos(i * golden);
            ways[i] = Vector3.Normalize(new Vector3(sine * reach, up, cosine * reach) + jitter * new Vector3(Spread(), Spread(), Spread()));
        }
        return ways;

        float Spread() => random.NextSingle() - 0.5f;
    }

    /// <summary>How high the nearest clump is in a direction: 1 in its middle, about 0 where it meets others.</summary>
    private static float Rise(Vector3 way, Vector3[] clumps)
    {
        float nearest = -1, next = -1;
        foreach (Vector3 clump in clumps)
        {
            float near = Vector3.Dot(way, clump);
            if (near > nearest)
                (nearest, next) = (near, nearest);
            else if (near > next)
                next = near;
        }
        // A clump has the n-th part of the ball, whose cap is that high.
        float cap = 2.6f / clumps.Length, soft = 0.3f * cap, meeting = MathF.Max(soft - (nearest - next), 0);
        return Scalar.Clamp01(1 - (1 - nearest - meeting * meeting / (4 * soft)) / cap);
    }
}
