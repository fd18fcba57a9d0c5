namespace Brelun.Placing;

/// <summary>Pictures go to the wall or ground under the mouse, however far it is. On a wall they turn flat onto it.</summary>
internal sealed partial class Dragging
{
    /// <summary>The user has turned the picture, and wants it so.</summary>
    private bool m_isTurned;

    /// <summary>Whether the picture was on a wall last, or stood on the ground; null before either.</summary>
    private bool? m_isOnWall;

    /// <summary>The distance for which a picture has the size with which it was taken; 0 for all else.</summary>
    private float m_sizedFor;

    /// <summary>It hung on a wall when it was taken, and not near.</summary>
    private bool m_hung;

    /// <summary>Its size, as a part of what it was then, or would have been without a board above it.</summary>
    private float m_shrunk;

    /// <summary>Metres from a board to the next one above it at most.</summary>
    private const float k_highestRoof = 0.5f;

    /// <summary>Metres above a board in which nothing is measured, and from there to below it.</summary>
    private const float k_aboveBoard = 0.01f, k_thickness = 0.06f;

    /// <summary>How high a picture may be on the board of a shelf at which the mouse points; null elsewhere.</summary>
    private float? m_roof;

    /// <summary>Notes how large a picture is where it is taken.</summary>
    private void NoteSize(in HeldThing held)
    {
        (m_sizedFor, m_shrunk, m_roof) = (held is { IsFlat: true, GoesFar: true, IsNew: false } ? MathF.Max(m_depth, k_arm * k_fartherOn) : 0, 1, null);
        m_hung = IsFromAfar && !m_surroundings.Carries(held, held.SceneObject.Transform.Position);
        if (m_hung)
            held.Interactible.ScaleOnWall = null;
        // On a shelf it is smaller than it would like to be.
        else if (IsFromAfar && held.Interactible.ScaleOnWall is { } onWall && IsBelowBoard(held))
            m_shrunk = held.Interactible.m_currentScale / onWall;
    }

    private static bool IsBelowBoard(in HeldThing held) => held.SceneObject.World.Physics.Raycast(
        new Ray(held.SceneObject.Transform.Position + held.FindBox().Center, Vector3.UnitY), k_highestRoof, out _, Layers.k_room, triggers: false);

    private bool IsFromAfar => m_sizedFor > k_arm * k_fartherOn;

    private bool HangsThere(Landing? landing, in HeldThing held) =>
        landing is { Wall: not null, IsGround: false } && !m_isLifted && m_companionDepth is null && held is { IsFlat: true, GoesFar: true };

    /// <summary>Where the thing would come to rest, but for a wall on which others would hide it: far behind them it can't come before them.</summary>
    private Landing? FindLandingInSight(in HandInput input, in HeldThing held, bool isPassing) =>
        FindLandingOrWall(input, held, isPassing) is not { } landing ? null
        : HangsThere(landing, held) && FindWayBefore(input, held, landing.Distance, landing.Shift, margin: 0) is null ? landing with { Wall = null } : landing;

    /// <summary>
    /// Where the thing would come to rest. A picture hangs where its middle does, and stands where its foot does, by whichever of them it is still held:
    /// it would else go to and fro between wall and ground, and elsewhere if it is let go at once.
    /// </summary>
    private Landing? FindLandingOrWall(in HandInput input, in HeldThing held, bool isPassing)
    {
        if (FindLandingOnWall(input, held) is { } hanging)
            return hanging;
        Landing? landing = FindLanding(input, held, isPassing);
        if (isPassing || held.IsNew || m_isOnWall is not { } isOnWall || HangsThere(landing, held) == isOnWall)
            return landing;
        HeldThing anew = held with { Offset = isOnWall ? -held.ToFoot : -held.FindBox().Center };
        return FindLanding(input, anew, isPassing) is { } found && !(isOnWall && HangsThere(found, anew))
            ? found with { Shift = found.Shift + anew.Offset - held.Offset }
            : landing;
    }

    /// <summary>Where a picture hangs flat on the wall at which the mouse points, or on other pictures and frames there; null if it points elsewhere, or there is no room.</summary>
    private Landing? FindLandingOnWall(in HandInput input, HeldThing held)
    {
        const float deepest = 0.3f, step = 0.01f, thickest = 0.1f, gap = 0.001f, beforeWall = 0.12f;
        if (!held.IsFlat || !held.GoesFar || m_isTurned || !m_isStirred || FindWall(input) is not { } wall
            || input.World.Physics.Raycast(input.Aim.Ray, wall.Distance - thickest, out _, Layers.k_things, triggers: false, Aim.AtOthersThan(held.SceneObject)))
            return null;
        Quaternion turn = FindTurn(input, held, wall.Normal);
        HeldThing flat = held with { Rotation = turn * held.Rotation, Offset = turn.Rotate(held.Offset) };
        Bounds box = flat.FindBox();
        Vector3 place = wall.Point + FindWayFromCorners(input, flat, wall.Point + wall.Normal * beforeWall, wall.Normal) - box.Center;
        for (float way = Vector3.Dot(box.Extents, Vector3.Abs(wall.Normal)) + gap; way < deepest; way += step)
            if (m_surroundings.HasRoom(flat, place + wall.Normal * way))
            {
                if (CountBehindFurniture(flat, place + wall.Normal * way) > 2)
                    return null;
                (float depth, Vector3 shift) = LocateFrom(input, flat, place + wall.Normal * way);
                return new Landing(depth, IsGround: false, shift, wall.Normal);
            }
        return null;
    }

    private static int CountBehindFurniture(in HeldThing held, Vector3 place) => held.CountHidden(place, Layers.k_room, Aim.s_canPointAt, HeldThing.k_body);

    /// <summary>How far a picture goes aside for what stands out beside it, as another wall, the side of a shelf or a sofa, and to be seen whole.</summary>
    /// <param name="ahead">Which way it looks.</param>
    private static Vector3 FindWayFromCorners(in HandInput input, in HeldThing held, Vector3 middle, Vector3 ahead)
    {
        const float gap = 0.02f;
        Vector3 half = held.FindBox().Extents, aside = Vector3.Zero;
        PhysicsSpace space = input.World.Physics;
        foreach (Vector3 side in (ReadOnlySpan<Vector3>)[Vector3.Cross(ahead, Vector3.UnitY), Vector3.Cross(Vector3.UnitY, ahead), Vector3.UnitY, -Vector3.UnitY])
        {
            float reach = Vector3.Dot(half, Vector3.Abs(side)) + gap, free = reach;
            if (space.Raycast(new Ray(middle, side), reach, out RayHit next, Layers.k_room, triggers: false))
                free = next.Distance;
            if (!GameCamera.main.HasInPicture(middle + side * free))
                free = Scalar.FindLast(0, free, halvings: 6, way => GameCamera.main.HasInPicture(middle + side * way));
            aside -= side * (reach - free);
        }
        return aside;
    }

    /// <summary>Holds a picture by its foot once it comes from a wall to the ground, and by its middle once it goes back: where the mouse points.</summary>
    /// <param name="wall">Distance of that on which it hangs.</param>
    private HeldThing HoldAnew(in HandInput input, HeldThing held, float? wall)
    {
        bool hangs = wall is not null;
        if (FitToDistance(input, held, wall > k_arm * k_fartherOn ? wall : null))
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
    /// usual size, and has its own one on the wall again. On a shelf it fits between the boards.
    /// </summary>
    /// <returns>Whether it has changed.</returns>
    private bool FitToDistance(in HandInput input, in HeldThing held, float? wall)
    {
        const float same = 0.01f;
        if (m_sizedFor == 0)
            return false;
        Interactible picture = held.Interactible;
        float own = picture.m_currentScale / m_shrunk, wanted;
        float away = Vector3.Dot(picture.Transform.Position - held.Offset - input.Head.Position, input.Head.Forward);
        bool isThere = away > (1 - same) * wall;
        if (wall is { } goal)
        {
            float there = m_hung ? 1 : MathF.Max(picture.ScaleOnWall / own ?? (FindWall(input) is not null ? goal / m_sizedFor : 1), 1);
            // On its way it would for a moment be as large before the eyes as it shall be on the wall, or as small there as on the table.
            wanted = isThere ? there : MathF.Max(there * away / goal, m_shrunk);
        }
        else
        {
            Vector3 size = held.Parts[0].Size / m_shrunk;
            float usual = MathF.Min(GameManager.Instance.GetDefaultImageSize() / MathF.Max(size.X, size.Y), 1);
            wanted = IsFromAfar ? Math.Clamp(away / m_sizedFor, usual, 1) : MathF.Max(away / m_sizedFor, 1);
            if (m_hung && wanted < 1)
                picture.ScaleOnWall = own;
            if (m_roof / size.Y is { } highest && highest < wanted)
            {
                picture.ScaleOnWall ??= own * (IsFromAfar ? 1 : m_goal / m_sizedFor);
                wanted = highest;
            }
        }
        if (wanted == m_shrunk || !isThere && MathF.Abs(wanted - m_shrunk) < same * m_shrunk)
            return false;
        input.Tracker!.GrowInHand(wanted / m_shrunk);
        (m_shrunk, m_rest) = (wanted, null);
        return true;
    }

    /// <summary>The wall at which the mouse points, if it goes up to the ceiling, as the side of a shelf doesn't.</summary>
    private static RayHit? FindWall(in HandInput input)
    {
        const float high = 2.1f, berth = 0.1f, steepest = 0.3f;
        PhysicsSpace space = input.World.Physics;
        return space.Raycast(input.Aim.Ray, HandControls.k_farthest, out RayHit wall, Layers.k_room, triggers: false) && MathF.Abs(wall.Normal.Y) < steepest
            && space.Raycast(new Ray((wall.Point + wall.Normal * berth) with { Y = high }, -wall.Normal), 2 * berth, out _, Layers.k_room, triggers: false)
            ? wall : null;
    }

    /// <summary>
    /// Where a picture stands on the board of a shelf at which the mouse points, or at its edge or books: before those, and as large as it has room there.
    /// Where others leave it none it comes to a lower board.
    /// </summary>
    private Landing? FindLandingOnBoard(in HandInput input, HeldThing held, bool isPassing)
    {
        const float deepest = 0.4f;
        m_roof = null;
        PhysicsSpace space = input.World.Physics;
        // What stands on the board is no hindrance, but what is seen before the shelf.
        if (isPassing || m_sizedFor == 0 || m_isLifted || m_companionDepth is not null
            || !space.Raycast(input.Aim.Ray, HandControls.k_farthest, out RayHit pointed, Layers.k_room, triggers: false)
            || space.Raycast(input.Aim.Ray, pointed.Distance - deepest, out _, Layers.k_things, triggers: false, Aim.AtOthersThan(held.SceneObject)))
            return null;
        Vector3? ground = FindGroundBefore(input, held, pointed);
        while (ground is { } board && MeetsRoom(space, board, Vector3.UnitY, out RayHit roof))
        {
            if (FindLandingBelow(input, held, board, roof.Distance) is { } landing)
                return landing;
            ground = MeetsRoom(space, board - Vector3.UnitY * k_thickness, -Vector3.UnitY, out RayHit next) && next.SceneObject.Layer != Layers.Floor ? next.Point : null;
        }
        return null;
    }

    /// <param name="height">Of the next board above that.</param>
    private Landing? FindLandingBelow(in HandInput input, HeldThing held, Vector3 board, float height)
    {
        PhysicsSpace space = input.World.Physics;
        Vector3 ahead = Vector3.Normalize(input.Aim.Ray.Direction with { Y = 0 }), back = MeetsRoom(space, board, ahead, out RayHit behind) ? behind.Normal : -ahead;
        Quaternion turn = m_isTurned ? Quaternion.Identity : FindTurn(input, held, back);
        height -= k_aboveBoard;
        float part = MathF.Min(height / held.Parts[0].Size.Y, 1);
        HeldThing fitting = held with
        {
            Rotation = turn * held.Rotation,
            Offset = turn.Rotate(held.Offset) * part,
            Parts = [new Bounds(held.Parts[0].Center * part, held.Parts[0].Extents * part)],
        };
        Vector3 aside = FindWayFromCorners(input, fitting, board + Vector3.UnitY * (height / 2), back) with { Y = 0 };
        if (FindPlaceBeyond(input, fitting, board + aside, near: null) is not { } place || MathF.Abs(place.Y + fitting.ToFoot.Y - board.Y) > k_aboveBoard)
            return null;
        m_roof = height;
        (float depth, Vector3 shift) = LocateFrom(input, fitting, place);
        return new Landing(depth, IsGround: true, shift, back);
    }

    private static bool MeetsRoom(PhysicsSpace space, Vector3 board, Vector3 direction, out RayHit hit) =>
        space.Raycast(new Ray(board + Vector3.UnitY * k_aboveBoard, direction), k_highestRoof, out hit, Layers.k_room, triggers: false);

    /// <summary>
    /// Turns a picture flat onto a wall. The side that is seen stays in sight. Something new looks at its user again
    /// where it hangs on no wall.
    /// </summary>
    private void TurnFlat(in HandInput input, in HeldThing held, Vector3 wall)
    {
        if (m_isTurned || !m_isStirred || !held.IsNew && m_speed > k_passingSpeed && FindWall(input) is null)
            return;
        input.Tracker!.TurnInHand(Quaternion.Identity.SlerpTo(FindTurn(input, held, wall), 1 - MathF.Exp(-k_uprighting * input.Delta)));
    }

    private static Quaternion FindTurn(in HandInput input, in HeldThing held, Vector3 wall)
    {
        Vector3 ahead = Vector3.Dot(held.Rotation.Rotate(Vector3.UnitZ), input.Aim.Ray.Direction) > 0 ? -wall : wall;
        return Rotation.LookRotation(ahead with { Y = 0 }) * held.Rotation.Inverse();
    }
}
