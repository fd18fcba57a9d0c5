namespace Brelun.Xr;

/// <summary>
/// Where a hand goes with what it holds. The point that was pressed stays under the mouse, and the thing stays on what
/// is seen below it: table, floor, sofa, another thing. So it lies where it is let go. It rises over whatever is in its
/// way, and the wheel lifts it towards the eyes.
/// </summary>
internal sealed partial class Dragging
{
    /// <summary>Parts of the way in a second, and metres a second. Away is how things are thrown.</summary>
    private static readonly (float Rate, float Fastest) s_away = (18, 4), s_back = (30, 8), s_up = (50, 6), s_calmlyUp = (25, 2), s_down = (14, 1.5f);

    /// <summary>
    /// Metres a second above which it only passes over other things. To be put on one of them, it slows down there.
    /// </summary>
    private const float k_passingSpeed = 0.3f;

    /// <summary>Seconds by which it sees where it is going, beside the frames that it is late: else it would sweep things away.</summary>
    private const float k_foresight = 0.08f;

    /// <summary>Seconds of its way that it keeps from others while it moves.</summary>
    private const float k_berth = 0.03f;

    /// <summary>Above what it passes.</summary>
    private const float k_clearance = 0.02f;

    private const float k_settled = 0.002f;
    private const float k_longestSettling = 1;
    private const float k_longestClimb = 0.3f;
    private const float k_stuckSpeed = 0.02f;

    private readonly Surroundings m_surroundings = new();
    private readonly List<Bounds> m_parts = [];

    /// <summary>The hand, as seen from the point that it took, when the head looks ahead.</summary>
    private Pose m_hand;

    private SceneObject? m_thing;
    private float m_depth;

    /// <summary>From its place on the line of sight.</summary>
    private Vector3 m_shift;

    private Vector3 m_lastPlace;
    private float m_lastRise;
    private Vector3 m_velocity;

    /// <summary>Where it stays as long as it rises.</summary>
    private Vector3 m_waitingPlace;
    private float m_climbingTime;

    /// <summary>What it has still to make up for after that, sideways.</summary>
    private Vector3 m_delay;

    private Vector3 m_lastThingPlace;
    private float m_settlingTime;

    /// <summary>It is about to come to rest where the mouse is: let go now, it would miss that place.</summary>
    internal bool IsSettling { get; private set; }

    internal void Begin(in HandInput input, Pose hand, Vector3 taken)
    {
        m_hand = new Pose(taken, Heading(input.Head)).ToLocal(hand);
        m_depth = Vector3.Dot(taken - input.Head.Position, input.Head.Forward);
        m_thing = null;
        m_shift = m_delay = Vector3.Zero;
        IsSettling = false;
    }

    internal void Update(in HandInput input)
    {
        if (input.Delta > 0 && input.Spread == Vector3.Zero && HeldThing.Find(input.Tracker, m_parts) is { } held)
        {
            Drag(input, held);
            if (m_standsUp && m_isStirred)
                StandUp(input, held);
        }
        else
            (m_thing, IsSettling, m_depth) = (null, false, HandControls.Push(m_depth, input.Push));
    }

    internal Pose FindHand(in HandInput input)
    {
        Pose hand = HandAt(input, m_depth);
        return hand with { Position = hand.Position + m_shift };
    }

    private void Drag(in HandInput input, in HeldThing held)
    {
        m_surroundings.LookFor(held);
        if (m_thing != held.SceneObject)
            Take(input, held);
        NoteMoves(input);
        bool isPassing = m_speed > k_passingSpeed || m_companionDepth is not null;
        float? surface = FindSurface(input, held, isPassing, out Vector3 shift);
        if (input.Push != 0)
            Lift(input.Push, surface);
        if (!m_isStirred)
            return;

        if (m_reach < surface)
            shift = Vector3.Zero;
        GoTo(MathF.Min(surface ?? m_depth, m_companionDepth ?? m_reach), shift, input, held, isPassing);
    }

    /// <summary>A part of the way in each frame, and round what is in it.</summary>
    private void GoTo(float goal, Vector3 shift, in HandInput input, in HeldThing held, bool isPassing)
    {
        float depth = Ease(m_depth, goal, s_away, s_back, input.Delta);
        Pose place = HandAt(input, depth).ToWorld(held.Grip);
        place = place with { Position = place.Position + shift };
        m_velocity = Vector3.Lerp(m_velocity, (place.Position - m_lastPlace) / input.Delta, 0.5f);
        m_lastPlace = place.Position;
        // At the edges of other things it changes from frame to frame.
        float rise = m_lastRise = MathF.Max(FindRise(held, place, input.Delta), m_lastRise - s_down.Fastest * input.Delta);
        if (rise > 0 && (isPassing || m_climbingTime > 0 || MathF.Abs(goal - depth) + m_delay.Length() > k_clearance))
            rise += k_clearance;

        // First up, then over: the thing follows its hand a little later.
        Vector3 now = HandAt(input, m_depth).ToWorld(held.Grip).Position, thing = held.SceneObject.Transform.Position;
        bool isOver = rise + shift.Y > 0;
        float ascent = isOver ? place.Position.Y - now.Y : 0;
        m_shift.Y = Ease(m_shift.Y, rise + ascent, isPassing ? s_up : s_calmlyUp, s_down, input.Delta);
        float left = Vector3.Distance(now + m_shift, thing) + MathF.Abs(goal - m_depth);
        bool isClimbing = isOver && m_speed < k_throwingSpeed && now.Y + rise + ascent - thing.Y > k_clearance / 2;
        m_climbingTime = isClimbing ? m_climbingTime + input.Delta : 0;
        if (isClimbing && m_climbingTime < k_longestClimb)
        {
            m_shift = m_shift with { X = m_waitingPlace.X - now.X, Z = m_waitingPlace.Z - now.Z };
            m_delay = m_shift - shift;
        }
        else
        {
            m_depth = depth;
            m_waitingPlace = HandAt(input, m_depth).ToWorld(held.Grip).Position;
            m_delay *= MathF.Exp(-s_back.Rate * input.Delta);
            m_shift = new Vector3(shift.X + m_delay.X, m_shift.Y - (isOver ? m_waitingPlace.Y - now.Y : 0), shift.Z + m_delay.Z);
            m_waitingPlace += m_shift;
        }
        NoteSettling(left + MathF.Abs(rise + shift.Y - m_shift.Y), thing, input.Delta);
    }

    /// <param name="left">Of its way, in metres.</param>
    private void NoteSettling(float left, Vector3 thing, float delta)
    {
        bool isThrown = m_speed > k_throwingSpeed;
        // Something may hold it back for good.
        bool isStuck = m_climbingTime == 0 && Vector3.Distance(thing, m_lastThingPlace) < k_stuckSpeed * delta && m_settlingTime > k_foresight;
        m_lastThingPlace = thing;
        m_settlingTime = isThrown ? 0 : m_settlingTime + delta;
        IsSettling = left > k_settled && !isThrown && !isStuck && m_settlingTime < k_longestSettling;
    }

    /// <summary>Here and, when it moves fast, on the way from where the thing still is to where it soon will be.</summary>
    private float FindRise(in HeldThing held, Pose place, float delta)
    {
        const int samples = 4;
        float rise = MathF.Max(m_surroundings.FindRise(held, place), m_surroundings.FindRise(held, place, 0)), speed = m_velocity.Length();
        if (speed < k_passingSpeed)
            return rise;
        Vector3 from = held.SceneObject.Transform.Position with { Y = place.Position.Y }, to = place.Position + m_velocity * (k_foresight + delta);
        float margin = MathF.Min(speed * k_berth, k_clearance);
        for (int i = 0; i <= samples; i++)
            rise = MathF.Max(rise, m_surroundings.FindRise(held, place with { Position = Vector3.Lerp(from, to, (float)i / samples) }, margin));
        return rise;
    }

    private float? FindSurface(in HandInput input, in HeldThing held, bool isPassing, out Vector3 shift)
    {
        Vector3 direction = input.Aim.Ray.Direction;
        Pose nearest = HandAt(input, HandControls.k_nearest).ToWorld(held.Grip);
        return HandControls.k_nearest + m_surroundings.FindWay(held, nearest, direction, isPassing, isAbove: m_shift.Y > k_clearance, out shift) * Vector3.Dot(direction, input.Head.Forward);
    }

    private Pose HandAt(in HandInput input, float depth) => new Pose(input.Aim.AtDepth(input.Head, depth), Heading(input.Head)).ToWorld(m_hand);

    /// <summary>Things stay upright when the head nods.</summary>
    private static Quaternion Heading(Pose head) => Rotation.FromEuler(0, head.Rotation.ToEuler().Y, 0);

    private static float Ease(float from, float to, (float Rate, float Fastest) more, (float Rate, float Fastest) less, float delta)
    {
        (float rate, float fastest) = to > from ? more : less;
        return from + Math.Clamp((to - from) * (1 - MathF.Exp(-rate * delta)), -fastest * delta, fastest * delta);
    }
}
