namespace Brelun.Content;

/// <summary>Where a picture goes: flat on a wall, else upright and facing the user.</summary>
internal static class PicturePlace
{
    /// <summary>Surfaces whose upright part is smaller are walls.</summary>
    private const float k_steep = 0.3f;

    /// <summary>Metres between wall and picture: room for its back.</summary>
    private const float k_fromWall = 0.004f;

    private const float k_deepestLedge = 0.1f;

    /// <summary>Metres from the back of a shelf to before its books.</summary>
    private const float k_beforeBooks = 0.13f;

    /// <summary>What stands at a wall, as a shelf or a vase in it, reaches out so far at most, as it is seen.</summary>
    private const float k_beforeWall = 0.4f;

    /// <summary>Narrower pictures, as a panorama or a long page, come larger, so that they can be seen and taken.</summary>
    private const float k_narrow = 8;

    internal const float k_mostEnlarged = 4;

    /// <summary>By how much smaller a picture is tried where it has no room.</summary>
    internal const float k_shrinking = 1.4f;

    /// <summary>Metres from which one looks at a picture of the usual size.</summary>
    private const float k_lookedAt = 1.3f;

    /// <summary>Tried to the right and left of the point, two and a half times its width to each side, and on walls in so many rows.</summary>
    private const int k_stepsPerWidth = 10, k_places = 5 * k_stepsPerWidth + 1, k_onWall = 5 * k_places;

    /// <summary>From one row to the next, in heights of the picture.</summary>
    private const float k_betweenRows = 1.1f;

    private static readonly Predicate<Collider> s_isInWay = static collider => Aim.s_canPointAt(collider) && SightLine.FillsRoom(collider);

    private static readonly Predicate<Collider> s_isPicture = static collider => collider.SceneObject.GetAbove<ImageNetworkObject>() is not null;

    /// <summary>One picture is no wall for another.</summary>
    private static readonly Predicate<Collider> s_canCarry = static collider => Aim.s_canPointAt(collider) && !s_isPicture(collider);

    internal static bool IsWall(Vector3 normal) => MathF.Abs(normal.Y) < k_steep;

    /// <summary>Metres of the longest side of a new picture.</summary>
    /// <param name="size">Width and height, in any unit.</param>
    internal static float FirstSideOf(Vector2 size)
    {
        float narrowness = MathF.Max(size.X, size.Y) / MathF.Min(size.X, size.Y);
        return GameManager.Instance.GetDefaultImageSize() * Math.Clamp(narrowness / k_narrow, 1, k_mostEnlarged);
    }

    /// <summary>How many times as large as usual a picture comes at a far place, to be looked at from where the user is.</summary>
    internal static float GrowthAt(Vector3 place) =>
        Math.Clamp(Vector3.Distance(GameCamera.main.Transform.Position, place) / k_lookedAt, 1, k_mostEnlarged);

    /// <summary>How a picture on a wall is turned, to be seen by whoever looks at that.</summary>
    internal static Quaternion FlatOn(Vector3 wall) => Rotation.LookRotation(-wall with { Y = 0 });

    /// <summary>Finds the place for a new picture, which comes smaller than it might where it would have no room at the point, or be seen in part.</summary>
    /// <param name="size">Usual width and height in metres.</param>
    /// <param name="growth">How many times as large as usual it comes at the most, and then how many times it does.</param>
    internal static Pose Find(World world, Vector3 point, Vector3 normal, Vector2 size, ref float growth)
    {
        // Beside another one that hangs there. On free ground or wall a smaller one may come to the point itself.
        const float farthest = 1.25f, farthestOnGround = 0.75f, farthestOnWall = 0.3f, rail = 0.025f;
        const int mostHidden = 2;
        float highest = float.PositiveInfinity;
        if (IsWall(normal) && FindBoard(world.Physics, point + normal * k_beforeBooks) is { } board)
            (point, normal, highest, growth) = (board.Ground, Vector3.UnitY, board.Ground.Y + board.Height, MathF.Max(MathF.Min(growth, board.Height / size.Y), 1));
        else if (IsWall(normal) && FindSeat(world.Physics, point, normal) is { } seat)
            (point, normal) = (seat, Vector3.UnitY);
        Vector2 largest = size * growth;
        float near = !IsWall(normal) ? farthestOnGround : IsAtPicture(world.Physics, point) ? farthest : farthestOnWall;
        Vector3 sight = Vector3.Normalize(point - GameCamera.main.Transform.Position);
        (Pose Place, float Growth)? beside = null, hidden = null, elsewhere = null;
        while (true)
        {
            Pose place = Find(world, point, normal, size * growth, largest);
            float away = (place.Position - point).ProjectOnPlane(sight).Length() / (growth * MathF.Max(size.X, size.Y));
            bool isBeside = away < farthest;
            if (IsInPicture(place, size * growth))
            {
                if (!isBeside)
                    elsewhere ??= (place, growth);
                else if (CountHidden(world.Physics, place.Position, -place.Forward, size * growth) > mostHidden)
                    hidden ??= (place, growth);
                else if (away < near && IsThere(place.Position))
                    return place;
                else
                    beside ??= (place, growth);
            }
            if (growth <= 1)
            {
                // It doesn't come smaller where that is of no use, as beside a long text.
                (place, growth) = beside ?? hidden ?? (isBeside ? null : elsewhere) ?? (place, growth);
                return place;
            }
            growth = MathF.Max(growth / k_shrinking, 1);
        }

        // On the board itself, or flat on the wall and not over a frame.
        bool IsThere(Vector3 place) => IsWall(normal) ? Vector3.Dot(place - point, normal) < rail : place.Y < highest;
    }

    /// <summary>The board below a place in a shelf, and how high something may be there; null elsewhere.</summary>
    private static (Vector3 Ground, float Height)? FindBoard(PhysicsSpace physics, Vector3 place)
    {
        const float highest = 0.4f;
        return Dragging.MeetsRoom(physics, place, -Vector3.UnitY, highest, out RayHit ground) && Dragging.FindRoof(physics, ground.Point) is { } roof
            ? (ground.Point, roof.Distance) : null;
    }

    /// <summary>The seat before the cushions and the back of a sofa; null at walls, and where nothing but the floor is before a side.</summary>
    private static Vector3? FindSeat(PhysicsSpace physics, Vector3 point, Vector3 normal)
    {
        const float highest = 0.5f;
        return !Dragging.GoesOnAbove(physics, point, normal) && Dragging.MeetsRoom(physics, point + normal * k_beforeBooks, -Vector3.UnitY, highest, out RayHit ground)
            && ground.SceneObject.Layer != Layers.Floor ? ground.Point : null;
    }

    private static bool IsAtPicture(PhysicsSpace physics, Vector3 point) =>
        physics.Raycast(LookAt(point), k_beforeWall + k_fromWall, out _, Layers.k_solid, triggers: true, s_isPicture);

    /// <summary>Whether the user's view goes as far as all its corners.</summary>
    private static bool IsInPicture(Pose place, Vector2 size) => Enumerable.Range(0, 4).All(corner =>
        GameCamera.main.HasInPicture(place.ToWorld(new Vector3((corner % 2 - 0.5f) * size.X, (corner / 2 - 0.5f) * size.Y, 0))));

    /// <param name="size">Width and height in metres.</param>
    /// <param name="others">Size of the pictures that may hang there already; by default the same.</param>
    internal static Pose Find(World world, Vector3 point, Vector3 normal, Vector2 size, Vector2? others = null)
    {
        if (IsWall(normal) && FindBehindPictures(world.Physics, point, normal) is { } wall)
            return new Pose(FindFreeWall(world.Physics, wall, normal, size, others ?? size) + normal * k_fromWall, FlatOn(normal));
        if (IsWall(normal))
            point = FindGroundBeside(world.Physics, point, normal, size);
        Quaternion rotation = Rotation.LookRotation((point - GameCamera.main.Transform.Position) with { Y = 0 });
        Vector3 place = new FreeSpot(world, thing: null, new Vector3(size / 2, k_fromWall), rotation).Find(point + Vector3.UnitY * k_fromWall);
        return new Pose(new PlaceInSight(world, thing: null, new Vector3(size, 2 * k_fromWall), rotation).Keep(place), rotation);
    }

    internal static bool IsHangingPicture(PhysicsSpace physics, in RayHit hit) =>
        hit.SceneObject.GetAbove<ImageNetworkObject>() is not null && FindBehindPictures(physics, hit.Point, hit.Normal) is not null;

    /// <summary>The wall behind pictures at a point; null where they stand free, also at the side of a toy.</summary>
    private static Vector3? FindBehindPictures(PhysicsSpace physics, Vector3 point, Vector3 normal) =>
        physics.Raycast(new Ray(point + normal * k_fromWall, -normal), k_deepestLedge, out RayHit hit, Layers.k_room, triggers: false) ? hit.Point : null;

    /// <summary>
    /// Finds free wall beside what stands before it, as a cushion before the back of a sofa, and never behind it: there, what is nearer
    /// to the eyes hides the least of the picture.
    /// </summary>
    private static Vector3 FindFreeWall(PhysicsSpace physics, Vector3 point, Vector3 normal, Vector2 size, Vector2 others)
    {
        Vector3? best = null;
        for (int i = 0, least = int.MaxValue; i < k_onWall && least > 0; i++)
        {
            Vector3 place = point + Aside(i, normal, others);
            if (IsOpen(physics, place, normal, size) && FindLedge(physics, place, normal, size) is var ledge and < k_deepestLedge && IsWallAt(place)
                && CountHidden(physics, place + normal * ledge, normal, size, k_beforeWall) == 0
                && CountHidden(physics, place + normal * ledge, normal, size, those: Layers.k_pointable) is var hidden && hidden < least)
                (best, least) = (place + normal * ledge, hidden);
        }
        return best ?? FindBefore(physics, point, normal, size);

        bool IsWallAt(Vector3 place) =>
            physics.Raycast(new Ray(place + normal * k_deepestLedge, -normal), 2 * k_deepestLedge, out _, Layers.k_solid, triggers: false, Aim.s_canPointAt);
    }

    /// <summary>The ground at the foot of a picture that stands free.</summary>
    private static Vector3 FindGroundBeside(PhysicsSpace physics, Vector3 point, Vector3 normal, Vector2 size)
    {
        const float highest = 0.5f;
        for (int i = 0; i < k_places; i++)
        {
            Vector3 place = point + Aside(i, normal, size);
            if (!HidesPicture(physics, place, normal, size) && FindGround(place) is { } free)
                return free;
        }
        return FindGround(point) ?? point;

        Vector3? FindGround(Vector3 place) =>
            physics.Raycast(new Ray(place, -Vector3.UnitY), highest, out RayHit ground, Layers.k_solid, triggers: false, s_canCarry) ? ground.Point : null;
    }

    /// <summary>Tries places ever farther to the right and left, and then in rows below and above.</summary>
    private static Vector3 Aside(int i, Vector3 normal, Vector2 size)
    {
        return FlatOn(normal).Rotate(new Vector3(size.X / k_stepsPerWidth * SideOf(i % k_places), -size.Y * k_betweenRows * SideOf(i / k_places), 0));

        static int SideOf(int i) => (i + 1) / 2 * (i % 2 == 0 ? -1 : 1);
    }

    /// <summary>Whether no picture hangs there, and nothing stands between the eyes and the wall.</summary>
    private static bool IsOpen(PhysicsSpace physics, Vector3 place, Vector3 normal, Vector2 size)
    {
        Vector3 eye = GameCamera.main.Transform.Position, way = place - eye;
        return !HidesPicture(physics, place, normal, size)
            && !physics.Raycast(new Ray(eye, Vector3.Normalize(way)), way.Length() - k_beforeWall, out _, Layers.k_solid, triggers: true, s_isInWay);
    }

    private static bool HidesPicture(PhysicsSpace physics, Vector3 place, Vector3 normal, Vector2 size)
    {
        const float gap = 0.01f;
        var half = new Vector3(size.X / 2 + gap, size.Y / 2, k_fromWall);
        return physics.BoxCast(LookAt(place), half, FlatOn(normal), k_beforeWall, out _, Layers.k_solid, triggers: true, s_isPicture);
    }

    /// <summary>Finds a place on the line of sight, before all that the picture would be hidden by.</summary>
    private static Vector3 FindBefore(PhysicsSpace physics, Vector3 point, Vector3 normal, Vector2 size)
    {
        int i = 0;
        while (i < k_onWall && !IsOpen(physics, point + Aside(i, normal, size), normal, size))
            i++;
        Ray sight = LookAt(i < k_onWall ? point + Aside(i, normal, size) : point);
        bool isHit = physics.BoxCast(sight, new Vector3(size / 2, k_fromWall), FlatOn(normal), k_beforeWall, out RayHit hit, Layers.k_solid, triggers: true, s_isInWay);
        return sight.At(isHit ? hit.Distance : k_beforeWall);
    }

    /// <summary>How many points of a picture at this place the user doesn't see: its corners, its middle, and those between them.</summary>
    /// <param name="before">Metres before it within which others may hide it.</param>
    private static int CountHidden(PhysicsSpace physics, Vector3 place, Vector3 normal, Vector2 size, float before = float.PositiveInfinity,
        int those = Layers.k_solid)
    {
        const float slack = 0.01f;
        return Enumerable.Range(0, 9).Count(i =>
        {
            Vector3 point = place + FlatOn(normal).Rotate(new Vector3(i % 3 - 1, i / 3 - 1, 0) * new Vector3(size / 2, 0));
            float way = MathF.Min(before, Vector3.Distance(point, GameCamera.main.Transform.Position));
            return physics.Raycast(LookAt(point, way), way - slack, out _, those, triggers: true, s_isInWay);
        });
    }

    /// <summary>The user's line of sight to a point, by default from so near that only what stands at the wall is in the way.</summary>
    private static Ray LookAt(Vector3 point, float before = k_beforeWall)
    {
        Vector3 way = Vector3.Normalize(point - GameCamera.main.Transform.Position);
        return new Ray(point - way * before, way);
    }

    /// <summary>How far the wall reaches out behind the picture, beside the point that was hit.</summary>
    private static float FindLedge(PhysicsSpace physics, Vector3 point, Vector3 normal, Vector2 size)
    {
        var inwards = new Ray(point + normal * k_deepestLedge, -normal);
        return physics.BoxCast(inwards, new Vector3(size / 2, 0.001f), FlatOn(normal), k_deepestLedge, out RayHit hit, Layers.k_solid, triggers: true, s_isInWay)
            ? k_deepestLedge - hit.Distance
            : 0;
    }
}
