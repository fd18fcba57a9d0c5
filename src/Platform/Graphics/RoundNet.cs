namespace Platform.Graphics;

/// <summary>Even triangles around a ball. Each finer net keeps the corners of the one before and adds its own behind them.</summary>
public sealed class RoundNet
{
    /// <param name="steps">How often each triangle becomes four: with none there are 180.</param>
    public RoundNet(int steps)
    {
        const float golden = 1.618034f;
        var corners = new List<Vector3>();
        for (int axis = 0; axis < 3; axis++)
            for (int i = 0; i < 4; i++)
                corners.Add(Vector3.Normalize(Axes.From(axis, 0, (i & 1) * 2 - 1, ((i & 2) - 1) * golden)));
        Nets = new int[steps + 1][];
        Nets[0] = SplitInThirds(FindFaces(corners), corners);
        for (int step = 1; step <= steps; step++)
            Nets[step] = SplitInHalves(Nets[step - 1], corners);
        Corners = [.. corners];
    }

    /// <summary>One metre from the middle.</summary>
    public Vector3[] Corners { get; }

    /// <summary>Corners of triangles, the coarsest net first.</summary>
    public int[][] Nets { get; }

    /// <summary>The triangles between any three corners next to each other.</summary>
    private static int[] FindFaces(List<Vector3> corners)
    {
        var faces = new List<int>();
        for (int a = 0; a < corners.Count; a++)
            for (int b = a + 1; b < corners.Count; b++)
                for (int c = b + 1; c < corners.Count; c++)
                {
                    if (!AreNear(a, b) || !AreNear(b, c) || !AreNear(a, c))
                        continue;
                    bool isOutward = Vector3.Dot(Vector3.Cross(corners[b] - corners[a], corners[c] - corners[a]), corners[a]) > 0;
                    faces.AddRange(isOutward ? [a, b, c] : [a, c, b]);
                }
        return [.. faces];

        bool AreNear(int a, int b) => Vector3.Dot(corners[a], corners[b]) > 0.4f;
    }

    /// <summary>Splits each triangle into nine.</summary>
    private static int[] SplitInThirds(int[] net, List<Vector3> corners)
    {
        var between = new Edges(corners);
        var finer = new List<int>(net.Length * 9);
        for (int i = 0; i < net.Length; i += 3)
        {
            (int a, int b, int c) = (net[i], net[i + 1], net[i + 2]);
            (int ab, int ba, int bc) = (between[a, b, 2], between[b, a, 2], between[b, c, 2]);
            (int cb, int ca, int ac) = (between[c, b, 2], between[c, a, 2], between[a, c, 2]);
            int middle = corners.Count;
            corners.Add(Vector3.Normalize(corners[a] + corners[b] + corners[c]));
            finer.AddRange([a, ab, ac, b, bc, ba, c, ca, cb]);
            finer.AddRange([ab, ba, middle, ba, bc, middle, bc, cb, middle, cb, ca, middle, ca, ac, middle, ac, ab, middle]);
        }
        return [.. finer];
    }

    private static int[] SplitInHalves(int[] net, List<Vector3> corners)
    {
        var between = new Edges(corners);
        var finer = new List<int>(net.Length * 4);
        for (int i = 0; i < net.Length; i += 3)
        {
            (int a, int b, int c) = (net[i], net[i + 1], net[i + 2]);
            (int ab, int bc, int ca) = (between[a, b, 1], between[b, c, 1], between[c, a, 1]);
            finer.AddRange([a, ab, ca, ab, b, bc, ca, bc, c, ab, bc, ca]);
        }
        return [.. finer];
    }

    /// <summary>New corners on edges, which two triangles share.</summary>
    private readonly struct Edges(List<Vector3> corners)
    {
        private readonly Dictionary<(int, int), int> m_known = [];

        /// <param name="a">The corner to which the new one lies so many times nearer.</param>
        internal int this[int a, int b, int nearer]
        {
            get
            {
                (int, int) edge = nearer == 1 && a > b ? (b, a) : (a, b);
                if (!m_known.TryGetValue(edge, out int corner))
                {
                    m_known.Add(edge, corner = corners.Count);
                    corners.Add(Vector3.Normalize(nearer * corners[a] + corners[b]));
                }
                return corner;
            }
        }
    }
}
