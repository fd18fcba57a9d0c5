namespace Platform.Maths;

/// <summary>Vector arithmetic that answers zero where the plain formulas give "not a number".</summary>
public static class VectorExtensions
{
    public static Vector3 NormalisedOrZero(this Vector3 v)
    {
        float length = v.Length();
        return length > 1e-5f ? v / length : Vector3.Zero;
    }

    public static Vector2 NormalisedOrZero(this Vector2 v)
    {
        float length = v.Length();
        return length > 1e-5f ? v / length : Vector2.Zero;
    }

    public static bool IsFinite(this Vector3 v) => float.IsFinite(v.X) && float.IsFinite(v.Y) && float.IsFinite(v.Z);

    public static Vector3 ProjectOn(this Vector3 v, Vector3 axis)
    {
        float square = axis.LengthSquared();
        return square > 1e-12f ? axis * (Vector3.Dot(v, axis) / square) : Vector3.Zero;
    }

    public static Vector3 ProjectOnPlane(this Vector3 v, Vector3 normal) => v - v.ProjectOn(normal);

    /// <summary>Degrees between two directions, 0 when either has no length.</summary>
    public static float AngleTo(this Vector3 a, Vector3 b)
    {
        float lengths = MathF.Sqrt(a.LengthSquared() * b.LengthSquared());
        return lengths > 1e-15f ? MathF.Acos(Math.Clamp(Vector3.Dot(a, b) / lengths, -1, 1)) * Scalar.k_radToDeg : 0;
    }

    /// <summary>The fraction is clamped to 0..1.</summary>
    public static Vector3 LerpTo(this Vector3 a, Vector3 b, float fraction) => Vector3.Lerp(a, b, Scalar.Clamp01(fraction));

    public static Vector3 MoveTowards(this Vector3 from, Vector3 to, float step)
    {
        Vector3 way = to - from;
        float length = way.Length();
        return length <= step || length < 1e-9f ? to : from + way * (step / length);
    }

    /// <summary>The number of the axis along which a vector reaches farthest, forwards or backwards.</summary>
    public static int LongestAxis(this Vector3 v)
    {
        Vector3 size = Vector3.Abs(v);
        return size.X >= size.Y && size.X >= size.Z ? 0 : size.Y >= size.Z ? 1 : 2;
    }

    /// <summary>Where it is on a map.</summary>
    public static Vector2 FromAbove(this Vector3 v) => new(v.X, v.Z);

    public static float LargestComponent(this Vector3 v) => MathF.Max(v.X, MathF.Max(v.Y, v.Z));
}
