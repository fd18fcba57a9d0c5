using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Platform.Physics;

/// <summary>What wheels need while the solver is at work: the body as it is now, and pushes that act at once.</summary>
public sealed partial class RigidBody
{
    internal List<WheelCollider> Wheels { get; } = [];

    private bool m_startsAtLastWheel;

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
    /// Shares that carry the body without tipping it, as even as can be: they grow evenly along x and z.
    /// </summary>
    internal float SprungMassOf(WheelCollider wheel)
    {
        float xx = 0, xz = 0, zz = 0, x = 0, z = 0;
        Vector3 own = default;
        foreach (WheelCollider other in Wheels)
        {
            Vector3 place = m_rotation.Inverse().Rotate(other.Transform.ToWorldPoint(other.Center) - m_position) - m_center;
            if (other == wheel)
                own = place;
            (x, z) = (x + place.X, z + place.Z);
            (xx, xz, zz) = (xx + place.X * place.X, xz + place.X * place.Z, zz + place.Z * place.Z);
        }
        int count = Wheels.Count;
        float even = Mass / count;
        (float middleX, float middleZ) = (x / count, z / count);
        (xx, xz, zz) = (xx - x * middleX, xz - x * middleZ, zz - z * middleZ);
        float determinant = xx * zz - xz * xz;
        if (determinant < 1e-12f)
            return even;
        float slopeX = (-x * zz + z * xz) / determinant, slopeZ = (-z * xx + x * xz) / determinant;
        float share = even * (1 + slopeX * (own.X - middleX) + slopeZ * (own.Z - middleZ));
        return Math.Clamp(share, even * 0.05f, Mass);
    }
}
