using Jitter2.Collision;
using Jitter2.LinearMath;

namespace Platform.Physics;

/// <summary>One triangle of a mesh and its place in the mesh's order.</summary>
internal readonly struct Triangle(Vector3 a, Vector3 b, Vector3 c, int number)
{
    internal readonly Vector3 A = a, B = b, C = c;
    internal readonly int Number = number;

    internal Vector3 Min => Vector3.Min(A, Vector3.Min(B, C));
    internal Vector3 Max => Vector3.Max(A, Vector3.Max(B, C));
    internal Vector3 Middle => (A + B + C) / 3;

    /// <summary>Outward, twice the area long.</summary>
    internal Vector3 Normal => Vector3.Cross(B - A, C - A);

    /// <summary>Whether it has a surface. Also false for broken coordinates.</summary>
    internal bool HasArea => Normal.LengthSquared() is > 1e-24f and < float.PositiveInfinity;

    internal bool Touches(Vector3 min, Vector3 max) => !Vector3.LessThanAny(Max, min) && !Vector3.GreaterThanAny(Min, max);

    internal bool IsHit(Vector3 origin, Vector3 direction, float length, out float distance, out float v, out float w)
    {
        const float k_edge = 1e-5f;
        Vector3 a = A - origin, b = B - origin, c = C - origin;
        // Both triangles at an edge find exactly opposite numbers for it: no ray slips between them, however small they are.
        float atA = Vector3.Dot(direction, Vector3.Cross(c, b)), atB = Vector3.Dot(direction, Vector3.Cross(a, c)), atC = Vector3.Dot(direction, Vector3.Cross(b, a));
        float sum = atA + atB + atC, least = -k_edge * sum;
        distance = v = w = 0;
        if (!(sum > 0) || atA < least || atB < least || atC < least)
            return false;
        Vector3 normal = Normal;
        float facing = Vector3.Dot(direction, normal);
        if (facing >= 0)
            return false;
        distance = Vector3.Dot(a, normal) / facing;
        (v, w) = (atB / sum, atC / sum);
        return distance >= 0 && distance <= length;
    }

    internal Vector3 ClosestPoint(Vector3 point, Vector3 scale) =>
        new JTriangle(JVector.UnsafeFrom(A * scale), JVector.UnsafeFrom(B * scale), JVector.UnsafeFrom(C * scale)).ClosestPoint(JVector.UnsafeFrom(point)).Plain();

    internal TriangleSupport Scaled(Vector3 scale) => new(A * scale, B * scale, C * scale);
}

/// <summary>A triangle as a convex body of no thickness.</summary>
internal readonly struct TriangleSupport(Vector3 a, Vector3 b, Vector3 c) : ISupportMappable
{
    public void SupportMap(in JVector direction, out JVector result)
    {
        Vector3 d = direction.Plain();
        float toA = Vector3.Dot(a, d), toB = Vector3.Dot(b, d), toC = Vector3.Dot(c, d);
        result = JVector.UnsafeFrom(toA >= toB && toA >= toC ? a : toB >= toC ? b : c);
    }

    public void GetCenter(out JVector point) => point = JVector.UnsafeFrom((a + b + c) / 3);
}
