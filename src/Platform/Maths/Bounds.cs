namespace Platform.Maths;

/// <summary>An axis-aligned box.</summary>
public readonly record struct Bounds(Vector3 Center, Vector3 Extents)
{
    public Vector3 Min => Center - Extents;
    public Vector3 Max => Center + Extents;
    public Vector3 Size => Extents * 2;

    public static Bounds FromMinMax(Vector3 min, Vector3 max) => new((min + max) / 2, (max - min) / 2);
    public static Bounds FromSize(Vector3 center, Vector3 size) => new(center, size / 2);

    public static Bounds FromPoints(ReadOnlySpan<Vector3> points)
    {
        if (points.IsEmpty)
            return default;
        Vector3 min = points[0], max = points[0];
        foreach (Vector3 p in points)
        {
            min = Vector3.Min(min, p);
            max = Vector3.Max(max, p);
        }
        return FromMinMax(min, max);
    }

    /// <summary>One of its eight corners: the bits of the number say on which side along x, y and z.</summary>
    public Vector3 Corner(int number) => Center + Extents * new Vector3((number & 1) * 2 - 1, (number & 2) - 1, (number >> 2) * 2 - 1);

    public Bounds With(Vector3 point) => FromMinMax(Vector3.Min(Min, point), Vector3.Max(Max, point));
    public Bounds With(Bounds other) => FromMinMax(Vector3.Min(Min, other.Min), Vector3.Max(Max, other.Max));
    public Bounds Grown(float margin) => new(Center, Extents + new Vector3(margin));

    public bool Contains(Vector3 p)
    {
        Vector3 d = Vector3.Abs(p - Center);
        return d.X <= Extents.X && d.Y <= Extents.Y && d.Z <= Extents.Z;
    }

    public bool Intersects(Bounds other)
    {
        Vector3 d = Vector3.Abs(other.Center - Center), reach = Extents + other.Extents;
        return d.X <= reach.X && d.Y <= reach.Y && d.Z <= reach.Z;
    }

    public Vector3 ClosestPoint(Vector3 p) => Vector3.Clamp(p, Min, Max);

    /// <summary>The axis-aligned box around this one after a transformation.</summary>
    public Bounds Transformed(in Matrix4x4 m)
    {
        Vector3 x = Vector3.Abs(new Vector3(m.M11, m.M12, m.M13)) * Extents.X;
        Vector3 y = Vector3.Abs(new Vector3(m.M21, m.M22, m.M23)) * Extents.Y;
        Vector3 z = Vector3.Abs(new Vector3(m.M31, m.M32, m.M33)) * Extents.Z;
        return new Bounds(Vector3.Transform(Center, m), x + y + z);
    }

    /// <summary>The axis-aligned box around this one, put to a place with a turn and a scale.</summary>
    public Bounds Placed(Vector3 place, Quaternion turn, Vector3 scale)
    {
        Matrix4x4 matrix = Matrix4x4.CreateFromQuaternion(turn);
        matrix.Translation = place;
        return new Bounds(Center * scale, Extents * Vector3.Abs(scale)).Transformed(matrix);
    }

    /// <summary>Distance along the ray to the first of some boxes; null if it meets none.</summary>
    public static float? FindNearest(IReadOnlyList<Bounds> boxes, in Ray ray)
    {
        float? nearest = null;
        foreach (Bounds box in boxes)
            if (box.Raycast(ray, out float distance) && !(distance > nearest))
                nearest = distance;
        return nearest;
    }

    /// <summary>Distance along the ray to this box, if it is hit; 0 from inside.</summary>
    public bool Raycast(Ray ray, out float distance)
    {
        Vector3 inverse = Vector3.One / ray.Direction;
        Vector3 a = (Min - ray.Origin) * inverse, b = (Max - ray.Origin) * inverse;
        float near = 0, far = float.PositiveInfinity;
        for (int i = 0; i < 3; i++)
        {
            if (float.IsNaN(a[i]) || float.IsNaN(b[i]))
                continue;
            near = MathF.Max(near, MathF.Min(a[i], b[i]));
            far = MathF.Min(far, MathF.Max(a[i], b[i]));
        }
        distance = near;
        return near <= far;
    }
}
