namespace Brelun.UI;

/// <summary>What windows and things cover of the picture, and where there is room in it for one more. Areas are those a metre ahead.</summary>
internal static class WindowsInView
{
    private const float k_gap = 0.008f;

    /// <summary>Most things that are looked at, of a large scene the largest.</summary>
    private const int k_most = 40;

    /// <summary>How many times worse it is to hide a few areas, as that of what a window belongs to, than all others.</summary>
    internal const float k_rather = 100;

    /// <summary>Half the width and height of the picture a metre ahead, without a narrow margin.</summary>
    internal static Vector2 HalfPicture => new Vector2(GameUtils.Eye.Aspect, 1) * GameUtils.Eye.HalfHeight - new Vector2(k_gap);

    internal static Rect Picture => Rect.Between(-HalfPicture, HalfPicture);

    /// <summary>What gets somewhat smaller disturbs less than what jumps: a distance that is twice as large is like a way that long.</summary>
    private const float k_smaller = 0.7f;

    /// <summary>The picture, in which these areas are taken.</summary>
    internal static Plan MakePlan(IEnumerable<Rect> taken)
    {
        var plan = new Plan(Picture, k_gap);
        foreach (Rect area in taken.Where(Picture.Touches).OrderByDescending(static area => area.Surface).Take(k_most))
            plan.Take(area);
        return plan;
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

    /// <summary>
    /// The nearest place at which a window that faces the user is seen as a whole and hides no other window and no thing, or as
    /// little of them as there is room for.
    /// </summary>
    /// <param name="room">Which it takes, around its place.</param>
    /// <param name="own">
    /// What has to stay free, as what it belongs to: rather all others are hidden, and rather it stands farther away than far aside.
    /// </param>
    /// <param name="isFree">As good as nothing is hidden there.</param>
    /// <param name="farthest">So many times farther away it may stand for that.</param>
    /// <param name="coming">What something will cover that is not there yet.</param>
    internal static Vector3 FindPlaceFor(SceneObject window, Vector3 place, Rect room, Rect[] own, IEnumerable<BoxCollider> things,
        out bool isFree, float farthest = 1.25f, Rect? coming = null)
    {
        const float step = 0.05f, unseen = 0.005f;
        Transform eye = GameUtils.Eye.Transform;
        Vector3 seen = eye.ToLocalPoint(KeepWhole(room, new Pose(place, eye.Rotation))), best = seen;
        IEnumerable<Rect> taken = FindAreas([.. FindBodies(window.World, except: window), .. things]).Concat(UIBeforeCamera.FindAreas(window.World));
        Plan plan = MakePlan(coming is { } area ? taken.Append(area) : taken);
        foreach (Rect rather in own)
            plan.Take(rather, k_rather);
        (float least, float change) = (float.MaxValue, float.MaxValue);
        for (float farther = 1; farther < farthest && (least > unseen || own.Length > 0 && (farther - 1) * k_smaller < change); farther += step)
        {
            float distance = seen.Z * farther;
            Vector2 fromMiddle = room.Middle / distance, wanted = new Vector2(seen.X, seen.Y) / seen.Z + fromMiddle, found = plan.Find(room.Size / distance, wanted);
            float hidden = plan.Cover(room.Size / distance, found) * distance * distance / room.Surface;
            float way = Vector2.Distance(found, wanted) + (farther - 1) * k_smaller;
            if (hidden < least - unseen || own.Length > 0 && hidden < least + unseen && way < change)
                (best, least, change) = (new Vector3(found - fromMiddle, 1) * distance, MathF.Min(least, hidden), way);
        }
        isFree = least <= unseen;
        return eye.ToWorldPoint(best);
    }

    /// <summary>
    /// The place that is nearest as the eyes see it at which all of something is in the picture and hides nobody; null if there is
    /// none.
    /// </summary>
    /// <param name="room">Which it takes, around its place.</param>
    /// <param name="isGood">What else a place has to be.</param>
    internal static Pose? FindFree(Pose start, Bounds room, IEnumerable<BoxCollider> others, Predicate<Pose> isGood)
    {
        const float farthest = 4, step = 1.03f;
        Plan plan = MakePlan(FindAreas(others));
        Pose eye = GameUtils.EyePose;
        Vector3 seen = eye.ToLocal(start.Position);
        float least = float.MaxValue;
        Pose? found = null;
        for (float farther = 1; farther < farthest && (farther - 1) * k_smaller < least; farther *= step)
        {
            Rect area = AreaSeenFrom(At(seen * farther).ToLocal(eye), room);
            if (plan.FindNearest(area.Size, area.Middle, default, FindChange, place => FindChange(place) < least && isGood(PoseAt(place))) is { } place)
                (found, least) = (PoseAt(place), FindChange(place));

            float FindChange(Vector2 place) => Vector2.Distance(place, area.Middle) + (farther - 1) * k_smaller;
            Pose PoseAt(Vector2 place) => At((seen + new Vector3((place - area.Middle) * seen.Z, 0)) * farther);
        }
        return found;

        Pose At(Vector3 place) => start with { Position = eye.ToWorld(place) };
    }

    /// <summary>Of all windows that are shown.</summary>
    /// <param name="except">With those that are parts of it.</param>
    internal static IEnumerable<BoxCollider> FindBodies(World world, SceneObject? except = null) =>
        ((IEnumerable<Component>)[.. world.FindAll<UIWindow3D>(), .. world.FindAll<UIAttachment>()])
            .Where(window => except is null || !window.SceneObject.IsBelow(except))
            .Select(static window => UIWindowBody.GroundOf(window.SceneObject)).OfType<BoxCollider>();

    /// <summary>Of the menu, also while it is hidden: it comes back when the panel before it closes.</summary>
    internal static BoxCollider? Menu => UIManager.Instance.MainMenu.OrNull() is { } menu ? UIWindowBody.GroundOf(menu, inactiveToo: true) : null;

    /// <summary>What somebody has placed.</summary>
    internal static IEnumerable<BoxCollider> FindThings(World world) =>
        world.FindAll<BoxCollider>().Where(static box => box.SceneObject.Layer == Layers.Interactible);

    /// <summary>What boxes cover of the picture, of those that are before the eyes.</summary>
    internal static List<Rect> FindAreas(IEnumerable<BoxCollider> boxes) =>
        [.. boxes.Where(static box => GameUtils.Eye.Transform.ToLocalPoint(box.Transform.Position).Z > 0).Select(static box => AreaSeenFrom(GameUtils.EyePose, box))];

    /// <summary>What a window may cover, with the handle below it.</summary>
    internal static Rect AreaOf(SceneObject window)
    {
        Rect room = UIWindowBody.RoomWithHandle(window);
        return AreaSeenFrom(GameUtils.EyePose, Bounds.FromMinMax(new Vector3(room.X, room.Y, 0), new Vector3(room.MaxX, room.MaxY, 0)), window.Transform);
    }

    internal static Rect AreaSeenFrom(in Pose eyes, BoxCollider box) => AreaSeenFrom(eyes, Bounds.FromSize(box.Center, box.Size), box.Transform);

    /// <param name="frame">In which the box stands; by default the world.</param>
    internal static Rect AreaSeenFrom(in Pose eyes, Bounds box, Transform? frame = null)
    {
        (Vector2 least, Vector2 most) = GameUtils.FindAreaSeenFrom(eyes, box, 1, frame);
        return Rect.Between(least, most);
    }
}
