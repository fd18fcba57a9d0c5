namespace Platform.Graphics;

/// <summary>Long soft forms through a few rows of numbers.</summary>
public static class Limbs
{

    /// <summary>
    /// A tube through points with their radii sideways (along x as far as the way allows) and across.
    /// </summary>
    public static void AddTube(MeshBuilder builder, IReadOnlyList<(Vector3 Point, Vector2 Radii)> rows, bool roundEnds = true)
    {
        // Between two points it is straight.
        List<(Vector3 Point, Vector2 Radii)> path = Loft.Smooth(rows, rows.Count > 2 ? 3 : 1,
            (a, b, t) => (Vector3.Lerp(a.Point, b.Point, t), Vector2.Lerp(a.Radii, b.Radii, t)));
        int sides = Solids.Corners(rows.Max(row => MathF.Max(row.Radii.X, row.Radii.Y)));
        var rings = new List<Vector3[]>();
        Vector3 across = default;
        for (int i = 0; i < path.Count; i++)
        {
            (Vector3 point, Vector2 radii) = path[i];
            Vector3 way = Way(path, i);
            // Carried along the way, so that the tube doesn't twist.
            across = (i == 0 ? Vector3.Cross(way, MathF.Abs(way.X) < 0.95f ? Vector3.UnitX : Vector3.UnitZ) : across).ProjectOnPlane(way).NormalisedOrZero();
            Vector3 side = Vector3.Cross(across, way);
            if (roundEnds && i == 0)
                AddCap(rings, sides, point, -way, side, across, radii, isStart: true);
            rings.Add(Ellipse(sides, point, side * radii.X, across * radii.Y));
            if (roundEnds && i == path.Count - 1)
                AddCap(rings, sides, point, way, side, across, radii, isStart: false);
        }
        if (!roundEnds)
        {
            Loft.Add(builder, rings);
            return;
        }
        Loft.Add(builder, rings, Tip(path[0], -Way(path, 0)), Tip(path[^1], Way(path, path.Count - 1)));
    }

    /// <summary>
    /// Smooth along z through rows of place (z, y) and size (width, height), each a superellipse: 2 is an ellipse, 4.5 a
    /// rounded box.
    /// </summary>
    public static void AddHull(MeshBuilder builder, float exponent, IReadOnlyList<Vector4> rows)
    {
        int sides = Solids.Corners(rows.Max(row => MathF.Max(row.Z, row.W)) / 2);
        List<Vector4> path = Loft.Smooth(rows, 2, Vector4.Lerp);
        var rings = new List<Vector3[]>();
        foreach (Vector4 row in (IEnumerable<Vector4>)[End(path[0], path[1]), .. path, End(path[^1], path[^2])])
            rings.Add(Solids.Ring(sides, around => new Vector3(
                Bulge(around.X) * row.Z / 2, row.Y + Bulge(around.Y) * row.W / 2, row.X)));
        Loft.Add(builder, rings, new Vector3(0, rows[0].Y, rings[0][0].Z), new Vector3(0, rows[^1].Y, rings[^1][0].Z));

        float Bulge(float x) => MathF.CopySign(MathF.Pow(MathF.Abs(x), 2 / exponent), x);

        // A narrower last row, so that the ends are soft.
        static Vector4 End(Vector4 row, Vector4 inner)
        {
            float out_ = MathF.Min(row.Z, row.W) * 0.12f * MathF.Sign(row.X - inner.X);
            return row with { X = row.X + out_, Z = row.Z * 0.78f, W = row.W * 0.78f };
        }
    }

    private static void AddCap(List<Vector3[]> rings, int sides, Vector3 point, Vector3 outward, Vector3 side, Vector3 across, Vector2 radii, bool isStart)
    {
        float reach = MathF.Min(radii.X, radii.Y);
        float[] angles = isStart ? [60, 30] : [30, 60];
        foreach (float angle in angles)
        {
            (float sin, float cos) = MathF.SinCos(angle * Scalar.k_degToRad);
            rings.Add(Ellipse(sides, point + outward * (reach * sin), side * (radii.X * cos), across * (radii.Y * cos)));
        }
    }

    private static Vector3 Tip((Vector3 Point, Vector2 Radii) end, Vector3 outward) => end.Point + outward * MathF.Min(end.Radii.X, end.Radii.Y);

    private static Vector3[] Ellipse(int sides, Vector3 center, Vector3 side, Vector3 across) =>
        Solids.Ring(sides, around => center + side * around.X + across * around.Y);

    private static Vector3 Way(List<(Vector3 Point, Vector2 Radii)> path, int i) =>
        (path[Math.Min(i + 1, path.Count - 1)].Point - path[Math.Max(i - 1, 0)].Point).NormalisedOrZero();
}
