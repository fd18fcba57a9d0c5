namespace Brelun.Physics;

/// <summary>An airplane's motion within one physics step. Air holds light wings so firmly that it takes shorter steps.</summary>
internal ref struct AirMotion(RigidBody body)
{
    internal readonly Vector3 Position = body.Position;
    internal readonly Quaternion Rotation = body.Rotation;

    private readonly float m_fastestSpin = body.MaxAngularVelocity;
    private readonly Vector3 m_center = body.WorldCenterOfMass;
    private Vector3 m_velocity = body.Velocity;
    private Vector3 m_spin = body.AngularVelocity;
    private Vector3 m_force;
    private Vector3 m_torque;

    internal readonly Vector3 VelocityAt(Vector3 place) => m_velocity + Vector3.Cross(m_spin, place - m_center);

    internal void Push(Vector3 force, Vector3 place)
    {
        m_force += force;
        m_torque += Vector3.Cross(place - m_center, force);
    }

    internal void Advance(float time)
    {
        // Air carries and brakes, but never speeds up. For tiny airplanes even these steps are too long to show that.
        m_velocity = NoLonger(m_velocity + m_force * (time / body.Mass), m_velocity.Length());
        m_spin = NoLonger(m_spin + Rotation.Rotate(Rotation.Inverse().Rotate(m_torque) / body.InertiaTensor) * time, m_fastestSpin);
        m_force = m_torque = default;
    }

    private static Vector3 NoLonger(Vector3 v, float most) => v.Length() > most ? v * (most / v.Length()) : v;

    internal readonly void Apply() => (body.Velocity, body.AngularVelocity) = (m_velocity, m_spin);
}
