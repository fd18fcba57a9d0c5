namespace Brelun.Placing;

/// <summary>
/// Keeps a held thing in sight: before others, and never before the eyes. Windows are no hindrance: what passes behind one
/// keeps its distance, and is seen before it all the same. So is what comes back from a wall, below the table.
/// </summary>
internal sealed partial class Dragging
{
    /// <summary>Distance of a thumbnail that is still in its menu, which it leaves where the mouse does; null outside.</summary>
    private static float? FindPlaceInMenu(in HandInput input, in HeldThing held)
    {
        if (!input.World.Physics.Raycast(input.Aim.Ray, HandControls.k_farthest, out RayHit window, Layers.k_interface, filter: Aim.s_canPointAt))
            return null;
        float depth = Vector3.Dot(window.Point - input.Head.Position, input.Head.Forward) - held.FindBox().Extents.Length();
        return MathF.Max(depth, HandControls.k_nearest);
    }

    /// <summary>Part of the picture that a thing fills at most which others hide: before what hangs near the eyes it would fill more.</summary>
    private const float k_largestBefore = 0.45f;

    /// <summary>Part of its distance that a model comes nearer at most, to be before others: it would leap to the eyes.</summary>
    private const float k_mostNearer = 0.1f;

    /// <summary>It is behind or between others, before which it has no room, and is shown all the same.</summary>
    private bool m_isShownThrough;

    /// <summary>Whether it touches nobody, and is no picture or word.</summary>
    private static bool IsModel(in HeldThing held) => held is { Falls: false, IsFlat: false, IsText: false };

    private static bool IsCardOfModel(in HeldThing held) => held is { IsNew: true, IsFlat: true, BelongsOnWalls: false };

    /// <summary>
    /// How much nearer the thing is held than at a place, so that it is seen and touches nobody; null if it had to be before
    /// the eyes. Words stay there when they are let go, as they are there to be read.
    /// </summary>
    private float? FindWayBefore(in HandInput input, in HeldThing held, float depth, Vector3 shift, float margin)
    {
        m_isShownThrough = false;
        Vector3 toEyes = PointAt(input, 0) - PointAt(input, 1), place = PlaceAt(input, held, depth) + shift;
        if (m_isThere && m_rest is { } rest && !held.IsText)
        {
            m_isShownThrough = Vector3.Distance(place + held.ToFoot, rest) > k_floating;
            return 0;
        }
        float? way = m_surroundings.FindWayBack(held, place, Vector3.Normalize(toEyes), margin) / toEyes.Length();
        if (way > MathF.Max(depth - FindNearestDepth(input, held), 0))
            return null;
        if (held.IsText)
            m_rest += toEyes * way;
        m_isShownThrough = way > 0 && (IsModel(held) ? way > k_mostNearer * depth
            : held.Falls && depth - way < FindNearestDepth(input, held, k_largestBefore) && m_surroundings.IsFree(held, place, margin));
        return m_isShownThrough ? 0 : way;
    }

    /// <summary>Where a word hangs that is let go behind a window: beside it, as near as all of it can be read; null if none hides it, or there is no room.</summary>
    private Vector3? FindPlaceBesideWindows(HeldThing held, Vector3 place) =>
        m_isLetGo && held is { IsText: true, Falls: false } && held.CountBehindWindows(place) > 0
            ? WindowsInView.FindFree(new Pose(place, held.Rotation), held.Parts[0], WindowsInView.FindBodies(held.SceneObject.World),
                free => m_surroundings.HasRoom(held, free.Position))?.Position
            : null;

    /// <summary>
    /// Shows a large thing through what it can't come before. While nobody knows yet where a toy will stand, it is lifted over that, at the distance
    /// where that takes it least from the mouse; and if it has no room in the picture there either, it stays behind the mouse.
    /// </summary>
    private (float Depth, Vector3 Shift) PassOthers(in HandInput input, in HeldThing held, float depth, Vector3 shift)
    {
        const int distances = 4;
        if (m_rest is not null && m_restingSight is null || IsModel(held))
        {
            m_isShownThrough = true;
            return (MathF.Max(depth, FindNearestDepth(input, held)), shift);
        }
        float nearest = MathF.Min(FindNearestDepth(input, held), depth), least = float.PositiveInfinity;
        (float Depth, Vector3 Shift)? best = null;
        for (int i = 0; i < distances; i++)
        {
            float there = Scalar.Lerp(depth, nearest, i / (distances - 1f));
            if (Rise(input, held, there, shift) is { } way && way.Length() / there < least)
                (best, least) = ((there, shift + way), way.Length() / there);
        }
        if (best is not null)
            return best.Value;
        (depth, shift) = StayBehind(input);
        return (depth, shift + (Rise(input, held, depth, shift) ?? Vector3.Zero));
    }

    private Vector3? Rise(in HandInput input, in HeldThing held, float depth, Vector3 shift)
    {
        Vector3 up = input.Head.Rotation.Rotate(Vector3.UnitY), place = PlaceAt(input, held, depth) + shift;
        return m_surroundings.FindWayBack(held, place, up, isRising: true) is { } way && GameCamera.main.HasInPicture(place + held.FindBox().Center + up * way)
            ? up * way
            : null;
    }

    /// <summary>
    /// Brings a thing that is let go before a shelf into the line of sight of its place there, and then along that: on its way in higher up the next
    /// board would be before it.
    /// </summary>
    private bool GoesIntoShelf(in HandInput input, in HeldThing held)
    {
        Vector3 place = PlaceAt(input, held, m_depth) + m_shift;
        if (!m_isLetGo || !held.Falls || m_rest - held.ToFoot is not { } rest || ((place - rest) with { Y = 0 }).Length() < k_settled
            || !MeetsRoom(input.World.Physics, rest + held.FindBox().Center, Vector3.UnitY, k_highestRoof, out _))
            return false;
        (float depth, Vector3 shift) = LocateFrom(input, held, rest);
        m_shift = m_shift.MoveTowards(shift * (m_depth / depth), k_fastest * input.Delta);
        if (Vector3.Distance(m_shift, shift * (m_depth / depth)) < k_settled)
        {
            m_depth = Ease(m_depth, depth, input.Delta, k_hurry * MathF.Abs(depth - m_depth));
            m_shift = shift * (m_depth / depth);
        }
        m_settlingTime += input.Delta;
        return IsSettling = m_settlingTime < k_longestSettling;
    }

    /// <summary>
    /// Distance from which on the thing leaves something of the picture free, and more if it hangs there on. Nearer it
    /// only goes if it was taken there, or by the wheel.
    /// </summary>
    private float FindNearestDepth(in HandInput input, in HeldThing held) => FindNearestDepth(input, held, held.Falls ? 0.9f : 0.6f);

    private float FindNearestDepth(in HandInput input, in HeldThing held, float largest)
    {
        Camera eye = GameCamera.main;
        Bounds box = held.FindBox();
        float depth = MathF.Max(box.Extents.X / eye.Aspect, box.Extents.Y) / (eye.HalfHeight * largest) + box.Extents.Z;
        return MathF.Max(MathF.Min(depth, m_takenMiddle) - WayToMiddle(input, held), HandControls.k_nearest);
    }

    /// <summary>How much farther away its middle is than the point by which it is held.</summary>
    private static float WayToMiddle(in HandInput input, in HeldThing held) =>
        held.IsSolid ? Vector3.Dot(held.Offset + held.FindBox().Center, input.Head.Forward) : 0;

    /// <summary>Shows it before what would hide it on its way. At the corner of a room it comes out of one wall to the other.</summary>
    private void KeepInSight(in HandInput input, in HeldThing held, bool hangs)
    {
        bool comesBack = m_depth > m_goal + k_settled || hangs && Vector3.Distance(m_shift, m_goalShift) > k_settled;
        // Trees and clouds have no shape.
        bool isBeforeSky = held.Falls
            && !input.World.Physics.Raycast(input.Aim.Ray, HandControls.k_farthest, out _, Layers.k_solid, filter: Aim.AtOthersThan(held.SceneObject));
        if (comesBack || isBeforeSky || m_isShownThrough || held.CountBehindWindows(PlaceAt(input, held, m_depth) + m_shift) > 0)
            GameCamera.main.Foreground = held.SceneObject;
        else
            LeaveForeground(held);
    }

    private static void LeaveForeground(in HeldThing held)
    {
        if (GameCamera.Instance.IsAlive() && GameCamera.main.Foreground == held.SceneObject)
            GameCamera.main.Foreground = null;
    }
}
