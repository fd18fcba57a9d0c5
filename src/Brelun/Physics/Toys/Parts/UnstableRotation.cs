/*
 * Turns its body a little further in each physics step, by an amount that depends on its spin and
 * on how its inertia differs between axes.
 */
namespace Brelun.Physics;

/// <summary>Makes a spinning body tumble, as a thing does that spins about its middle axis.</summary>
[Agreed]
public sealed class UnstableRotation : Component
{
    private const float k_share = 0.1f;

    private RigidBody m_body = null!;
    private Vector3 m_inertia;

    protected override void OnStart() => TensorChanged();

    /// <summary>
    /// Has to be called again whenever the body's inertia changes, as the steps use the copy kept
    /// here.
    /// </summary>
    public void TensorChanged()
    {
        m_body = Get<RigidBody>()!;
        m_inertia = m_body.InertiaTensor;
    }

    protected override void OnPhysicsStep()
    {
        // Each axis is divided by below, so none may be 0.
        if (m_body.IsKinematic || m_inertia.X * m_inertia.Y * m_inertia.Z == 0)
            return;
        Quaternion rotation = m_body.Rotation;
        Vector3 momentum = m_inertia * m_body.AngularVelocity * k_share;
        Vector3 spin = rotation.Rotate(rotation.Inverse().Rotate(momentum) / m_inertia);
        // Without spin there is no axis to turn about.
        if (spin != Vector3.Zero)
            m_body.MoveRotation(Rotation.AngleAxis(spin.Length() * World.Clock.Delta * Scalar.k_radToDeg, spin) * rotation);
    }
}
