using Clipper2Lib;

namespace Platform.Maths;

/// <summary>Closed outlines in a plane. Holes run the other way round than the outlines they lie in.</summary>
public static class Outlines
{
    private const double k_unitsPerMetre = 1e7;

    /// <summary>The corners of triangles that fill the outlines, clockwise, as places in all points one after another.</summary>
    public static int[] Triangulate(params ReadOnlySpan<Vector2[]> outlines)
    {
        var paths = new Paths64();
        var indexOf = new Dictionary<Point64, int>();
        int count = 0;
        foreach (Vector2[] outline in outlines)
        {
            var path = new Path64(outline.Length);
            foreach (Vector2 point in outline)
            {
                Point64 p = ToUnits(point);
                indexOf.TryAdd(p, count++);
                path.Add(p);
            }
            paths.Add(path);
        }
        if (Clipper.Area(paths) < 0)
            paths.ForEach(path => path.Reverse());
        return Triangulate(paths) is { } triangles ? [.. triangles.SelectMany(Clockwise).Select(p => indexOf[p])] : [];
    }

    /// <summary>
    /// Takes a margin off all around an outline that runs counter-clockwise, then rounds the corners that point outwards.
    /// Empty if nothing is left.
    /// </summary>
    public static Vector2[] Shrink(Vector2[] outline, float margin, float cornerRadius)
    {
        var paths = new Paths64 { new Path64(outline.Select(ToUnits)) };
        paths = Clipper.InflatePaths(paths, -(margin + cornerRadius) * k_unitsPerMetre, JoinType.Miter, EndType.Polygon);
        paths = Clipper.InflatePaths(paths, cornerRadius * k_unitsPerMetre, JoinType.Round, EndType.Polygon, 2, 0.00002 * k_unitsPerMetre);
        paths = Clipper.SimplifyPaths(paths, 0.00001 * k_unitsPerMetre);
        return FirstOf(paths);
    }

    internal static IEnumerable<Point64> Clockwise(Path64 triangle) => Clipper.Area(triangle) < 0 ? triangle : Enumerable.Reverse(triangle);

    /// <summary>
    /// Triangles that fill the outlines, or null. The triangulation may fill holes and still report success. The area tells; turned a little, the same outline
    /// succeeds.
    /// </summary>
    internal static Paths64? Triangulate(Paths64 outlines)
    {
        double area = Clipper.Area(outlines);
        foreach (double angle in (ReadOnlySpan<double>)[0, 0.731, 1.9, 0.21])
        {
            // Enlarged, so that rounding after the turn keeps all points apart.
            double cos = 64 * Math.Cos(angle), sin = 64 * Math.Sin(angle);
            var originals = new Dictionary<Point64, Point64>();
            var turned = new Paths64(outlines.Count);
            foreach (Path64 path in outlines)
            {
                var copy = new Path64(path.Count);
                foreach (Point64 p in path)
                {
                    var q = new Point64(Math.Round(p.X * cos - p.Y * sin), Math.Round(p.X * sin + p.Y * cos));
                    originals[q] = p;
                    copy.Add(q);
                }
                turned.Add(copy);
            }
            if (Clipper.Triangulate(turned, out Paths64 triangles, true) != TriangulateResult.success)
                continue;
            foreach (Path64 triangle in triangles)
                for (int i = 0; i < triangle.Count; i++)
                    triangle[i] = originals[triangle[i]];
            if (Math.Abs(triangles.Sum(triangle => Math.Abs(Clipper.Area(triangle))) - area) <= 1e-6 * area)
                return triangles;
        }
        return null;
    }

    private static Vector2[] FirstOf(Paths64 paths) =>
        paths.Count == 0 ? [] : [.. paths[0].Select(p => new Vector2((float)(p.X / k_unitsPerMetre), (float)(p.Y / k_unitsPerMetre)))];

    private static Point64 ToUnits(Vector2 p) => new(Math.Round(p.X * k_unitsPerMetre), Math.Round(p.Y * k_unitsPerMetre));
}
