namespace Brelun.Content;

/// <summary>Where a picture goes: flat on a wall, else upright and facing the user.</summary>
internal static class PicturePlace
{
    /// <summary>Surfaces whose upright part is smaller are walls.</summary>
    private const float k_steep = 0.3f;

    /// <summary>Room for its back.</summary>
    private const float k_fromWall = 0.004f;

    private const float k_deepestLedge = 0.1f;

    internal static bool IsWall(Vector3 normal) => MathF.Abs(normal.Y) < k_steep;

    /// <summary>It is read by whoever looks at the wall.</summary>
    internal static Quaternion FlatOn(Vector3 wall) => Rotation.LookRotation(-wall with { Y = 0 });

    /// <param name="size">Width and height in metres.</param>
    internal static Pose Find(World world, Vector3 point, Vector3 normal, Vector2 size)
    {
        if (IsWall(normal))
            return new Pose(point + normal * (FindLedge(world.Physics, point, normal, size) + k_fromWall), FlatOn(normal));
        Quaternion rotation = Rotation.LookRotation((point - GameCamera.main.Transform.Position) with { Y = 0 });
        return new Pose(new FreeSpot(world, thing: null, new Vector3(size / 2, k_fromWall), rotation).Find(point + Vector3.UnitY * k_fromWall), rotation);
    }

    /// <summary>How far the wall reaches out behind the picture, beside the point that was hit.</summary>
    private static float FindLedge(PhysicsSpace physics, Vector3 point, Vector3 normal, Vector2 size)
    {
        var inwards = new Ray(point + normal * k_deepestLedge, -normal);
        return physics.BoxCast(inwards, new Vector3(size / 2, 0.001f), FlatOn(normal), k_deepestLedge, out RayHit hit, Layers.k_solid, triggers: false, Aim.s_canPointAt)
            ? k_deepestLedge - hit.Distance
            : 0;
    }
}
