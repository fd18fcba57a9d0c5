namespace Brelun.UI;

/// <summary>
/// A window that hangs before the camera, as large as others are half a metre away, and before everything else. In a low
/// picture it is larger, as far as there is room. Hands can't point at it; the mouse may press its <see cref="CardKey"/>s.
/// </summary>
[FrameOrder(FrameOrder.Windows)]
public sealed class UIBeforeCamera : Component
{
    private const float k_distance = 0.06f, k_asSeenFrom = 0.5f;

    /// <summary>
    /// In a cockpit the view begins so near that the dials would hide what hangs farther away; behind a small car the
    /// table would.
    /// </summary>
    private const float k_mostBeginnings = 1.08f;

    /// <summary>So flat that its sides don't show.</summary>
    private const float k_depth = 0.07f;

    private const float k_margin = 0.012f, k_besideThing = 0.014f;

    private readonly List<UIBeforeCamera> m_others = [];
    private Vector2 m_side;
    private Vector2? m_place;

    private Vector2 m_size;

    /// <param name="side">(0, 0) for the middle of the view, (1, 1) for its upper right corner.</param>
    public static UIBeforeCamera Show(Template window, Vector2 side = default)
    {
        SceneObject eye = GameUtils.Eye.SceneObject;
        UIBeforeCamera shown = eye.World.Instantiate(window, eye).Add<UIBeforeCamera>();
        shown.m_side = side;
        shown.Place();
        return shown;
    }

    /// <summary>From which they are seen, but for those that need more room. A glass brings only the room nearer, not them.</summary>
    public static float Distance => GameUtils.FindReadingDistance(k_asSeenFrom * GameUtils.Eye.Magnification, UiStyle.k_smallText);

    /// <summary>Half of what is seen from there, measured as the windows are.</summary>
    public static Vector2 HalfView => Distance * HalfPicture;

    /// <summary>A metre away.</summary>
    private static Vector2 HalfPicture => GameUtils.Eye.HalfHeight * new Vector2(GameUtils.Eye.Aspect, 1);

    private float AsSeenFrom
    {
        get
        {
            Vector2 whole = (m_size / 2 + new Vector2(k_margin)) / HalfPicture;
            return MathF.Max(Distance, MathF.Max(whole.X, whole.Y));
        }
    }

    /// <summary>It looks itself for what the mouse does on it.</summary>
    internal bool HasOwnPointer { get; set; }

    /// <summary>Of the window's body.</summary>
    internal Vector2 Size => m_size;

    /// <summary>What those at the rim of the picture cover, a metre ahead.</summary>
    internal static IEnumerable<Rect> FindAreas(World world) =>
        world.FindAll<UIBeforeCamera>().Where(static card => card.m_place is null && card.m_side != default).Select(static card => card.Area);

    private Rect Area
    {
        get
        {
            Vector2 middle = Middle / AsSeenFrom, half = m_size / (2 * AsSeenFrom);
            return Rect.Between(middle - half, middle + half);
        }
    }

    /// <summary>Puts the window's middle there, from the middle of the view on.</summary>
    public void MoveTo(Vector2 place)
    {
        m_place = place;
        Place();
    }

    /// <summary>Where it is now.</summary>
    internal bool LiesOnWindow =>
        Vector2.Distance(WindowsInView.FindRoomFor(World, Middle, m_size, AsSeenFrom, [], []), Middle) > UiStyle.k_hair;

    /// <summary>Where it hides least of some things now; there it stays.</summary>
    /// <param name="corners">The first ones are preferred.</param>
    internal void ChooseCorner(IEnumerable<BoxCollider> things, params ReadOnlySpan<Vector2> corners)
    {
        List<Rect> areas = WindowsInView.FindAreas(things, 1);
        (Vector2 best, float least) = (m_side, float.MaxValue);
        foreach (Vector2 corner in corners)
        {
            m_side = corner;
            if (areas.Sum(Area.SharedWith) is var hidden && hidden < least)
                (best, least) = (corner, hidden);
        }
        m_side = best;
        Place();
    }

    /// <summary>Right of a thing, or left of it where the view ends; never over it, nor over what hangs in a corner.</summary>
    public void StandBeside(Bounds thing) => MoveTo(KeepOffCorners(FindPlaceBeside(thing)));

    /// <summary>Near a thing that is carried, where nothing is hidden, and there it stays until the thing comes.</summary>
    /// <param name="free">What else stays in sight all the time.</param>
    /// <param name="findOthers">Asked only when it needs a place.</param>
    public void StandClearOf(Bounds thing, IEnumerable<Bounds> free, Func<IEnumerable<BoxCollider>> findOthers)
    {
        float distance = AsSeenFrom;
        Rect[] own = [AreaOf(thing), .. free.Select(AreaOf)];
        Vector2 edge = HalfPicture * distance - m_size / 2;
        if (m_place is { } place && Vector2.Abs(place) is var away && away.X <= edge.X && away.Y <= edge.Y
            && new Rect(place.X - m_size.X / 2, place.Y - m_size.Y / 2, m_size.X, m_size.Y) is var here && own.Sum(here.SharedWith) == 0)
            return;
        MoveTo(KeepOffCorners(WindowsInView.FindRoomFor(World, FindPlaceBeside(thing), m_size, distance, own, findOthers())));

        Rect AreaOf(Bounds box) => WindowsInView.AreaSeenFrom(GameUtils.EyePose, box, distance: distance);
    }

    /// <summary>Below a window, from its left edge on or right of what hangs there. Where there is no room, it stays in its corner.</summary>
    internal void HangBelow(SceneObject window)
    {
        const float least = 1e-4f;
        float distance = AsSeenFrom;
        Vector2 corner = m_side, edge = Vector2.Max(HalfPicture * distance - m_size / 2 - new Vector2(k_margin), new Vector2(least));
        Rect above = WindowsInView.AreaOf(window, distance);
        Rect[] others = [.. World.FindAll<UIBeforeCamera>().Where(other => other != this).Select(static other => other.Area)];
        StandFrom(above.X);
        if (others.FirstOrDefault(IsHidden) is { Width: > 0 } other)
            StandFrom(other.MaxX * distance + UiStyle.k_betweenEquals);
        if (m_side.Y < -1 || others.Any(IsHidden))
            m_side = corner;
        Place();

        void StandFrom(float left) =>
            m_side = new Vector2(Math.Clamp(left + m_size.X / 2, -edge.X, edge.X), above.Y - UiStyle.k_betweenEquals - m_size.Y / 2) / edge;

        bool IsHidden(Rect other) => other.SharedWith(Area) > 0;
    }

    private Vector2 FindPlaceBeside(Bounds thing) =>
        GameUtils.FindPlaceInView(thing, new Rect(-m_size.X / 2, -m_size.Y / 2, m_size.X, m_size.Y), AsSeenFrom, k_besideThing);

    private Vector2 KeepOffCorners(Vector2 place)
    {
        World.FindAll(m_others);
        foreach (UIBeforeCamera other in m_others)
        {
            Vector2 apart = (m_size + other.m_size) / 2, way = Vector2.Abs(place - other.Middle);
            if (other != this && other.m_side.Y != 0 && way.X < apart.X && way.Y < apart.Y)
                place.Y = other.Middle.Y - other.m_side.Y * (apart.Y + UiStyle.k_betweenEquals);
        }
        m_others.Clear();
        return place;
    }

    protected override void OnCreated()
    {
        m_size = UIWindowBody.GroundOf(SceneObject)?.Size is { } size ? new Vector2(size.X, size.Y) : default;
        foreach (BoxCollider box in SceneObject.GetAllBelow<BoxCollider>(inactiveToo: true))
            box.Destroy();
    }

    /// <summary>The program's window may change its shape, and a toy's view how much it shows.</summary>
    protected override void OnLateFrame() => Place();

    private Vector2 Middle => m_place ?? m_side * (HalfPicture * AsSeenFrom - m_size / 2 - new Vector2(k_margin + FindWidthTaken(), k_margin + FindHeightTaken()));

    /// <summary>By those that came to the same corner before.</summary>
    private float FindWidthTaken()
    {
        float taken = 0;
        IReadOnlyList<SceneObject> all = SceneObject.Parent!.Children;
        for (int i = 0; i < all.Count && all[i] != SceneObject; i++)
            if (all[i].IsAlive() && all[i].Get<UIBeforeCamera>() is { m_place: null } other && other.m_side == m_side)
                taken += (other.m_size.X + UiStyle.k_betweenEquals) / other.AsSeenFrom * AsSeenFrom;
        return taken;
    }

    /// <summary>In a narrow picture, by lower ones from the corner at the other side.</summary>
    private float FindHeightTaken()
    {
        if (m_side.X == 0 || m_side.Y == 0)
            return 0;
        float taken = 0, from = AsSeenFrom, reach = 2 * (HalfPicture.X * from - k_margin) - m_size.X;
        IReadOnlyList<SceneObject> all = SceneObject.Parent!.Children;
        for (int i = 0; i < all.Count; i++)
            if (all[i].IsAlive() && all[i].Get<UIBeforeCamera>() is { m_place: null } other && other.m_side == m_side * new Vector2(-1, 1) && other.m_size.Y < m_size.Y
                && (other.m_size.X + other.FindWidthTaken()) / other.AsSeenFrom * from > reach)
                taken = MathF.Max(taken, (other.m_size.Y + UiStyle.k_betweenEquals) / other.AsSeenFrom * from);
        return taken;
    }

    private void Place()
    {
        float distance = MathF.Min(k_distance, GameUtils.Eye.Near * k_mostBeginnings);
        float scale = distance / AsSeenFrom;
        Transform.LocalScale = new Vector3(scale, scale, k_depth * distance / k_distance);
        Transform.LocalPosition = new Vector3(Middle * scale, distance);
    }
}
