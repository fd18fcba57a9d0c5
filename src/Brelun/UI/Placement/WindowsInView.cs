namespace Brelun.UI;

/// <summary>Where windows stand in the picture, for what must not lie across them.</summary>
internal static class WindowsInView
{
    private const float k_gap = 0.008f;

    /// <summary>Right of the windows that it would touch, else left of them, else above its place within the window.</summary>
    /// <param name="size">Of the part, around its place.</param>
    /// <param name="rise">Which it has before it.</param>
    internal static void StepAside(Transform part, Vector2 size, float rise)
    {
        Camera camera = GameUtils.Eye;
        Vector3 seen = camera.Transform.ToLocalPoint(part.Position);
        if (seen.Z <= 0)
            return;
        var room = new Rect(seen.X - size.X / 2, seen.Y - size.Y / 2, size.X, size.Y + rise);
        List<Rect> windows = FindWindows(part.SceneObject.World, camera, seen.Z);
        if (!windows.Exists(window => Touch(window, room)))
            return;
        float edge = camera.HalfHeight * camera.Aspect * seen.Z, right = Slide(room, windows, 1), left = Slide(room, windows, -1);
        Vector2 place = new(seen.X, seen.Y);
        if (right + size.X <= edge)
            place.X = right + size.X / 2;
        else if (left >= -edge)
            place.X = left + size.X / 2;
        else
            place = Inside(windows.Find(window => Touch(window, room)), place, size);
        part.SetPose(camera.Transform.ToWorldPoint(new Vector3(place, seen.Z)), camera.Transform.Rotation);
    }

    /// <summary>Below the others that it would touch; above them all where the view ends.</summary>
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
        if (room.Y < -camera.HalfHeight * seen.Z)
            room = room with { Y = taken.Max(static other => other.MaxY) + k_gap };
        part.Position = camera.Transform.ToWorldPoint(new Vector3(seen.X, room.Y + size.Y / 2, seen.Z));

        static Rect Around(Vector3 middle, Vector2 size) => new(middle.X - size.X / 2, middle.Y - size.Y / 2, size.X, size.Y);
    }

    /// <returns>Its left edge, where it touches no window any more.</returns>
    private static float Slide(Rect room, List<Rect> windows, int way)
    {
        for (int i = 0; i < windows.Count; i++)
            if (windows.Find(window => Touch(window, room)) is { Width: > 0 } window)
                room = room with { X = way > 0 ? window.MaxX + k_gap : window.X - k_gap - room.Width };
        return room.X;
    }

    private static Vector2 Inside(Rect window, Vector2 place, Vector2 size) => new(
        Math.Clamp(place.X, window.X + size.X / 2, MathF.Max(window.MaxX - size.X / 2, window.X + size.X / 2)),
        MathF.Min(place.Y + size.Y, window.MaxY - size.Y / 2));

    private static bool Touch(Rect a, Rect b) => a.X < b.MaxX && b.X < a.MaxX && a.Y < b.MaxY && b.Y < a.MaxY;

    private static List<Rect> FindWindows(World world, Camera camera, float distance)
    {
        var found = new List<Rect>();
        foreach (Component window in (Component[])[.. world.FindAll<UIWindow3D>(), .. world.FindAll<UIKeyboard>()])
            if (UIWindowBody.GroundOf(window.SceneObject) is { } ground && camera.Transform.ToLocalPoint(ground.Transform.Position).Z > 0)
            {
                (Vector2 least, Vector2 most) = GameUtils.FindAreaInView(Bounds.FromSize(ground.Center, ground.Size), distance, ground.Transform);
                found.Add(new Rect(least.X, least.Y, most.X - least.X, most.Y - least.Y));
            }
        return found;
    }
}
