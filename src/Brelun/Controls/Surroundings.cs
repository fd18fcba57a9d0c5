namespace Brelun.Controls;

/// <summary>What a thing in the hand would stand on or run into.</summary>
internal sealed partial class Surroundings
{
    /// <summary>Left between the thing and what is below it, which it would else drag along.</summary>
    private const float k_gap = 0.001f;

    /// <summary>Left before what it would hide, so as not to topple it.</summary>
    private const float k_berth = 0.008f;

    /// <summary>Metres that it gives way to others: up to half of itself, but no more than this.</summary>
    private const float k_leastAside = 0.02f, k_mostAside = 0.06f;

    /// <summary>Walls and furniture may be touched so much, beside it.</summary>
    private const float k_slack = 0.004f;

    /// <summary>So far above a place it is asked what else is there.</summary>
    private const float k_highest = 0.4f;

    /// <summary>Height of the up direction of what one can stand on.</summary>
    private const float k_flat = 0.7f;

    /// <summary>Height of the direction in which a wall looks.</summary>
    private const float k_steep = 0.3f;

    private readonly Predicate<Collider> m_isSolid;
    private readonly Predicate<Collider> m_isOther;
    private readonly Predicate<Collider> m_isRoom;
    private readonly Predicate<Collider> m_isOtherThing;
    private readonly Predicate<Collider> m_isSeen;
    private SceneObject m_thing = null!, m_seen = null!;

    internal Surroundings() => (m_isSolid, m_isOther, m_isRoom, m_isOtherThing, m_isSeen) = (IsSolid, IsOther, IsRoom, IsOtherThing, IsSeen);

    internal void LookFor(in HeldThing held) => m_thing = held.SceneObject;

    /// <summary>
    /// How far the thing goes along the line of sight until it stands on what is seen below it, or touches a wall.
    /// </summary>
    /// <param name="wanted">So far it goes over what only its lower parts would touch, as the edge of a table.</param>
    /// <param name="berth">Kept from what it passes. Null if it stops there: else it is put on nothing, and beside nothing.</param>
    internal Landing? FindLanding(in HeldThing held, Vector3 start, Vector3 direction, float wanted, float? berth)
    {
        Bounds box = held.FindBox();
        var foot = new Ray(start + box.Center with { Y = box.Min.Y }, direction);
        SceneObject? pointed = FindThing(new Ray(start - held.Offset, direction), out RayHit hit);
        if (pointed != m_behind)
            m_behind = null;
        float skipped = FindClearWay(held, start, direction, wanted);
        if (berth is null && !(held.BelongsOnWalls && pointed is not null && HangsOnWall(hit)))
        {
            if (pointed is not null && pointed != m_behind && FindTop(held, pointed, hit, start, foot, skipped) is { } top)
                return top;
            if (FindThing(foot, out hit) is { } lower)
                return FindLandingAt(held, lower, hit, start, foot, skipped, isOver: pointed != lower);
        }
        return FindGround(held, box, start, foot, skipped, berth);
    }

    /// <summary>A picture is put beside it, and not on its upper edge.</summary>
    private bool HangsOnWall(in RayHit thing)
    {
        const float thickest = 0.05f;
        return MathF.Abs(thing.Normal.Y) < k_steep
            && m_thing.World.Physics.Raycast(new Ray(thing.Point, -thing.Normal), thickest, out _, Layers.k_solid, triggers: false, m_isRoom);
    }

    private Landing? FindGround(in HeldThing held, in Bounds box, Vector3 start, Ray foot, float skipped, float? berth)
    {
        const float longest = HandControls.k_farthest;
        PhysicsSpace physics = m_thing.World.Physics;
        Vector3 direction = foot.Direction;
        bool isPassing = berth is not null;
        start += direction * skipped;
        foot = foot with { Origin = foot.At(skipped) };
        if (!isPassing && held is { Falls: true, BelongsOnWalls: false }
            && physics.Raycast(new Ray(start + box.Center, direction), longest, out RayHit hit, Layers.k_solid, triggers: false, m_isRoom)
            && MathF.Abs(hit.Normal.Y) < k_steep && FindBoardAt(held, hit, foot.Origin - start, box.Extents) is { } board)
        {
            float before = held.Cast(start, direction, hit.Distance, Layers.k_solid, m_isRoom) ?? hit.Distance;
            return new Landing(skipped + hit.Distance, IsGround: true, board - foot.Origin - direction * hit.Distance, Before: skipped + before);
        }
        if (!isPassing && held.Falls && FindMissedGround(held, box, start, foot) is { } missed)
            return missed with { Distance = skipped + missed.Distance, Before = skipped + missed.Before };
        bool isSeen = physics.Raycast(foot, longest, out hit, Layers.k_solid, triggers: false, m_isRoom);
        float way = isSeen ? hit.Distance : longest;
        way = held.Cast(start, direction, way, Layers.k_solid, m_isRoom) ?? way;
        if (way is <= 0 or >= longest)
            return null;
        // Behind others it would have to come back over them.
        if (berth is { } margin && held.Cast(start, direction, way, Layers.k_solid, m_isOtherThing, k_berth + margin) is { } free)
            return new Landing(skipped + free - k_berth, IsGround: false, Vector3.Zero);
        Vector3? wall = isSeen && MathF.Abs(hit.Normal.Y) < k_steep ? hit.Normal : null;
        Vector3 place = start + direction * way, shift = Vector3.Zero;
        if (!isPassing && !(held.BelongsOnWalls && wall is not null) && FindRise(held, place, 0) > 0
            && FindRoomBeside(held, place, Math.Clamp(MathF.Min(box.Extents.X, box.Extents.Z), k_leastAside, k_mostAside)) is var aside)
        {
            if (aside == Vector3.Zero && FindWayBack(held, place, -direction) is > 0 and var back)
                return wall is null && FindSpot(held, box, place) is { } spot
                    ? new Landing(skipped + way, IsGround: true, spot, Before: skipped + way - back)
                    : new Landing(skipped + way - back, IsGround: false, Vector3.Zero);
            shift = aside;
        }
        return new Landing(skipped + way - k_gap, isSeen && hit.Normal.Y > k_flat && !HangsOver(hit.Point, box.Extents), shift, wall);
    }

    /// <summary>
    /// Who points at the near edge of a table wants it to stand there, though its foot, which is seen lower, would go past that edge.
    /// </summary>
    private Landing? FindMissedGround(in HeldThing held, in Bounds box, Vector3 start, Ray foot)
    {
        const float longest = HandControls.k_farthest;
        PhysicsSpace physics = m_thing.World.Physics;
        if (!physics.Raycast(new Ray(start - held.Offset, foot.Direction), longest, out RayHit pointed, Layers.k_solid, triggers: false, m_isRoom)
            || pointed.Normal.Y < k_flat
            || physics.Raycast(foot, longest, out RayHit met, Layers.k_solid, triggers: false, m_isRoom)
            && met.Point.Y > pointed.Point.Y - k_slack && !HangsOver(met.Point, box.Extents))
            return null;
        Vector3 ground = pointed.Point;
        if (!IsSteady(ref ground, box.Extents, HasLegs(held, box)))
            return null;
        float before = held.Cast(start, foot.Direction, pointed.Distance, Layers.k_solid, m_isRoom) ?? pointed.Distance;
        Vector3 shift = ground + Vector3.UnitY * k_gap - foot.At(pointed.Distance), place = start + foot.Direction * pointed.Distance + shift;
        if (FindRise(held, place, 0) > 0)
        {
            if (!held.IsNew)
                return null;
            shift += FindSpot(held, box, place) ?? Vector3.Zero;
        }
        return new Landing(pointed.Distance, IsGround: true, shift, Before: before);
    }

    /// <summary>The way from there to where something new has room, which doesn't hang before others until somebody puts it down.</summary>
    private Vector3? FindSpot(in HeldThing held, in Bounds box, Vector3 place) =>
        held.IsNew ? new FreeSpot(m_thing.World, m_thing, box.Extents, Quaternion.Identity).FindNearest(place + box.Center) - (place + box.Center) : null;

    /// <summary>How much nearer to the eyes it has room before other things; 0 if it has none there.</summary>
    private float FindWayBack(in HeldThing held, Vector3 place, Vector3 toEyes)
    {
        const float step = 0.04f, farthest = 0.6f, precise = 0.002f;
        for (float way = step; way <= farthest; way += step)
        {
            if (!HasRoom(held, way))
                continue;
            float near = way - step;
            while (way - near > precise)
                (near, way) = HasRoom(held, (near + way) / 2) ? (near, (near + way) / 2) : ((near + way) / 2, way);
            return way;
        }
        return 0;

        bool HasRoom(in HeldThing held, float way) => FindRise(held, place + toEyes * way, k_berth) == 0;
    }

    /// <summary>
    /// How much nearer to the eyes it floats over what they see and what carries it, and not behind the edge of the table. 0 if it
    /// does already, or nowhere near.
    /// </summary>
    /// <param name="toEyes">For each metre of it.</param>
    internal float FindWayOverGround(in HeldThing held, Vector3 place, Vector3 toEyes)
    {
        const float step = 0.02f, farthest = 0.6f;
        Bounds box = held.FindBox();
        Vector3 foot = place + box.Center with { Y = box.Min.Y };
        for (float way = 0; way <= farthest; way += step)
            if (ComesDownInSight(foot + toEyes * way, box.Extents))
                return way;
        return 0;
    }

    private bool ComesDownInSight(Vector3 foot, Vector3 size)
    {
        World world = m_thing.World;
        if (!world.Physics.Raycast(new Ray(foot, -Vector3.UnitY), HandControls.k_farthest, out RayHit ground, Layers.k_solid, triggers: false, m_isRoom))
            return false;
        // Before the corners: behind a table, where this is asked many times, it says no at once.
        if (!SightLine.IsClear(world, GameCamera.main.Transform.Position, ground.Point + Vector3.UnitY * k_gap, m_isRoom))
            return false;
        for (int i = 0; i < 4; i++)
            if (!world.Physics.Raycast(new Ray(CornerOf(foot, size, i), -Vector3.UnitY), ground.Distance + k_gap, out _, Layers.k_solid, triggers: false, m_isRoom))
                return false;
        return true;
    }

    /// <summary>How far it goes at most with room around it, while the eyes see the point by which it is held.</summary>
    private float FindClearWay(in HeldThing held, Vector3 start, Vector3 direction, float longest)
    {
        if (m_thing.World.Physics.Raycast(new Ray(start - held.Offset, direction), longest, out RayHit hit, Layers.k_solid, triggers: false, m_isRoom))
            longest = hit.Distance;
        for (int tenths = 10; tenths > 5; tenths--)
            if (held.Cast(start + direction * (longest * tenths / 10), direction, k_gap, Layers.k_solid, m_isRoom) is null)
                return longest * tenths / 10;
        return 0;
    }

    /// <summary>
    /// Who points at the books of a shelf, the edge of its board or the back of a sofa wants it to stand there, before or
    /// behind what is seen.
    /// </summary>
    /// <param name="toFoot">From the thing's place.</param>
    private Vector3? FindBoardAt(in HeldThing held, in RayHit wall, Vector3 toFoot, Vector3 size)
    {
        const float above = 0.04f, lowest = 0.3f, step = 0.02f;
        const int steps = 10;
        for (int i = 2; i <= 2 * steps + 1; i++)
        {
            Vector3 from = wall.Point + wall.Normal * (i / 2 * step * (i % 2 == 0 ? 1 : -1)) + Vector3.UnitY * above;
            if (!Drop(from, above + lowest, out Vector3 ground) || CountCorners(ground, size) < 4)
                continue;
            Vector3 foot = ground + Vector3.UnitY * k_gap;
            if (held.Cast(foot - toFoot, Vector3.UnitY, k_gap, Layers.k_solid, m_isOther, -k_slack) is null)
                return foot;
        }
        return null;
    }

    /// <summary>A thing that is put a little into others goes beside them: so rows and walls are easy to build.</summary>
    private Vector3 FindRoomBeside(in HeldThing held, Vector3 place, float farthest)
    {
        const int steps = 4, refinements = 4;
        for (int step = 1; step <= steps; step++)
            for (int side = 0; side < 4; side++)
            {
                Vector3 outward = held.Rotation.Rotate(side < 2 ? Vector3.UnitX : Vector3.UnitZ) with { Y = 0 } * (side % 2 * 2 - 1);
                float far = farthest * step / steps;
                if (FindRise(held, place + outward * far, 0) > 0)
                    continue;
                float near = far - farthest / steps;
                for (int i = 0; i < refinements; i++)
                {
                    float middle = (near + far) / 2;
                    (near, far) = FindRise(held, place + outward * middle, 0) > 0 ? (middle, far) : (near, middle);
                }
                return outward * (far + k_gap);
            }
        return Vector3.Zero;
    }

    /// <summary>At an edge, where it would fall. What is larger than its ground may stand all the same.</summary>
    private bool HangsOver(Vector3 foot, Vector3 size) => CountCorners(foot, size) is 1 or 2;

    /// <summary>Those of its foot that have ground below them.</summary>
    private int CountCorners(Vector3 foot, Vector3 size)
    {
        int count = 0;
        for (int i = 0; i < 4; i++)
            if (IsOnGround(CornerOf(foot, size, i)))
                count++;
        return count;
    }

    /// <summary>One of the four of its foot.</summary>
    private static Vector3 CornerOf(Vector3 foot, Vector3 size, int number) => foot + new Vector3((number % 2 * 2 - 1) * size.X, 0, (number / 2 * 2 - 1) * size.Z);

    private bool IsOnGround(Vector3 point)
    {
        const float unevenness = 0.005f;
        return Drop(point + Vector3.UnitY * unevenness, 2 * unevenness, out _);
    }

    internal Vector3? FindBelow(Vector3 foot) => Drop(foot, HandControls.k_farthest, out Vector3 ground) ? ground : null;

    private bool Drop(Vector3 from, float height, out Vector3 ground)
    {
        bool hits = m_thing.World.Physics.Raycast(new Ray(from, -Vector3.UnitY), height, out RayHit hit, Layers.k_solid, triggers: false, m_isOther);
        ground = hit.Point;
        return hits;
    }

    /// <summary>How much higher nothing is in its way.</summary>
    /// <param name="margin">Kept from other things.</param>
    private float FindRise(in HeldThing held, Vector3 place, float margin)
    {
        // Other things are looked for as high as there is room: the one on the next board of a shelf is no hindrance.
        float height = held.Cast(Above(k_gap), Vector3.UnitY, k_highest, Layers.k_solid, m_isRoom, -k_slack) ?? k_highest;
        bool isInRoom = height == 0;
        if (isInRoom)
            height = k_highest;
        return held.Cast(Above(height), -Vector3.UnitY, height, Layers.k_solid, m_isOtherThing, margin - k_gap / 2) switch
        {
            null => 0,
            0 when isInRoom => 0,
            float way => height - way + k_gap,
        };

        Vector3 Above(float height) => place + Vector3.UnitY * height;
    }

    private bool IsOtherThing(Collider collider) => IsOther(collider) && !IsRoom(collider);
    private bool IsSeen(Collider collider) => collider.SceneObject.IsBelow(m_seen);
    private bool IsSolid(Collider collider) => !collider.IsTrigger && (Layers.k_solid >> collider.SceneObject.Layer & 1) != 0;
    private bool IsRoom(Collider collider) => Aim.s_canPointAt(collider) && !Aim.CanTake(collider.SceneObject);
    private bool IsOther(Collider collider) => Aim.s_canPointAt(collider) && !collider.SceneObject.IsBelow(m_thing);
}

/// <summary>Where a thing comes to rest on its way along the line of sight.</summary>
/// <param name="IsGround">It can stand there.</param>
/// <param name="Shift">From there to where it stands well.</param>
/// <param name="Wall">Which way the wall looks that is seen there.</param>
/// <param name="Before">It goes no farther, nor aside, until it is let go.</param>
internal readonly record struct Landing(float Distance, bool IsGround, Vector3 Shift, Vector3? Wall = null, float? Before = null)
{
    internal float HeldAt => Before ?? Distance;
}
