namespace Brelun.Physics;

/// <summary>
/// An airplane's motion through the air within one physics step, in its own frame. Air holds light wings so firmly that
/// it takes shorter steps.
/// </summary>
internal ref struct AirMotion(RigidBody body, Vector3 wind)
{
    private readonly Quaternion m_rotation = body.Rotation;
    private readonly Vector3 m_center = body.CenterOfMass;
    private readonly Vector3 m_inertia = body.InertiaTensor;
    private Vector3 m_velocity = body.Rotation.Inverse().Rotate(body.Velocity - wind);
    private Vector3 m_spin = body.Rotation.Inverse().Rotate(body.AngularVelocity);
    private Vector3 m_force;
    private Vector3 m_torque;

    internal readonly float Speed => m_velocity.Length();

    internal readonly Vector3 VelocityAt(Vector3 place) => m_velocity + Vector3.Cross(m_spin, place - m_center);

    internal void Push(Vector3 force, Vector3 place)
    {
        m_force += force;
        m_torque += Vector3.Cross(place - m_center, force);
    }

    internal void Turn(Vector3 torque) => m_torque += torque;

    /// <param name="steering">What the airplane's balance wants of its turning.</param>
    internal void Advance(float time, in Steering steering)
    {
        // Air carries and brakes, but never speeds up. For tiny airplanes even these steps are too long to show that.
        m_velocity = NoLonger(m_velocity + m_force * (time / body.Mass), m_velocity.Length());
        Vector3 spin = m_spin + m_torque / m_inertia * time;
        float grip = steering.Grip * time;
        m_spin = NoLonger((spin + m_rotation.Inverse().Rotate(steering.Spin) * grip) / (1 + grip), body.MaxAngularVelocity);
        m_force = m_torque = default;
    }

    private static Vector3 NoLonger(Vector3 v, float most) => v.Length() > most ? v * (most / v.Length()) : v;

    internal readonly void Apply() => (body.Velocity, body.AngularVelocity) = (m_rotation.Rotate(m_velocity) + wind, m_rotation.Rotate(m_spin));
}

/// <param name="Spin">Radians a second, in the world.</param>
/// <param name="Grip">How firmly, as a share in a second.</param>
internal readonly record struct Steering(Vector3 Spin, float Grip)
{
    public static Steering operator +(Steering steering, Vector3 spin) => steering with { Spin = steering.Spin + spin };
}
