using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Platform.Physics;

/// <summary>What is asked of the body between two steps is gathered and acts in the next one.</summary>
public sealed partial class RigidBody
{
    /// <summary>Solver units a second, 1000 m/s: the solver loses what is faster.</summary>
    private const float k_fastest = 1000 * Units.k_perMetre;

    /// <summary>Bodies with more parts aren't followed along their way: to take each part past all others takes a second, and some always hit.</summary>
    private const int k_partsToFollow = 400;

    private Vector3 m_force;
    private Vector3 m_acceleration;
    private Vector3 m_velocityChange;
    private Vector3 m_torque;
    private Vector3 m_angularAcceleration;
    private Vector3 m_angularImpulse;
    private Vector3 m_angularVelocityChange;

    /// <summary>It would pass through thin things if it weren't followed along its way.</summary>
    private bool m_isFast;

    /// <summary>Its wheels stand on another body, which feels it.</summary>
    private bool m_pushesAnother;

    /// <summary>An acceleration as that of gravity: it lasts, and a sleeping body doesn't feel it.</summary>
    public Vector3 SteadyPull { get; set => field = this.Accepts(value) ? value : field; }

    /// <param name="wakes">False for what a sleeping body doesn't feel.</param>
    public void AddForce(Vector3 force, ForceMode mode = ForceMode.Force, bool wakes = true)
    {
        if (!this.Accepts(force) || !TakesForce(force, wakes))
            return;
        switch (mode)
        {
            case ForceMode.Force: m_force += force; break;
            case ForceMode.Acceleration: m_acceleration += force; break;
            case ForceMode.Impulse: m_velocityChange += force / Mass; break;
            case ForceMode.VelocityChange: m_velocityChange += force; break;
        }
    }

    /// <summary>Pushes a body at a point, which also turns it unless that is its centre of mass.</summary>
    public void AddForceAt(Vector3 force, Vector3 worldPoint, ForceMode mode = ForceMode.Force)
    {
        if (!this.Accepts(worldPoint))
            return;
        AddForce(force, mode);
        float mass = mode is ForceMode.Acceleration or ForceMode.VelocityChange ? Mass : 1;
        AddTorque(Vector3.Cross(worldPoint - WorldCenterOfMass, force * mass),
            mode is ForceMode.Impulse or ForceMode.VelocityChange ? ForceMode.Impulse : ForceMode.Force);
    }

    public void AddTorque(Vector3 torque, ForceMode mode = ForceMode.Force)
    {
        if (!this.Accepts(torque) || !TakesForce(torque, true))
            return;
        switch (mode)
        {
            case ForceMode.Force: m_torque += torque; break;
            case ForceMode.Acceleration: m_angularAcceleration += torque; break;
            case ForceMode.Impulse: m_angularImpulse += torque; break;
            case ForceMode.VelocityChange: m_angularVelocityChange += torque; break;
        }
    }

    /// <summary>Turns the body about the object's own axes.</summary>
    public void AddLocalTorque(Vector3 torque, ForceMode mode = ForceMode.Force) => AddTorque(m_rotation.Rotate(torque), mode);

    private bool TakesForce(Vector3 force, bool wakes)
    {
        if (m_solid is null || m_isKinematic || force == Vector3.Zero)
            return false;
        if (wakes)
            WakeUp();
        return true;
    }

    private void DropForces()
    {
        m_force = m_acceleration = m_velocityChange = default;
        m_torque = m_angularAcceleration = m_angularImpulse = m_angularVelocityChange = default;
        m_moveTo = null;
        m_turnTo = null;
    }

    /// <summary>Impulses of the whole step, and the speed limit for turning.</summary>
    private void ApplyImpulses(float time, int parts)
    {
        if (m_isKinematic || IsSleeping)
            return;
        ref RigidBodyData data = ref m_solid!.Data;
        data.Velocity += Free(m_velocityChange, BodyConstraints.PositionX).ToUnits();
        data.AngularVelocity += JVector.Transform(m_angularImpulse.ToJitter() * (Units.k_perMetre * Units.k_perMetre), data.InverseInertiaWorld)
            + Free(m_angularVelocityChange, BodyConstraints.RotationX).ToJitter();
        m_solid.Damping = (Damping(Drag), Damping(TurningDrag(time)));

        // So that all parts of the step together lose what one whole step should.
        float Damping(float drag) => 1 - MathF.Pow(MathF.Max(1 - drag * time, 0), 1f / parts);
    }

    /// <summary>
    /// Hands the solver what acts during one run of it. Writes to this body alone, so many may do it at once. False where
    /// something is left to <see cref="DriveInTurn"/>.
    /// </summary>
    internal bool Drive(float time)
    {
        if (IsLost)
            return false;
        NoteShift();
        if (m_isKinematic || IsSleeping)
        {
            VelocityBefore = m_isKinematic ? m_solid!.Velocity : default;
            SpinBefore = m_isKinematic ? m_solid!.AngularVelocity : default;
            return true;
        }
        ref RigidBodyData data = ref m_solid!.Data;
        if (Space.IsHeld)
        {
            (data.Velocity, data.AngularVelocity, data.DeltaVelocity, data.DeltaAngularVelocity) = (default, default, default, default);
            (VelocityBefore, SpinBefore, m_isFast, m_pushesAnother) = (default, default, false, false);
            return !m_solid.EnableCcd;
        }
        Vector3 acceleration = Free(m_acceleration + m_force / Mass + Pull, BodyConstraints.PositionX);
        data.DeltaVelocity = acceleration.ToUnits() * time;
        data.DeltaAngularVelocity = (JVector.Transform(m_torque.ToJitter() * (Units.k_perMetre * Units.k_perMetre), data.InverseInertiaWorld)
            + Free(m_angularAcceleration, BodyConstraints.RotationX).ToJitter()) * time;
        data.Velocity = Limit(data.Velocity, k_fastest, out float speed);
        data.AngularVelocity = Limit(data.AngularVelocity, MaxAngularVelocity, out float spin);
        float way = (speed / Units.k_perMetre + spin * m_reach) * time;
        m_isFast = CollisionQuality != CollisionQuality.Discrete && way > 0.3f * m_thickness && !IsParting && m_carried.Count <= k_partsToFollow;
        HasShifted |= m_isFast;
        m_pushesAnother = LookDown();
        if (!m_pushesAnother)
            Roll(time);
        return !m_pushesAnother && !m_isFast && !m_solid.EnableCcd;
    }

    /// <summary>Does what <see cref="Drive"/> has left because it concerns others too: body after body, always in the same order.</summary>
    internal void DriveInTurn(float time)
    {
        if (IsLost)
        {
            StayInWorld();
            if (Drive(time))
                return;
        }
        if (m_pushesAnother)
            Roll(time);
        m_solid!.EnableCcd = m_isFast && Space.MaySweep();
    }

    /// <summary>Lets the wheels push. They do so last, because tyres hold against all other forces.</summary>
    private void Roll(float time)
    {
        PushWheels(time);
        ref RigidBodyData data = ref m_solid!.Data;
        data.DeltaVelocity = Limit(data.DeltaVelocity);
        data.DeltaAngularVelocity = Limit(data.DeltaAngularVelocity);
        VelocityBefore = data.Velocity + data.DeltaVelocity;
        SpinBefore = data.AngularVelocity;
    }

    private static JVector Limit(JVector v) => Limit(v, k_fastest, out _);

    /// <summary>Makes a vector no longer than the most; zero if its length is beyond all numbers.</summary>
    private static JVector Limit(JVector v, float most, out float length)
    {
        length = v.Length();
        if (length <= most)
            return v;
        (v, length) = float.IsFinite(length) ? (v * (most / length), most) : (default, 0);
        return v;
    }

    /// <summary>Velocity before the solver ran, in its units. A bounce is worked out from it, because the solver has then stopped the body.</summary>
    internal JVector VelocityBefore { get; private set; }

    internal JVector SpinBefore { get; private set; }

    /// <summary>A vector without its parts along pinned axes, of which the first is named.</summary>
    private Vector3 Free(Vector3 v, BodyConstraints x) => m_constraints == BodyConstraints.None
        ? v
        : new Vector3(IsPinned(x) ? 0 : v.X, IsPinned((BodyConstraints)((int)x << 1)) ? 0 : v.Y, IsPinned((BodyConstraints)((int)x << 2)) ? 0 : v.Z);

    private bool IsPinned(BodyConstraints axis) => (m_constraints & axis) != 0;
}
