namespace Brelun.Xr;

/// <summary>What a pointer's ray ends at.</summary>
internal static class Sight
{
    private const int k_mostPassed = 8;

    /// <summary>Metres that a ray goes on within a box it met: one that starts there doesn't meet it again.</summary>
    private const float k_inside = 0.0005f;

    /// <summary>Windows that are drawn before everything are also met first.</summary>
    private static bool AreWindowsForemost =>
        GameCamera.Instance.IsAlive() && GameCamera.main.Foreground is { } foremost && foremost == UIManager.Instance.GetUIParentTransform().SceneObject;

    /// <summary>
    /// Casts a pointer's ray. Between the parts of something it goes on to the next thing or widget. If there is none, the first one counts, unless its
    /// parts are far from there.
    /// </summary>
    internal static bool Raycast(World world, Ray ray, float length, out RayHit hit, int mask, Predicate<Collider>? filter = null)
    {
        if (AreWindowsForemost && world.Physics.Raycast(ray, length, out hit, mask & Layers.k_interface, filter: filter))
            return true;
        if (!world.Physics.Raycast(ray, length, out hit, mask, filter: filter))
            return false;
        RayHit next = hit;
        for (int passed = 0; passed < k_mostPassed && next.SceneObject.GetAbove<I_HasGaps>() is { } parts; passed++)
        {
            float way = next.Distance + k_inside;
            bool isLast = !world.Physics.Raycast(ray with { Origin = ray.At(way) }, length - way, out RayHit behind, mask, filter: filter);
            // Gaps take long to find, and a wall behind the first thing changes nothing.
            if (passed == 0 && (isLast || !Counts(behind) && behind.SceneObject.GetAbove<I_HasGaps>() is null))
            {
                if (parts.IsBeside(ray, length))
                    return true;
                hit = behind with { Distance = behind.Distance + way };
                return !isLast;
            }
            if (!parts.IsInGap(ray, length))
                break;
            if (isLast)
                return true;
            next = behind with { Distance = behind.Distance + way };
        }
        if (Counts(next))
            hit = next;
        return true;
    }

    /// <summary>Finds what a ray meets. The box of a model is larger than what is seen of it: past its parts the ray goes on.</summary>
    /// <param name="deepest">Metres behind the side of such a box within which something of it has to be.</param>
    internal static bool Meets(World world, Ray ray, float length, out RayHit hit, Predicate<Collider>? isMeant, int mask = Layers.k_solid,
        float deepest = BodyPartCursor.k_reach, bool triggers = false)
    {
        float way = 0;
        while (world.Physics.Raycast(ray with { Origin = ray.At(way) }, MathF.Max(length - way, 0), out hit, mask, triggers, isMeant))
        {
            hit = hit with { Distance = hit.Distance + way };
            if (!Counts(hit) || hit.SceneObject.GetAbove<I_HasGaps>() is not { Rim: null } parts)
                return true;
            if (!parts.IsInGap(ray, hit.Distance + deepest))
            {
                if (parts.FindPart(ray, hit.Distance + deepest) is { } inside)
                    hit = hit with { Distance = inside, Point = ray.At(inside) };
                return true;
            }
            way = hit.Distance + k_inside;
        }
        return false;
    }

    /// <summary>Whether it is a widget, or something that can be taken.</summary>
    internal static bool Counts(in RayHit hit) => (Layers.k_interface & 1 << hit.SceneObject.Layer) != 0 || Aim.CanTake(hit.SceneObject);
}
