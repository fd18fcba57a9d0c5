namespace Brelun.Placing;

/// <summary>Pictures hang on the wall under the mouse, however far it is, and turn flat onto it.</summary>
internal sealed partial class Dragging
{
    /// <summary>The user has turned the picture, and wants it so.</summary>
    private bool m_isTurned;

    /// <summary>Metres to the side and upwards where a picture hangs that has no room where one points, as on a window sill: the nearest first.</summary>
    private static readonly Vector2[] s_near = [default, .. MakeWaysAside(0.1f, 0.2f)], s_aside = [default, .. MakeWaysAside(0.1f, 0.2f, 0.3f, 0.4f, 0.55f, 0.7f)];

    /// <summary>Parts of a picture that may be outside the view: where there is room for a smaller one, and else.</summary>
    private const float k_cutOff = 0.2f, k_mostCutOff = 0.45f;

    /// <summary>Metres before a wall, as one looks, within which other things hang on that.</summary>
    private const float k_thickest = 0.1f;

    /// <summary>It was turned to a wall on its way: on the ground it looks at its user again.</summary>
    private bool m_isAligned;

    /// <summary>Its user looks where the picture does: that side stays in sight, also on its way from one wall to another.</summary>
    private bool m_isSeenFromBehind;

    /// <summary>Whether the picture was on a wall last, or stood on the ground; null before either.</summary>
    private bool? m_isOnWall;

    private bool HangsThere(Landing? landing, in HeldThing held) =>
        landing is { Wall: not null, IsGround: false } && !m_isLifted && m_companionDepth is null && held is { IsFlat: true, GoesFar: true };

    /// <summary>
    /// Where the thing would come to rest, but for the front of a shelf, and a wall on which others would hide it: far behind them it can't come
    /// before them.
    /// </summary>
    private Landing? FindLandingInSight(in HandInput input, in HeldThing held, bool isPassing) =>
        FindLandingOrWall(input, held, isPassing) is not { } landing ? null
        : HangsThere(landing, held) && (m_isAtShelf || !HomeRoom.HasWalls(input.World)
            || FindWayBefore(input, TurnedFlat(held, landing), landing.Distance, landing.Shift, margin: 0) is not < k_floating)
            ? landing with { Wall = null } : landing;

    /// <summary>
    /// Where the thing would come to rest. A picture hangs where its middle does, and stands where its foot does, by whichever of them it is still held:
    /// it would else go to and fro between wall and ground, and elsewhere if it is let go at once.
    /// </summary>
    private Landing? FindLandingOrWall(in HandInput input, in HeldThing held, bool isPassing)
    {
        if (FindLandingOnWall(input, held) is { } hanging)
            return hanging;
        Landing? landing = FindLanding(input, held, isPassing);
        // What has no room on the wall itself, or is led onto something before that, stands on the ground.
        if (HangsThere(landing, held) && m_isStirred && !m_isTurned && FindWall(input) is not null)
            return landing!.Value with { Wall = null };
        if (isPassing || held.IsNew || m_isOnWall is not { } isOnWall || HangsThere(landing, held) == isOnWall)
            return landing;
        HeldThing anew = held with { Offset = isOnWall ? -held.ToFoot : -held.FindBox().Center };
        return FindLanding(input, anew, isPassing) is { } found && !(isOnWall && HangsThere(found, anew))
            ? found with { Shift = found.Shift + anew.Offset - held.Offset }
            : landing;
    }

    /// <summary>
    /// Where a picture hangs flat on the wall at which the mouse points, or on other pictures and frames there; null if it points elsewhere, or there
    /// is no room.
    /// </summary>
    private Landing? FindLandingOnWall(in HandInput input, HeldThing held)
    {
        // At rest on the ground it stays there.
        if (!held.IsFlat || !held.GoesFar || IsCardOfModel(held) || m_isTurned || !m_isStirred || m_isThere && m_rest is not null || FindWall(input) is not { } wall)
            return null;
        bool isAtOther = Sight.Meets(input.World, input.Aim.Ray, wall.Distance, out RayHit other, Aim.AtOthersThan(held.SceneObject), Layers.k_things);
        if (isAtOther && other.Distance < wall.Distance - k_thickest || FitToSide(input, TurnedFlat(held, wall.Normal), ref wall) is not { } flat)
            return null;
        // It rather is smaller than to hang over a frame or picture at which one doesn't point.
        ReadOnlySpan<bool> mayCoverOthers = isAtOther ? [true] : [false, true];
        foreach (bool mayCover in mayCoverOthers)
            foreach (float part in Crowding.s_sizes)
            {
                HeldThing fitting = part < 1 ? flat.Scaled(part) : flat;
                if (FindRoomOnWall(input, fitting, wall, s_near, k_cutOff, mayCover) is not { } near)
                    continue;
                if (part < 1)
                    m_roof = fitting.Parts[0].Size.Y;
                return near;
            }
        Landing? far = FindRoomOnWall(input, flat, wall, s_aside, k_mostCutOff, mayCover: true);
        if (far is null)
            m_roof = null;
        return far;
    }

    /// <param name="flat">The picture as it hangs there.</param>
    /// <param name="places">Ways from where its middle shall be.</param>
    /// <param name="cutOff">Part of it that may be outside the view.</param>
    /// <param name="mayCover">It may hang over others.</param>
    private static Landing? FindRoomOnWall(in HandInput input, in HeldThing flat, in RayHit wall, Vector2[] places, float cutOff, bool mayCover)
    {
        const float deepest = 0.1f, step = 0.005f, coarse = 0.03f, gap = 0.001f, beforeWall = 0.12f, rail = 0.032f;
        const int mostHidden = 2;
        Bounds box = flat.FindBox();
        Vector3 place = wall.Point + FindWayFromCorners(input, flat, wall.Point + wall.Normal * beforeWall, wall.Normal) - box.Center;
        Vector3 side = Vector3.Cross(wall.Normal, Vector3.UnitY);
        float nearest = Vector3.Dot(box.Extents, Vector3.Abs(wall.Normal)) + gap;
        foreach (Vector2 aside in places)
        {
            Vector3 there = place + side * aside.X + Vector3.UnitY * aside.Y + wall.Normal * nearest;
            if (flat.IsCutOff(there, large: 0, cutOff) || CountHidden(flat, there + wall.Normal * deepest) > mostHidden || flat.CountBehindWindows(there) > 0
                || (aside != default || !mayCover) && CoversOther(flat, there))
                continue;
            // Rails and other pictures are hardly thick.
            for (float way = 0; nearest + way < (mayCover ? deepest : rail); way += aside == default ? step : coarse)
                if (SightLine.IsFree(input.World, there + wall.Normal * way + box.Center, flat.Parts[0].Extents, flat.Rotation, flat.SceneObject))
                {
                    (float depth, Vector3 shift) = LocateFrom(input, flat, there + wall.Normal * way);
                    return new Landing(depth, IsGround: false, shift, wall.Normal);
                }
        }
        return null;
    }

    /// <summary>Whether a picture would hang over another one. Only who points at that wants it so.</summary>
    private static bool CoversOther(in HeldThing flat, Vector3 place)
    {
        const float deep = 0.1f, most = 0.8f;
        SceneObject own = flat.SceneObject;
        Vector3 half = (flat.Parts[0].Extents * most) with { Z = deep };
        return !SightLine.IsFree(own.World, place + flat.FindBox().Center, half, flat.Rotation, own, Layers.k_things);
    }

    private static Vector2[] MakeWaysAside(params float[] ways) =>
        [.. ways.SelectMany(static way => new Vector2[] { new(0, -way), new(0, way), new(way, 0), new(-way, 0) })];

    /// <summary>On the side of a shelf a picture is no wider than that, and doesn't stand out over its edges; null where there is but a rim.</summary>
    /// <param name="side">Where its middle shall be.</param>
    private HeldThing? FitToSide(in HandInput input, HeldThing held, ref RayHit side)
    {
        const float berth = 0.05f, gap = 0.02f, least = 0.2f;
        PhysicsSpace space = input.World.Physics;
        (Vector3 point, Vector3 normal, Vector3 along) = (side.Point, side.Normal, Vector3.Cross(side.Normal, Vector3.UnitY));
        float half = Vector3.Dot(held.FindBox().Extents, Vector3.Abs(along)), before = Reach(along), behind = Reach(-along);
        if (before + behind < MathF.Min(least, 2 * half))
            return null;
        float room = (before + behind) / 2 - gap, fitting = MathF.Min(room, half);
        m_roof = held.Parts[0].Size.Y * room / half;
        held = held.Scaled(fitting / half);
        side = side with { Point = point + along * MathF.Max(MathF.Min(before - gap - fitting, 0), fitting + gap - behind) };
        return held;

        float Reach(Vector3 way) => Scalar.FindLast(0, 2 * half, halvings: 7, part =>
            MeetsRoom(space, point + normal * berth + way * part, -normal, 2 * berth, out _));
    }

    /// <summary>Whether a picture hangs flat on something.</summary>
    private static bool LiesOnWall(in HeldThing held)
    {
        const float behind = 0.03f;
        (PhysicsSpace space, Vector3 middle) = (held.SceneObject.World.Physics, held.SceneObject.Transform.Position + held.FindBox().Center);
        Vector3 ahead = held.Rotation.Rotate(Vector3.UnitZ);
        return held.IsFlat && (MeetsRoom(space, middle, ahead, behind, out _) || MeetsRoom(space, middle, -ahead, behind, out _));
    }

    /// <summary>Whether a thing stands on something, if only by a corner.</summary>
    internal static bool Stands(in HeldThing held)
    {
        const float reach = 0.008f, slack = 0.004f;
        return held.Cast(held.SceneObject.Transform.Position + Vector3.UnitY * reach, -Vector3.UnitY, 2 * reach, Layers.k_solid,
            Aim.AtOthersThan(held.SceneObject), -slack) is not null;
    }

    private static int CountHidden(in HeldThing held, Vector3 place)
    {
        Predicate<Collider> isOther = Aim.AtOthersThan(held.SceneObject);
        return held.CountHidden(place, Layers.k_solid, part => isOther(part) && SightLine.FillsRoom(part), HeldThing.k_body);
    }

    /// <summary>How far a picture goes aside for what stands out beside it, as another wall, the side of a shelf or a sofa, and to be seen whole.</summary>
    /// <param name="ahead">Which way it looks.</param>
    private static Vector3 FindWayFromCorners(in HandInput input, in HeldThing held, Vector3 middle, Vector3 ahead)
    {
        const float gap = 0.02f;
        Vector3 half = held.FindBox().Extents, aside = Vector3.Zero;
        PhysicsSpace space = input.World.Physics;
        foreach (Vector3 way in (ReadOnlySpan<Vector3>)[Vector3.Cross(ahead, Vector3.UnitY), Vector3.UnitY])
        {
            float reach = Vector3.Dot(half, Vector3.Abs(way)) + gap, before = FindRoom(way, 2 * reach), behind = FindRoom(-way, 2 * reach);
            float wanted = MathF.Max(reach - FindSeen(-way, MathF.Min(behind, reach)), 0) - MathF.Max(reach - FindSeen(way, MathF.Min(before, reach)), 0);
            // Between a corner and the edge of the picture a large one is seen in part.
            aside += way * MathF.Max(MathF.Min(wanted, before - reach), reach - behind);
        }
        return aside;

        float FindRoom(Vector3 way, float length) => MeetsRoom(space, middle, way, length, out RayHit next) ? next.Distance : length;
        float FindSeen(Vector3 way, float length) => GameCamera.main.HasInPicture(middle + way * length) ? length
            : Scalar.FindLast(0, length, halvings: 6, part => GameCamera.main.HasInPicture(middle + way * part));
    }

    /// <summary>Holds a picture by its foot once it comes from a wall to the ground, and by its middle once it goes back: where the mouse points.</summary>
    /// <param name="wall">Distance of that on which it hangs.</param>
    private HeldThing HoldAnew(in HandInput input, HeldThing held, float? wall)
    {
        bool hangs = wall is not null;
        if (FitToDistance(input, held, wall > k_nearby ? wall : null))
            held = HeldThing.Find(input.Tracker, m_parts)!.Value;
        if (m_isLetGo)
            return held;
        bool isAsBefore = m_isOnWall != !hangs;
        m_isOnWall = hangs;
        if (isAsBefore || !held.IsFlat || held.IsNew)
            return held;
        Bounds box = held.Parts[0];
        return HoldBy(input, held, hangs ? box.Center : box.Center with { Y = box.Min.Y });
    }

    /// <summary>The wall at which the mouse points, or the side of a shelf.</summary>
    private static RayHit? FindWall(in HandInput input) =>
        MeetsRoom(input.World.Physics, input.Aim.Ray.Origin, input.Aim.Ray.Direction, HandControls.k_farthest, out RayHit wall) && IsWall(input.World, wall)
            ? wall : null;

    /// <summary>Whether a side goes on above furniture. Among the trees only the end of the stage does.</summary>
    private static bool IsWall(World world, in RayHit side) =>
        (HomeRoom.HasWalls(world) || side.SceneObject.GetAbove<StageBoundary>() is not null) && GoesOnAbove(world.Physics, side.Point, side.Normal);

    internal static bool GoesOnAbove(PhysicsSpace space, Vector3 side, Vector3 normal)
    {
        const float high = 1.7f, berth = 0.1f, steepest = 0.3f;
        return MathF.Abs(normal.Y) < steepest && MeetsRoom(space, (side + normal * berth) with { Y = high }, -normal, 2 * berth, out _);
    }

    /// <summary>
    /// Turns a picture flat onto a wall. The side that is seen stays in sight. Something new looks at its user again
    /// where it hangs on no wall.
    /// </summary>
    /// <returns>Whether it does.</returns>
    private bool TurnFlat(in HandInput input, in HeldThing held, Vector3 wall)
    {
        if (m_isTurned || !m_isStirred || !held.IsNew && m_speed > k_passingSpeed && FindWall(input) is null)
            return false;
        input.Tracker!.TurnInHand(Quaternion.Identity.SlerpTo(FindTurn(held, wall), 1 - MathF.Exp(-k_uprighting * input.Delta)));
        return true;
    }

    /// <summary>The thing as it will be where it comes to rest: a picture flat on its wall, and no wider than that.</summary>
    private HeldThing TurnedFlat(in HeldThing held, Landing there)
    {
        if (there.Wall is not { } wall || m_isTurned)
            return held;
        HeldThing flat = TurnedFlat(held, wall);
        return m_roof / flat.Parts[0].Size.Y is < 1 and var part ? flat.Scaled(part) : flat;
    }

    private HeldThing TurnedFlat(in HeldThing held, Vector3 wall)
    {
        Quaternion turn = FindTurn(held, wall);
        return held with { Rotation = turn * held.Rotation, Offset = turn.Rotate(held.Offset) };
    }

    private Quaternion FindTurn(in HeldThing held, Vector3 wall) =>
        Rotation.LookRotation((m_isSeenFromBehind ? -wall : wall) with { Y = 0 }) * held.Rotation.Inverse();
}
