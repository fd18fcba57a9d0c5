namespace Brelun.Placing;

/// <summary>Places on the line from the eyes to where somebody points: what is put down there has its middle on it, as they see it.</summary>
internal static class SightLine
{
    /// <summary>Metres that a place must lie below the eyes. Higher up the line to it is as good as level.</summary>
    private const float k_lowest = 0.15f;

    private const float k_unevenness = 0.01f;

    /// <summary>Raises a thing so that it is seen at the same spot. Where it would not stand there or touch others, it goes straight up.</summary>
    /// <param name="half">Of the thing, with its middle there.</param>
    internal static Vector3 Raise(World world, Vector3 place, float rise, Vector3 half, Quaternion rotation)
    {
        Vector3 above = place + Vector3.UnitY * rise, eye = GameCamera.main.Transform.Position, way = place - eye;
        if (way.Y > -k_lowest || way.Y + rise > -k_lowest)
            return above;
        Vector3 seen = eye + way * ((way.Y + rise) / way.Y);
        bool stands = world.Physics.Raycast(new Ray(seen, -Vector3.UnitY), half.Y + k_unevenness, out RayHit ground, Layers.k_surfaces, triggers: false)
            && ground.Distance > half.Y - k_unevenness;
        return stands && IsFree(world, seen + Vector3.UnitY * k_unevenness, half - new Vector3(0, k_unevenness, 0), rotation) ? seen : above;
    }

    /// <summary>Whether nothing solid stands between two places.</summary>
    /// <param name="hides">What does, if not all.</param>
    /// <param name="mask">Layers of it.</param>
    internal static bool IsClear(World world, Vector3 eye, Vector3 point, Predicate<Collider>? hides = null, int mask = Layers.k_solid)
    {
        Vector3 way = point - eye;
        return !Sight.Meets(world, new Ray(eye, Vector3.Normalize(way)), way.Length(), out _, hides, mask);
    }

    /// <summary>Whether a box is free at a place. The hand that brings it is no hindrance.</summary>
    /// <param name="thing">Neither is this one.</param>
    /// <param name="mask">Layers of what would be one.</param>
    internal static bool IsFree(World world, Vector3 middle, Vector3 half, Quaternion rotation, SceneObject? thing = null, int mask = Layers.k_solid) =>
        FindThings(world, middle, half, rotation, mask).All(owner =>
            owner is not null && (owner.IsPartOfPerson || thing is not null && owner.SceneObject.IsBelow(thing)));

    /// <summary>Whether something takes up room, as solid things do, and cushions.</summary>
    internal static bool FillsRoom(Collider collider) => !collider.IsTrigger || (Layers.k_room >> collider.SceneObject.Layer & 1) != 0;

    /// <summary>The things that a box at a place would touch; null for parts of the room.</summary>
    private static IEnumerable<NetworkObject?> FindThings(World world, Vector3 middle, Vector3 half, Quaternion rotation, int mask = Layers.k_solid)
    {
        var found = new Collider?[32];
        int count = world.Physics.OverlapBox(middle, half, rotation, found, mask, triggers: true);
        return found.Take(count).Where(static collider => FillsRoom(collider!)).Select(static collider => collider!.SceneObject.GetAbove<NetworkObject>());
    }

    /// <summary>Whether a solid part of the thing touches others, which may stand between these parts.</summary>
    internal static bool TouchesOthers(SceneObject thing)
    {
        const float slack = 0.002f;
        var parts = new List<Bounds>();
        thing.AddUnturnedBounds(parts, Collider.s_isSolid);
        Transform place = thing.Transform;
        foreach (Bounds part in parts)
        {
            Vector3 half = Vector3.Max(part.Extents - new Vector3(slack), new Vector3(slack / 2));
            if (FindThings(thing.World, place.Position + place.Rotation.Rotate(part.Center - place.Position), half, place.Rotation)
                .Any(owner => owner is { IsPartOfPerson: false } && !owner.SceneObject.IsBelow(thing)))
                return true;
        }
        return false;
    }
}
