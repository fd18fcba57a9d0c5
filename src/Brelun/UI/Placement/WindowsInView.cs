namespace Brelun.UI;

/// <summary>Where windows stand in the picture, for what must not lie across them.</summary>
internal static partial class WindowsInView
{
    private const float k_gap = 0.008f;

    /// <summary>A metre ahead, without a narrow margin.</summary>
    internal static Vector2 HalfPicture => new Vector2(GameUtils.Eye.Aspect, 1) * GameUtils.Eye.HalfHeight - new Vector2(k_gap);

    /// <summary>Right of the windows that it would touch, else left of them, else where there is most room.</summary>
    /// <param name="size">Of the part, around its place.</param>
    /// <param name="rise">Which it has before it.</param>
    /// <returns>False when nothing is in its way.</returns>
    internal static bool StepAside(Transform part, Vector2 size, float rise)
    {
        Camera camera = GameUtils.Eye;
        Vector3 seen = camera.Transform.ToLocalPoint(part.Position);
        if (seen.Z <= 0)
            return false;
        Rect room = Around(seen, size), risen = room with { Height = size.Y + rise };
        List<Rect> windows = FindWindows(part.SceneObject.World, seen.Z);
        if (!TouchesAny(risen, windows))
            return false;
        float edge = camera.HalfHeight * camera.Aspect * seen.Z, right = Slide(risen, windows, 1), left = Slide(risen, windows, -1);
        Vector2 place = new(seen.X, seen.Y);
        if (right + size.X <= edge)
            place.X = right + size.X / 2;
        else if (left >= -edge)
            place.X = left + size.X / 2;
        else
            place = FindRoom(room, windows, [], seen.Z);
        part.SetPose(camera.Transform.ToWorldPoint(new Vector3(place, seen.Z)), camera.Transform.Rotation);
        return true;
    }

    /// <summary>Below the others that it would touch. Where the view ends, or a window begins, it goes where there is most room.</summary>
    /// <param name="size">Of the part, around its place.</param>
    internal static void StepBelow(Transform part, Vector2 size, IReadOnlyList<(Transform Part, Vector2 Size)> others)
    {
        Camera camera = GameUtils.Eye;
        Vector3 seen = camera.Transform.ToLocalPoint(part.Position);
        if (seen.Z <= 0)
            return;
        Rect start = Around(seen, size), room = start;
        List<Rect> taken = [.. others.Select(other => (Place: camera.Transform.ToLocalPoint(other.Part.Position), other.Size))
            .Where(other => other.Place.Z > 0)
            .Select(other => Around(other.Place * (seen.Z / other.Place.Z), other.Size * (seen.Z / other.Place.Z)))];
        for (int i = 0; i < taken.Count; i++)
            if (taken.Find(other => Touch(other, room)) is { Width: > 0 } other)
                room = room with { Y = other.Y - k_gap - room.Height };
        if (room == start)
            return;
        Vector2 place = new(seen.X, room.Y + size.Y / 2);
        List<Rect> windows = FindWindows(part.SceneObject.World, seen.Z);
        if (room.Y < -camera.HalfHeight * seen.Z || TouchesAny(room, windows))
            place = FindRoom(start, windows, taken, seen.Z);
        part.Position = camera.Transform.ToWorldPoint(new Vector3(place, seen.Z));
    }

    /// <returns>The middle of the place in view where it covers least of the windows, and of those the nearest.</returns>
    private static Vector2 FindRoom(Rect room, List<Rect> windows, List<Rect> others, float distance)
    {
        Vector2 start = new(room.X, room.Y), size = new(room.Width, room.Height);
        Vector2 corner = FindCorners(room, [.. windows, .. others], HalfPicture * distance)
            .OrderBy(corner => Covers(corner, others))
            .ThenBy(corner => Covers(corner, windows))
            .ThenBy(corner => Vector2.DistanceSquared(corner, start))
            .FirstOrDefault(start);
        return corner + size / 2;

        float Covers(Vector2 corner, List<Rect> those)
        {
            var there = new Rect(corner.X, corner.Y, size.X, size.Y);
            return those.Sum(there.SharedWith);
        }
    }

    /// <summary>How far a part moves to each place in the picture where it touches none of these, the shortest way first. All a metre ahead.</summary>
    internal static IEnumerable<Vector2> FindWaysAside(Rect part, List<Rect> taken) =>
        FindCorners(part, taken, HalfPicture)
            .Where(corner => !TouchesAny(part with { X = corner.X, Y = corner.Y }, taken))
            .Select(corner => corner - new Vector2(part.X, part.Y))
            .OrderBy(static way => way.LengthSquared());

    /// <summary>It is in the picture, and touches none of these. All a metre ahead.</summary>
    internal static bool IsClear(Rect part, List<Rect> taken) =>
        IsWithin(part.X, part.Width, HalfPicture.X) && IsWithin(part.Y, part.Height, HalfPicture.Y) && !TouchesAny(part, taken);

    /// <summary>In the picture: where the part is, at the edges, and beside each of those.</summary>
    private static IEnumerable<Vector2> FindCorners(Rect part, List<Rect> taken, Vector2 most)
    {
        float[] columns = [part.X, -most.X, most.X - part.Width, .. taken.SelectMany(other => new[] { other.MaxX + k_gap, other.X - k_gap - part.Width })];
        float[] rows = [part.Y, -most.Y, most.Y - part.Height, .. taken.SelectMany(other => new[] { other.MaxY + k_gap, other.Y - k_gap - part.Height })];
        rows = [.. rows.Where(y => IsWithin(y, part.Height, most.Y)).Distinct()];
        return columns.Where(x => IsWithin(x, part.Width, most.X)).Distinct().SelectMany(_ => rows, static (x, y) => new Vector2(x, y));
    }

    private static bool IsWithin(float from, float length, float edge)
    {
        const float slack = 1e-5f;
        return from >= -edge - slack && from + length <= edge + slack;
    }

    private static Rect Around(Vector3 middle, Vector2 size) => new(middle.X - size.X / 2, middle.Y - size.Y / 2, size.X, size.Y);

    /// <returns>Its left edge, where it touches no window any more.</returns>
    private static float Slide(Rect room, List<Rect> windows, int way)
    {
        for (int i = 0; i < windows.Count; i++)
            if (windows.Find(window => Touch(window, room)) is { Width: > 0 } window)
                room = room with { X = way > 0 ? window.MaxX + k_gap : window.X - k_gap - room.Width };
        return room.X;
    }

    private static bool TouchesAny(Rect part, List<Rect> others)
    {
        foreach (Rect other in others)
            if (Touch(other, part))
                return true;
        return false;
    }

    private static bool Touch(Rect a, Rect b) => a.X < b.MaxX && b.X < a.MaxX && a.Y < b.MaxY && b.Y < a.MaxY;

    private static List<Rect> FindWindows(World world, float distance) => FindAreas(FindBodies(world), distance);

    /// <summary>What is before the eyes covers there.</summary>
    internal static List<Rect> FindAreas(IEnumerable<BoxCollider> boxes, float distance) =>
        [.. boxes.Where(static box => GameUtils.Eye.Transform.ToLocalPoint(box.Transform.Position).Z > 0).Select(box => AreaOf(box, distance))];

    /// <summary>Of all windows that are shown.</summary>
    internal static IEnumerable<BoxCollider> FindBodies(World world, SceneObject? except = null) =>
        ((IEnumerable<Component>)[.. world.FindAll<UIWindow3D>(), .. world.FindAll<UIAttachment>()])
            .Where(window => window.SceneObject != except).Select(static window => UIWindowBody.GroundOf(window.SceneObject)).OfType<BoxCollider>();

    private static Rect AreaOf(BoxCollider box, float distance) => AreaSeenFrom(GameUtils.EyePose, box, distance);

    /// <summary>What a window may cover, with the handle below it.</summary>
    internal static Rect AreaOf(SceneObject window, float distance)
    {
        Rect room = UIWindowBody.RoomWithHandle(window);
        var box = Bounds.FromMinMax(new Vector3(room.X, room.Y, 0), new Vector3(room.MaxX, room.MaxY, 0));
        return AreaSeenFrom(GameUtils.EyePose, box, window.Transform, distance);
    }

    internal static Rect AreaSeenFrom(in Pose eyes, BoxCollider box, float distance = 1) =>
        AreaSeenFrom(eyes, Bounds.FromSize(box.Center, box.Size), box.Transform, distance);

    /// <param name="frame">In which the box stands; by default the world.</param>
    internal static Rect AreaSeenFrom(in Pose eyes, Bounds box, Transform? frame = null, float distance = 1)
    {
        (Vector2 least, Vector2 most) = GameUtils.FindAreaSeenFrom(eyes, box, distance, frame);
        return Rect.Between(least, most);
    }
}
