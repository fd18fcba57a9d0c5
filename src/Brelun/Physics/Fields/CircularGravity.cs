/*
 * Gives ForceField a spherical reach around the object's centre of mass. Colliders are gathered
 * each frame, while the pull is worked out per body in the physics step.
 */
namespace Brelun.Physics;

/// <summary>Pulls what is within its reach to the object's centre of mass.</summary>
public sealed class CircularGravity : ForceField
{
    private PhysicsComponent? m_myPhysicsComponent;
    private Vector3 m_center;

    /// <summary>
    /// Without a physics component the object's own position serves.
    /// </summary>
    private Vector3 Center => m_myPhysicsComponent.OrNull()?.GetWorldCenterOfMass() ?? Transform.Position;

    public override ForceField_Type GetFieldType() => ForceField_Type.SPHERE;

    protected override Template VisualTemplate => GameManager.Instance.m_gravitySphereVisual;
    protected override Bounds? Reach => Bounds.FromSize(Transform.ToLocalPoint(Center), new Vector3(2 * m_range));

    protected override void OnCreated() => m_myPhysicsComponent = Get<PhysicsComponent>();

    protected override int FindColliders(Span<Collider?> results, int mask) =>
        World.Physics.OverlapSphere(Center, m_range, results, mask);

    /// <summary>
    /// Held for the step, so all bodies are measured from one centre.
    /// </summary>
    protected override void BeginStep() => m_center = Center;

    protected override bool Reaches(Vector3 position, out Vector3 pull)
    {
        Vector3 way = m_center - position;
        float distance = way.Length();
        // A zero range reaches nothing, which also keeps GetForceAt from dividing by zero.
        bool isInside = m_range > 0 && distance <= m_range;
        pull = isInside ? way.NormalisedOrZero() * GetForceAt(distance, m_range) : Vector3.Zero;
        return isInside;
    }
}
