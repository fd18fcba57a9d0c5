/*
 * Gives the solver a ball and answers closest-point and ray queries against it by plain
 * arithmetic. MakeShape stores the scaled radius that both queries read, so it has to run before
 * them and again after a change of radius or scale.
 */
using Jitter2.Collision.Shapes;

namespace Platform.Physics;

/// <summary>Always round: an uneven scale counts with its largest part.</summary>
public sealed class SphereCollider : Collider
{
    private float m_scaledRadius;

    public Vector3 Center { get; set => Change(ref field, value); }

    public float Radius { get; set => Change(ref field, value); } = 0.5f;

    internal override Vector3 LocalCenter => Center;

    private protected override RigidBodyShape MakeShape(Vector3 scale)
    {
        // The sign of the radius is dropped: -0.5 at a largest scale of 3 gives 1.5. A radius of
        // zero still leaves a ball of k_thinnest.
        m_scaledRadius = MathF.Max(MathF.Abs(Radius) * scale.LargestComponent(), k_thinnest);
        return new SphereShape(m_scaledRadius * Units.k_perMetre);
    }

    private protected override Vector3 ClosestLocal(Vector3 local)
    {
        // A point inside comes back unchanged, the centre too, so a length of zero is never
        // divided by.
        float length = local.Length();
        return length <= m_scaledRadius ? local : local * (m_scaledRadius / length);
    }

    private protected override bool HitsLocal(Ray ray, float length, out Vector3 normal, out float distance)
    {
        normal = default;
        distance = 0;
        // The direction must have length one. From 5 away straight at a radius of 1, along is 5
        // and square 1, so the hit is at 4. A ray that starts inside or points away misses.
        float outside = ray.Origin.LengthSquared() - m_scaledRadius * m_scaledRadius;
        float along = -Vector3.Dot(ray.Origin, ray.Direction);
        if (outside < 0 || along < 0)
            return false;
        // From the nearest point of the line: exact also for small balls far away.
        float square = m_scaledRadius * m_scaledRadius - (ray.Origin + ray.Direction * along).LengthSquared();
        if (square < 0)
            return false;
        distance = along - MathF.Sqrt(square);
        normal = Vector3.Normalize(ray.At(distance));
        return distance <= length;
    }

    protected override void CloneFrom(Component source, CloneMap copies)
    {
        base.CloneFrom(source, copies);
        var original = (SphereCollider)source;
        Center = original.Center;
        Radius = original.Radius;
    }
}
