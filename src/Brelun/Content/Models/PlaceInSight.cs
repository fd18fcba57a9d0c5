namespace Brelun.Content;

/// <summary>
/// Where something is seen and hides next to nothing. A new model may be larger than all else on the table, and that was not known
/// when it was dropped there.
/// </summary>
internal sealed class PlaceInSight
{
    /// <summary>Parts of it, and of whatever is behind it, that may be hidden. More is better than to stand on another ground; half only for a dropped model.</summary>
    private const float k_nextToNothing = 0.04f, k_little = 0.25f, k_half = 0.5f;

    /// <summary>Looks from side to side, and from top to bottom.</summary>
    private const int k_looks = 15;

    private const float k_farthest = 6, k_aboveGround = 0.1f, k_sameHeight = 0.05f;

    /// <summary>Surfaces whose upright part is larger can be stood on.</summary>
    private const float k_flat = 0.7f;

    /// <summary>Part of a thing's box in which most of it is.</summary>
    private const float k_core = 0.7f;

    private readonly World m_world;
    private readonly Vector3 m_size;
    private readonly Quaternion m_rotation;
    private readonly FreeSpot m_spot;
    private readonly Pose m_eyes = GameUtils.EyePose;
    private readonly Predicate<Collider> m_isOther;
    private readonly Rect[] m_windows;
    private readonly Thing[] m_things;

    /// <param name="thing">Null before it is there.</param>
    internal PlaceInSight(World world, SceneObject? thing, Vector3 size, Quaternion rotation)
    {
        (m_world, m_size, m_rotation) = (world, size, rotation);
        m_isOther = part => thing is null || !part.SceneObject.IsBelow(thing);
        m_spot = new FreeSpot(world, thing, size / 2, rotation);
        m_windows = [.. WindowsInView.FindAreas(WindowsInView.FindBodies(world))];
        m_things = [.. WindowsInView.FindThings(world).Where(other => thing is null || !other.SceneObject.IsBelow(thing)).Select(Look)];
    }

    /// <summary>Moves a model there. Where there is no such place, it stays.</summary>
    /// <param name="wanted">Ground near to where it was dropped.</param>
    /// <param name="isMeant">It was dropped on that ground itself.</param>
    internal static void Seek(NetworkObject model, Vector3 size, Vector3 wanted, bool isMeant)
    {
        var place = new PlaceInSight(model.World, model.SceneObject, size, model.Transform.Rotation);
        if (place.IsInSight(model.Transform.Position, k_nextToNothing, k_nextToNothing))
            return;
        IEnumerable<Vector3> grounds = LookAround(model.World, GameUtils.EyePose.Rotation).Where(static seen => seen.Normal.Y > k_flat)
            .Select(static seen => seen.Point).OrderBy(ground => Vector3.Distance(ground, wanted)).Prepend(wanted)
            .DistinctBy(static ground => (int)((ground.Y + k_aboveGround) / k_sameHeight));
        // Things can be moved: rather it stands among them than on another ground, and rather there than behind a window.
        if ((place.FindOn(wanted) ?? place.FindOn(wanted, k_little, k_half) ?? (isMeant ? place.FindOn(wanted, k_half, k_half) : null)
            ?? grounds.Skip(1).Select(ground => place.FindOn(ground)).FirstOrDefault(static found => found is not null)
            ?? place.FindOn(wanted, k_half, k_half, mayBeBehindWindows: true)) is { } found)
            model.Get<Interactible>()!.LocalTranslateTo(GameUtils.WorldToStagePoint(found));
    }

    /// <summary>The same place if little is hidden there, else the nearest such on that ground; if there is none, it stays.</summary>
    /// <param name="middle">Of what stands there.</param>
    internal Vector3 Keep(Vector3 middle) => IsInSight(middle, k_little, k_little) ? middle : FindOn(middle - Vector3.UnitY * m_size.Y / 2) ?? middle;

    /// <summary>Finds the nearest such place for its middle on the ground at a point; null if there is none.</summary>
    internal Vector3? FindOn(Vector3 ground) => FindOn(ground, k_nextToNothing, k_nextToNothing) ?? FindOn(ground, k_little, k_little);

    private Vector3? FindOn(Vector3 ground, float cutOff, float hidden, bool mayBeBehindWindows = false) =>
        m_spot.FindNearest(ground + Vector3.UnitY * k_aboveGround, place => IsInSight(place, cutOff, hidden, mayBeBehindWindows));

    /// <summary>What of the room is seen all over the picture by who looks there.</summary>
    internal static IEnumerable<RayHit> LookAround(World world, Quaternion view)
    {
        Pose eyes = GameUtils.EyePose with { Rotation = view };
        for (int i = 0; i < k_looks * k_looks; i++)
        {
            Vector2 seen = WindowsInView.HalfPicture * (new Vector2(i % k_looks, i / k_looks) * 2 / (k_looks - 1) - Vector2.One);
            var look = new Ray(eyes.Position, Vector3.Normalize(eyes.Rotation.Rotate(new Vector3(seen, 1))));
            if (world.Physics.Raycast(look, k_farthest, out RayHit hit, Layers.k_room, triggers: false))
                yield return hit;
        }
    }

    /// <param name="cutOff">Part of it that may be outside the picture or behind windows.</param>
    /// <param name="hidden">Part of it behind others, and of others behind it.</param>
    private bool IsInSight(Vector3 middle, float cutOff, float hidden, bool mayBeBehindWindows = false)
    {
        var place = new Pose(middle, m_rotation);
        Bounds box = Bounds.FromSize(default, m_size);
        Rect area = WindowsInView.AreaSeenFrom(place.ToLocal(m_eyes), box);
        Vector3 eye = place.ToLocal(m_eyes.Position);
        return area.SharedWith(WindowsInView.Picture) - (mayBeBehindWindows ? 0 : m_windows.Sum(area.SharedWith)) > (1 - cutOff) * area.Surface
            && Array.TrueForAll(m_things, thing => thing.Points.Count(IsHidden) < hidden * thing.Points.Length && !IsCrossed(thing))
            && Enumerable.Range(0, 9).Count(IsBehind) <= hidden * 9;

        // Its corners, the middle and what is between them.
        bool IsBehind(int i) => !SightLine.IsClear(m_world, m_eyes.Position, place.ToWorld(new Vector3(i % 3 - 1, i / 3 - 1, 0) * m_size * k_core / 2), m_isOther);

        // What is narrow passes between its points.
        bool IsCrossed(Thing thing) =>
            area.Width < thing.Area.Width / 2 && m_eyes.ToLocal(middle).Z < thing.Depth && area.SharedWith(thing.Area) > k_nextToNothing * thing.Area.Surface;

        bool IsHidden(Vector3 point)
        {
            Vector3 way = place.ToLocal(point) - eye;
            return box.Raycast(new Ray(eye, Vector3.Normalize(way)), out float distance) && distance < way.Length();
        }
    }

    private Thing Look(BoxCollider thing)
    {
        Bounds core = Bounds.FromSize(thing.Center, thing.Size * k_core);
        Vector3[] points = [.. Enumerable.Range(0, 8).Select(core.Corner).Append(thing.Center).Select(thing.Transform.ToWorldPoint)];
        return new Thing(points, WindowsInView.AreaSeenFrom(m_eyes, core, thing.Transform), m_eyes.ToLocal(points[^1]).Z);
    }

    /// <summary>Another thing as the eyes see it: what it covers of the picture, and how far away it is.</summary>
    private readonly record struct Thing(Vector3[] Points, Rect Area, float Depth);
}
