namespace Brelun.Content;

/// <summary>What is put down where somebody points has its middle there, as they see it.</summary>
internal static class SightLine
{
    /// <summary>Higher up the line is as good as level.</summary>
    private const float k_lowest = 0.15f;

    private const float k_unevenness = 0.01f;

    /// <summary>So much higher, and seen at the same spot. Where it would not stand there or touch others, straight above.</summary>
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

    /// <summary>The hand that brings it is no hindrance.</summary>
    /// <param name="thing">Neither is this one.</param>
    internal static bool IsFree(World world, Vector3 middle, Vector3 half, Quaternion rotation, SceneObject? thing = null)
    {
        var found = new Collider?[16];
        int count = world.Physics.OverlapBox(middle, half, rotation, found, Layers.k_solid, triggers: false);
        return found.Take(count).All(collider => collider!.SceneObject.GetAbove<NetworkObject>() is { } owner && (owner.IsPartOfPerson || owner.SceneObject == thing));
    }
}
