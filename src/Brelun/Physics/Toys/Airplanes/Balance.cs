namespace Brelun.Physics;

/// <summary>
/// The sense of balance of a toy airplane: it flies where its pilot points and levels out when nobody does. It holds
/// the airplane by the air that passes, so it can't do anything for one that stands still.
/// </summary>
public sealed class Balance : Component
{
    /// <summary>How fast the airplane corrects a direction, and its turning in the air and on wheels: shares in a second.</summary>
    private const float k_correcting = 7, k_grip = 400, k_wheelGrip = 100;

    /// <summary>Degrees at which wings still carry.</summary>
    private const float k_steepestAir = 11;

    private const float k_steepestTurn = 70;

    /// <summary>Degrees between nose and motion from which on it only falls, and turns its nose there first.</summary>
    private const float k_falling = 40;

    /// <summary>Part of the cruising speed below which no air holds the airplane.</summary>
    private const float k_slow = 0.2f;

    /// <summary>Seconds after which whoever doesn't steer is led past walls.</summary>
    private const float k_dreaming = 1;

    /// <summary>Seconds of its way in which the airplane sees a wall; and degrees that it climbs when it sees no ceiling.</summary>
    private const float k_foresight = 1.2f, k_climbInRoom = 45;

    /// <summary>Metres at scale 1 from its middle to a wall that it nearly touches.</summary>
    private const float k_nose = 0.18f;

    /// <summary>Metres a second for each metre between it and a wall, at most.</summary>
    private const float k_cushion = 5;

    /// <summary>
    /// Seconds of gas that brings the airplane nowhere, and in which it then comes free; its speeds back and up, in
    /// cruising speeds, and its turning in radians a second.
    /// </summary>
    private const float k_patience = 0.5f, k_backing = 0.5f, k_backSpeed = 0.4f, k_hop = 0.5f, k_highestHop = 3, k_turnAway = 4;

    /// <summary>Seconds of pulling after which the airplane loops: whoever only wants to climb has let go of the stick by then.</summary>
    private const float k_loopsAfter = 1.3f;

    /// <summary>The part of its cruising speed at which it lifts off.</summary>
    private const float k_takeOff = 0.9f;

    /// <summary>
    /// What of its weight the air carries straight up at cruise, however it banks: wings that carried all of it would
    /// turn faster than anybody can follow.
    /// </summary>
    internal const float k_carried = 0.78f;

    /// <summary>What more and less power do to its speed, and how fast it brakes to that: a share in a second.</summary>
    private const float k_powerSpeed = 0.25f, k_braking = 20;

    /// <summary>Degrees of bank in a turn.</summary>
    [Authored(optional: true)] public float m_turn = 42;

    /// <summary>Degrees of climb and dive at full stick.</summary>
    [Authored(optional: true)] public float m_climb = 25;

    /// <summary>Degrees that more and less power add to a climb.</summary>
    [Authored(optional: true)] public float m_powerClimb = 18;

    /// <summary>Degrees down without an engine.</summary>
    [Authored(optional: true)] public float m_glide = 8;

    /// <summary>How fast it rolls and pitches, in degrees a second.</summary>
    [Authored(optional: true)] public float m_rollRate = 160, m_pitchRate = 90;

    /// <summary>Whether it rolls over, and loops, for as long as the stick is held; others only lean, and climb.</summary>
    [Authored(optional: true)] public bool m_rollsOver, m_loops;

    /// <summary>Metres a second from which on the air holds it well, at scale 1.</summary>
    [Authored(optional: true)] public float m_cruise = 1.2f;

    private Aircraft m_aircraft = null!;
    private Lookout m_lookout = null!;
    private float m_pulled, m_straightFor, m_heldFor;
    private int m_tries;

    protected override void OnCreated()
    {
        m_aircraft = Get<Aircraft>()!;
        m_lookout = new Lookout(m_aircraft);
    }

    /// <param name="Climb">1 is up.</param>
    /// <param name="HasPilot">Who doesn't want to hit a wall.</param>
    internal readonly record struct Wish(float Turn, float Roll, float Climb, float Power, bool HasPower, bool IsOnWheels, bool HasPilot)
    {
        internal bool GivesGas => HasPower && Power > 0;
        internal bool Steers => (Turn, Roll, Climb) != (0, 0, 0) || Power < 0;
    }

    internal void Hold(in Wish wish)
    {
        RigidBody body = m_aircraft.Body;
        Vector3 air = m_aircraft.Airspeed, weight = m_aircraft.Physics.GetGravity(), up = -weight.NormalisedOrZero();
        if (up == Vector3.Zero)
            return;
        float cruise = m_cruise * m_aircraft.Scale, speed = air.Length(), grip = MathF.Min(speed / cruise, 1);
        body.AddForce(weight * (-k_carried * grip), ForceMode.Acceleration);
        Vector3 forward = body.Rotation.Rotate(Vector3.UnitZ);
        m_straightFor = wish.Steers || !wish.HasPilot ? 0 : m_straightFor + World.Clock.Delta;
        m_heldFor = wish.GivesGas && (grip < k_slow || m_heldFor > k_patience) ? m_heldFor + World.Clock.Delta : 0;
        if (m_heldFor > k_patience)
        {
            ComeFree(body, up, cruise);
            return;
        }
        if (wish.IsOnWheels && (grip < k_takeOff || wish.Power <= 0))
        {
            m_aircraft.Steering = StandUpright(body, up);
            return;
        }
        if (grip < k_slow)
            return;
        if (grip == 1)
            m_tries = 0;
        float firmness = k_grip * grip * grip;
        if (forward.AngleTo(air) > k_falling)
        {
            m_aircraft.Steering = new Steering(Vector3.Cross(forward, air / speed) * k_correcting, firmness);
            return;
        }
        float tooFast = speed - cruise * (1 + wish.Power * k_powerSpeed);
        if (tooFast > 0 && wish.HasPower)
            body.AddForce(air * (-tooFast / speed * k_braking), ForceMode.Acceleration);

        Lookout.Wall wall = m_straightFor > k_dreaming && !wish.IsOnWheels ? m_lookout.FindWall(forward, speed * k_foresight, up) : default;
        if (wall.Side != 0)
            KeepOff(body, wall.Way, wall.Distance - k_nose * m_aircraft.Scale);
        Vector3 right = body.Rotation.Rotate(Vector3.UnitX), top = body.Rotation.Rotate(Vector3.UnitY);
        float bank = MathF.Atan2(-Vector3.Dot(right, up), Vector3.Dot(top, up)) * Scalar.k_radToDeg;
        float lean = Math.Clamp(bank, -k_steepestTurn, k_steepestTurn) * Scalar.k_degToRad;
        // Slow ones would turn on the spot.
        Vector3 rolling = -forward * Roll(wish, bank, wall), along = up * (weight.Length() * (1 - k_carried) * MathF.Tan(lean) / MathF.Max(speed, cruise));
        m_aircraft.Steering = new Steering((rolling + Pitch(wish, air, up, forward, right, top)) * Scalar.k_degToRad + along, firmness);
    }

    /// <summary>Holds the airplane off a wall: the nearer it is, the slower it comes.</summary>
    private static void KeepOff(RigidBody body, Vector3 way, float room) =>
        body.Velocity += way * MathF.Max(-room * k_cushion - Vector3.Dot(body.Velocity, way), 0);

    /// <summary>
    /// Frees an airplane that something bars the way: back a little, upright, and another way. Each time to the other
    /// side, and with a higher hop.
    /// </summary>
    private void ComeFree(RigidBody body, Vector3 up, float cruise)
    {
        if (m_heldFor - World.Clock.Delta <= k_patience)
        {
            body.Velocity += up * (MathF.Min(m_tries * k_hop, k_highestHop) * cruise);
            m_tries++;
        }
        if (m_heldFor > k_patience + k_backing)
            m_heldFor = 0;
        Vector3 back = -body.Rotation.Rotate(Vector3.UnitZ).ProjectOnPlane(up).NormalisedOrZero();
        body.Velocity = body.Velocity.ProjectOn(up) + back * (k_backSpeed * cruise);
        Vector3 turning = up * (m_tries % 2 == 0 ? k_turnAway : -k_turnAway);
        m_aircraft.Steering = new Steering(Vector3.Cross(body.Rotation.Rotate(Vector3.UnitY), up) * k_correcting + turning, k_wheelGrip);
    }

    /// <summary>Keeps an airplane on its wheels upright. These steer by themselves, but also brake, which shall not put it on its nose or a wing.</summary>
    private static Steering StandUpright(RigidBody body, Vector3 up)
    {
        Vector3 forward = body.Rotation.Rotate(Vector3.UnitZ), tipping = Vector3.Cross(body.Rotation.Rotate(Vector3.UnitY), up);
        // Its tail may stand lower than its nose.
        Vector3 righting = Vector3.Dot(forward, up) < 0 ? tipping : forward * Vector3.Dot(tipping, forward);
        return new Steering(body.AngularVelocity.ProjectOnPlane(forward) + righting * k_correcting, k_wheelGrip);
    }

    /// <returns>Degrees a second, to the right.</returns>
    private float Roll(in Wish wish, float bank, in Lookout.Wall wall)
    {
        if (wall.Side != 0 && !wish.Steers)
            return Math.Clamp((wall.Side * k_steepestTurn - bank) * k_correcting, -m_rollRate, m_rollRate);
        if (m_rollsOver && wish.Roll != 0)
            return wish.Roll * m_rollRate;
        float wanted = wish.IsOnWheels ? 0 : wish.Turn * m_turn + wish.Roll * k_steepestTurn;
        return Math.Clamp((wanted - bank) * k_correcting, -m_rollRate, m_rollRate);
    }

    /// <returns>Degrees a second.</returns>
    private Vector3 Pitch(in Wish wish, Vector3 air, Vector3 up, Vector3 forward, Vector3 right, Vector3 top)
    {
        m_pulled = MathF.Abs(wish.Climb) > 0.9f ? m_pulled + World.Clock.Delta : 0;
        if (m_loops && m_pulled > k_loopsAfter)
            return -right * (wish.Climb * m_pitchRate);
        float path = MathF.Asin(Math.Clamp(Vector3.Dot(air.NormalisedOrZero(), up), -1, 1)) * Scalar.k_radToDeg;
        float wanted = wish.Climb * m_climb + (wish.HasPower ? wish.Power * m_powerClimb : -m_glide);
        float reach = air.Length() * k_foresight;
        if (wish.HasPilot && m_lookout.FindRoomAbove(reach, up) is var room && room < reach)
        {
            KeepOff(m_aircraft.Body, -up, room);
            wanted = MathF.Min(wanted, room / reach * k_climbInRoom);
        }
        float angle = -MathF.Atan2(Vector3.Dot(top, air), Vector3.Dot(forward, air)) * Scalar.k_radToDeg;
        float climb = MathF.Min(wanted - path, k_steepestAir - angle) * k_correcting;
        return -Vector3.Cross(up, forward).NormalisedOrZero() * Math.Clamp(climb, -m_pitchRate, m_pitchRate);
    }
}
