namespace Platform.Graphics;

/// <summary>Even triangles around a ball. Each finer net keeps the corners of the one before and adds its own behind them.</summary>
public sealed class RoundNet
{
    /// <param name="steps">How often each triangle becomes four: with none there are 20.</param>
    public RoundNet(int steps)
    {
        const float golden = 1.618034f;
        var corners = new List<Vector3>();
        for (int axis = 0; axis < 3; axis++)
            for (int i = 0; i < 4; i++)
                corners.Add(Vector3.Normalize(Axes.From(axis, 0, (i & 1) * 2 - 1, ((i & 2) - 1) * golden)));
        Nets = new int[steps + 1][];
        Nets[0] = FindFaces(corners);
        for (int step = 1; step <= steps; step++)
            Nets[step] = Refine(Nets[step - 1], corners);
        Corners = [.. corners];
    }

    /// <summary>One metre from the middle.</summary>
    public Vector3[] Corners { get; }

    /// <summary>Corners of triangles, the coarsest net first.</summary>
    public int[][] Nets { get; }

    /// <summary>Any three corners next to each other.</summary>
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

    private static int[] Refine(int[] net, List<Vector3> corners)
    {
        var middles = new Dictionary<(int, int), int>();
        var finer = new List<int>(net.Length * 4);
        for (int i = 0; i < net.Length; i += 3)
        {
            (int a, int b, int c) = (net[i], net[i + 1], net[i + 2]);
            (int ab, int bc, int ca) = (Between(a, b), Between(b, c), Between(c, a));
            finer.AddRange([a, ab, ca, ab, b, bc, ca, bc, c, ab, bc, ca]);
        }
        return [.. finer];

        int Between(int a, int b)
        {
            (int, int) edge = a < b ? (a, b) : (b, a);
            if (!middles.TryGetValue(edge, out int middle))
            {
                middles.Add(edge, middle = corners.Count);
                corners.Add(Vector3.Normalize(corners[a] + corners[b]));
            }
            return middle;
        }
    }
}
