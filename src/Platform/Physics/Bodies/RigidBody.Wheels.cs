using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Platform.Physics;

/// <summary>What wheels need while the solver is at work: the body as it is now, and pushes that act at once.</summary>
public sealed partial class RigidBody
{
    /// <summary>Steps after which wheels take their seats again, should they have been moved on the body.</summary>
    private const int k_stepsSeated = 8;

    private readonly List<WheelCollider> m_wheels = [];
    private WheelGround? m_ground;
    private bool m_startsAtLastWheel;
    private bool m_areSeated;

    /// <summary>Where the body was when its wheels looked for ground last, and in which step.</summary>
    private (Vector3 Place, Quaternion Turn, int Step) m_lookedFrom;

    /// <summary>Its wheels may carry more or less now: see <see cref="WheelCollider.SprungMass"/>.</summary>
    public event Action? WheelLoadsChanged;

    internal bool HasWheels => m_wheels.Count > 0;

    /// <summary>Lets a parked car fall when what it stands on is taken away.</summary>
    internal void NoticeGround()
    {
        if (IsSleeping && !m_isKinematic && m_wheels.Exists(static wheel => wheel.HasLostGround()))
            WakeUp();
    }

    internal void Mount(WheelCollider wheel)
    {
        m_wheels.Add(wheel);
        NoteLoads();
    }

    internal void Unmount(WheelCollider wheel)
    {
        m_wheels.Remove(wheel);
        NoteLoads();
    }

    /// <summary>Stops the body and its wheels, which would drive it away if they still turned.</summary>
    public void Halt()
    {
        (Velocity, AngularVelocity) = (default, default);
        foreach (WheelCollider wheel in m_wheels)
            wheel.Halt();
    }

    private void NoteLoads()
    {
        m_areSeated = false;
        WheelLoadsChanged?.Invoke();
    }

    /// <summary>Has the wheels take their seats anew, because one sits or steers otherwise.</summary>
    internal void Unseat() => m_areSeated = false;

    /// <summary>Lets the wheels look for ground, and answers whether any of them stands on another body.</summary>
    private bool LookDown()
    {
        if (m_wheels.Count == 0)
            return false;
        (Vector3 place, Quaternion turn) = NowOf(Vector3.Zero);
        bool isOnAnother = false;
        if (m_lookedFrom.Step == Space.StepCount && WayBetween(place, turn, m_lookedFrom.Place, m_lookedFrom.Turn) < k_hair)
        {
            foreach (WheelCollider wheel in m_wheels)
                isOnAnother |= wheel.LookAgain();
            return isOnAnother;
        }
        m_lookedFrom = (place, turn, Space.StepCount);
        SeatWheels();
        Bounds? ways = null;
        float margin = 0;
        int mask = 0;
        foreach (WheelCollider wheel in m_wheels)
        {
            Bounds way = wheel.LookAhead();
            ways = ways?.With(way) ?? way;
            (margin, mask) = (MathF.Max(margin, wheel.Seat.Radius), mask | wheel.Seat.Mask);
        }
        m_ground ??= new WheelGround(this);
        m_ground.Prepare(ways!.Value, margin, mask);
        foreach (WheelCollider wheel in m_wheels)
            isOnAnother |= wheel.LookDown(m_ground);
        return isOnAnother;
    }

    /// <summary>Lets the wheels push. Each takes up what the ones before it left; if the same one always began, cars would pull to its side.</summary>
    private void PushWheels(float time)
    {
        m_startsAtLastWheel = !m_startsAtLastWheel;
        for (int i = 0; i < m_wheels.Count; i++)
            m_wheels[m_startsAtLastWheel ? m_wheels.Count - 1 - i : i].Push(time);
    }

    private bool HaveWheelsMoved()
    {
        bool haveMoved = false;
        foreach (WheelCollider wheel in m_wheels)
            haveMoved |= wheel.HasMovedVisibly();
        return haveMoved;
    }

    /// <summary>Acceleration by gravity and other steady pulls.</summary>
    internal Vector3 Pull => SteadyPull + (UsesGravity ? Space.Gravity : Vector3.Zero);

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

    /// <summary>World pose, at this moment of the step, of a place as seen from the centre of mass.</summary>
    internal (Vector3 Place, Quaternion Turn) NowOf(Vector3 fromCenter)
    {
        ref RigidBodyData data = ref m_solid!.Data;
        Quaternion turn = data.Orientation.Plain();
        return (data.Position.ToMetres() + turn.Rotate(fromCenter), turn);
    }

    /// <summary>
    /// Gives each wheel its share of the mass: they carry the body without tipping it, as evenly as can be, so the shares
    /// grow evenly along x and z.
    /// </summary>
    internal void SeatWheels()
    {
        if (m_areSeated && (Space.StepCount + Serial) % k_stepsSeated != 0)
            return;
        m_areSeated = true;
        float xx = 0, xz = 0, zz = 0, x = 0, z = 0;
        foreach (WheelCollider wheel in m_wheels)
        {
            Vector3 seat = wheel.TakeSeat();
            (x, z) = (x + seat.X, z + seat.Z);
            (xx, xz, zz) = (xx + seat.X * seat.X, xz + seat.X * seat.Z, zz + seat.Z * seat.Z);
        }
        int count = m_wheels.Count;
        float even = Mass / count;
        (float middleX, float middleZ) = (x / count, z / count);
        (xx, xz, zz) = (xx - x * middleX, xz - x * middleZ, zz - z * middleZ);
        float determinant = xx * zz - xz * xz;
        (float slopeX, float slopeZ) = determinant < 1e-12f ? (0, 0) : ((-x * zz + z * xz) / determinant, (-z * xx + x * xz) / determinant);
        foreach (WheelCollider wheel in m_wheels)
        {
            Vector3 seat = wheel.Seat.Place;
            float share = even * (1 + slopeX * (seat.X - middleX) + slopeZ * (seat.Z - middleZ));
            wheel.Load = Math.Clamp(share, even * 0.05f, Mass);
        }
    }
}
