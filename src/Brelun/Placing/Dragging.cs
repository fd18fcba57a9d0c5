namespace Brelun.Placing;

/// <summary>
/// Where a held thing goes. The point that was pressed stays under the mouse, and the thing stays on what is seen below
/// it: so it lies where it is let go. Lifted off, it stays at its distance and never flees to what lies far behind. It
/// passes before whatever is in its way, and the wheel moves it nearer or farther.
/// </summary>
internal sealed partial class Dragging
{
    /// <summary>Parts of the way in a second by which a thing goes away or to its place, and comes nearer.</summary>
    private const float k_away = 18, k_near = 30;

    /// <summary>Metres a second at which it glides, and by which it is faster for each one that is left, as from the lawn back to the table.</summary>
    private const float k_fastest = 2, k_hurry = 5;

    /// <summary>Metres a second above which a thing only passes by others. To be put on one of them, it slows down there.</summary>
    private const float k_passingSpeed = 0.3f;

    /// <summary>Seconds of its way that a thing keeps from what it passes, so as to be before it in time.</summary>
    private const float k_foresight = 0.04f;

    /// <summary>How much farther a surface under the mouse may go off than the mouse goes on. More is an edge: there it glides.</summary>
    private const float k_steepestWay = 3;

    /// <summary>Metres for each one of its way that a thing may be below its place there. Lower, it rises first.</summary>
    private const float k_steepestBack = 0.15f;

    /// <summary>Metres beside its place, for each one above that, from which on a thing that is let go comes down.</summary>
    private const float k_steepestDown = 0.3f;

    internal const float k_settled = 0.002f;
    private const float k_longestSettling = 2.5f;

    private readonly Surroundings m_surroundings = new();
    private readonly LandingSpot m_spot = new();
    private readonly List<Bounds> m_parts = [];

    private bool m_isLetGo;

    private float m_depth;

    /// <summary>Distance at which the thing shall be, as far as that is known.</summary>
    private float m_goal;

    /// <summary>Distance of what is seen below the mouse.</summary>
    private float m_ground;

    /// <summary>How far the thing is from its place on the line of sight, and how far it shall be.</summary>
    private Vector3 m_shift, m_goalShift;

    /// <summary>Where the foot of the thing will be if it is let go; null if that isn't known.</summary>
    private Vector3? m_rest;

    private float m_settlingTime;

    /// <summary>The thing is about to come to rest where the mouse is: let go now, it would miss that place.</summary>
    internal bool IsSettling { get; private set; }

    internal HeldThing? Held { get; private set; }

    /// <summary>The box around the spot that shows where the thing will come to stand.</summary>
    internal Bounds? LandingBox => m_spot.Box;

    /// <summary>Where the thing is held; null while nothing is.</summary>
    internal Vector3? Point { get; private set; }

    /// <param name="isLetGo">The hand still has it, but only until it has come to where it shall stay.</param>
    internal void Update(in HandInput input, bool isLetGo)
    {
        if (isLetGo && !m_isLetGo)
            NoteLetGo(input);
        m_isLetGo = isLetGo;
        if (input.Delta <= 0)
            return;
        if (HeldThing.Find(input.Tracker, m_parts) is not { } held)
        {
            End();
            return;
        }
        if (Held?.SceneObject != held.SceneObject)
            held = Take(input, held);
        Held = Drag(input, held);
        Point = PointAt(input, m_depth) + m_shift;
        input.Tracker!.LeadTo(Point.Value, mayFly: m_speed > ThrowingSpeed);
    }

    internal void End()
    {
        if (Held is { } held)
            LeaveForeground(held);
        (Held, Point, IsSettling, m_isPaused) = (null, null, false, false);
        m_spot.Hide();
    }

    private HeldThing Drag(in HandInput input, HeldThing held)
    {
        FollowHeading(input);
        // Held by its head, it would swing away from the mouse.
        if (input.WristTurn is not null && !m_isTurned && held is { IsSolid: true, IsFlat: false, IsGroup: false })
            held = HoldBy(input, held, held.FindBox(held.Rotation).Center);
        TurnAndGrow(input, held);
        NoteMoves(input, held);
        if (!held.IsSolid)
        {
            m_depth = HandControls.Push(m_depth, input.Push);
            return held;
        }
        if (m_isInMenu)
        {
            if (FindPlaceInMenu(input, held) is { } before)
            {
                m_goal = m_depth = Ease(m_depth, before, input.Delta);
                m_shift = Vector3.Zero;
                return held;
            }
            held = LeaveMenu(input, held);
        }
        m_surroundings.LookFor(held);
        if (m_isLying && m_isStirred)
            StandUp(input, held);
        bool isPassing = !m_isLetGo && (m_speed > k_passingSpeed || IsWalking);
        (HeldThing there, Landing? landing) = FindLandingInSize(input, held, isPassing);
        if (input.Push != 0)
            (there, landing) = Lift(input, held, landing);
        m_isInRoom |= input.Push > 0 && held.Interactible.MayStandInRoom;
        if (m_isInRoom)
            landing = null;
        bool hangs = HangsThere(landing, held);
        if (landing is { Wall: { } wall } && (hangs || landing is { IsGround: true }))
            m_isAligned |= TurnFlat(input, held, wall);
        else if (held.IsFlat && (held.IsNew || m_isAligned))
            TurnFlat(input, held, Rotation.FromEuler(0, m_heading, 0).Rotate(-Vector3.UnitZ));
        (float depth, Vector3 shift) = ChoosePlaceInSize(input, landing, held, ref there, isPassing);
        if (m_isInRoom)
            depth = MathF.Min(depth, FindDepthInRoom(input, held));
        float? nearer = FindWayBefore(input, hangs ? TurnedFlat(there, landing!.Value) : there, depth, shift, isPassing ? m_speed * k_foresight : 0);
        if (nearer is null)
            (depth, shift) = PassOthers(input, there, depth, shift);
        (float slope, m_ground) = (depth - m_ground, depth);
        (depth, shift) = StayWhereItStands(input, held) ?? StayNear(input, held, depth - (nearer ?? 0), shift);
        if (m_isStirred && !GoesIntoShelf(input, held))
            GoTo(depth, shift, slope, input, held, isThrown: m_speed > ThrowingSpeed && held.CanFly);
        ShowSpot(input, held, hangs);
        KeepInSight(input, held, hangs);
        return Hold(input, held, hangs);
    }

    /// <summary>Shows where the thing will come to stand: let go, it may go on to the top of something, or fall.</summary>
    private void ShowSpot(in HandInput input, in HeldThing held, bool hangs)
    {
        Vector3 foot = FootOf(input, held), half = held.FindBox().Extents;
        Vector3? rest = m_isLetGo || held.Falls ? m_rest : FindRestHere(input, held) ?? m_rest;
        if (!m_isLetGo && HasNoRoomBelow(input, held, rest))
            rest = (m_roomToGrow ??= FindRoomWhereItGrew(held))?.Foot ?? (held.Falls ? rest : m_beforeGrowth?.Foot ?? rest);
        if (!hangs && (rest ?? (held.Falls ? m_surroundings.FindBelow(foot) : null)) is { } spot && m_surroundings.IsSeen(spot))
            m_spot.Show(input.World, foot, spot, held.IsFlat ? half.Length() / 2 : MathF.Min(half.X, half.Z));
        else
            m_spot.Hide();
    }

    /// <summary>Lets the thing glide to a distance. On its way there it is always where the mouse points.</summary>
    private void GoTo(float goal, Vector3 shift, float slope, in HandInput input, in HeldThing held, bool isThrown)
    {
        const float fastest = 6;
        (m_goal, m_goalShift) = (goal, shift);
        shift *= MathF.Min(m_depth / goal, 1);
        bool isLevel = MathF.Abs(slope) < k_steepestWay * m_speed * input.Delta;
        if (isLevel)
            m_depth += Math.Clamp(slope, -fastest * input.Delta, fastest * input.Delta);
        float left = Vector3.Distance(m_shift, shift);
        m_settlingTime = isThrown ? 0 : m_settlingTime + input.Delta;
        IsSettling = (MathF.Abs(goal - m_depth) + left > k_settled || m_isLetGo && m_speed > k_still) && !isThrown && m_settlingTime < k_longestSettling;
        m_shift = input.IsHurried ? shift : Approach(m_shift, m_isThere && !m_isLetGo ? m_shift.MoveTowards(shift, k_calm) : shift, input.Delta, m_isLetGo);
        // Let go it is soon there, also from afar, and so is a picture where it will stay. Back over an edge it comes before others at no higher pace.
        float hurry = IsSoonThere(held) ? k_hurry * MathF.Abs(goal - m_depth) : (isLevel ? 0 : m_speed) - (left - Vector3.Distance(m_shift, shift)) / input.Delta;
        // At the edge of the picture it is longer to each depth.
        float slant = Vector3.Distance(PointAt(input, 0), PointAt(input, 1));
        m_depth = input.IsHurried ? goal : Ease(m_depth * slant, goal * slant, input.Delta, hurry) / slant;
    }

    /// <summary>
    /// Where a thing is one frame later on its way to a place. It rises first, as long as an edge might be before that, and
    /// let go it comes down last: others may stand on the straight way.
    /// </summary>
    internal static Vector3 Approach(Vector3 from, Vector3 to, float delta, bool isLetGo)
    {
        Vector3 left = to - from, level = left with { Y = 0 }, next = left;
        // All at once it would stop aside and go on, in turns.
        if (left.Y > k_steepestBack / 2 * level.Length())
            next -= level * MathF.Min(2 * left.Y / (k_steepestBack * level.Length()) - 1, 1);
        else if (isLetGo && left.Y < 0 && level.Length() > k_settled - left.Y * k_steepestDown)
            next = level;
        return from.MoveTowards(from + next, Ease(0, next.Length(), delta, k_hurry * next.Length()));
    }

    /// <summary>Where the thing would come to rest. The distance of that is the depth at which it is held there.</summary>
    private Landing? FindLanding(in HandInput input, in HeldThing held, bool isPassing)
    {
        float nearest = FindNearestDepth(input, held);
        if (!m_surroundings.IsSeen(PointAt(input, nearest)))
            return null;
        Vector3 direction = input.Aim.Ray.Direction;
        float depthOfWay = Vector3.Dot(direction, input.Head.Forward);
        float wanted = held.GoesFar && !IsInReach(FindDepthInRoom(input, held)) ? HandControls.k_farthest : MathF.Max(FloatingDepth(input) - nearest, 0) / depthOfWay;
        return m_surroundings.FindLanding(held, PlaceAt(input, held, nearest), direction, wanted, isPassing) is { Distance: >= 0 } landing
            ? landing with { Distance = nearest + landing.Distance * depthOfWay }
            : null;
    }

    /// <summary>Distance at which the surface under the mouse goes through the thing's middle.</summary>
    private static float FindDepthInRoom(in HandInput input, in HeldThing held) =>
        input.World.Physics.Raycast(input.Aim.Ray, HandControls.k_farthest, out RayHit surface, Layers.k_room, triggers: false)
            ? Vector3.Dot(surface.Point - input.Head.Position - held.Offset - held.FindBox().Center, input.Head.Forward)
            : float.MaxValue;

    private static Vector3 PointAt(in HandInput input, float depth) => input.Aim.AtDepth(input.Head, depth);

    private Vector3 FootOf(in HandInput input, in HeldThing held) => PlaceAt(input, held, m_depth) + m_shift + held.ToFoot;

    private static Vector3 PlaceAt(in HandInput input, in HeldThing held, float depth) => PointAt(input, depth) + held.Offset;

    /// <param name="hurry">Metres a second that it may be faster.</param>
    private static float Ease(float from, float to, float delta, float hurry = 0)
    {
        float farthest = MathF.Max(k_fastest * MathF.Max(from, 1) + hurry, 0) * delta;
        return from + Math.Clamp((to - from) * (1 - MathF.Exp(-(to > from ? k_away : k_near) * delta)), -farthest, farthest);
    }
}
