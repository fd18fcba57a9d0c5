namespace Brelun.Content;

/// <summary>Where a picture goes: flat on a wall, else upright and facing the user.</summary>
internal static class PicturePlace
{
    /// <summary>Surfaces whose upright part is smaller are walls.</summary>
    private const float k_steep = 0.3f;

    /// <summary>Room for its back.</summary>
    private const float k_fromWall = 0.004f;

    private const float k_deepestLedge = 0.1f;

    /// <summary>What stands at a wall, as a shelf or a vase in it, reaches out so far at most, as it is seen.</summary>
    private const float k_beforeWall = 0.4f;

    /// <summary>Narrower pictures, as a panorama or a long page, come larger, so that they can be seen and taken.</summary>
    private const float k_narrow = 8, k_mostEnlarged = 4;

    private static readonly Predicate<Collider> s_isInWay = static collider => Aim.s_canPointAt(collider) && SightLine.FillsRoom(collider);

    internal static bool IsWall(Vector3 normal) => MathF.Abs(normal.Y) < k_steep;

    /// <summary>Of the longest side of a new picture, in metres.</summary>
    /// <param name="size">Width and height, in any unit.</param>
    internal static float FirstSideOf(Vector2 size)
    {
        float narrowness = MathF.Max(size.X, size.Y) / MathF.Min(size.X, size.Y);
        return GameManager.Instance.GetDefaultImageSize() * Math.Clamp(narrowness / k_narrow, 1, k_mostEnlarged);
    }

    /// <summary>It is read by whoever looks at the wall.</summary>
    internal static Quaternion FlatOn(Vector3 wall) => Rotation.LookRotation(-wall with { Y = 0 });

    /// <param name="size">Width and height in metres.</param>
    internal static Pose Find(World world, Vector3 point, Vector3 normal, Vector2 size)
    {
        if (IsWall(normal))
            return new Pose(FindFreeWall(world.Physics, point, normal, size) + normal * k_fromWall, FlatOn(normal));
        Quaternion rotation = Rotation.LookRotation((point - GameCamera.main.Transform.Position) with { Y = 0 });
        return new Pose(new FreeSpot(world, thing: null, new Vector3(size / 2, k_fromWall), rotation).Find(point + Vector3.UnitY * k_fromWall), rotation);
    }

    /// <summary>Beside what stands before the wall, as a cushion before the back of a sofa, and never behind it.</summary>
    private static Vector3 FindFreeWall(PhysicsSpace physics, Vector3 point, Vector3 normal, Vector2 size)
    {
        const int steps = 20;
        Vector3 step = FlatOn(normal).Rotate(Vector3.UnitX) * (2 * size.X / steps);
        for (int i = 1; i <= 2 * steps + 1; i++)
        {
            Vector3 place = point + step * (i / 2 * (i % 2 == 0 ? 1 : -1));
            if (FindLedge(physics, place, normal, size) is var ledge and < k_deepestLedge && IsWallAt(place)
                && IsSeen(physics, place + normal * ledge, normal, size))
                return place + normal * ledge;
        }
        return FindBefore(physics, point, normal, size);

        bool IsWallAt(Vector3 place) =>
            physics.Raycast(new Ray(place + normal * k_deepestLedge, -normal), 2 * k_deepestLedge, out _, Layers.k_solid, triggers: false, Aim.s_canPointAt);
    }

    /// <summary>On the line of sight, before all that it would be hidden by.</summary>
    private static Vector3 FindBefore(PhysicsSpace physics, Vector3 point, Vector3 normal, Vector2 size)
    {
        Ray sight = LookAt(point);
        bool isHit = physics.BoxCast(sight, new Vector3(size / 2, k_fromWall), FlatOn(normal), k_beforeWall, out RayHit hit, Layers.k_solid, triggers: true, s_isInWay);
        return sight.At(isHit ? hit.Distance : k_beforeWall);
    }

    /// <summary>To its corners.</summary>
    private static bool IsSeen(PhysicsSpace physics, Vector3 place, Vector3 normal, Vector2 size)
    {
        const float slack = 0.01f;
        for (int i = 0; i < 4; i++)
        {
            Vector3 corner = place + FlatOn(normal).Rotate(new Vector3((i % 2 - 0.5f) * size.X, (i / 2 - 0.5f) * size.Y, 0));
            if (physics.Raycast(LookAt(corner), k_beforeWall - slack, out _, Layers.k_solid, triggers: true, s_isInWay))
                return false;
        }
        return true;
    }

    /// <summary>From so near that only what stands at the wall is in the way.</summary>
    private static Ray LookAt(Vector3 point)
    {
        Vector3 way = Vector3.Normalize(point - GameCamera.main.Transform.Position);
        return new Ray(point - way * k_beforeWall, way);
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
