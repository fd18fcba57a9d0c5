namespace Brelun.Content;

/// <summary>
/// Moves a new model to where it is seen and hides next to nothing: it may be larger than all else on the table, and that was not
/// known when it was dropped there.
/// </summary>
internal static class PlaceInSight
{
    /// <summary>Parts of the model, and of whatever is behind it, that may be hidden. More is better than to stand elsewhere than on that ground.</summary>
    private static readonly float[] s_hidden = [0.04f, 0.25f];

    /// <summary>Looks from side to side, and from top to bottom.</summary>
    private const int k_looks = 15;

    private const float k_farthest = 6, k_aboveGround = 0.1f, k_sameHeight = 0.05f;

    /// <summary>Surfaces whose upright part is larger can be stood on.</summary>
    private const float k_flat = 0.7f;

    /// <summary>Part of a thing's box in which most of it is.</summary>
    private const float k_core = 0.7f;

    private static readonly Predicate<Collider> s_isFurniture = static part => (Layers.k_room >> part.SceneObject.Layer & 1) != 0;

    /// <summary>Where there is no such place, it stays.</summary>
    /// <param name="wanted">Where it was dropped.</param>
    internal static void Seek(NetworkObject model, Vector3 size, Vector3 wanted)
    {
        Transform own = model.Transform;
        Pose eyes = GameUtils.EyePose;
        Rect[] windows = [.. WindowsInView.FindAreas(WindowsInView.FindBodies(model.World))];
        Vector3[][] things = [.. WindowsInView.FindThings(model.World).Where(thing => !thing.SceneObject.IsBelow(model.SceneObject)).Select(PointsOf)];
        if (IsInSight(own.Position, s_hidden[0]))
            return;
        var spot = new FreeSpot(model.World, model.SceneObject, size / 2, own.Rotation);
        Vector3[] grounds = [.. FindGrounds(model.World).OrderBy(ground => Vector3.Distance(ground, wanted)).Prepend(wanted + Vector3.UnitY * k_aboveGround)
            .DistinctBy(static ground => (int)(ground.Y / k_sameHeight))];
        foreach (Vector3 ground in grounds)
            foreach (float hidden in s_hidden)
                if (spot.FindNearest(ground, place => IsInSight(place, hidden)) is { } found)
                {
                    model.Get<Interactible>()!.LocalTranslateTo(GameUtils.WorldToStagePoint(found));
                    return;
                }

        bool IsInSight(Vector3 middle, float hidden)
        {
            var place = new Pose(middle, own.Rotation);
            Bounds box = Bounds.FromSize(default, size);
            Rect area = WindowsInView.AreaSeenFrom(place.ToLocal(eyes), box);
            Vector3 eye = place.ToLocal(eyes.Position);
            return area.SharedWith(WindowsInView.Picture) - windows.Sum(area.SharedWith) > (1 - hidden) * area.Surface
                && Array.TrueForAll(things, points => points.Count(IsHidden) < hidden * points.Length)
                && SightLine.IsClear(model.World, eyes.Position, middle - Vector3.UnitY * (size.Y / 2 * k_core), s_isFurniture);

            bool IsHidden(Vector3 point)
            {
                Vector3 way = place.ToLocal(point) - eye;
                return box.Raycast(new Ray(eye, Vector3.Normalize(way)), out float distance) && distance < way.Length();
            }
        }
    }

    private static Vector3[] PointsOf(BoxCollider thing) =>
        [.. Enumerable.Range(0, 8).Select(i => new Vector3(i & 1, i >> 1 & 1, i >> 2) - new Vector3(0.5f)).Append(default)
            .Select(corner => thing.Transform.ToWorldPoint(thing.Center + thing.Size * corner * k_core))];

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
