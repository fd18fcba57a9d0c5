namespace Brelun.Content;

/// <summary>Where something new has room, whose size nobody knew when it was let go.</summary>
internal static class FreeSpot
{
    private const float k_step = 0.025f, k_farthest = 0.6f, k_highest = 0.5f;

    /// <summary>Between it and its neighbours.</summary>
    private const float k_gap = 0.01f;

    /// <summary>What waits for it, and stands on something, has its middle no higher.</summary>
    private const float k_standing = 0.12f;

    /// <summary>What is flat below would else lie in the table top itself.</summary>
    private const float k_aboveGround = 0.0015f;

    /// <summary>Part of its width and depth that needs ground on both sides of the middle, where it was put down itself.</summary>
    private const float k_leastBelow = 0.35f;

    /// <summary>
    /// It stands on what is below the point, and is seen there, unless it would touch others: then it stands on the ground as near
    /// to that as they leave room for it. What hangs in the air stays there.
    /// </summary>
    /// <param name="point">Where its middle is now.</param>
    /// <param name="half">Of its box.</param>
    internal static Vector3 Find(SceneObject thing, Vector3 point, Vector3 half, Quaternion rotation)
    {
        World world = thing.World;
        if (!FindGround(point, Layers.k_solid, k_standing, out Vector3 below))
            return point;
        Vector3 eye = GameCamera.main.Transform.Position, sight = Vector3.Normalize(point - eye), toMiddle = Vector3.UnitY * (half.Y + k_aboveGround);
        Vector3 wanted = SightLine.Raise(world, point, below.Y + toMiddle.Y - point.Y, half, rotation);
        if (FromSight(wanted) < k_gap && IsFree(wanted) && IsCarried(wanted, Layers.k_solid, k_leastBelow))
            return wanted;
        var places = new List<(float FromSight, Vector3 Middle)>();
        for (float x = -k_farthest; x <= k_farthest; x += k_step)
            for (float z = -k_farthest; z <= k_farthest; z += k_step)
                if (FindGround(point + new Vector3(x, 0, z), Layers.k_room, k_highest, out Vector3 ground))
                    places.Add((FromSight(ground + toMiddle), ground + toMiddle));
        places.Sort(static (a, b) => a.FromSight.CompareTo(b.FromSight));
        foreach ((_, Vector3 place) in places)
            if (IsFree(place) && IsCarried(place, Layers.k_room, 1) && IsSeen(place))
                return place;
        return wanted;

        float FromSight(Vector3 place) => (place - eye).ProjectOnPlane(sight).Length();

        bool IsFree(Vector3 place) => SightLine.IsFree(world, place + Vector3.UnitY * k_gap, half + new Vector3(k_gap, -k_gap, k_gap), rotation, thing);

        bool IsCarried(Vector3 place, int layers, float part)
        {
            for (int i = 0; i < 4; i++)
                if (!FindGround(place + rotation.Rotate(new Vector3((i % 2 * 2 - 1) * half.X, 0, (i / 2 * 2 - 1) * half.Z) * part), layers, half.Y + k_gap, out _))
                    return false;
            return true;
        }

        bool IsSeen(Vector3 place) =>
            !world.Physics.Raycast(new Ray(eye, Vector3.Normalize(place - eye)), Vector3.Distance(eye, place), out _, Layers.k_solid, triggers: false, Aim.s_canPointAt);

        bool FindGround(Vector3 from, int layers, float depth, out Vector3 ground)
        {
            bool isThere = world.Physics.Raycast(new Ray(from, -Vector3.UnitY), depth, out RayHit hit, layers, triggers: false, Aim.s_canPointAt);
            ground = hit.Point;
            return isThere;
        }
    }
}
