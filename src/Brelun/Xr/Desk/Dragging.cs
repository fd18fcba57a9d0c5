namespace Brelun.Xr;

/// <summary>
/// Where a held thing goes. The point that was pressed stays under the mouse, and the thing stays on what is seen below
/// it: so it lies where it is let go. Lifted off, it stays at its distance and never flees to what lies far behind. It
/// rises over whatever is in its way, and the wheel moves it nearer or farther.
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

    /// <summary>Higher things aren't risen over: it goes by before them, and stays under the mouse.</summary>
    private const float k_highestHop = 0.06f;

    private const float k_settled = 0.002f;
    private const float k_longestSettling = 1;
    private const float k_longestClimb = 0.3f;
    private const float k_stuckSpeed = 0.02f;

    private readonly Surroundings m_surroundings = new();
    private readonly LandingSpot m_spot = new();
    private readonly List<Bounds> m_parts = [];

    private bool m_isLetGo;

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

    internal HeldThing? Held { get; private set; }

    /// <summary>Where it is held; null while nothing is.</summary>
    internal Vector3? Point { get; private set; }

    /// <param name="isLetGo">The hand still has it, but only until it has come to where it shall stay.</param>
    internal void Update(in HandInput input, bool isLetGo)
    {
        if (isLetGo && !m_isLetGo)
            m_settlingTime = 0;
        m_isLetGo = isLetGo;
        if (input.Delta <= 0)
            return;
        if (HeldThing.Find(input.Tracker, m_parts) is not { } held)
        {
            End();
            return;
        }
        if (Held?.SceneObject != held.SceneObject)
            Take(input, held);
        Held = Drag(input, held);
        Point = PointAt(input, m_depth) + m_shift;
        input.Tracker!.LeadTo(Point.Value);
    }

    internal void End()
    {
        (Held, Point, IsSettling) = (null, null, false);
        m_spot.Hide();
    }

    private HeldThing Drag(in HandInput input, HeldThing held)
    {
        FollowHeading(input);
        TurnAndGrow(input);
        NoteMoves(input);
        if (!held.IsSolid)
        {
            m_depth = HandControls.Push(m_depth, input.Push);
            return held;
        }
        if (FindPlaceBeforeWindow(input, held) is { } before)
        {
            m_depth = Ease(m_depth, before, s_away, s_back, input.Delta);
            m_shift = m_delay = Vector3.Zero;
            m_spot.Hide();
            return held;
        }
        if (m_isInMenu)
            held = LeaveMenu(input, held);
        m_surroundings.LookFor(held);
        if (m_isLying && m_isStirred)
            StandUp(input, held);
        bool isPassing = !m_isLetGo && (m_speed > k_passingSpeed || m_companionDepth is not null);
        Landing? landing = FindLanding(input, held, isPassing, m_isLetGo);
        if (input.Push != 0)
            Lift(input, landing);
        if (HangsThere(landing, held))
            TurnFlat(input, held, landing!.Value.Wall!.Value);
        if (m_isStirred)
            GoTo(ChooseDepth(input, landing, held, out Vector3 shift), shift, input, held, isPassing);
        if (held.Falls && !HangsThere(landing, held))
            ShowSpot(input, held);
        else
            m_spot.Hide();
        return held;
    }

    /// <summary>Let go, it may go on to the top of something, or fall.</summary>
    private void ShowSpot(in HandInput input, in HeldThing held)
    {
        Bounds box = held.FindBox();
        Vector3 toFoot = box.Center with { Y = box.Min.Y }, foot = PlaceAt(input, held, m_depth) + m_shift + toFoot;
        Vector3? ground = FindLanding(input, held, isPassing: false, isLetGo: true) is { IsGround: true } landing
            ? PlaceAt(input, held, landing.Distance) + landing.Shift + toFoot
            : m_surroundings.FindBelow(foot);
        if (ground is { } place)
            m_spot.Show(input.World, foot, place, MathF.Min(box.Extents.X, box.Extents.Z));
        else
            m_spot.Hide();
    }

    /// <summary>A part of the way in each frame, and round what is in it.</summary>
    private void GoTo(float goal, Vector3 shift, in HandInput input, in HeldThing held, bool isPassing)
    {
        float depth = Ease(m_depth, goal, s_away, s_back, input.Delta);
        Vector3 place = PlaceAt(input, held, depth) + shift;
        m_velocity = Vector3.Lerp(m_velocity, (place - m_lastPlace) / input.Delta, 0.5f);
        m_lastPlace = place;
        // At the edges of other things it changes from frame to frame.
        float rise = MathF.Max(FindRise(held, place, input.Delta), m_lastRise - s_down.Fastest * input.Delta);
        Vector3 thing = held.SceneObject.Transform.Position;
        if (!m_isLetGo && IsBarred(input, held, goal, depth, shift, rise, isPassing))
        {
            rise = 0;
            Vector3 toEyes = -input.Aim.Ray.Direction;
            depth = MathF.Min(depth, m_depth);
            place = PlaceAt(input, held, depth);
            float back = m_surroundings.FindWayBack(held, place, m_velocity.ProjectOnPlane(toEyes) * (k_foresight + input.Delta), toEyes);
            place += toEyes * back;
            depth += back * Vector3.Dot(toEyes, input.Head.Forward);
            if (m_climbingTime < k_longestClimb && m_surroundings.IsInTheWay(held, thing, place, k_clearance / 2))
            {
                m_climbingTime += input.Delta;
                float nearer = Vector3.Dot(place - thing, toEyes);
                Vector3 aside = (place - thing).ProjectOnPlane(toEyes) with { Y = 0 };
                // First nearer, then past; and first past, then farther. What it touches it would drag along.
                if (nearer <= 0)
                    m_waitingPlace = place - toEyes * nearer;
                else if (m_surroundings.IsInTheWay(held, thing, thing + toEyes * nearer, k_clearance / 2))
                    m_waitingPlace = thing - aside.NormalisedOrZero() * k_clearance;
                else
                    m_waitingPlace = thing + toEyes * nearer;
                m_depth = depth;
                m_shift = m_delay = m_waitingPlace - PlaceAt(input, held, depth);
                m_lastRise = 0;
                return;
            }
            goal = m_depth = depth;
            shift = Vector3.Zero;
        }
        m_lastRise = rise;
        bool isMoving = isPassing || !m_isLetGo && m_speed > k_stuckSpeed || m_climbingTime > 0;
        if (rise > 0 && (isMoving || MathF.Abs(goal - depth) + m_delay.Length() > k_clearance))
            rise += k_clearance;

        // First up, then over: the thing follows a little later.
        Vector3 now = PlaceAt(input, held, m_depth);
        bool isOver = rise + shift.Y > 0 || m_surroundings.IsInTheWay(held, thing, place, 0);
        float ascent = isOver ? place.Y - now.Y : 0;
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
            m_waitingPlace = PlaceAt(input, held, m_depth);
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

    /// <summary>Here or on the way to where it shall go is something too high to be risen over.</summary>
    private bool IsBarred(in HandInput input, in HeldThing held, float goal, float depth, Vector3 shift, float rise, bool isPassing)
    {
        const int samples = 3;
        float highest = isPassing ? k_clearance : FindHighestHop(input, held);
        for (int i = 1; i <= samples && goal > depth && rise <= highest; i++)
            rise = m_surroundings.FindRise(held, PlaceAt(input, held, Scalar.Lerp(depth, goal, (float)i / samples)) + shift, 0);
        return rise > highest;
    }

    /// <summary>Behind what it has just passed it comes down a little early, the more so the longer it is.</summary>
    private static float FindHighestHop(in HandInput input, in HeldThing held)
    {
        Vector3 half = held.FindBox().Extents, sight = input.Aim.Ray.Direction;
        return k_highestHop + MathF.Max(half.X, half.Z) * MathF.Max(-sight.Y, 0);
    }

    /// <summary>Here and, when it moves fast, on the way from where the thing still is to where it soon will be.</summary>
    private float FindRise(in HeldThing held, Vector3 place, float delta)
    {
        const int samples = 4;
        float rise = MathF.Max(m_surroundings.FindRise(held, place), m_surroundings.FindRise(held, place, 0)), speed = m_velocity.Length();
        if (speed < k_passingSpeed)
            return rise;
        Vector3 from = held.SceneObject.Transform.Position with { Y = place.Y }, to = place + m_velocity * (k_foresight + delta);
        float margin = MathF.Min(speed * k_berth, k_clearance);
        for (int i = 0; i <= samples; i++)
            rise = MathF.Max(rise, m_surroundings.FindRise(held, Vector3.Lerp(from, to, (float)i / samples), margin));
        return rise;
    }

    /// <summary>Behind a window one would lose sight of it.</summary>
    private float? FindPlaceBeforeWindow(in HandInput input, in HeldThing held)
    {
        if (!input.World.Physics.Raycast(input.Aim.Ray, HandControls.k_farthest, out RayHit window, Layers.k_interface, filter: Aim.s_canPointAt))
            return null;
        float depth = Vector3.Dot(window.Point - input.Head.Position, input.Head.Forward) - held.FindBox().Extents.Length();
        return m_isInMenu || depth < FloatingDepth(input) ? MathF.Max(depth, HandControls.k_nearest) : null;
    }

    /// <summary>Its distance is the depth at which the thing is held there.</summary>
    private Landing? FindLanding(in HandInput input, in HeldThing held, bool isPassing, bool isLetGo)
    {
        const float nearest = HandControls.k_nearest;
        Vector3 direction = input.Aim.Ray.Direction;
        float depthOfWay = Vector3.Dot(direction, input.Head.Forward), wanted = MathF.Max(FloatingDepth(input) - nearest, 0) / depthOfWay;
        return m_surroundings.FindLanding(held, PlaceAt(input, held, nearest), direction, wanted, isPassing, isLetGo) is { } landing
            ? landing with { Distance = nearest + landing.Distance * depthOfWay }
            : null;
    }

    private static Vector3 PointAt(in HandInput input, float depth) => input.Aim.AtDepth(input.Head, depth);

    private static Vector3 PlaceAt(in HandInput input, in HeldThing held, float depth) => PointAt(input, depth) + held.Offset;

    private static float Ease(float from, float to, (float Rate, float Fastest) more, (float Rate, float Fastest) less, float delta)
    {
        (float rate, float fastest) = to > from ? more : less;
        return from + Math.Clamp((to - from) * (1 - MathF.Exp(-rate * delta)), -fastest * delta, fastest * delta);
    }
}
