/*
 * Walks through a Skia path and gives one closed polygon for each contour, scaled and rounded to
 * whole numbers. Quadratic curves are first rewritten as cubic ones, so a single routine splits
 * both. The number of pieces follows from how strongly a curve bends, up to a given limit.
 */
using Clipper2Lib;
using SkiaSharp;

namespace Platform.Text;

/// <summary>Makes straight pieces of a font's curves.</summary>
internal static class GlyphOutline
{
    /// <summary>Turns an outline into straight lines. Fonts have y down; the answer has it up.</summary>
    internal static Paths64 Flatten(SKPath path, double scale, double tolerance, int mostSegments)
    {
        var result = new Paths64();
        var current = new Path64();
        var points = new SKPoint[4];
        using SKPath.Iterator iterator = path.CreateIterator(true);
        for (SKPathVerb verb; (verb = iterator.Next(points)) != SKPathVerb.Done;)
            switch (verb)
            {
                case SKPathVerb.Move:
                    current = [At(points[0])];
                    // Added while it has only its first point: the result holds the same list that
                    // the later verbs extend.
                    result.Add(current);
                    break;
                case SKPathVerb.Line:
                    current.Add(At(points[1]));
                    break;
                case SKPathVerb.Quad:
                    // The same curve as a cubic: its inner points lie two thirds of the way from
                    // each end to the control point.
                    Curve(points[0], Mix(points[0], points[1], 2f / 3), Mix(points[2], points[1], 2f / 3), points[2]);
                    break;
                case SKPathVerb.Cubic:
                    Curve(points[0], points[1], points[2], points[3]);
                    break;
            }
        return result;

        Point64 At(SKPoint p) => new(Math.Round(p.X * scale), Math.Round(-p.Y * scale));

        void Curve(SKPoint a, SKPoint b, SKPoint c, SKPoint d)
        {
            // The second differences bound how far the curve strays from its chords.
            double bend = Math.Max(Bend(a, b, c), Bend(b, c, d)) * scale;
            // A chord strays by at most 0.75 * bend / count². With a bend of 3000 and a tolerance
            // of 262 that gives 2.93, so 3 pieces. A straight curve gives 0 and is raised to 1; at
            // mostSegments the tolerance may be exceeded.
            int count = (int)Math.Clamp(Math.Ceiling(Math.Sqrt(bend * 0.75 / tolerance)), 1, mostSegments);
            // Starts at 1, since the point at t = 0 is already there from the verb before.
            for (int i = 1; i <= count; i++)
            {
                float t = (float)i / count;
                SKPoint ab = Mix(a, b, t), bc = Mix(b, c, t), cd = Mix(c, d, t);
                current.Add(At(Mix(Mix(ab, bc, t), Mix(bc, cd, t), t)));
            }
        }
    }

    private static double Bend(SKPoint a, SKPoint b, SKPoint c) => Math.Sqrt(Math.Pow(a.X - 2 * b.X + c.X, 2) + Math.Pow(a.Y - 2 * b.Y + c.Y, 2));

    private static SKPoint Mix(SKPoint a, SKPoint b, float t) => new(a.X + (b.X - a.X) * t, a.Y + (b.Y - a.Y) * t);
}
