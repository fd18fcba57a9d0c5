namespace Brelun.UI;

/// <summary>Where windows stand in the picture, for what must not lie across them.</summary>
internal static class WindowsInView
{
    private const float k_gap = 0.008f;

    internal static Pose Eye => new(GameUtils.Eye.Transform.Position, GameUtils.Eye.Transform.Rotation);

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
        List<Rect> windows = FindWindows(part.SceneObject.World, Eye, seen.Z);
        if (!windows.Exists(window => Touch(window, risen)))
            return false;
        float edge = camera.HalfHeight * camera.Aspect * seen.Z, right = Slide(risen, windows, 1), left = Slide(risen, windows, -1);
        Vector2 place = new(seen.X, seen.Y);
        if (right + size.X <= edge)
            place.X = right + size.X / 2;
        else if (left >= -edge)
            place.X = left + size.X / 2;
        else
            place = FindRoom(room, windows, [], camera, seen.Z, out _);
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
        List<Rect> windows = FindWindows(part.SceneObject.World, Eye, seen.Z);
        if (room.Y < -camera.HalfHeight * seen.Z || windows.Exists(window => Touch(window, room)))
            place = FindRoom(start, windows, taken, camera, seen.Z, out _);
        part.Position = camera.Transform.ToWorldPoint(new Vector3(place, seen.Z));
    }

    /// <summary>The nearest place at which a window that faces the user hides no thing, or as little of them as there is room for.</summary>
    /// <param name="window">Around its place.</param>
    /// <param name="own">To which the window belongs: rather all others are hidden.</param>
    /// <param name="things">What they cover of the view, a metre ahead.</param>
    internal static Vector3 FindPlaceBesideThings(Vector3 place, Rect window, Rect own, IEnumerable<Rect> things) =>
        FindPlace(Eye, Eye.ToLocal(place), window, things, [own], out _);

    /// <summary>The same where it hides no other window either. It may go a little farther away for that. Null if there is no such place.</summary>
    /// <param name="eye">Of whom sees the things so.</param>
    internal static Vector3? FindFreePlace(SceneObject window, in Pose eye, Vector3 place, Rect room, IEnumerable<Rect> things)
    {
        const float farthest = 1.25f, step = 0.02f;
        Vector3 seen = eye.ToLocal(place);
        Rect[] taken = [.. things, .. FindWindows(window.World, eye, 1, except: window)];
        for (float farther = 1; farther < farthest; farther += step)
            if (FindPlace(eye, seen * farther, room, taken, [], out bool isFree) is var found && isFree)
                return found;
        return null;
    }

    /// <param name="seen">The place from the eyes.</param>
    private static Vector3 FindPlace(in Pose eye, Vector3 seen, Rect window, IEnumerable<Rect> things, IEnumerable<Rect> others, out bool isFree)
    {
        var size = new Vector2(window.Width, window.Height);
        var middle = new Vector3(new Vector2(window.X, window.Y) + size / 2, 0);
        Vector2 found = FindRoom(Around(seen + middle, size), [.. things.Select(AtPlace)], [.. others.Select(AtPlace)], GameUtils.Eye, seen.Z, out isFree);
        return eye.ToWorld(new Vector3(found, seen.Z) - middle);

        Rect AtPlace(Rect area) => new(area.X * seen.Z, area.Y * seen.Z, area.Width * seen.Z, area.Height * seen.Z);
    }

    /// <returns>The middle of the place in view where it covers least of the windows, and of those the nearest.</returns>
    private static Vector2 FindRoom(Rect room, List<Rect> windows, List<Rect> others, Camera camera, float distance, out bool isFree)
    {
        Vector2 most = new Vector2(camera.Aspect, 1) * (camera.HalfHeight * distance) - new Vector2(k_gap), start = new(room.X, room.Y);
        var size = new Vector2(room.Width, room.Height);
        Rect[] taken = [.. windows, .. others];
        float[] columns = [room.X, -most.X, most.X - size.X, .. taken.SelectMany(other => new[] { other.MaxX + k_gap, other.X - k_gap - size.X })];
        float[] rows = [room.Y, -most.Y, most.Y - size.Y, .. taken.SelectMany(other => new[] { other.MaxY + k_gap, other.Y - k_gap - size.Y })];
        Vector2 corner = columns.SelectMany(_ => rows, static (x, y) => new Vector2(x, y))
            .Where(IsInView)
            .OrderBy(corner => others.Sum(other => Cover(corner, other)))
            .ThenBy(corner => windows.Sum(window => Cover(corner, window)))
            .ThenBy(corner => Vector2.DistanceSquared(corner, start))
            .FirstOrDefault(start);
        isFree = IsInView(corner) && taken.All(other => Cover(corner, other) == 0);
        return corner + size / 2;

        bool IsInView(Vector2 corner) => corner.X >= -most.X && corner.Y >= -most.Y && corner.X + size.X <= most.X && corner.Y + size.Y <= most.Y;

        float Cover(Vector2 corner, Rect other) =>
            MathF.Max(MathF.Min(corner.X + size.X, other.MaxX) - MathF.Max(corner.X, other.X), 0)
            * MathF.Max(MathF.Min(corner.Y + size.Y, other.MaxY) - MathF.Max(corner.Y, other.Y), 0);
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

    internal static bool Touch(Rect a, Rect b) => a.X < b.MaxX && b.X < a.MaxX && a.Y < b.MaxY && b.Y < a.MaxY;

    private static List<Rect> FindWindows(World world, in Pose eye, float distance, SceneObject? except = null)
    {
        var found = new List<Rect>();
        foreach (Component window in (Component[])[.. world.FindAll<UIWindow3D>(), .. world.FindAll<UIAttachment>()])
            if (window.SceneObject != except && UIWindowBody.GroundOf(window.SceneObject) is { } ground && eye.ToLocal(ground.Transform.Position).Z > 0)
                found.Add(AreaOf(Bounds.FromSize(ground.Center, ground.Size), distance, ground.Transform, eye));
        return found;
    }

    /// <param name="area">A metre ahead.</param>
    internal static bool IsInView(Rect area)
    {
        Vector2 half = new Vector2(GameUtils.Eye.Aspect, 1) * GameUtils.Eye.HalfHeight;
        return area.X >= -half.X && area.MaxX <= half.X && area.Y >= -half.Y && area.MaxY <= half.Y;
    }

    internal static Rect AreaOf(Bounds box, float distance, Transform? frame = null, Pose? eye = null)
    {
        (Vector2 least, Vector2 most) = GameUtils.FindAreaSeenFrom(eye ?? Eye, box, distance, frame);
        return new Rect(least.X, least.Y, most.X - least.X, most.Y - least.Y);
    }
}
