namespace Brelun.UI;

/// <summary>Where windows stand in the picture, for what must not lie across them.</summary>
internal static class WindowsInView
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
        List<Rect> windows = FindWindows(part.SceneObject.World, camera, seen.Z);
        if (!windows.Exists(window => Touch(window, risen)))
            return false;
        float edge = camera.HalfHeight * camera.Aspect * seen.Z, right = Slide(risen, windows, 1), left = Slide(risen, windows, -1);
        Vector2 place = new(seen.X, seen.Y);
        if (right + size.X <= edge)
            place.X = right + size.X / 2;
        else if (left >= -edge)
            place.X = left + size.X / 2;
        else
            place = FindRoom(room, windows, [], camera, seen.Z);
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
        List<Rect> windows = FindWindows(part.SceneObject.World, camera, seen.Z);
        if (room.Y < -camera.HalfHeight * seen.Z || windows.Exists(window => Touch(window, room)))
            place = FindRoom(start, windows, taken, camera, seen.Z);
        part.Position = camera.Transform.ToWorldPoint(new Vector3(place, seen.Z));
    }

    /// <summary>The nearest place at which all of a window is seen that is turned like this, farther away if it is too large for the picture.</summary>
    /// <param name="room">Which it takes, around its place.</param>
    internal static Vector3 KeepWhole(Rect room, in Pose place)
    {
        Camera camera = GameUtils.Eye;
        Vector2 half = HalfPicture, least = new(float.MinValue), most = new(float.MaxValue);
        for (int i = 0; i < 4; i++)
        {
            Vector3 corner = camera.Transform.ToLocalPoint(place.ToWorld(new Vector3((i & 1) == 0 ? room.X : room.MaxX, i < 2 ? room.Y : room.MaxY, 0)));
            Vector2 seen = new(corner.X, corner.Y), edge = half * corner.Z;
            (least, most) = (Vector2.Max(least, -edge - seen), Vector2.Min(most, edge - seen));
        }
        Vector2 missing = Vector2.Max(least - most, default) / (2 * half);
        float farther = MathF.Max(missing.X, missing.Y);
        Vector2 aside = Vector2.Clamp(default, least - half * farther, most + half * farther);
        return place.Position + camera.Transform.Rotation.Rotate(new Vector3(aside, farther));
    }

    /// <summary>The nearest place at which a window that faces the user is seen as a whole and hides as little of others as possible.</summary>
    internal static Vector3 FindPlaceFor(SceneObject window, Vector3 place)
    {
        Camera camera = GameUtils.Eye;
        Rect room = UIWindowBody.RoomWithHandle(window);
        Vector3 seen = camera.Transform.ToLocalPoint(KeepWhole(room, new Pose(place, camera.Transform.Rotation)));
        return FindPlace(seen, room, FindWindows(window.World, camera, seen.Z, except: window), []);
    }

    /// <summary>The nearest place in view that no window covers.</summary>
    internal static Vector3 FindPlaceBesideWindows(World world, Vector3 place, Vector2 size)
    {
        Camera camera = GameUtils.Eye;
        Vector3 seen = camera.Transform.ToLocalPoint(place);
        return seen.Z <= 0 ? place
            : camera.Transform.ToWorldPoint(new Vector3(FindRoom(Around(seen, size), FindWindows(world, camera, seen.Z), [], camera, seen.Z), seen.Z));
    }

    /// <summary>The nearest place at which a window that faces the user hides no thing, or as little of them as there is room for.</summary>
    /// <param name="window">Around its place.</param>
    /// <param name="own">To which the window belongs: rather all others are hidden.</param>
    internal static Vector3 FindPlaceBesideThings(Vector3 place, Rect window, Bounds own, IEnumerable<Bounds> things)
    {
        Camera camera = GameUtils.Eye;
        Vector3 seen = camera.Transform.ToLocalPoint(place);
        return FindPlace(seen, window, [.. things.Where(thing => camera.Transform.ToLocalPoint(thing.Center).Z > 0).Select(thing => AreaOf(thing, seen.Z))],
            [AreaOf(own, seen.Z)]);
    }

    /// <param name="seen">The place from the eyes.</param>
    private static Vector3 FindPlace(Vector3 seen, Rect window, List<Rect> taken, List<Rect> others)
    {
        Camera camera = GameUtils.Eye;
        var size = new Vector2(window.Width, window.Height);
        var middle = new Vector3(new Vector2(window.X, window.Y) + size / 2, 0);
        Vector2 found = FindRoom(Around(seen + middle, size), taken, others, camera, seen.Z);
        return camera.Transform.ToWorldPoint(new Vector3(found, seen.Z) - middle);
    }

    /// <returns>The middle of the place in view where it covers least of the windows, and of those the nearest.</returns>
    private static Vector2 FindRoom(Rect room, List<Rect> windows, List<Rect> others, Camera camera, float distance)
    {
        Vector2 most = HalfPicture * distance, start = new(room.X, room.Y);
        var size = new Vector2(room.Width, room.Height);
        Rect[] taken = [.. windows, .. others];
        float[] columns = [room.X, -most.X, most.X - size.X, .. taken.SelectMany(other => new[] { other.MaxX + k_gap, other.X - k_gap - size.X })];
        float[] rows = [room.Y, -most.Y, most.Y - size.Y, .. taken.SelectMany(other => new[] { other.MaxY + k_gap, other.Y - k_gap - size.Y })];
        Vector2 corner = columns.SelectMany(_ => rows, static (x, y) => new Vector2(x, y))
            .Where(corner => corner.X >= -most.X && corner.Y >= -most.Y && corner.X + size.X <= most.X && corner.Y + size.Y <= most.Y)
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

    private static Rect Around(Vector3 middle, Vector2 size) => new(middle.X - size.X / 2, middle.Y - size.Y / 2, size.X, size.Y);

    /// <returns>Its left edge, where it touches no window any more.</returns>
    private static float Slide(Rect room, List<Rect> windows, int way)
    {
        for (int i = 0; i < windows.Count; i++)
            if (windows.Find(window => Touch(window, room)) is { Width: > 0 } window)
                room = room with { X = way > 0 ? window.MaxX + k_gap : window.X - k_gap - room.Width };
        return room.X;
    }

    private static bool Touch(Rect a, Rect b) => a.X < b.MaxX && b.X < a.MaxX && a.Y < b.MaxY && b.Y < a.MaxY;

    private static List<Rect> FindWindows(World world, Camera camera, float distance, SceneObject? except = null) =>
    [
        .. FindBodies(world, except).Where(body => camera.Transform.ToLocalPoint(body.Transform.Position).Z > 0)
            .Select(body => AreaOf(Bounds.FromSize(body.Center, body.Size), distance, body.Transform)),
    ];

    /// <summary>Of all windows that are shown.</summary>
    internal static IEnumerable<BoxCollider> FindBodies(World world, SceneObject? except = null) =>
        ((IEnumerable<Component>)[.. world.FindAll<UIWindow3D>(), .. world.FindAll<UIAttachment>()])
            .Where(window => window.SceneObject != except).Select(static window => UIWindowBody.GroundOf(window.SceneObject)).OfType<BoxCollider>();

    private static Rect AreaOf(Bounds box, float distance, Transform? frame = null)
    {
        (Vector2 least, Vector2 most) = GameUtils.FindAreaInView(box, distance, frame);
        return Rect.Between(least, most);
    }
}
