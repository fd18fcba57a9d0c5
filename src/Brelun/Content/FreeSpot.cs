namespace Brelun.Content;

/// <summary>Where something new has room, whose size nobody knew when it was let go.</summary>
internal static class FreeSpot
{
    private const float k_step = 0.025f, k_farthest = 0.6f, k_highest = 0.5f;

    /// <summary>Between it and its neighbours.</summary>
    private const float k_gap = 0.01f;

    /// <summary>Part of its width and depth that needs ground on both sides of the middle.</summary>
    private const float k_leastBelow = 0.35f;

    /// <summary>Its place if it touches nothing there but what carries it; else the one on the ground that is seen nearest to that.</summary>
    /// <param name="middle">Of its box.</param>
    internal static Vector3 Find(SceneObject thing, Vector3 middle, Vector3 half, Quaternion rotation)
    {
        World world = thing.World;
        if (IsFree(middle) && (!FindGround(middle, Layers.k_solid, half.Y + k_gap, out _) || IsCarried(middle, Layers.k_solid, k_leastBelow)))
            return middle;
        Vector3 eye = GameCamera.main.Transform.Position, sight = Vector3.Normalize(middle - eye);
        var places = new List<(float FromSight, Vector3 Middle)>();
        for (float x = -k_farthest; x <= k_farthest; x += k_step)
            for (float z = -k_farthest; z <= k_farthest; z += k_step)
                if (FindGround(middle + new Vector3(x, 0, z), Layers.k_room, half.Y + k_highest, out Vector3 ground))
                    places.Add(((ground + Vector3.UnitY * half.Y - eye).ProjectOnPlane(sight).Length(), ground + Vector3.UnitY * half.Y));
        places.Sort(static (a, b) => a.FromSight.CompareTo(b.FromSight));
        foreach ((_, Vector3 place) in places)
            if (IsFree(place) && IsCarried(place, Layers.k_room, 1) && IsSeen(place))
                return place;
        return middle;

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
