namespace Brelun.Physics;

/// <summary>
/// The sense of balance of a toy airplane: it flies where its pilot points and levels out when nobody does. It holds
/// the airplane by the air that passes, so it can't do anything for one that stands still.
/// </summary>
public sealed class Balance : Component
{
    /// <summary>How fast it corrects a direction, and its turning: shares in a second.</summary>
    private const float k_correcting = 7, k_grip = 400;

    /// <summary>Degrees at which wings still carry.</summary>
    private const float k_steepestAir = 11;

    private const float k_steepestTurn = 70;

    /// <summary>Degrees between nose and motion from which on it only falls, and turns its nose there first.</summary>
    private const float k_falling = 40;

    /// <summary>Of its cruise.</summary>
    private const float k_takeOff = 0.9f;

    /// <summary>Degrees of bank in a turn.</summary>
    [Authored(optional: true)] public float m_turn = 42;

    /// <summary>Degrees of climb and dive at full stick.</summary>
    [Authored(optional: true)] public float m_climb = 25;

    /// <summary>What more and less power do to that.</summary>
    [Authored(optional: true)] public float m_powerClimb = 14;

    /// <summary>Degrees down without an engine.</summary>
    [Authored(optional: true)] public float m_glide = 8;

    /// <summary>Degrees a second.</summary>
    [Authored(optional: true)] public float m_rollRate = 160, m_pitchRate = 90;

    /// <summary>For as long as the stick is held; others only lean, and climb.</summary>
    [Authored(optional: true)] public bool m_rollsOver, m_loops;

    /// <summary>Metres a second from which on the air holds it well, at scale 1.</summary>
    [Authored(optional: true)] public float m_cruise = 1.2f;

    private Aircraft m_aircraft = null!;

    protected override void OnCreated() => m_aircraft = Get<Aircraft>()!;

    /// <param name="Climb">1 is up.</param>
    internal readonly record struct Wish(float Turn, float Roll, float Climb, float Power, bool HasPower, bool IsOnWheels);

    internal void Hold(in Wish wish)
    {
        RigidBody body = m_aircraft.Body;
        Vector3 air = m_aircraft.Airspeed, up = -m_aircraft.Physics.GetGravity().NormalisedOrZero();
        float speed = air.Length(), grip = MathF.Min(speed / (m_cruise * m_aircraft.Scale), 1);
        // Wheels steer by themselves, until it is time to take off.
        if (grip < (wish.IsOnWheels ? k_takeOff : 0.2f) || up == Vector3.Zero)
            return;
        Vector3 forward = body.Rotation.Rotate(Vector3.UnitZ), right = body.Rotation.Rotate(Vector3.UnitX), top = body.Rotation.Rotate(Vector3.UnitY);
        if (forward.AngleTo(air) > k_falling)
        {
            m_aircraft.Steering = new Steering(Vector3.Cross(forward, air / speed) * k_correcting, k_grip * grip * grip);
            return;
        }
        float bank = MathF.Atan2(-Vector3.Dot(right, up), Vector3.Dot(top, up)) * Scalar.k_radToDeg;
        float roll = m_rollsOver && wish.Roll != 0
            ? wish.Roll * m_rollRate
            : Math.Clamp(((wish.IsOnWheels ? 0 : wish.Turn * m_turn + wish.Roll * k_steepestTurn) - bank) * k_correcting, -m_rollRate, m_rollRate);

        Vector3 turning = -forward * roll;
        if (m_loops && MathF.Abs(wish.Climb) > 0.9f)
        {
            turning -= right * (wish.Climb * m_pitchRate);
        }
        else
        {
            float path = MathF.Asin(Math.Clamp(Vector3.Dot(air, up) / speed, -1, 1)) * Scalar.k_radToDeg;
            float wanted = wish.Climb * m_climb + (wish.HasPower ? wish.Power * m_powerClimb : -m_glide);
            float angle = -MathF.Atan2(Vector3.Dot(top, air), Vector3.Dot(forward, air)) * Scalar.k_radToDeg;
            float climb = MathF.Min((wanted - path) * k_correcting, (k_steepestAir - angle) * k_correcting);
            turning -= Vector3.Cross(up, forward).NormalisedOrZero() * Math.Clamp(climb, -m_pitchRate, m_pitchRate);
        }
        turning *= Scalar.k_degToRad;
        float lean = Math.Clamp(bank, -k_steepestTurn, k_steepestTurn) * Scalar.k_degToRad;
        turning += up * (m_aircraft.Physics.GetGravity().Length() * MathF.Tan(lean) / speed);
        m_aircraft.Steering = new Steering(turning, k_grip * grip * grip);
    }
}
