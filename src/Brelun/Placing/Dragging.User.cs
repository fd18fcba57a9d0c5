namespace Brelun.Placing;

/// <summary>What the user does with the thing: drags it, walks with it, turns it, moves it by the wheel.</summary>
internal sealed partial class Dragging
{
    /// <summary>Metres a second, as seen from a metre away or nearer, from which on a thing let go is thrown. Who only drags in haste puts it down.</summary>
    private const float k_flick = 1.3f;

    private float ThrowingSpeed => k_flick * MathF.Max(m_depth, k_arm);

    /// <summary>Metres a second below which the mouse rests, and seconds after which mouse or person are no more on their way.</summary>
    private const float k_still = 0.02f, k_pause = 0.3f;

    /// <summary>Metres above every surface from which on a thing that can't fall was put there on purpose.</summary>
    private const float k_floating = 0.05f;

    /// <summary>How many times as far as it was taken a thing goes on to a surface at most.</summary>
    private const float k_fartherOn = 1.5f;

    /// <summary>Metres away that it counts as taken at least for that: from nearer, too, it goes anywhere on the table.</summary>
    private const float k_arm = 1;

    /// <summary>Metres within which all that was taken near is in reach.</summary>
    private const float k_nearby = k_arm * k_fartherOn;

    /// <summary>Least part of the way on the ground in the way before the eyes, for a thing that is lifted.</summary>
    private const float k_steepest = 0.5f;

    /// <summary>Part of the way to its feet in a second.</summary>
    private const float k_uprighting = 12;

    /// <summary>Height of the up direction of what has fallen over, at most.</summary>
    private const float k_lying = 0.85f;

    /// <summary>Metres before the eyes from which on the ground below a thing is seen.</summary>
    private const float k_overTable = 0.75f;

    /// <summary>Metres from before the table to where the ground behind it is in sight.</summary>
    private const float k_behindTable = 3;

    private const float k_upright = 0.9999f;

    /// <summary>Metres before the ground beyond within which others stand on that.</summary>
    private const float k_besideBeyond = 0.4f;

    /// <summary>Metres behind the front of a thing from where the ground below that is looked for.</summary>
    private const float k_besideEdge = 0.08f;

    /// <summary>Metres from the line of sight up to which the thing is held where it will stand.</summary>
    private const float k_aside = 0.05f;

    /// <summary>Metres of its way aside that count while the mouse rests: so it glides to where it will stand, and doesn't leap in the hand.</summary>
    private const float k_calm = 0.12f;

    /// <summary>Metres beside its place in the air up to which a thing comes down at once. Farther, it first looks for ground before what hides it.</summary>
    private const float k_farthestAside = 0.3f;

    /// <summary>How far beside the table, as seen a metre away, that is still meant: so far a mouse slips over the edge.</summary>
    private const float k_slip = 0.022f;

    /// <summary>How steeply one looks down at the ground to which a thing goes. Flatter, as on the back of a sofa, one points at what is behind it.</summary>
    private const float k_flattest = 0.22f;

    /// <summary>Metres above the ground at which one points up to which a thing comes to stand on others.</summary>
    private const float k_highestAbove = 0.33f;

    /// <summary>The same on the meadow. What is put farther away is out of reach.</summary>
    private const float k_flattestOutside = 0.16f;

    /// <summary>Height of the up direction of ground on which things stand.</summary>
    private const float k_level = 0.9f;

    /// <summary>Metres before the eyes up to which there is such ground.</summary>
    private const float k_farthestGround = 60;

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

    /// <summary>Turns and resizes the thing about the point where it is held. Once it was turned it may lie as the user likes.</summary>
    private void TurnAndGrow(in HandInput input)
    {
        if (input.WristTurn is { } turn)
        {
            input.Tracker!.TurnInHand(turn);
            m_isLying = false;
            m_isTurned = true;
            m_isStirred = true;
        }
        if (input.Growth != 0)
        {
            input.Tracker!.GrowInHand(MathF.Exp(input.Growth));
            // Now this is its own size.
            Held?.Interactible.ScaleOnWall = null;
            m_isStirred = true;
        }
        if (m_speed < k_still && (input.WristTurn is not null || input.Growth != 0))
            m_restingSight ??= input.Aim.Ray.Direction;
    }

    /// <summary>The hand keeps the thing in the air, and goes on with it later.</summary>
    internal void Pause()
    {
        End();
        m_isPaused = true;
    }

    private void Take(in HandInput input, in HeldThing held)
    {
        Vector3 point = input.Tracker!.Held!.ContactPoint;
        m_depth = Vector3.Dot(point - input.Head.Position, input.Head.Forward);
        StayAt(m_depth, input, held);
        // The mouse may have moved on meanwhile.
        m_shift = point - PointAt(input, m_depth);
        m_goal = m_ground = m_depth;
        m_isInMenu = held.IsNew;
        m_isLying = held.Falls && GameSettings.Instance.GetPlayModeEnabled() && held.Rotation.Rotate(Vector3.UnitY).Y < k_lying;
        (m_isStirred, m_isTurned, m_isInRoom, m_companionDepth, m_isOnWall, m_isAligned) = (m_isPaused || m_shift.Length() > k_settled, false, false, null, null, false);
        (m_lastHead, m_heading, m_restingMouse, m_lastSight) = (input.Head, HeadingOf(input.Head), input.Aim.Mouse, input.Aim.Ray.Direction);
        (m_speed, m_restingTime, m_settlingTime, m_restingSight, m_rest) = (0, 0, 0, null, null);
        m_surroundings.Begin(held, input.Aim.Ray);
        NoteSize(held);
        m_isSeenFromBehind = Vector3.Dot(held.Rotation.Rotate(Vector3.UnitZ), input.Aim.Ray.Direction) > 0;
        Landing? behind = held is { Falls: false, IsSolid: true } ? FindLanding(input, held, isPassing: false) : null;
        m_isLifted = (m_isLifted || !m_isPaused) && behind?.Distance > m_depth + k_floating
            && !m_surroundings.Carries(held, held.SceneObject.Transform.Position) && !LiesOnWall(held);
        m_isOverGround = m_isLifted && behind is { IsGround: true } ground && IsInReach(ground.Distance);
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
        m_speed = Scalar.Lerp(Vector3.Distance(sight, m_lastSight) * m_depth / input.Delta, m_speed, MathF.Exp(-input.Delta * 40));
        m_lastSight = sight;
        m_restingTime = m_speed < k_still ? m_restingTime + input.Delta : 0;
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
        if (m_restingSight is { } resting && Vector3.Distance(resting, sight) > stir)
            m_restingSight = null;
        m_isThere = m_isLetGo || m_restingTime > k_pause && m_restingSight is null && !held.Falls && !IsOverWindow(input);
    }

    private static bool IsOverWindow(in HandInput input) =>
        input.World.Physics.Raycast(input.Aim.Ray, HandControls.k_farthest, out _, Layers.k_interface, filter: Aim.s_canPointAt);

    /// <summary>Moves the thing nearer or farther by the wheel.</summary>
    /// <returns>Where it would come to rest then.</returns>
    private Landing? Lift(in HandInput input, in HeldThing held, Landing? landing)
    {
        (m_isStirred, m_restingSight) = (true, null);
        m_companionDepth = null;
        // What the edge of the table holds back gets over it at last.
        float from = input.Push > 0 ? Math.Clamp(m_takenDepth, m_depth, m_depth * k_fartherOn) : m_depth;
        StayAt(HandControls.Push(from, input.Push), input, held);
        // Drawn near it hangs there, until it is pushed back to where it would stand.
        m_isOverGround = m_isLifted = (input.Push < 0 || m_isLifted) && m_takenDepth < landing?.Distance;
        return input.Push > 0 ? FindLanding(input, held, isPassing: false) : landing;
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

    /// <summary>How far away the thing shall be, and how far from the line of sight.</summary>
    private (float Depth, Vector3 Shift) ChoosePlace(in HandInput input, Landing? landing, in HeldThing held, bool isPassing)
    {
        // Let go, it stays with the place that it has chosen: on its way another one might seem nearer. From its card the mouse first goes back.
        if (m_isLetGo && !m_isLying && m_speed < k_still && m_rest is { } chosen)
            return LocateFrom(input, held, chosen);
        // Turned or resized where the mouse rests, it stays there, whatever is seen past it now.
        bool staysThere = m_isLetGo && m_restingSight is not null && (held.Falls || !m_isLifted && !held.IsText);
        m_rest = staysThere ? FindRest(held, PlaceAt(input, held, m_depth) + m_shift) : null;
        if (m_rest is { } below)
            return LocateFrom(input, held, below);
        // Pictures and models would else hang before the next board of a shelf, on a cushion, or behind the edge of the table.
        bool showsPlace = held is { GoesFar: true, IsNew: false };
        Vector3? pointed = FindGroundBeyond(input, held, landing);
        float floating = m_companionDepth ?? MathF.Max(FloatingDepth(input), FindNearestDepth(input, held));
        Vector3? beyond = null;
        if (landing is { } place)
        {
            if (HangsThere(place, held))
                return (place.Distance, place.Shift);
            if (place.IsGround && !m_isOverGround && m_companionDepth is null && (held.GoesFar || IsInReach(place.Distance))
                && !IsLostBehindWindow(input, held, PlaceAt(input, held, place.Distance) + place.Shift)
                && (beyond = FindMeantBeyond(input, held, pointed, place)) is null)
            {
                // What it only passes is nothing to keep near to.
                if (!isPassing || held.Falls)
                    m_floatingDistance = GroundDistance(input, place.Distance);
                m_rest = PlaceAt(input, held, place.Distance) + place.Shift;
                bool isHeldThere = m_isThere || showsPlace || place.Shift.Length() < k_aside
                    || place.Shift.Length() < k_farthestAside && held.IsCutOff(PlaceAt(input, held, place.Distance), large: 0);
                return (place.Distance, isHeldThere ? place.Shift : Vector3.Zero);
            }
            floating = MathF.Min(floating, place.Distance);
        }
        Vector3 shift = Vector3.Zero;
        if (landing is null && !m_isInRoom && !(m_surroundings.IsSeen(PointAt(input, floating)) && m_surroundings.HasRoom(held, PlaceAt(input, held, floating))))
            (floating, shift) = held.Falls ? StayBehind(input) : (FindNearestDepth(input, held), Vector3.Zero);
        if (FindPlaceBesideWindows(held, PlaceAt(input, held, floating) + shift) is { } beside)
        {
            m_rest = beside;
            return LocateFrom(input, held, beside);
        }
        if (!held.Falls && (m_isLifted || held.IsText) || m_isInRoom || isPassing && pointed is null || m_speed > ThrowingSpeed)
            return (floating, shift);
        m_rest = beyond ?? FindRestBelow(input, held, floating, shift, pointed)
            ?? (landing is { IsGround: true } far ? PlaceAt(input, held, far.Distance) + far.Shift : null);
        bool comesThere = m_isThere || showsPlace && !isPassing && m_restingSight is null && !IsOverWindow(input)
            && (pointed is not null || landing?.Distance > k_nearby);
        return comesThere && m_rest is { } rest ? LocateFrom(input, held, rest) : (floating, shift);
    }

    /// <summary>Where the thing comes to stand from a distance at which it hangs in the air: on the ground beyond at which the mouse points, or else below it.</summary>
    private Vector3? FindRestBelow(in HandInput input, in HeldThing held, float floating, Vector3 shift, Vector3? pointed)
    {
        Vector3 above = PlaceAt(input, held, MathF.Max(floating, k_overTable)) + shift;
        Vector3? found = FindRest(held, above);
        // Before what hides it there it is held, and comes down, unless there is room near to where it was meant.
        if (found - above is { } way && (way with { Y = 0 }).Length() > k_farthestAside && FindWayBefore(input, held, floating, shift, margin: 0) is > 0 and var before)
            found = FindRest(held, PlaceAt(input, held, MathF.Max(floating - before, k_overTable)) + shift) ?? found;
        // What has no room anywhere on the table comes to the ground behind that, and only without any there to where others hide it.
        Vector3 beyond = Vector3.Normalize(input.Head.Forward with { Y = 0 }) * k_behindTable;
        found ??= FindRest(held, above + beyond) ?? FindRest(held, input.Head.Position + beyond) ?? m_surroundings.FindRest(held, above, Surroundings.IsInPicture);
        return FindPlaceBeyond(input, held, pointed, found) ?? found;
    }

    /// <summary>
    /// The level ground out of reach that is meant: where the mouse points, or the seat or board before that; null where there is none, or the thing
    /// goes along with a person or was drawn near.
    /// </summary>
    private Vector3? FindGroundBeyond(in HandInput input, in HeldThing held, Landing? landing)
    {
        PhysicsSpace space = input.World.Physics;
        Ray sight = input.Aim.Ray;
        if (m_isOverGround || m_companionDepth is not null || !Meets(sight, out RayHit pointed))
            return null;
        // Who points at a thing means its top, or else the ground on which it stands, and not what is seen behind it.
        if (space.Raycast(sight, pointed.Distance, out RayHit thing, Layers.k_things, triggers: false, Aim.AtOthersThan(held.SceneObject)))
        {
            if (thing.Normal.Y > k_level && IsBeyond(thing.Point))
                return thing.Point + Vector3.UnitY * k_aboveBoard;
            if (landing is { IsGround: true } there && PlaceAt(input, held, there.Distance) + there.Shift + held.ToFoot is var top
                && top.Y > thing.Point.Y && IsBeyond(top))
                return top + Vector3.UnitY * k_aboveBoard;
            // A large thing may stand out over the edge of a seat.
            if (!Meets(new Ray(thing.Point - thing.Normal * k_besideEdge, -Vector3.UnitY), out pointed))
                return null;
        }
        if ((pointed.Normal.Y < k_level || pointed.SceneObject.Layer != Layers.Floor && sight.Direction.Y > -k_flattest)
            && IsBeyond(pointed.Point) && FindGroundBefore(input, held, pointed) is { } seat)
            return seat;
        // A picture that others would hide on the wall stands before them.
        if (held.IsFlat && pointed.Collider.IsTrigger && Meets(new Ray(pointed.Point + pointed.Normal * k_besideEdge, -Vector3.UnitY), out RayHit foot))
            return foot.Point;
        if (sight.Direction.Y < -(pointed.SceneObject.Layer == Layers.Floor ? k_flattestOutside : k_flattest))
            return pointed.Normal.Y > k_level && IsBeyond(pointed.Point) ? pointed.Point : null;
        // Far out on the meadow, or beyond the end of the stage, it comes to where the grass is still seen steeply enough.
        Vector3 ahead = Vector3.Normalize(sight.Direction with { Y = 0 }) * MathF.Sqrt(1 - k_flattestOutside * k_flattestOutside);
        if (sight.Direction.Y > 0 && (held.IsFlat || !held.GoesFar) || pointed.SceneObject.Layer != Layers.Floor && pointed.SceneObject.GetAbove<StageBoundary>() is null)
            return null;
        // Others may be before that.
        return Meets(sight with { Direction = ahead with { Y = -k_flattestOutside } }, out RayHit nearer) && nearer.SceneObject.Layer == Layers.Floor ? nearer.Point
            : pointed.Distance < BodyPartCursor.k_reach ? pointed.Point : null;

        bool IsBeyond(Vector3 ground) => Vector3.Distance(sight.Origin, ground) > k_nearby;

        // Cushions are triggers.
        bool Meets(Ray ray, out RayHit hit) => space.Raycast(ray, k_farthestGround, out hit, Layers.k_room, triggers: true);
    }

    /// <summary>
    /// Where the thing stands on the ground beyond if the mouse points past all others at that, while there is no room right below it on the table; else
    /// null. What stands at the far edge of the table is seen before the sofa, too.
    /// </summary>
    private Vector3? FindMeantBeyond(in HandInput input, HeldThing held, Vector3? ground, Landing landing)
    {
        Ray sight = input.Aim.Ray;
        if (ground is not { } beyond || landing.Shift == Vector3.Zero
            || held is { GoesFar: true, IsNew: false } && !IsFarBefore(landing, Vector3.Distance(sight.Origin, beyond)))
            return null;
        Vector3 near = PlaceAt(input, held, landing.Distance) + landing.Shift, foot = near + held.ToFoot, berth = new(0, k_settled, 0);
        Predicate<Collider> isOther = Aim.AtOthersThan(held.SceneObject);
        // What stands there itself is meant, too.
        return IsClearOfThings(sight.Origin, sight.At(Vector3.Distance(sight.Origin, beyond) - k_besideBeyond)) && IsClearOfThings(foot + berth, foot - berth)
            ? FindPlaceBeyond(input, held, ground, near) : null;

        bool IsClearOfThings(Vector3 from, Vector3 to) => SightLine.IsClear(held.SceneObject.World, from, to, isOther, Layers.k_things);
    }

    /// <summary>Whether a place is on the table while one points at what is far behind that.</summary>
    private static bool IsFarBefore(Landing landing, float away) => landing.IsGround && landing.Distance < away / 2;

    /// <summary>Where the thing stands on that ground or nearest to it, all of it in sight; null if it can't, or the mouse is only a little beside the table.</summary>
    private Vector3? FindPlaceBeyond(in HandInput input, HeldThing held, Vector3? ground, Vector3? near)
    {
        if (ground - held.ToFoot is not { } pointed || near is { } place
            && IsInReach(Vector3.Distance(input.Aim.Ray.Origin, place)) && IsSlip(input, place + held.ToFoot, pointed + held.ToFoot))
            return null;
        Vector3 toMiddle = held.FindBox().Center;
        Predicate<Collider> isOther = Aim.AtOthersThan(held.SceneObject);
        // On a shelf it doesn't come onto the books, and a picture not onto the back of a sofa.
        float highest = held.IsFlat || FindRoof(input.World.Physics, ground!.Value) is not null ? k_floating : k_highestAbove;
        return m_surroundings.FindRest(held, pointed, IsSeen);

        // Not on the back of a sofa, which is above its seat. The edge of the table hides some of what stands beside it, and a high board its feet.
        bool IsSeen(Vector3 middle) => middle.Y - toMiddle.Y < pointed.Y + highest && GameCamera.main.HasInPicture(middle)
            && held.CountHidden(middle - toMiddle, Layers.k_solid | Layers.k_interface, isOther, HeldThing.k_body) <= HeldThing.k_half;
    }

    /// <summary>Whether the mouse is only a little beside the table on which a place is, however high above that the thing is held.</summary>
    private static bool IsSlip(in HandInput input, Vector3 foot, Vector3 ground)
    {
        Vector3 eye = input.Aim.Ray.Origin, way = foot - eye;
        var beside = new Ray(eye, Vector3.Normalize(input.Aim.Ray.Direction.MoveTowards(Vector3.Normalize(way), k_slip)));
        return way.Length() < Vector3.Distance(eye, ground)
            && input.World.Physics.Raycast(beside, way.Length() + k_farthestAside, out RayHit edge, Layers.k_room, triggers: false)
            && edge.Point.Y > ground.Y + k_floating;
    }

    /// <summary>The distance of a place, and how far it is from the line of sight.</summary>
    private static (float Depth, Vector3 Shift) LocateFrom(in HandInput input, in HeldThing held, Vector3 place)
    {
        float depth = Vector3.Dot(place - held.Offset - input.Head.Position, input.Head.Forward);
        return (depth, place - PlaceAt(input, held, depth));
    }

    /// <summary>Where the thing comes to stand from the air: rather where no window hides any of it, and what is new only where it is seen.</summary>
    private Vector3? FindRest(HeldThing held, Vector3 above)
    {
        Vector3 toMiddle = held.FindBox().Center;
        Func<Vector3, float>? hides = held.IsNew ? held.FindWhatHidesIt() : null;
        return m_surroundings.FindRest(held, above, middle => Surroundings.IsInPicture(middle) && !IsHidden(middle - toMiddle))
            ?? (held.IsNew ? null : m_surroundings.FindRest(held, above, Surroundings.IsInPicture));

        bool IsHidden(Vector3 place) => hides is null ? held.CountBehindWindows(place) > 0 : hides(place) > 0.5f;
    }

    /// <summary>
    /// Whether windows would hide half of a toy or more at a place where it shall not come down then. What a click carries stays in the hand
    /// there, but a drag ends wherever the button is let go.
    /// </summary>
    private static bool IsLostBehindWindow(in HandInput input, in HeldThing held, Vector3 place) =>
        !input.KeepsThing && held is { IsNew: false, Falls: true } && held.CountBehindWindows(place) >= HeldThing.k_half;

    /// <summary>Where it has no room, the thing stays behind the mouse.</summary>
    private (float Depth, Vector3 Shift) StayBehind(in HandInput input)
    {
        if (Point is { } last)
            m_shift = last - PointAt(input, m_depth);
        return (m_depth, m_shift);
    }

    /// <summary>
    /// Keeps a thing near that is turned or resized while the mouse rests: what it would grow into drives it back to the
    /// eyes, and only where it has no room there it goes elsewhere, slowly.
    /// </summary>
    private (float Depth, Vector3 Shift) StayNear(in HandInput input, in HeldThing held, float depth, Vector3 shift)
    {
        const float fastest = 0.3f;
        float step = fastest * input.Delta;
        if (m_restingSight is null || m_isLetGo || held.IsNew || MathF.Abs(depth - m_goal) + Vector3.Distance(shift, m_goalShift) < step)
            return (depth, shift);
        return m_surroundings.FindWayBack(held, PlaceAt(input, held, m_goal) + m_goalShift, PointAt(input, 0) - PointAt(input, 1)) is { } back
            && m_goal - back >= FindNearestDepth(input, held)
            ? (m_goal - MathF.Min(back, step), m_goalShift)
            : (Scalar.MoveTowards(m_goal, depth, step), m_goalShift.MoveTowards(shift, step));
    }

    private void StandUp(in HandInput input, in HeldThing held)
    {
        Vector3 up = held.Rotation.Rotate(Vector3.UnitY);
        input.Tracker!.TurnInHand(Quaternion.Identity.SlerpTo(Rotation.FromTo(up, Vector3.UnitY), 1 - MathF.Exp(-k_uprighting * input.Delta)));
        m_isLying = up.Y < k_upright;
    }
}
