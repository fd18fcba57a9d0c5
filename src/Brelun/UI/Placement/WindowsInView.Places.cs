namespace Brelun.UI;

/// <summary>Where windows may stand.</summary>
internal static partial class WindowsInView
{
    /// <summary>Of a large scene the largest things.</summary>
    private const int k_most = 40;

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

    /// <summary>
    /// The nearest place at which a window that faces the user is seen as a whole and hides no other window and no thing, or as
    /// little of them as there is room for.
    /// </summary>
    /// <param name="room">Which it takes, around its place.</param>
    /// <param name="own">To which it belongs: rather all others are hidden.</param>
    /// <param name="isFree">As good as nothing is hidden there.</param>
    /// <param name="farthest">So many times farther away it may stand for that.</param>
    /// <param name="coming">What something will cover that is not there yet, a metre ahead.</param>
    internal static Vector3 FindPlaceFor(SceneObject window, Vector3 place, Rect room, BoxCollider? own, IEnumerable<BoxCollider> things,
        out bool isFree, float farthest = 1.25f, Rect coming = default)
    {
        const float step = 0.05f, unseen = 0.005f;
        Camera camera = GameUtils.Eye;
        Vector3 seen = camera.Transform.ToLocalPoint(KeepWhole(room, new Pose(place, camera.Transform.Rotation)));
        List<Rect> belongsTo = own is null ? [] : FindAreas([own], 1);
        List<Rect> taken = FindLargest(FindAreas([.. FindBodies(window.World, except: window), .. things], 1).Append(coming));
        Vector3 best = FindAt(1, out int least);
        for (float farther = 1 + step; least > 0 && farther < farthest; farther += step)
            if (FindAt(farther, out int hidden) is var found && hidden < least)
                (best, least) = (found, hidden);
        isFree = least == 0;
        return best;

        Vector3 FindAt(float farther, out int hides)
        {
            float distance = seen.Z * farther;
            var size = new Vector2(room.Width, room.Height);
            var middle = new Vector3(new Vector2(room.X, room.Y) + size / 2, 0);
            List<Rect> hidden = taken.ConvertAll(AtDistance), hiddenOwn = belongsTo.ConvertAll(AtDistance);
            Vector2 found = FindRoom(Around(seen * farther + middle, size), hidden, hiddenOwn, distance);
            Rect there = Around(new Vector3(found, 0), size);
            hides = (int)(hidden.Concat(hiddenOwn).Sum(there.SharedWith) / (unseen * size.X * size.Y));
            return camera.Transform.ToWorldPoint(new Vector3(found, distance) - middle);

            Rect AtDistance(Rect area) => new(area.X * distance, area.Y * distance, area.Width * distance, area.Height * distance);
        }
    }

    /// <param name="areas">A metre ahead.</param>
    internal static List<Rect> FindLargest(IEnumerable<Rect> areas)
    {
        Vector2 half = HalfPicture;
        return [.. areas.Where(area => area.X < half.X && area.MaxX > -half.X && area.Y < half.Y && area.MaxY > -half.Y)
            .OrderByDescending(static area => area.Width * area.Height).Take(k_most)];
    }

    /// <summary>For what hangs before the camera: the nearest place where it hides neither things nor windows, or least of them.</summary>
    /// <param name="own">What the thing covers to which it belongs, and the place where that goes.</param>
    internal static Vector2 FindRoomFor(World world, Vector2 place, Vector2 size, float distance, Rect[] own, IEnumerable<BoxCollider> things) =>
        FindRoom(Around(new Vector3(place, 0), size), FindWindows(world, distance),
            [.. own, .. FindAreas(things, distance).OrderByDescending(static area => area.Width * area.Height).Take(k_most)], distance);

    /// <summary>Where the largest square fits into the picture that nothing covers, a metre ahead.</summary>
    internal static Rect FindLargestRoom(Rect[] taken)
    {
        Vector2 half = HalfPicture;
        float[] columns = [-half.X, half.X, .. taken.SelectMany(static area => new[] { area.X, area.MaxX })];
        float[] rows = [-half.Y, half.Y, .. taken.SelectMany(static area => new[] { area.Y, area.MaxY })];
        return (from left in columns
                from right in columns
                where left < right && left >= -half.X && right <= half.X
                from low in rows
                from high in rows
                where low < high && low >= -half.Y && high <= half.Y
                let room = Rect.Between(new Vector2(left, low), new Vector2(right, high))
                where taken.All(area => area.SharedWith(room) == 0)
                orderby MathF.Min(room.Width, room.Height) descending, room.Width * room.Height descending
                select room).FirstOrDefault(Rect.Between(-half, half));
    }
}
