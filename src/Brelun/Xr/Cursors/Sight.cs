namespace Brelun.Xr;

/// <summary>What a pointer's ray ends at.</summary>
internal static class Sight
{
    private const int k_mostPassed = 8;

    /// <summary>Into a box: a ray that starts there doesn't meet it again.</summary>
    private const float k_inside = 0.0005f;

    /// <summary>Between the parts of something the ray goes on to the next thing or widget. If there is none, the first one counts.</summary>
    internal static bool Raycast(World world, Ray ray, float length, out RayHit hit, int mask, Predicate<Collider>? filter = null)
    {
        if (!world.Physics.Raycast(ray, length, out hit, mask, filter: filter))
            return false;
        RayHit next = hit;
        for (int passed = 0; passed < k_mostPassed && next.SceneObject.GetAbove<I_HasGaps>()?.IsInGap(ray) == true; passed++)
        {
            float way = next.Distance + k_inside;
            if (!world.Physics.Raycast(ray with { Origin = ray.At(way) }, length - way, out next, mask, filter: filter))
                return true;
            next = next with { Distance = next.Distance + way };
        }
        if ((Layers.k_interface & 1 << next.SceneObject.Layer) != 0 || Aim.CanTake(next.SceneObject))
            hit = next;
        return true;
    }
}
