/*
 * Extrude takes a glyph's outline through a chain of steps: curves become straight lines,
 * overlapping parts are united, a plate is grown, spare points are dropped, and the rest is cut
 * into triangles. Build then makes the flat face from the triangles and the walls from the outline
 * they were cut from. Up to that point the work is done in whole numbers, 65536 to the em, so that
 * equal points are exactly equal; ToEm converts them at the end.
 */
using Clipper2Lib;
using SkiaSharp;

namespace Platform.Text;

/// <summary>Turns the outline of a letter into triangles and walls.</summary>
internal static class GlyphExtruder
{
    private const double k_unitsPerEm = 65536;
    private const int k_mostSegments = 6;

    /// <summary>How far a plate reaches beyond its letter, in em.</summary>
    private const double k_plateMargin = 0.085;

    /// <summary>Edges that meet at a smaller angle than this cosine get a common, smooth normal.</summary>
    private const float k_smoothFrom = 0.7f;

    internal static GlyphShape Extrude(SKPath? path, int fontUnitsPerEm, GlyphDetail detail)
    {
        // A glyph without an outline, such as a space, is no error and shares the one empty shape.
        if (path is null || path.IsEmpty)
            return GlyphShape.s_empty;
        // In em: Fine allows 0.004, about 262 units, the other two 0.01, about 655.
        double tolerance = detail == GlyphDetail.Fine ? 0.004 : 0.01;
        Paths64 outline = Unite(GlyphOutline.Flatten(path, k_unitsPerEm / fontUnitsPerEm, tolerance * k_unitsPerEm, k_mostSegments));
        if (detail == GlyphDetail.Plate)
            outline = Grow(outline);
        Paths64 simple = Clipper.SimplifyPaths(outline, tolerance * k_unitsPerEm);
        // Dropping points can make edges cross, so if this outline can't be triangulated, the
        // exact one is tried. Build must get the same outline as the triangles came from, or walls
        // and face would not meet.
        if (Outlines.Triangulate(simple) is { } triangles)
            return Build(simple, triangles);
        return Outlines.Triangulate(outline) is { } exact ? Build(outline, exact) : GlyphShape.s_empty;
    }

    /// <summary>Makes one outline of the overlapping parts as which many glyphs are drawn.</summary>
    private static Paths64 Unite(Paths64 outline)
    {
        // Collinear points must go here: the triangles leave them out, and face and walls have to meet in the same points.
        var clipper = new Clipper64 { PreserveCollinear = false };
        clipper.AddSubject(outline);
        var united = new Paths64();
        // With NonZero, a spot covered twice in the same direction stays filled, while a hole,
        // wound against its surroundings, adds up to zero and stays open.
        clipper.Execute(ClipType.Union, FillRule.NonZero, united);
        return united;
    }

    /// <summary>
    /// Needs an outline from Unite, where outer paths are positive and holes negative: keeping the
    /// positive ones fills the holes, so an "o" becomes a disc.
    /// </summary>
    private static Paths64 Grow(Paths64 outline)
    {
        Paths64 filled = [.. outline.Where(Clipper.IsPositive)];
        return Unite(Clipper.InflatePaths(filled, k_plateMargin * k_unitsPerEm, JoinType.Round, EndType.Polygon, 2, 0.01 * k_unitsPerEm));
    }

    private static GlyphShape Build(Paths64 outline, Paths64 triangles)
    {
        // Corners at the same point share one entry: a square of two triangles gives four points
        // and six indices.
        var indexOf = new Dictionary<Point64, int>();
        var facePoints = new List<Vector2>();
        var faceIndices = new List<int>(triangles.Count * 3);
        foreach (Point64 p in triangles.SelectMany(Outlines.Clockwise))
        {
            if (!indexOf.TryGetValue(p, out int index))
            {
                indexOf[p] = index = facePoints.Count;
                facePoints.Add(ToEm(p));
            }
            faceIndices.Add(index);
        }
        var walls = new WallBuilder();
        foreach (Path64 path in outline)
            walls.Add(path);
        Bounds box = Bounds.FromPoints(facePoints.Select(p => new Vector3(p, 0)).ToArray());
        return new GlyphShape
        {
            FacePoints = [.. facePoints],
            FaceIndices = [.. faceIndices],
            WallPoints = [.. walls.Points],
            WallNormals = [.. walls.Normals],
            WallEdges = [.. walls.Edges],
            Min = new Vector2(box.Min.X, box.Min.Y),
            Max = new Vector2(box.Max.X, box.Max.Y),
        };
    }

    private static Vector2 ToEm(Point64 p) => new((float)(p.X / k_unitsPerEm), (float)(p.Y / k_unitsPerEm));

    private sealed class WallBuilder
    {
        internal List<Vector2> Points { get; } = [];
        internal List<Vector2> Normals { get; } = [];
        internal List<int> Edges { get; } = [];

        /// <summary>
        /// Each corner gets one point if it is smooth, with the mean normal, or two at the same
        /// place if it is sharp. Here end closes the edge that arrives and next begins the one that
        /// leaves. A square as first path gives points 0 to 7 and the edges 1-2, 3-4, 5-6 and 7-0.
        /// </summary>
        internal void Add(Path64 path)
        {
            int count = path.Count, start = -1;
            int last = -1;
            for (int i = 0; i < count; i++)
            {
                Vector2 before = NormalOf(path, i - 1), after = NormalOf(path, i);
                bool isSmooth = Vector2.Dot(before, after) > k_smoothFrom;
                int end = AddPoint(path[i], isSmooth ? Vector2.Normalize(before + after) : before);
                int next = isSmooth ? end : AddPoint(path[i], after);
                // The edge arriving at the first corner starts at the last one, which has no point
                // yet, so it is added after the loop.
                if (i == 0)
                    start = end;
                else
                    Edges.AddRange([last, end]);
                last = next;
            }
            Edges.AddRange([last, start]);
        }

        private int AddPoint(Point64 p, Vector2 normal)
        {
            Points.Add(ToEm(p));
            Normals.Add(normal);
            return Points.Count - 1;
        }

        /// <summary>Direction away from the edge that leaves this point.</summary>
        private static Vector2 NormalOf(Path64 path, int i)
        {
            // The index may be -1, which means the edge from the last point to the first. The
            // normal points to the right: an edge along +x gives (0, -1). That is outward for
            // outer paths, which run counterclockwise, and into the opening for holes.
            Point64 a = path[(i + path.Count) % path.Count], b = path[(i + 1) % path.Count];
            return Vector2.Normalize(new Vector2(b.Y - a.Y, a.X - b.X));
        }
    }
}
