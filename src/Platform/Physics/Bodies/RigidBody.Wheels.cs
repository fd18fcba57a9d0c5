using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Platform.Physics;

/// <summary>What wheels need while the solver is at work: the body as it is now, and pushes that act at once.</summary>
public sealed partial class RigidBody
{
    internal List<WheelCollider> Wheels { get; } = [];

    private bool m_startsAtLastWheel;
    private int m_sharedStep = -1;

    /// <summary>Before the forces of a run of the solver. Many bodies may do it at once.</summary>
    internal void LookDown()
    {
        if (m_isKinematic || IsSleeping)
            return;
        if (m_sharedStep != Space.StepCount)
            ShareMass();
        m_sharedStep = Space.StepCount;
        foreach (WheelCollider wheel in Wheels)
            wheel.LookDown();
    }

    /// <summary>Each wheel takes up what the ones before it left; if the same one always began, cars would pull to its side.</summary>
    private void PushWheels(float time)
    {
        m_startsAtLastWheel = !m_startsAtLastWheel;
        for (int i = 0; i < Wheels.Count; i++)
            Wheels[m_startsAtLastWheel ? Wheels.Count - 1 - i : i].Push(time);
    }

    /// <summary>Acceleration by gravity and other steady pulls.</summary>
    internal Vector3 Pull => m_pull + (UsesGravity ? Space.Gravity : Vector3.Zero);

    /// <param name="withForces">As it will be when the forces of this run of the solver have acted.</param>
    internal Vector3 VelocityNow(Vector3 worldPoint, bool withForces)
    {
        ref RigidBodyData data = ref m_solid!.Data;
        (JVector velocity, JVector spin) = (data.Velocity, data.AngularVelocity);
        if (withForces)
            (velocity, spin) = (velocity + data.DeltaVelocity, spin + data.DeltaAngularVelocity);
        return velocity.ToMetres() + Vector3.Cross(spin.Plain(), worldPoint - data.Position.ToMetres());
    }

    /// <summary>Joins the forces of this run of the solver.</summary>
    internal void Push(Vector3 impulse, Vector3 worldPoint)
    {
        ref RigidBodyData data = ref m_solid!.Data;
        JVector units = impulse.ToUnits();
        data.DeltaVelocity += JVector.Multiply(data.InverseMassVector, units);
        data.DeltaAngularVelocity += JVector.Transform(JVector.Cross(worldPoint.ToUnits() - data.Position, units), data.InverseInertiaWorld);
    }

    /// <summary>The answer to somebody else's push, which may come after this body's own forces were gathered.</summary>
    internal void PushBack(Vector3 impulse, Vector3 worldPoint)
    {
        if (m_isKinematic || IsSleeping)
            return;
        ref RigidBodyData data = ref m_solid!.Data;
        JVector units = impulse.ToUnits();
        data.Velocity -= JVector.Multiply(data.InverseMassVector, units);
        data.AngularVelocity -= JVector.Transform(JVector.Cross(worldPoint.ToUnits() - data.Position, units), data.InverseInertiaWorld);
    }

    /// <summary>The mass that a push at a point along a direction has to move.</summary>
    internal float InertiaAlong(Vector3 direction, Vector3 worldPoint)
    {
        ref RigidBodyData data = ref m_solid!.Data;
        JVector n = direction.ToJitter(), from = worldPoint.ToUnits() - data.Position;
        JVector turn = JVector.Transform(JVector.Cross(from, n), data.InverseInertiaWorld);
        float give = JVector.Dot(JVector.Multiply(data.InverseMassVector, n) + JVector.Cross(turn, from), n);
        return give > 0 ? 1 / give : 0;
    }

    /// <summary>World pose, at this moment of the step, of a place in an object that moves along.</summary>
    internal (Vector3 Place, Quaternion Turn) NowOf(Transform part, Vector3 local)
    {
        ref RigidBodyData data = ref m_solid!.Data;
        Quaternion turn = data.Orientation.Plain() * m_rotation.Inverse();
        Vector3 center = m_position + m_rotation.Rotate(m_center);
        return (data.Position.ToMetres() + turn.Rotate(part.ToWorldPoint(local) - center), turn * part.Rotation);
    }

    /// <summary>
    /// Gives each wheel its share of the mass. They carry the body without tipping it, as evenly as can be: the shares grow
    /// evenly along x and z.
    /// </summary>
    internal void ShareMass()
    {
        float xx = 0, xz = 0, zz = 0, x = 0, z = 0;
        Quaternion back = m_rotation.Inverse();
        foreach (WheelCollider wheel in Wheels)
        {
            Vector3 seat = wheel.Seat = back.Rotate(wheel.Transform.ToWorldPoint(wheel.Center) - m_position) - m_center;
            (x, z) = (x + seat.X, z + seat.Z);
            (xx, xz, zz) = (xx + seat.X * seat.X, xz + seat.X * seat.Z, zz + seat.Z * seat.Z);
        }
        int count = Wheels.Count;
        float even = Mass / count;
        (float middleX, float middleZ) = (x / count, z / count);
        (xx, xz, zz) = (xx - x * middleX, xz - x * middleZ, zz - z * middleZ);
        float determinant = xx * zz - xz * xz;
        (float slopeX, float slopeZ) = determinant < 1e-12f ? (0, 0) : ((-x * zz + z * xz) / determinant, (-z * xx + x * xz) / determinant);
        foreach (WheelCollider wheel in Wheels)
        {
            float share = even * (1 + slopeX * (wheel.Seat.X - middleX) + slopeZ * (wheel.Seat.Z - middleZ));
            wheel.Load = Math.Clamp(share, even * 0.05f, Mass);
        }
    }
}
