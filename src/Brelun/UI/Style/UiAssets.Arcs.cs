/*
 * Builds and caches flat ring sections: ArcOf looks up the exact radii and percentage, and MakeArc
 * builds a mesh only on a miss.
 */
namespace Brelun.UI;

public sealed partial class UiAssets
{
    private readonly Dictionary<(float, float, int), Mesh> m_arcs = [];

    /// <summary>Makes so many hundredths of a flat ring, from the top clockwise.</summary>
    public Mesh ArcOf(float inner, float outer, int percent)
    {
        if (!m_arcs.TryGetValue((inner, outer, percent), out Mesh? mesh))
            m_arcs[(inner, outer, percent)] = mesh = MakeArc(inner, outer, percent);
        return mesh;
    }

    private static Mesh MakeArc(float inner, float outer, int percent)
    {
        var points = new Vector3[2 * (percent + 1)];
        var triangles = new List<int>(6 * percent);
        // Runs to percent inclusive, since n sections need n + 1 pairs of points: 25 gives 26
        // pairs, the last at a quarter turn, and 0 gives one pair without triangles.
        for (int i = 0; i <= percent; i++)
        {
            (float sin, float cos) = MathF.SinCos(i * MathF.Tau / 100);
            points[2 * i] = new Vector3(sin * inner, cos * inner, 0);
            points[2 * i + 1] = new Vector3(sin * outer, cos * outer, 0);
            // The last pair has no next one to join.
            if (i < percent)
                triangles.AddRange([2 * i, 2 * i + 1, 2 * i + 3, 2 * i, 2 * i + 3, 2 * i + 2]);
        }
        return new Mesh("Arc")
        {
            Vertices = points,
            Normals = [.. points.Select(_ => -Vector3.UnitZ)],
            Colours = [.. points.Select(_ => Colour32.White)],
            SubMeshes = [[.. triangles]],
        };
    }
}
