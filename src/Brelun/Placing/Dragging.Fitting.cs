namespace Brelun.Placing;

/// <summary>Among others a thing becomes as small as it has room where one points. It would else go far from there.</summary>
internal sealed partial class Dragging
{
    /// <summary>Metres from corner to corner that it is large at least.</summary>
    private const float k_smallest = 0.14f;

    /// <summary>Metres from the eyes to right behind the table.</summary>
    private const float k_pastTable = 1.8f;

    /// <summary>Part of its size that counts for nothing.</summary>
    private const float k_exact = 0.0001f;

    /// <summary>It may become smaller.</summary>
    private bool m_mayBeSmaller;

    /// <summary>Part of its own size that it shall have.</summary>
    private float m_size = 1;

    /// <summary>Where its foot would have been before it was resized in the hand, and how large it was.</summary>
    private (Vector3 Foot, float Scale)? m_beforeGrowth;

    /// <summary>Where its foot was in the hand then.</summary>
    private Vector3 m_heldAt;

    /// <summary>What room it has found since it was resized last.</summary>
    private (Vector3 Foot, float Scale)? m_roomToGrow;

    internal static float FindOwnScale(Interactible thing) => thing.OwnScale ?? thing.m_currentScale;

    /// <summary>Notes how large a thing is where it is taken. A size that it didn't get among others is its own.</summary>
    private void NoteFit(in HeldThing held)
    {
        Interactible thing = held.Interactible;
        m_mayBeSmaller = thing is InteractibleDeployable card ? card.MayBeSmaller
            : held is { IsFlat: false, IsText: false, IsGroup: false, IsSolid: true } && thing.m_scaleSupport;
        if (m_mayBeSmaller)
            m_size = Crowding.NotePart(thing);
    }

    /// <summary>Where the thing would come to rest, and as large as it has room there.</summary>
    private (HeldThing There, Landing? Landing) FindLandingAmongOthers(in HandInput input, in HeldThing held, bool isPassing)
    {
        if (!m_mayBeSmaller)
            return (held, FindLandingInSight(input, held, isPassing));
        float own = FindOwnScale(held.Interactible) / held.Interactible.m_currentScale;
        bool isChosen = m_rest is not null && (m_isLetGo || m_restingTime > k_moment);
        if (isPassing || isChosen || !m_isStirred || m_restingSight is not null || m_isInRoom || m_isLifted && !held.Falls)
        {
            HeldThing same = held.Scaled(own * m_size);
            return (same, m_size < 1 ? FindLandingOfSmaller(input, same, isPassing) : FindLandingInSight(input, same, isPassing));
        }
        m_size = 1;
        HeldThing whole = held.Scaled(own);
        (HeldThing There, Landing? Landing) best = (whole, FindLandingInSight(input, whole, isPassing));
        if (HangsThere(best.Landing, held))
            return best;
        // Past the table there is room for all, but not on each board of a shelf.
        if (FindPointed(input, held) is not { } pointed)
            return FitBelowRoof(input, held, own, best);
        var crowding = new Crowding(whole);
        if (!IsAmongOthers(input, whole, best.Landing, pointed.Point, crowding))
            return best;
        if (held.IsNew)
            return FindLandingBefore(input, whole, pointed.Point) ?? best;
        float least = FindPrice(input, whole, best.Landing, crowding), size = whole.FindBox().Size.Length();
        for (int i = 2; i < Crowding.s_sizes.Length; i += 2)
        {
            float part = Crowding.s_sizes[i], price = Crowding.PriceOf(part);
            if (part * size < k_smallest || price >= least)
                break;
            HeldThing there = held.Scaled(own * part);
            Landing? landing = FindLandingOfSmaller(input, there, isPassing);
            if (FindPrice(input, there, landing, new Crowding(there)) + price is var all && all < least)
                (best, m_size, least) = ((there, landing), part, all);
        }
        return m_size < 1 ? GrowThere(input, whole, best.There, best.Landing!.Value) : best;
    }

    /// <summary>Something new that is led onto others stands right before those, as large as it has room there.</summary>
    private (HeldThing There, Landing? Landing)? FindLandingBefore(in HandInput input, in HeldThing whole, Vector3 pointed)
    {
        const float before = 0.03f;
        Vector3 toEyes = Vector3.Normalize((input.Head.Position - pointed) with { Y = 0 });
        if (m_surroundings.FindBelow(pointed + toEyes * before) is not { } foot || PuttingDown.FindRoomNear(m_surroundings, whole, foot) is not { } room)
            return null;
        m_size = room.Part;
        HeldThing there = whole.Scaled(room.Part);
        (float depth, Vector3 shift) = LocateFrom(input, there, room.Place);
        return (there, new Landing(depth, IsGround: true, shift));
    }

    /// <summary>Too tall for the board at which one points, it is as large as it has room there. What is too deep, too, stands before the shelf.</summary>
    private (HeldThing There, Landing? Landing) FitBelowRoof(in HandInput input, in HeldThing held, float own, in (HeldThing There, Landing? Landing) whole)
    {
        Vector3 size = whole.There.FindBox().Size;
        float height = size.Y;
        if (IsTooDeep(size) || FindGroundBeyond(input, held.Scaled(own * Crowding.s_sizes[^1]), whole.Landing) is not { } lowest
            || FindRoof(input.World.Physics, lowest) is not { } roof || height < roof.Distance)
            return whole;
        foreach (float part in Crowding.s_sizes.Where(part => part * height < roof.Distance))
            if (held.Scaled(own * part) is var there && FindGroundBeyond(input, there, whole.Landing) is { } board
                && FindPlaceBeyond(input, there, board, near: null) is { } place && MathF.Abs(place.Y + there.ToFoot.Y - lowest.Y) < k_floating)
            {
                m_size = part;
                return (there, FindLandingInSight(input, there, isPassing: false));
            }
        return whole;
    }

    /// <summary>A toy that becomes smaller comes to one place, wherever it is held.</summary>
    private Landing? FindLandingOfSmaller(in HandInput input, in HeldThing held, bool isPassing)
    {
        HeldThing anew = held.Falls ? held with { Offset = -held.FindBox().Center } : held;
        return FindLandingInSight(input, anew, isPassing) is { } landing ? landing with { Shift = landing.Shift + anew.Offset - held.Offset } : null;
    }

    /// <summary>Makes a thing that became smaller a little larger again, if it has room at the same place.</summary>
    private (HeldThing There, Landing? Landing) GrowThere(in HandInput input, in HeldThing whole, in HeldThing small, Landing ground)
    {
        float larger = Crowding.s_sizes[Array.IndexOf(Crowding.s_sizes, m_size) - 1];
        HeldThing grown = whole.Scaled(larger);
        Vector3 place = PlaceAt(input, small, ground.Distance) + ground.Shift + small.ToFoot - grown.ToFoot;
        if (!m_surroundings.IsFree(grown, place, 0) || grown.IsCutOff(place, large: 0))
            return (small, ground);
        m_size = larger;
        return (grown, ground with { Shift = place - PlaceAt(input, grown, ground.Distance) });
    }

    /// <summary>What one points at on the table.</summary>
    private static RayHit? FindPointed(in HandInput input, in HeldThing held) =>
        input.World.Physics.Raycast(input.Aim.Ray, k_pastTable, out RayHit pointed, Layers.k_solid, triggers: false, Aim.AtOthersThan(held.SceneObject))
            ? pointed : null;

    /// <summary>Whether a thing that is meant to stand within reach has no room where one points, as at the edge of the picture, or others are behind it.</summary>
    private static bool IsAmongOthers(in HandInput input, in HeldThing held, Landing? landing, Vector3 pointed, Crowding crowding)
    {
        Vector3 half = held.FindBox().Extents;
        return landing is not { IsGround: true } ground || ground.Shift.Length() > k_farAside
            || crowding.FindHidden(PlaceAt(input, held, ground.Distance) + ground.Shift) > 0
            || !SightLine.IsFree(input.World, pointed + Vector3.UnitY * half.Y, half, Quaternion.Identity, held.SceneObject, Layers.k_things);
    }

    /// <summary>What is near to the eyes is seen farther from the mouse.</summary>
    private float FindPrice(in HandInput input, in HeldThing held, Landing? landing, Crowding crowding)
    {
        if (landing is not { IsGround: true } ground)
            return float.PositiveInfinity;
        Vector3 wanted = PlaceAt(input, held, ground.Distance), place = wanted + ground.Shift;
        // A toy has one size wherever it is held.
        Vector3 way = held.Falls ? ground.Shift + held.Offset + held.FindBox().Center : ground.Shift;
        float aside = way.Length() / MathF.Min(ground.Distance, k_arm);
        return crowding.PriceOf(place, aside + MathF.Max(aside - held.FindBox().Extents.Length(), 0)) + PlacePrice.OfStaying(held, m_surroundings.From, wanted)(place);
    }

    /// <summary>A model that is turned or resized where the mouse rests does so on its feet, also among others. It has no body that would push them.</summary>
    private (float Depth, Vector3 Shift)? StayWhereItStands(in HandInput input, in HeldThing held)
    {
        if (m_restingSight is null || m_isLetGo || held.Falls || !m_mayBeSmaller || m_beforeGrowth is null)
            return null;
        m_isShownThrough = true;
        return LocateFrom(input, held, m_heldAt - held.ToFoot);
    }

    /// <summary>Whether what was led somewhere and resized there would come down far from that.</summary>
    /// <param name="rest">Where its foot would come; null if nowhere.</param>
    private bool HasNoRoomBelow(in HandInput input, in HeldThing held, Vector3? rest) =>
        m_restingSight is not null && m_mayBeSmaller && (rest is { } foot ? !IsBeside(foot, FootOf(input, held)) : held.Falls || !m_isLifted);

    private void StayWhereItGrew(in HeldThing held)
    {
        (m_restingSight, m_rest) = (null, null);
        if (FindRoomWhereItGrew(held) is { } room)
            (m_rest, held.Interactible.OwnScale, m_size) = (room.Foot, room.Scale, 1);
    }

    /// <summary>What has grown in the hand is as large as it has room beside where it would have stood before that; null if it has not grown.</summary>
    private (Vector3 Foot, float Scale)? FindRoomWhereItGrew(HeldThing held)
    {
        float scale = held.Interactible.m_currentScale;
        if (m_beforeGrowth is not { } before || before.Scale >= scale)
            return null;
        foreach (float part in Crowding.s_sizes.Where(part => part * scale > before.Scale))
        {
            HeldThing grown = held.Scaled(part);
            Vector3 there = before.Foot - grown.ToFoot + Vector3.UnitY * k_settled;
            if (m_surroundings.IsFree(grown, there, 0))
                return (before.Foot, part * scale);
            if (FindRest(grown, there, k_mostCutOff) + grown.ToFoot is { } foot && IsBeside(foot, before.Foot))
                return (foot, part * scale);
        }
        return before;
    }

    private static bool IsBeside(Vector3 foot, Vector3 wanted)
    {
        const float near = 0.12f;
        return ((foot - wanted) with { Y = 0 }).Length() < near;
    }

    /// <summary>Gives a thing the size that it shall have, little by little.</summary>
    private HeldThing FitAmongOthers(in HandInput input, in HeldThing held)
    {
        Interactible thing = held.Interactible;
        if (thing is InteractibleDeployable card)
        {
            card.Part = EaseSize(card.Part, m_size, input.Delta);
            IsSettling |= m_isLetGo && card.Part != m_size && m_settlingTime < k_longestSettling;
            return held;
        }
        float growth = FindOwnScale(thing) * m_size / thing.m_currentScale;
        if (MathF.Abs(growth - 1) < k_exact)
            return held;
        thing.OwnScale ??= thing.m_currentScale;
        IsSettling |= m_isLetGo && m_settlingTime < k_longestSettling;
        input.Tracker!.GrowInHand(EaseSize(1, growth, input.Delta));
        return HeldThing.Find(input.Tracker, m_parts)!.Value;
    }
}
