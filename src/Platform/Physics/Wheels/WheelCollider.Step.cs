namespace Platform.Physics;

public sealed partial class WheelCollider
{
    private const float k_fastest = 10_000;

    private RigidBody? m_body;

    /// <summary>Radians a second, forward; and radians since it began to roll.</summary>
    private float m_spin;
    private float m_roll;

    /// <summary>How far it hangs below its highest place now: 1 is all that it can.</summary>
    private float m_hang;

    /// <summary>How it stood, rolled and steered when that was last seen to change.</summary>
    private (Vector3 Middle, float Roll, float Steer) m_seen;

    /// <summary>Whether it stands, rolls or steers visibly otherwise than when this was true last. It tells each change once.</summary>
    internal bool HasMovedVisibly()
    {
        const float metres = 1e-4f, radians = 1e-2f;
        (Vector3 middle, (Vector3 seenMiddle, float seenRoll, float seenSteer)) = (Middle, m_seen);
        if (Vector3.Distance(middle, seenMiddle) < metres && MathF.Abs(m_roll - seenRoll) < radians && SteerAngle == seenSteer)
            return false;
        m_seen = (middle, m_roll, SteerAngle);
        return true;
    }

    /// <summary>Carries, drives and holds the body during one run of the solver.</summary>
    internal void Push(float time)
    {
        (RayHit hit, Vector3 up) = (m_hit, -m_ray.Direction);
        (float radius, float travel) = (Seat.Radius, Seat.Travel);
        (Ground, m_parkedOn) = (hit.Collider, null);
        IsGrounded = Ground is not null;
        if (!IsGrounded)
        {
            m_hang = 1;
            Turn(MotorTorque, time, radius);
            return;
        }
        float hang = hit.Distance - 2 * radius;
        m_hang = Scalar.InverseLerp(0, travel, hang);
        float load = Carry(hit, up, travel - hang, travel, time);
        Vector3 forward = m_ahead.ProjectOnPlane(hit.Normal).NormalisedOrZero();
        Grip(hit.Point + up * Seat.Grip, forward, Vector3.Cross(hit.Normal, forward), load, radius, time);
    }

    /// <summary>The spring: answers the impulse with which it carries the body.</summary>
    private float Carry(in RayHit ground, Vector3 up, float pressed, float travel, float time)
    {
        RigidBody body = m_body!;
        float mass = Load;
        float speed = -Vector3.Dot(SlipAt(ground.Point, withForces: false), up);
        // Looks ahead to the end of the run, so that stiff springs under light toys don't swing themselves up.
        float stiffness = 1 + time * Damper / mass + time * time * Spring / mass;
        float force = mass * MathF.Max(-Vector3.Dot(body.Pull, up), 0)
            + (Spring * (pressed - TargetPosition * travel) + (Damper + time * Spring) * speed) / stiffness;
        float impulse = MathF.Max(force, 0) * time;
        float tooFar = pressed - travel;
        if (tooFar > 0)
            impulse = MathF.Max(impulse, (speed + MathF.Min(tooFar * 0.2f / time, 1)) * body.InertiaAlong(ground.Normal, ground.Point));
        Apply(ground.Normal * impulse, ground.Point);
        return impulse;
    }

    /// <summary>Tyre against ground, lengthwise through the wheel's own spin and sideways.</summary>
    private void Grip(Vector3 point, Vector3 forward, Vector3 side, float load, float radius, float time)
    {
        Vector3 slip = SlipAt(point, withForces: true);
        float speed = Vector3.Dot(slip, forward), drift = Vector3.Dot(slip, side);
        float sideways = -drift * m_body!.InertiaAlong(side, point);
        float mass = m_body.InertiaAlong(forward, point), inertia = Mass * radius * radius / 2;
        float give = 1 / mass + radius * radius / inertia;

        float spin = m_spin + MotorTorque * time / inertia;
        // The brake takes just what would bring the wheel to rest on the ground, or all it can.
        float rolling = spin - (spin * radius - speed) / give * radius / inertia;
        float brake = BrakeTorque * time / inertia;
        spin -= Math.Clamp(rolling * (1 + radius * radius * mass / inertia), -brake, brake);
        float lengthwise = (spin * radius - speed) / give;

        float most = load * ForwardFriction.GripAt(spin * radius - speed, speed), mostSideways = load * SidewaysFriction.GripAt(drift, speed);
        float share = MathF.Sqrt(Square(lengthwise / MathF.Max(most, 1e-9f)) + Square(sideways / MathF.Max(mostSideways, 1e-9f)));
        if (share > 1)
            (lengthwise, sideways) = (lengthwise / share, sideways / share);
        Roll(spin - lengthwise * radius / inertia, time);
        Apply(forward * lengthwise + side * sideways, point);

        static float Square(float x) => x * x;
    }

    private void Turn(float torque, float time, float radius)
    {
        float inertia = Mass * radius * radius / 2;
        Roll(Scalar.MoveTowards(m_spin + torque * time / inertia, 0, BrakeTorque * time / inertia), time);
    }

    private void Roll(float spin, float time)
    {
        m_spin = float.IsFinite(spin) ? Math.Clamp(spin, -k_fastest, k_fastest) : 0;
        m_roll = Scalar.Repeat(m_roll + m_spin * time, MathF.Tau);
    }

    private Vector3 SlipAt(Vector3 point, bool withForces) =>
        m_body!.VelocityNow(point, withForces) - (Ground!.Footing.Carrier?.VelocityNow(point, withForces) ?? Vector3.Zero);

    private void Apply(Vector3 impulse, Vector3 point)
    {
        m_body!.Push(impulse, point);
        Ground!.Footing.Carrier?.PushBack(impulse, point);
    }
}
