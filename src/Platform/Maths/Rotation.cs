namespace Platform.Maths;

/// <summary>
/// Rotations in left-handed space: x right, y up, z forward. Euler angles are degrees, applied z, then x, then y.
/// </summary>
public static class Rotation
{
    public static Quaternion FromEuler(float x, float y, float z) =>
        Quaternion.CreateFromYawPitchRoll(y * Scalar.k_degToRad, x * Scalar.k_degToRad, z * Scalar.k_degToRad);

    public static Quaternion FromEuler(Vector3 degrees) => FromEuler(degrees.X, degrees.Y, degrees.Z);

    /// <summary>Euler angles of a rotation, each from 0 up to 360.</summary>
    public static Vector3 ToEuler(this Quaternion q)
    {
        q = q.Sane();
        float sinX = 2 * (q.W * q.X - q.Y * q.Z);
        float sinY = 2 * (q.W * q.Y + q.X * q.Z), cosY = 1 - 2 * (q.X * q.X + q.Y * q.Y);
        float cosX = MathF.Sqrt(sinY * sinY + cosY * cosY);
        float x = MathF.Atan2(sinX, cosX), y, z;
        if (cosX < 0.001f)
        {
            // Straight up or down, where y and z turn about the same axis.
            y = MathF.Atan2(2 * (q.W * q.Y - q.X * q.Z), 1 - 2 * (q.Y * q.Y + q.Z * q.Z));
            z = 0;
        }
        else
        {
            y = MathF.Atan2(sinY, cosY);
            z = MathF.Atan2(2 * (q.W * q.Z + q.X * q.Y), 1 - 2 * (q.X * q.X + q.Z * q.Z));
        }
        return new Vector3(Degrees(x), Degrees(y), Degrees(z));

        static float Degrees(float radians) => Scalar.Repeat(radians * Scalar.k_radToDeg, 360);
    }

    public static Quaternion AngleAxis(float degrees, Vector3 axis) =>
        Quaternion.CreateFromAxisAngle(axis.NormalisedOrZero(), degrees * Scalar.k_degToRad);

    public static Quaternion LookRotation(Vector3 forward) => LookRotation(forward, Vector3.UnitY);

    /// <summary>Turns z to the given direction; a direction without length gives no turn.</summary>
    public static Quaternion LookRotation(Vector3 forward, Vector3 up)
    {
        Vector3 z = forward.NormalisedOrZero();
        if (z == Vector3.Zero)
            return Quaternion.Identity;
        Vector3 x = Vector3.Cross(up, z).NormalisedOrZero();
        if (x == Vector3.Zero)
            return FromTo(Vector3.UnitZ, z);
        Vector3 y = Vector3.Cross(z, x);
        return Quaternion.CreateFromRotationMatrix(new Matrix4x4(
            x.X, x.Y, x.Z, 0,
            y.X, y.Y, y.Z, 0,
            z.X, z.Y, z.Z, 0,
            0, 0, 0, 1));
    }

    /// <summary>The shortest turn that brings one direction onto another.</summary>
    public static Quaternion FromTo(Vector3 from, Vector3 to)
    {
        Vector3 a = from.NormalisedOrZero(), b = to.NormalisedOrZero();
        if (a == Vector3.Zero || b == Vector3.Zero)
            return Quaternion.Identity;
        float dot = Vector3.Dot(a, b);
        if (dot > -0.99999f)
            return Quaternion.Normalize(new Quaternion(Vector3.Cross(a, b), 1 + dot));
        Vector3 side = Vector3.Cross(a, MathF.Abs(a.X) < 0.9f ? Vector3.UnitX : Vector3.UnitY);
        return Quaternion.CreateFromAxisAngle(Vector3.Normalize(side), MathF.PI);
    }

    /// <summary>Degrees between two rotations, 0..180.</summary>
    public static float AngleTo(this Quaternion a, Quaternion b)
    {
        float dot = MathF.Min(MathF.Abs(Quaternion.Dot(a.Sane(), b.Sane())), 1);
        return dot > 0.9999999f ? 0 : MathF.Acos(dot) * 2 * Scalar.k_radToDeg;
    }

    /// <summary>The turn from one to the other, the short way round: its axis, as long as the angle in radians.</summary>
    public static Vector3 WayTo(this Quaternion from, Quaternion to)
    {
        Quaternion turn = to * from.Inverse();
        var axis = new Vector3(turn.X, turn.Y, turn.Z) * (turn.W < 0 ? -1 : 1);
        return axis.NormalisedOrZero() * (2 * MathF.Atan2(axis.Length(), MathF.Abs(turn.W)));
    }

    /// <summary>Normalised linear blend along the shortest way; the fraction is clamped to 0..1.</summary>
    public static Quaternion LerpTo(this Quaternion a, Quaternion b, float fraction) =>
        Quaternion.Lerp(a.Sane(), b.Sane(), Scalar.Clamp01(fraction));

    public static Quaternion SlerpTo(this Quaternion a, Quaternion b, float fraction) =>
        Quaternion.Slerp(a.Sane(), b.Sane(), Scalar.Clamp01(fraction));

    public static Vector3 Rotate(this Quaternion q, Vector3 v) => Vector3.Transform(v, q);

    public static Quaternion Inverse(this Quaternion q) => Quaternion.Conjugate(q.Sane());

    /// <summary>A unit rotation; four zeros, which stand for "not set" in places, count as no turn.</summary>
    public static Quaternion Sane(this Quaternion q)
    {
        float square = q.LengthSquared();
        if (MathF.Abs(square - 1) < 1e-6f)
            return q;
        return square > 1e-12f && float.IsFinite(square) ? q * (1 / MathF.Sqrt(square)) : Quaternion.Identity;
    }

    public static bool IsFinite(this Quaternion q) =>
        float.IsFinite(q.X) && float.IsFinite(q.Y) && float.IsFinite(q.Z) && float.IsFinite(q.W);
}
