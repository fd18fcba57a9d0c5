namespace Brelun.Placing;

/// <summary>Pictures go to the wall or ground under the mouse, however far it is. On a wall they turn flat onto it.</summary>
internal sealed partial class Dragging
{
    /// <summary>The user has turned the picture, and wants it so.</summary>
    private bool m_isTurned;

    /// <summary>Whether the picture was on a wall last, or stood on the ground; null before either.</summary>
    private bool? m_isOnWall;

    /// <summary>How far away a picture was taken; 0 for what was in reach, and for all else.</summary>
    private float m_farAway;

    /// <summary>Its size, as a part of what it was there.</summary>
    private float m_shrunk;

    private bool HangsThere(Landing? landing, in HeldThing held) =>
        landing is { Wall: not null } && !m_isLifted && m_companionDepth is null && held is { IsFlat: true, GoesFar: true };

    /// <summary>
    /// Where the thing would come to rest. A picture hangs where its middle does, and stands where its foot does, by whichever of them it is still held:
    /// it would else go to and fro between wall and ground, and elsewhere if it is let go at once.
    /// </summary>
    private Landing? FindLandingOrWall(in HandInput input, in HeldThing held, bool isPassing)
    {
        Landing? landing = FindLanding(input, held, isPassing);
        if (isPassing || held.IsNew || m_isOnWall is not { } isOnWall || HangsThere(landing, held) == isOnWall)
            return landing;
        HeldThing anew = held with { Offset = isOnWall ? -held.ToFoot : -held.FindBox().Center };
        return FindLanding(input, anew, isPassing) is { } found && !(isOnWall && HangsThere(found, anew))
            ? found with { Shift = found.Shift + anew.Offset - held.Offset }
            : landing;
    }

    /// <summary>Holds a picture by its foot once it comes from a wall to the ground, and by its middle once it goes back: where the mouse points.</summary>
    /// <param name="wall">Distance of that on which it hangs.</param>
    private HeldThing HoldAnew(in HandInput input, HeldThing held, float? wall)
    {
        bool hangs = wall is not null;
        if (FitToDistance(input, held, wall is { } far && !IsInReach(far) ? far : null))
            held = HeldThing.Find(input.Tracker, m_parts)!.Value;
        if (m_isLetGo)
            return held;
        bool isAsBefore = m_isOnWall != !hangs;
        m_isOnWall = hangs;
        if (isAsBefore || !held.IsFlat || held.IsNew)
            return held;
        Bounds box = held.Parts[0];
        input.Tracker!.Held!.HoldBy(hangs ? box.Center : box.Center with { Y = box.Min.Y });
        HeldThing again = HeldThing.Find(input.Tracker, m_parts)!.Value;
        m_shift += held.Offset - again.Offset;
        return again;
    }

    /// <summary>
    /// On the wall a picture is large enough to be seen from here. On the table it would hide all else: it seems no larger there, down to its
    /// usual size, and has its own one on the wall again.
    /// </summary>
    /// <returns>Whether it has changed.</returns>
    private bool FitToDistance(in HandInput input, in HeldThing held, float? wall)
    {
        const float same = 0.01f;
        Interactible picture = held.Interactible;
        if (wall is { } far && picture.ScaleOnWall is { } onWall)
            (m_farAway, m_shrunk) = (MathF.Max(m_farAway, far), picture.m_currentScale / onWall);
        if (m_farAway == 0)
            return false;
        Vector3 size = held.Parts[0].Size / m_shrunk;
        float usual = MathF.Min(GameManager.Instance.GetDefaultImageSize() / MathF.Max(size.X, size.Y), 1);
        // On its way it would for a moment be as large before the eyes as it shall be on the wall, or as small there as on the table.
        float away = Vector3.Dot(picture.Transform.Position - held.Offset - input.Head.Position, input.Head.Forward);
        bool isThere = away > (1 - same) * wall;
        float wanted = isThere ? 1 : wall is { } goal ? MathF.Max(away / goal, m_shrunk) : Math.Clamp(away / m_farAway, usual, 1);
        if (wall is null && wanted < 1)
            picture.ScaleOnWall ??= picture.m_currentScale / m_shrunk;
        else if (isThere)
            picture.ScaleOnWall = null;
        if (wanted == m_shrunk || !isThere && MathF.Abs(wanted - m_shrunk) < same * m_shrunk)
            return false;
        input.Tracker!.GrowInHand(wanted / m_shrunk);
        (m_shrunk, m_rest) = (wanted, null);
        return true;
    }

    /// <summary>
    /// Turns a picture flat onto a wall. The side that is seen stays in sight. Something new looks at its user again
    /// where it hangs on no wall.
    /// </summary>
    private void TurnFlat(in HandInput input, in HeldThing held, Vector3 wall)
    {
        if (m_isTurned || !m_isStirred)
            return;
        Vector3 ahead = Vector3.Dot(held.Rotation.Rotate(Vector3.UnitZ), input.Aim.Ray.Direction) > 0 ? -wall : wall;
        Quaternion turn = Rotation.LookRotation(ahead with { Y = 0 }) * held.Rotation.Inverse();
        input.Tracker!.TurnInHand(Quaternion.Identity.SlerpTo(turn, 1 - MathF.Exp(-k_uprighting * input.Delta)));
    }
}
