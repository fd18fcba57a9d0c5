namespace Brelun.Placing;

/// <summary>What the user does with the thing: drags it, walks with it, turns it, moves it by the wheel.</summary>
internal sealed partial class Dragging
{
    /// <summary>Metres a second, as seen from a metre away or nearer, from which on a thing let go is thrown. Who only drags in haste puts it down.</summary>
    private const float k_flick = 1.3f;

    private float ThrowingSpeed => k_flick * MathF.Max(m_depth, k_arm);

    /// <summary>Metres a second below which the mouse rests, and seconds after which mouse or person are no more on their way.</summary>
    private const float k_still = 0.02f, k_pause = 0.3f;

    /// <summary>Seconds that the mouse rests until a toy goes on to a place far away: behind the table, and on the meadow, where most places are.</summary>
    private const float k_waiting = 0.5f, k_waitingOutside = 0.25f;

    /// <summary>Metres above every surface from which on a thing that can't fall was put there on purpose.</summary>
    private const float k_floating = 0.05f;

    /// <summary>How many times as far as it was taken a thing goes on to a surface at most.</summary>
    private const float k_fartherOn = 1.5f;

    /// <summary>Metres away that it counts as taken at least for that: from nearer, too, it goes anywhere on the table.</summary>
    private const float k_arm = 1;

    /// <summary>Metres away that new words hang.</summary>
    private const float k_readable = 0.6f;

    /// <summary>Metres within which all that was taken near is in reach.</summary>
    private const float k_nearby = k_arm * k_fartherOn;

    /// <summary>Metres away from which on a toy is small, as behind the table.</summary>
    private const float k_far = 2;

    /// <summary>Least part of the way on the ground in the way before the eyes, for a thing that is lifted.</summary>
    private const float k_steepest = 0.5f;

    /// <summary>Part of the way to its feet in a second.</summary>
    private const float k_uprighting = 12;

    /// <summary>Height of the up direction of what has fallen over, at most.</summary>
    private const float k_lying = 0.85f;

    private const float k_upright = 0.9999f;

    /// <summary>Metres of its way aside that count while the mouse rests: so it glides to where it will stand, and doesn't leap in the hand.</summary>
    private const float k_calm = 0.12f;

    /// <summary>It is still a thumbnail before its button.</summary>
    private bool m_isInMenu;

    /// <summary>The thing lay there when it was taken, and the user doesn't turn it.</summary>
    private bool m_isLying;

    /// <summary>The distance at which it was taken, or to which the wheel brought it.</summary>
    private float m_takenDepth;

    /// <summary>The distance of its middle then: turned about the point by which it is held, it comes no nearer.</summary>
    private float m_takenMiddle;

    /// <summary>How far from the user, on the ground, the thing stays where nothing is below it.</summary>
    private float m_floatingDistance;

    /// <summary>It hangs in the air on purpose, before the surfaces.</summary>
    private bool m_isLifted;

    /// <summary>It was lifted above ground in reach, and stays there. What hung before a wall or far furniture comes down onto the table.</summary>
    private bool m_isOverGround;

    /// <summary>Where the mouse was when the thing was taken, or when the wheel moved it last.</summary>
    private Vector2 m_liftedAt;

    /// <summary>The wheel has pushed it into walls and furniture, where it may stand.</summary>
    private bool m_isInRoom;

    private bool m_isPaused;

    /// <summary>Mouse or person have moved since it was taken.</summary>
    private bool m_isStirred;

    /// <summary>The line of sight on which it was turned or resized while the mouse rested; null once that moves.</summary>
    private Vector3? m_restingSight;

    /// <summary>Distance before the eyes at which the thing goes along with a person who walks or looks around; null while it is dragged.</summary>
    private float? m_companionDepth;

    /// <summary>Seconds since the person walked or looked around.</summary>
    private float m_standingTime;

    /// <summary>Whoever stands still sees where the thing would come down.</summary>
    private bool IsWalking => m_companionDepth is not null && m_standingTime < k_pause;

    private Vector2 m_restingMouse;
    private Pose m_lastHead;
    private float m_heading;
    private Vector3 m_lastSight;
    private float m_speed;

    /// <summary>The mouse was fast when it let go.</summary>
    private bool m_isFlung;

    /// <summary>Seconds since the mouse came to rest.</summary>
    private float m_restingTime;

    /// <summary>The thing is held where it shall stay: let go, and what doesn't fall also while the mouse rests.</summary>
    private bool m_isThere;

    /// <summary>Whether the thing hurries to its place: let go, or held where it will stay.</summary>
    private bool IsSoonThere(in HeldThing held) => m_isLetGo || m_restingTime > k_moment && held is { GoesFar: true, IsNew: false };

    /// <summary>Holds the thing by another point, without moving it at once.</summary>
    private HeldThing HoldBy(in HandInput input, in HeldThing held, Vector3 point)
    {
        input.Tracker!.Held!.HoldBy(point);
        HeldThing again = HeldThing.Find(input.Tracker, m_parts)!.Value;
        m_shift += held.Offset - again.Offset;
        return again;
    }

    /// <summary>Turns and resizes the thing about the point where it is held. Once it was turned it may lie as the user likes.</summary>
    private void TurnAndGrow(in HandInput input, in HeldThing held)
    {
        if (m_mayBeSmaller && m_restingSight is null)
        {
            m_heldAt = held.SceneObject.Transform.Position + held.ToFoot;
            m_beforeGrowth = (m_isStirred ? m_rest : m_heldAt) is { } foot ? (foot, held.Interactible.m_currentScale) : null;
        }
        if (input.WristTurn is { } turn)
        {
            input.Tracker!.TurnInHand(turn);
            m_isLying = false;
            m_isTurned = true;
            m_isStirred = true;
        }
        if (input.Growth != 0 && !held.IsNew)
        {
            float growth = MathF.Exp(input.Growth);
            input.Tracker!.GrowInHand(growth);
            // However small it is among others, its own size grows. Who makes it smaller means what he sees.
            if (growth < 1 && m_size < 1)
                (held.Interactible.OwnScale, m_size) = (null, 1);
            else
                held.Interactible.OwnScale *= growth;
            m_isStirred = true;
        }
        if (input.WristTurn is null && (input.Growth == 0 || held.IsNew))
            return;
        m_roomToGrow = null;
        if (m_speed < k_still)
            m_restingSight ??= input.Aim.Ray.Direction;
    }

    /// <summary>The hand keeps the thing in the air, and goes on with it later.</summary>
    internal void Pause()
    {
        End();
        m_isPaused = true;
    }

    private HeldThing Take(in HandInput input, HeldThing held)
    {
        if (FindGrip(input, held) is { } grip)
        {
            input.Tracker!.Held!.HoldBy(grip);
            held = HeldThing.Find(input.Tracker, m_parts)!.Value;
        }
        Vector3 point = input.Tracker!.Held!.ContactPoint;
        m_depth = Vector3.Dot(point - input.Head.Position, input.Head.Forward);
        StayAt(m_depth, input, held);
        // Lifted off the table a word comes to where it is read best.
        if (held is { IsText: true, Falls: false } && Stands(held))
            m_floatingDistance = MathF.Min(m_floatingDistance, k_readable);
        // The mouse may have moved on meanwhile.
        m_shift = point - PointAt(input, m_depth);
        m_goal = m_ground = m_depth;
        m_isInMenu = held.IsNew;
        m_isLying = held.Falls && HasFallenOver(held.Rotation);
        (m_isStirred, m_isTurned, m_isInRoom, m_companionDepth, m_isOnWall, m_isAligned) = (m_isPaused || m_shift.Length() > k_settled, false, false, null, null, false);
        (m_lastHead, m_heading, m_restingMouse, m_lastSight) = (input.Head, HeadingOf(input.Head), input.Aim.Mouse, input.Aim.Ray.Direction);
        m_liftedAt = input.Aim.Mouse;
        (m_speed, m_restingTime, m_settlingTime, m_restingSight, m_rest) = (0, 0, 0, null, null);
        m_surroundings.Begin(held, input.Aim.Ray);
        NoteSize(held);
        NoteFit(held);
        m_isSeenFromBehind = Vector3.Dot(held.Rotation.Rotate(Vector3.UnitZ), input.Aim.Ray.Direction) > 0;
        Landing? behind = held is { Falls: false, IsSolid: true } ? FindLanding(input, held, isPassing: false) : null;
        m_isLifted = (m_isLifted || !m_isPaused) && behind?.Distance > m_depth + k_floating && !Stands(held) && !LiesOnWall(held);
        m_isOverGround = m_isLifted && behind is { IsGround: true } ground && IsInReach(ground.Distance);
        return held;
    }

    /// <summary>By which of its own points a thing is held, if not by the one that was pressed.</summary>
    private static Vector3? FindGrip(in HandInput input, in HeldThing held)
    {
        const float small = 0.1f;
        Vector3 place = held.SceneObject.Transform.Position, eye = input.Head.Position;
        float away = Vector3.Distance(eye, place);
        // What is small from here is hardly pressed where one means it: near the eyes it would hang by the tip of a wing.
        if (held is { IsFlat: false, IsText: false, IsNew: false, IsSolid: true } && away > k_far && (held.Falls || held.FindBox().Size.Length() < small * away))
            return held.FindBox(held.Rotation).Center;
        if (held.IsGroup || held.SceneObject.GetBelow<I_HasGaps>() is not { Rim: null, Boxes: not [] } model)
            return null;
        // Its collider begins before what one sees of it.
        var sight = new Ray(eye, Vector3.Normalize(input.Tracker!.Held!.ContactPoint - eye));
        float way = model.FindPart(sight, HandControls.k_farthest) ?? Vector3.Dot(place + held.FindBox().Center - eye, sight.Direction);
        return held.Rotation.Inverse().Rotate(sight.At(way) - place);
    }

    private bool IsInReach(float distance) => distance <= MathF.Max(m_takenDepth, k_arm) * k_fartherOn;

    /// <summary>
    /// Takes a thumbnail out of its menu: it is as large as what it stands for, upright, and looks at the user. It was
    /// pressed on its button, somewhere: now it is held by its middle.
    /// </summary>
    private HeldThing LeaveMenu(in HandInput input, in HeldThing held)
    {
        m_isInMenu = false;
        if (held.Interactible.OrNull() is not InteractibleDeployable thing)
            return held;
        thing.TakeOwnSize();
        // Let go before the wall behind the menu it comes down there, and not at the user's feet.
        if (thing.HasThumbnail && HomeRoom.FindTableInSight(input.World) is { } table)
            m_floatingDistance = ((table - input.Head.Position) with { Y = 0 }).Length();
        input.Tracker!.TurnInHand(Rotation.FromEuler(0, m_heading + thing.m_frontAngle, 0) * held.Rotation.Inverse());
        input.Tracker.Held!.HoldBy(thing.FindBox().Center);
        m_shift = Vector3.Zero;
        NoteFit(held);
        return HeldThing.Find(input.Tracker, m_parts)!.Value;
    }

    /// <summary>Turns the thing along with a user who looks around, so that it keeps its side to them. It stays upright when the head nods.</summary>
    private void FollowHeading(in HandInput input)
    {
        float heading = HeadingOf(input.Head);
        if (heading != m_heading)
            input.Tracker!.TurnInHand(Rotation.FromEuler(0, heading - m_heading, 0));
        m_heading = heading;
    }

    private static float HeadingOf(Pose head) => head.Rotation.ToEuler().Y;

    private void NoteMoves(in HandInput input, in HeldThing held)
    {
        const float stir = 0.005f, stall = 0.1f;
        Vector3 sight = input.Aim.Ray.Direction;
        m_standingTime += input.Delta;
        // Some frames see no event of the mouse though it moves.
        float before = m_speed;
        m_speed = Scalar.Lerp(Vector3.Distance(sight, m_lastSight) * m_depth / input.Delta, m_speed, MathF.Exp(-input.Delta * 40));
        m_lastSight = sight;
        // The first frame at rest, however long, still looks for a place.
        m_restingTime = MathF.Max(before, m_speed) < k_still ? m_restingTime + input.Delta : 0;
        // How fast was it in a frame that may have been longer than the clock says? Nobody throws then.
        // From a card that it was let go on, the mouse comes back at a leap.
        if (input.Delta >= stall || m_isLetGo && !m_isFlung)
            m_speed = MathF.Min(m_speed, ThrowingSpeed);
        if (input.Head != m_lastHead)
        {
            m_companionDepth ??= m_depth;
            (m_isStirred, m_restingSight, m_standingTime) = (true, null, 0);
            (m_lastHead, m_restingMouse) = (input.Head, input.Aim.Mouse);
        }
        // Pictures and models go on to where one then points.
        else if (Vector2.Distance(input.Aim.Mouse, m_restingMouse) > stir || held.GoesFar && m_companionDepth is not null && !IsWalking)
        {
            if (m_companionDepth is { } depth)
                StayAt(depth, input, held);
            m_companionDepth = null;
            m_isStirred = true;
        }
        // Led on, what hangs in the air goes to the wall or ground again.
        if (held is { IsNew: false, IsText: false } && IsLedOn(input))
            m_isLifted = m_isOverGround = false;
        if (m_restingSight is { } resting && Vector3.Distance(resting, sight) > stir)
            m_restingSight = null;
        m_isThere = m_isLetGo || m_restingTime > k_pause && m_restingSight is null && (!held.Falls || WaitsFarAway(input, held)) && !IsOverWindow(input);
    }

    /// <summary>
    /// Whether a toy waits where it will be much smaller than in the hand, as over the sofa: then it is shown there. Who goes on at once, turns the wheel
    /// or carries it by a click still has it before him.
    /// </summary>
    private bool WaitsFarAway(in HandInput input, in HeldThing held) =>
        m_restingTime > (HomeRoom.HasWalls(input.World) ? k_waiting : k_waitingOutside) && !held.IsNew && !input.KeepsThing && IsLedOn(input)
        && m_rest is { } rest && Vector3.Distance(input.Head.Position, rest) > k_far;

    /// <summary>Whether the mouse has gone on since the thing was taken, or moved by the wheel: then it means where it points, and no more the air there.</summary>
    private bool IsLedOn(in HandInput input)
    {
        // The picture is two wide.
        const float farOn = 0.2f;
        return Vector2.Distance(input.Aim.Mouse, m_liftedAt) > farOn;
    }

    private static bool IsOverWindow(in HandInput input) =>
        input.World.Physics.Raycast(input.Aim.Ray, HandControls.k_farthest, out _, Layers.k_interface, filter: Aim.s_canPointAt);

    private void NoteLetGo(in HandInput input)
    {
        // Where the mouse rests, the ring tells the truth.
        (m_settlingTime, m_isFlung, m_rest) = (0, m_speed > ThrowingSpeed, m_speed < k_still && (m_restingSight is null || Held is { Falls: true }) ? m_rest : null);
        if (Held is { } held && HasNoRoomBelow(input, held, m_rest ?? FindRestHere(input, held)))
            StayWhereItGrew(held);
    }

    /// <summary>Moves the thing nearer or farther by the wheel.</summary>
    /// <returns>Where it would come to rest then, and as large as it will be there.</returns>
    private (HeldThing There, Landing? Landing) Lift(in HandInput input, in HeldThing held, Landing? landing)
    {
        (m_isStirred, m_restingSight, m_rest) = (true, null, null);
        m_companionDepth = null;
        // What the edge of the table holds back gets over it at last.
        float from = input.Push > 0 ? Math.Clamp(m_takenDepth, m_depth, m_depth * k_fartherOn) : m_depth;
        StayAt(HandControls.Push(from, input.Push), input, held);
        // Who leads it on and then pushes it farther still means where it points.
        if (input.Push < 0)
            m_liftedAt = input.Aim.Mouse;
        // Drawn near it hangs there, until it is pushed back to where it would stand.
        m_isOverGround = m_isLifted = (input.Push < 0 || m_isLifted) && m_takenDepth < landing?.Distance;
        return FindLandingInSize(input, held, isPassing: false);
    }

    private void StayAt(float depth, in HandInput input, in HeldThing held)
    {
        m_takenDepth = depth;
        m_takenMiddle = depth + WayToMiddle(input, held);
        m_floatingDistance = GroundDistance(input, depth);
    }

    private static float GroundDistance(in HandInput input, float depth) => ((PointAt(input, depth) - input.Head.Position) with { Y = 0 }).Length();

    /// <summary>Distance of a thing that nothing carries. Lifted it goes straight up. Only at the user's feet it would come too near.</summary>
    private float FloatingDepth(in HandInput input) => m_floatingDistance / MathF.Max(GroundDistance(input, 1), k_steepest);

    private void StandUp(in HandInput input, in HeldThing held)
    {
        input.Tracker!.TurnInHand(TurnUpright(held.Rotation, input.Delta));
        m_isLying = held.Rotation.Rotate(Vector3.UnitY).Y < k_upright;
    }

    /// <summary>Whether what is taken up stands up in the hand. Who builds may lay things down.</summary>
    internal static bool HasFallenOver(Quaternion rotation) => GameSettings.Instance.GetPlayModeEnabled() && rotation.Rotate(Vector3.UnitY).Y < k_lying;

    /// <summary>By how much it turns in a frame to stand up.</summary>
    internal static Quaternion TurnUpright(Quaternion rotation, float delta) =>
        Quaternion.Identity.SlerpTo(Rotation.FromTo(rotation.Rotate(Vector3.UnitY), Vector3.UnitY), 1 - MathF.Exp(-k_uprighting * delta));
}
