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
    /// How far away it may hang, in parts of where the view begins. In a cockpit that is so near that the dials would
    /// hide what hangs farther away; behind a small car the table would.
    /// </summary>
    private const float k_farthestByNear = 1.08f;

    /// <summary>So flat that its sides don't show.</summary>
    private const float k_depth = 0.07f;

    private const float k_margin = 0.012f, k_besideThing = 0.014f;

    /// <summary>How many times farther a way up or down counts than one to the side, for windows at the rim stand in rows.</summary>
    private const float k_upwards = 100;

    private readonly List<UIBeforeCamera> m_cards = [];
    private readonly Plan m_picture = new(default);
    private Vector2 m_size;

    /// <summary>A metre ahead, as all that follows: where it would like to be, if not at its side, what it speaks of and shall not hide, and where it is.</summary>
    private Vector2? m_wanted;
    private Rect? m_own;
    private Vector2 m_place;

    /// <summary>(0, 0) for the middle of the view, (1, 1) for its upper right corner.</summary>
    internal Vector2 Side { get; set; }

    public static UIBeforeCamera Show(Template window, Vector2 side = default)
    {
        SceneObject eye = GameUtils.Eye.SceneObject;
        UIBeforeCamera shown = eye.World.Instantiate(window, eye).Add<UIBeforeCamera>();
        shown.Side = side;
        shown.Place();
        return shown;
    }

    /// <summary>
    /// The distance from which such windows are seen, but for those that need more room. A glass brings only the room
    /// nearer, not them.
    /// </summary>
    public static float Distance => GameUtils.FindReadingDistance(k_asSeenFrom * GameUtils.Eye.Magnification, UiStyle.k_smallText);

    /// <summary>Half of what is seen of the room at <see cref="Distance"/>, measured as the windows are.</summary>
    public static Vector2 HalfView => Distance * HalfPicture;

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

    /// <summary>What it covers of the picture.</summary>
    internal Rect Area => Rect.Around(m_place, m_size / AsSeenFrom);

    /// <summary>What such windows at the rim of the picture cover.</summary>
    internal static IEnumerable<Rect> FindAreas(World world) =>
        world.FindAll<UIBeforeCamera>().Where(static card => card.Side != default).Select(static card => card.Area);

    internal bool LiesOnWindow => WindowsInView.FindAreas(WindowsInView.FindBodies(World)).Exists(Area.Touches);

    /// <summary>Where it hides least of some things now; there it stays.</summary>
    /// <param name="corners">The first ones are preferred.</param>
    internal void ChooseCorner(IEnumerable<BoxCollider> things, params IEnumerable<Vector2> corners)
    {
        List<Rect> areas = WindowsInView.FindAreas(things);
        Side = corners.MinBy(corner => areas.Sum(Rect.Around(FindPlaceAt(corner), m_size / AsSeenFrom).SharedWith));
        Place();
    }

    /// <summary>Right of a thing, or left of it where the view ends; never over it.</summary>
    public void StandBeside(Bounds thing) => StandAt(FindPlaceBeside(thing), WindowsInView.AreaSeenFrom(GameUtils.EyePose, thing));

    /// <summary>Below a window, from its left edge on or right of what hangs there.</summary>
    internal void HangBelow(SceneObject window)
    {
        Rect above = WindowsInView.AreaOf(window);
        StandAt(new Vector2(above.X, above.Y) + new Vector2(m_size.X / 2, -m_size.Y / 2 - UiStyle.k_betweenEquals) / AsSeenFrom, above);
    }

    /// <summary>Near a thing that is carried, where nothing is hidden, and there it stays until the thing comes.</summary>
    /// <param name="free">What else stays in sight all the time.</param>
    /// <param name="findOthers">Asked only when it needs a place.</param>
    public void StandClearOf(Bounds thing, IEnumerable<Bounds> free, Func<IEnumerable<BoxCollider>> findOthers)
    {
        Rect[] own = [.. free.Prepend(thing).Select(static box => WindowsInView.AreaSeenFrom(GameUtils.EyePose, box))];
        if (m_wanted is not null && !own.Any(Area.Touches))
            return;
        Plan plan = WindowsInView.MakePlan(WindowsInView.FindAreas([.. WindowsInView.FindBodies(World), .. findOthers()]));
        foreach (Rect area in own.Concat(FindAreas(World)))
            plan.Take(area, WindowsInView.k_rather);
        StandAt(plan.Find(m_size / AsSeenFrom, FindPlaceBeside(thing)), null);
    }

    private Vector2 FindPlaceBeside(Bounds thing) =>
        GameUtils.FindPlaceInView(thing, Rect.Around(default, m_size), AsSeenFrom, k_besideThing) / AsSeenFrom;

    private Vector2 FindPlaceAt(Vector2 side) => side * (HalfPicture - (m_size / 2 + new Vector2(k_margin)) / AsSeenFrom);

    private void StandAt(Vector2 wanted, Rect? own)
    {
        (m_wanted, m_own) = (wanted, own);
        Place();
    }

    protected override void OnCreated()
    {
        m_size = UIWindowBody.GroundOf(SceneObject)?.Size is { } size ? new Vector2(size.X, size.Y) : default;
        foreach (BoxCollider box in SceneObject.GetAllBelow<BoxCollider>(inactiveToo: true))
            box.Destroy();
    }

    /// <summary>Places it anew: the program's window may change its shape, a toy's view how much it shows, and others may come and go.</summary>
    protected override void OnLateFrame() => Place();

    /// <summary>It gives way to what it speaks of, to earlier such windows and, if it has a place of its own, to those at the rim.</summary>
    private void Place()
    {
        float from = AsSeenFrom;
        Vector2 edge = HalfPicture - new Vector2(k_margin / from);
        m_picture.Begin(Rect.Between(-edge, edge), UiStyle.k_betweenEquals / from);
        if (m_own is { } own)
            m_picture.Take(own);
        World.FindAll(m_cards);
        int place = m_cards.IndexOf(this);
        for (int i = 0; i < m_cards.Count; i++)
            if (m_wanted is null == m_cards[i].m_wanted is null ? i < place : m_wanted is not null)
                m_picture.Take(m_cards[i].Area);
        m_cards.Clear();
        m_place = m_picture.Find(m_size / from, m_wanted ?? FindPlaceAt(Side), Side == default ? 1 : k_upwards);
        float distance = MathF.Min(k_distance, GameUtils.Eye.Near * k_farthestByNear), scale = distance / from;
        Transform.LocalScale = new Vector3(scale, scale, k_depth * distance / k_distance);
        Transform.LocalPosition = new Vector3(m_place, 1) * distance;
    }
}
