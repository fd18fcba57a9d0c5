namespace Brelun.Placing;

/// <summary>Chooses where a thing shall be: on the ground at which the mouse points, in the air, or where it comes down from there.</summary>
internal sealed partial class Dragging
{
    /// <summary>Metres from the line of sight up to which the thing is held where it will stand.</summary>
    private const float k_aside = 0.05f;

    /// <summary>Metres beside its place in the air up to which a thing comes down at once. Farther, it first looks for ground before what hides it.</summary>
    private const float k_farthestAside = 0.3f;

    /// <summary>The same on the table, while there may be room behind that.</summary>
    private const float k_farAside = 0.5f;

    /// <summary>Seconds for which the mouse rests until a picture or model in the hand keeps to its place.</summary>
    private const float k_moment = 0.05f;

    /// <summary>Metres before the eyes from which on the ground below a thing is seen.</summary>
    private const float k_overTable = 0.75f;

    /// <summary>Metres from before the table to where the ground behind it is in sight.</summary>
    private const float k_behindTable = 3;

    /// <summary>How far away the thing shall be, and how far from the line of sight.</summary>
    private (float Depth, Vector3 Shift) ChoosePlace(in HandInput input, Landing? landing, in HeldThing held, bool isPassing)
    {
        // Pictures and models would else hang before the next board of a shelf, on a cushion, or behind the edge of the table.
        bool showsPlace = held is { GoesFar: true, IsNew: false }, isOverWindow = IsOverWindow(input);
        bool mayStay = showsPlace && m_restingSight is null && !isOverWindow, stays = m_isThere || mayStay && m_restingTime > k_moment;
        // Let go or at rest, it stays with the place that it has chosen: on its way another one might seem nearer. From its card the mouse first goes back.
        // A picture grows on its way, and may have no room there any more.
        if (stays && !m_isLying && m_speed < k_still && m_rest is { } chosen && (m_sizedFor == 0 || m_surroundings.IsFree(held, chosen - held.ToFoot, 0))
            && LocateRest(input, held) is var there && IsShownThere(input, held, there.Depth, there.Shift))
            return there;
        m_rest = m_isLetGo ? FindRestHere(input, held) : null;
        if (m_rest is not null)
            return LocateRest(input, held);
        // Nobody means what a window hides.
        Vector3? pointed = isOverWindow ? null : FindGroundBeyond(input, held, landing);
        float floating = m_companionDepth ?? MathF.Max(FloatingDepth(input), FindNearestDepth(input, held));
        Vector3? beyond = null;
        Vector3? ground = landing is { IsGround: true } level ? PlaceAt(input, held, level.Distance) + level.Shift : null;
        if (landing is { } place)
        {
            if (HangsThere(place, held))
                return (place.Distance, place.Shift);
            if (ground is { } stand && !m_isOverGround && m_companionDepth is null && (held.GoesFar && !isOverWindow || IsInReach(place.Distance))
                && !IsLostBehindWindow(input, held, stand) && !IsUnfit(held, stand)
                && (beyond = FindMeantBeyond(input, held, pointed, place)) is null)
            {
                // What it only passes is nothing to keep near to.
                if (!held.IsText && (!isPassing || held.Falls))
                    m_floatingDistance = GroundDistance(input, place.Distance);
                m_rest = stand + held.ToFoot;
                bool isHeldThere = (m_isThere || showsPlace) && IsShownThere(input, held, place.Distance, place.Shift) || place.Shift.Length() < k_aside
                    || place.Shift.Length() < k_farthestAside * place.Distance && held.IsCutOff(PlaceAt(input, held, place.Distance), large: 0);
                // Else it is at the mouse, and not below the table there.
                return isHeldThere ? (place.Distance, place.Shift)
                    : (showsPlace ? MathF.Max(place.Distance, FindDepthOfPointed(input, held)) : MathF.Min(place.Distance, FindDepthInRoom(input, held)), Vector3.Zero);
            }
            floating = MathF.Min(floating, place.Distance);
        }
        Vector3 shift = Vector3.Zero;
        if (landing is null && !m_isInRoom && !(m_surroundings.IsSeen(PointAt(input, floating)) && m_surroundings.HasRoom(held, PlaceAt(input, held, floating))))
            (floating, shift) = held.Falls ? StayBehind(input) : (FindNearestDepth(input, held), Vector3.Zero);
        if (FindPlaceBesideWindows(held, PlaceAt(input, held, floating) + shift) is { } beside)
        {
            m_rest = beside + held.ToFoot;
            return LocateRest(input, held);
        }
        if (beyond is null && !held.Falls && (m_isLifted || held.IsText) || m_isInRoom || isPassing && pointed is null || m_speed > ThrowingSpeed)
            return (floating, shift);
        // Drawn near after it was led elsewhere, a toy still comes to where one points on the table.
        const float elsewhere = 0.1f;
        if (m_isOverGround && landing?.Distance < k_pastTable && (ground - m_surroundings.From)?.Length() > elsewhere)
            beyond ??= ground;
        m_rest = (beyond ?? FindRestBelow(input, held, isOverWindow ? MathF.Min(floating, k_arm) : floating, shift, pointed) ?? ground) + held.ToFoot;
        bool comesThere = m_isThere || mayStay && !isPassing && (pointed is not null || landing?.Distance > k_nearby);
        if (!comesThere || m_rest is null)
            return (floating, shift);
        (float Depth, Vector3 Shift) rest = LocateRest(input, held);
        return IsShownThere(input, held, rest.Depth, rest.Shift) ? rest : (FindClearDepth(input, held, floating, rest.Depth), shift);
    }

    /// <summary>How far away a thing is held that will stand elsewhere: as near as possible to there, so that it seems as large.</summary>
    private float FindClearDepth(in HandInput input, in HeldThing held, float nearest, float farthest)
    {
        const float step = 0.15f;
        for (float depth = farthest; depth > nearest; depth -= step)
            if (m_surroundings.IsSeen(PointAt(input, depth)) && m_surroundings.HasRoom(held, PlaceAt(input, held, depth)))
                return depth;
        return nearest;
    }

    /// <summary>Whether the thing is held where it will stand. A model that has room only far from the mouse would seem to be stuck there.</summary>
    private bool IsShownThere(in HandInput input, in HeldThing held, float distance, Vector3 aside)
    {
        const float nearMouse = 0.12f;
        return m_isLetGo || aside.Length() < nearMouse * MathF.Max(distance, k_arm)
            || held.IsSeenAt(PlaceAt(input, held, distance) + aside, input.Aim.Ray);
    }

    /// <summary>Distance of what one points at: a model that will stand elsewhere is as large in the hand as it would be there.</summary>
    private static float FindDepthOfPointed(in HandInput input, in HeldThing held) =>
        FindPointed(input, held) is { } pointed ? Vector3.Dot(pointed.Point - input.Head.Position, input.Head.Forward) : 0;

    /// <summary>Where the thing comes to stand from a distance at which it hangs in the air: on the ground beyond at which the mouse points, or else below it.</summary>
    private Vector3? FindRestBelow(in HandInput input, in HeldThing held, float floating, Vector3 shift, Vector3? pointed)
    {
        Vector3 above = PlaceAt(input, held, MathF.Max(floating, k_overTable)) + shift;
        Vector3? found = FindRest(held, above);
        // Before what hides it there it is held, and comes down, unless there is room near to where it was meant.
        if (found - above is { } way && (way with { Y = 0 }).Length() > k_farthestAside && FindWayBefore(input, held, floating, shift, margin: 0) is > 0 and var before)
            found = FindRest(held, PlaceAt(input, held, MathF.Max(floating - before, k_overTable)) + shift) ?? found;
        // Rather than far aside on the table it stands before what is pointed at.
        if (!IsOverWindow(input) && (found is not { } near || ((near - above) with { Y = 0 }).Length() > k_farAside))
            found = FindRestBefore(input, held) ?? found;
        // What has no room anywhere on the table comes to the ground behind that, or the other way round, and only without any to where others hide it.
        Vector3 ahead = Vector3.Normalize(input.Head.Forward with { Y = 0 }), beyond = ahead * k_behindTable;
        found ??= FindRest(held, above + beyond) ?? FindRest(held, input.Head.Position + beyond) ?? FindRest(held, input.Head.Position + ahead * k_arm)
            ?? m_surroundings.FindRest(held, above, Surroundings.IsInPicture);
        return FindPlaceBeyond(input, held, pointed, found) ?? found;
    }

    /// <summary>Where the thing comes down right before the wall or furniture at which the mouse points.</summary>
    private Vector3? FindRestBefore(in HandInput input, in HeldThing held) =>
        MeetsRoom(input.World.Physics, input.Aim.Ray.Origin, input.Aim.Ray.Direction, HandControls.k_farthest, out RayHit side)
            ? FindRest(held, side.Point + side.Normal * held.FindBox().Extents.Length()) : null;

    /// <summary>Turned or resized where the mouse rests, it comes down from where it is, whatever is seen past it now.</summary>
    private Vector3? FindRestHere(in HandInput input, in HeldThing held) =>
        m_restingSight is not null && (held.Falls || !m_isLifted && !held.IsText && m_isOnWall != true)
        ? FindRest(held, PlaceAt(input, held, m_depth) + m_shift) + held.ToFoot
        : null;

    private (float Depth, Vector3 Shift) LocateRest(in HandInput input, in HeldThing held) => LocateFrom(input, held, m_rest!.Value - held.ToFoot);

    /// <summary>The distance of a place, and how far it is from the line of sight.</summary>
    private static (float Depth, Vector3 Shift) LocateFrom(in HandInput input, in HeldThing held, Vector3 place)
    {
        float depth = Vector3.Dot(place - held.Offset - input.Head.Position, input.Head.Forward);
        return (depth, place - PlaceAt(input, held, depth));
    }

    /// <summary>Where the thing comes to stand from the air: rather where no window hides any of it, and what is new only where it is seen.</summary>
    /// <param name="mostOutside">Part of it that may be outside the picture, if there is a place for that.</param>
    private Vector3? FindRest(HeldThing held, Vector3 above, float mostOutside = 0.08f)
    {
        Vector3 toMiddle = held.FindBox().Center;
        Func<Vector3, float>? hides = held.IsNew ? held.FindWhatHidesIt() : null;
        return m_surroundings.FindRest(held, above, middle => Surroundings.IsInPicture(middle) && IsGood(middle - toMiddle))
            ?? (held.IsNew ? null : m_surroundings.FindRest(held, above, Surroundings.IsInPicture));

        bool IsGood(Vector3 place) => held.FindPartOutside(place) < mostOutside && !IsHidden(place) && !IsUnfit(held, place);
        bool IsHidden(Vector3 place) => hides is null ? held.CountBehindWindows(place) > 0 : hides(place) > 0.5f;
    }

    /// <summary>Whether nobody would put a thing there: on the narrow back or arm of a sofa, or on water.</summary>
    private static bool IsUnfit(in HeldThing held, Vector3 place) =>
        IsOnBack(held, place) || IsOnArm(held.SceneObject.World.Physics, place + held.ToFoot) || IsInWater(held, place);

    /// <summary>
    /// Whether windows would hide half of a toy or more at a place where it shall not come down then. What a click carries stays in the hand
    /// there, but a drag ends wherever the button is let go.
    /// </summary>
    private static bool IsLostBehindWindow(in HandInput input, in HeldThing held, Vector3 place) =>
        !input.KeepsThing && held is { IsNew: false, IsText: false } && held.CountBehindWindows(place) >= HeldThing.k_half;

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
}
