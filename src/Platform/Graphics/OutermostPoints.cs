namespace Platform.Graphics;

/// <summary>Finds those few of many points that tell how large the whole looks from anywhere.</summary>
internal static class OutermostPoints
{
    /// <summary>Of more points only every second one is looked at, or every third: they lie so close that none stands out alone.</summary>
    private const int k_many = 50_000;

    private static readonly Vector3[] s_directions = new RoundNet(0).Corners;

    internal static Vector3[] Among(Vector3[] points, Bounds bounds)
    {
        if (points.Length <= s_directions.Length)
            return points;
        // As if it were equally long in all directions: else the tips of a long thing would hide how wide that is.
        Vector3 stretch = Vector3.One / Vector3.Max(bounds.Extents, new Vector3(bounds.Extents.LargestComponent() * 1e-3f + float.Epsilon));
        var outermost = new Vector3[s_directions.Length];
        var reaches = new float[s_directions.Length];
        Array.Fill(reaches, float.NegativeInfinity);
        for (int i = 0; i < points.Length; i += 1 + points.Length / k_many)
        {
            Vector3 place = (points[i] - bounds.Center) * stretch;
            for (int d = 0; d < s_directions.Length; d++)
                if (Vector3.Dot(place, s_directions[d]) is var reach && reach > reaches[d])
                    (reaches[d], outermost[d]) = (reach, points[i]);
        }
        return [.. outermost.Distinct()];
    }
}
