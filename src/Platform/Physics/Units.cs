using Jitter2.LinearMath;

namespace Platform.Physics;

/// <summary>
/// The solver's built-in tolerances suit crates of a metre. Toys are centimetres, so it works in units of 5 cm.
/// </summary>
internal static class Units
{
    internal const float k_perMetre = 20;

    internal static JVector ToUnits(this Vector3 metres) => JVector.UnsafeFrom(metres * k_perMetre);
    internal static Vector3 ToMetres(this JVector units) => units.Plain() / k_perMetre;
    internal static JVector ToJitter(this Vector3 v) => JVector.UnsafeFrom(v);
    internal static JQuaternion ToJitter(this Quaternion q) => JQuaternion.UnsafeFrom(q);
    internal static Vector3 Plain(this JVector v) => v.UnsafeAs<Vector3>();
    internal static Quaternion Plain(this JQuaternion q) => q.UnsafeAs<Quaternion>();

    internal static JBoundingBox ToUnits(this Bounds box) => new(box.Min.ToUnits(), box.Max.ToUnits());
}
