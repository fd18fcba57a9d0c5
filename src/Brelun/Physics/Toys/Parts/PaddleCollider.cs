namespace Brelun.Physics;

/// <summary>Lifts its body a little, all the time.</summary>
[Agreed]
public sealed class PaddleCollider : Component
{
    /// <summary>Newtons that carry the paddle.</summary>
    private const float k_lift = 0.4f;

    private RigidBody m_myBody = null!;

    protected override void OnCreated() => m_myBody = Get<RigidBody>()!;

    protected override void OnPhysicsStep() => m_myBody.AddForce(Vector3.UnitY * k_lift);
}
