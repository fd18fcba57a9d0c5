/*
 * Turns radius, height and scale into a solver capsule; rays, nearest points and boxes come from
 * the base class, which works on that shape.
 */
using Jitter2.Collision.Shapes;

namespace Platform.Physics;

/// <summary>Along the local y axis.</summary>
public sealed class CapsuleCollider : Collider
{

    public Vector3 Center { get; set => Change(ref field, value); }

    public float Radius { get; set => Change(ref field, value); } = 0.5f;

    /// <summary>Over all, with both round ends.</summary>
    public float Height { get; set => Change(ref field, value); } = 2;

    internal override Vector3 LocalCenter => Center;

    private protected override RigidBodyShape MakeShape(Vector3 scale)
    {
        // The wider of the two scales counts, as the solver's capsule is round.
        float radius = MathF.Max(MathF.Abs(Radius) * MathF.Max(scale.X, scale.Z), k_thinnest);
        // The solver wants the part between the round ends: height 2 and radius 0.5 leave 1. A
        // capsule too short for its ends becomes almost a sphere.
        float straight = MathF.Max(MathF.Abs(Height) * scale.Y - 2 * radius, k_thinnest);
        return new CapsuleShape(radius * Units.k_perMetre, straight * Units.k_perMetre);
    }

    protected override void CloneFrom(Component source, CloneMap copies)
    {
        base.CloneFrom(source, copies);
        var original = (CapsuleCollider)source;
        Center = original.Center;
        Radius = original.Radius;
        Height = original.Height;
    }
}
