namespace Brelun.Content;

/// <summary>
/// Moves a new model to where it is seen and hides nothing: it may be larger than all else on the table, and that was not known
/// when it was dropped there.
/// </summary>
internal static class PlaceInSight
{
    /// <summary>Part of the model, and of what is smaller, that may be hidden or cut off.</summary>
    private const float k_hidden = 0.25f;

    /// <summary>Looks from side to side, and from top to bottom.</summary>
    private const int k_looks = 9;

    private const float k_farthest = 6, k_aboveGround = 0.1f;

    /// <summary>Surfaces whose upright part is larger can be stood on.</summary>
    private const float k_flat = 0.7f;

    /// <summary>Where there is no such place, it stays.</summary>
    internal static void Seek(NetworkObject model, Vector3 size)
    {
        Transform own = model.Transform;
        Rect[] others = [.. WindowsInView.FindAreas(WindowsInView.FindBodies(model.World)
            .Concat(WindowsInView.FindThings(model.World).Where(thing => !thing.SceneObject.IsBelow(model.SceneObject))))];
        if (IsInSight(own.Position))
            return;
        var spot = new FreeSpot(model.World, model.SceneObject, size / 2, own.Rotation);
        if (FindGrounds(model.World).OrderBy(ground => Vector3.Distance(ground, own.Position)).Select(ground => spot.FindNearest(ground, IsInSight))
            .FirstOrDefault(static place => place is not null) is { } found)
            model.Get<Interactible>()!.LocalTranslateTo(GameUtils.WorldToStagePoint(found));

        bool IsInSight(Vector3 middle)
        {
            Rect area = WindowsInView.AreaSeenFrom(new Pose(middle, own.Rotation).ToLocal(GameUtils.EyePose), Bounds.FromSize(default, size));
            return area.SharedWith(WindowsInView.Picture) > (1 - k_hidden) * area.Surface
                && Array.TrueForAll(others, other => area.SharedWith(other) < k_hidden * MathF.Min(area.Surface, other.Surface));
        }
    }

    /// <summary>Where the eyes see something level.</summary>
    private static IEnumerable<Vector3> FindGrounds(World world)
    {
        Pose eyes = GameUtils.EyePose;
        for (int i = 0; i < k_looks * k_looks; i++)
        {
            Vector2 seen = WindowsInView.HalfPicture * (new Vector2(i % k_looks, i / k_looks) * 2 / (k_looks - 1) - Vector2.One);
            var look = new Ray(eyes.Position, Vector3.Normalize(eyes.Rotation.Rotate(new Vector3(seen, 1))));
            if (world.Physics.Raycast(look, k_farthest, out RayHit hit, Layers.k_room, triggers: false) && hit.Normal.Y > k_flat)
                yield return hit.Point + Vector3.UnitY * k_aboveGround;
        }
    }
}
