namespace Brelun.Xr;

/// <summary>
/// Shows a window beside the thing it belongs to, or beside a pointer with a line from what it belongs to. A hand that points
/// well away from both closes it. The mouse goes over everything on its way, so there only looking away does.
/// </summary>
[FrameOrder(FrameOrder.Windows)]
public sealed class BodyPartUIContextMenuProjectionSource : UIProjectionSource
{
    /// <summary>Cosine of the angle by which the pointer may turn away.</summary>
    private const float k_leastAgreement = 0.75f;

    /// <summary>Farthest that a window stands from the eyes.</summary>
    private const float k_readable = 0.5f;

    /// <summary>Metres that a window stands nearer to the eyes than the menu it belongs to, so that it doesn't cut that.</summary>
    private const float k_nearer = 0.04f;

    /// <summary>So many times its width a menu goes aside to hide no other thing. Farther, it would seem to belong to that.</summary>
    private const float k_mostWidths = 1.5f;

    /// <summary>Half the width of the button in the middle.</summary>
    private const float k_middle = 0.02f;

    /// <summary>Room for a window, with what some menus show above themselves.</summary>
    private static readonly Vector2 s_windowSize = new(0.2f, 0.28f);

    private BodyPartCursor? m_myCursor;
    private Vector3 m_startSight;
    private float m_distance;

    /// <summary>Width of the largest page for which the shown window has found its place.</summary>
    private float m_roomFor;

    private LaserLine? m_contextLaserLine;
    private Transform? m_currentContextSourceTransform;

    internal static BodyPartUIContextMenuProjectionSource AddTo(BuildScope bodyPart)
    {
        SceneObject sceneObject = bodyPart.Child("Context window");
        return sceneObject.Add<BodyPartUIContextMenuProjectionSource>(source => source.m_myProjector = HologramProjector.AddTo(bodyPart, sceneObject));
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        if (UIManager.Instance.OrNull()?.m_laserLinePrefab is { } line)
            m_contextLaserLine = World.Instantiate(line, SceneObject).Get<LaserLine>();
        m_contextLaserLine.OrNull()?.SetActive(false);
        // The line says whose menu it is; a beam would lie on the table like a fan.
        SetVisualsEnabled(false);
    }

    public void SetCursor(BodyPartCursor cursor) => m_myCursor = cursor;

    public void ShowUI(SceneObject? theWindow, Transform? contextSource)
    {
        if (theWindow.IsAlive() && m_myCursor.OrNull() is { } cursor)
        {
            Vector3 eye = GameCamera.main.Transform.Position;
            Vector3 place = cursor.FindSuitableUIPosition(cursor.GetIdealContextUIDistance(), 0, s_windowSize);
            float distance = MathF.Min(Vector3.Distance(eye, place), GameUtils.FindReadingDistance(k_readable, UiStyle.k_smallText)) - k_nearer;
            m_startSight = SightOf(cursor);
            theWindow.Transform.SetPose(FindPlaceAt(eye + m_startSight * distance), GameCamera.main.Transform.Rotation);
            m_distance = distance;
            if (theWindow.Get<I_BesideThing>() is { Thing: { } thing } menu)
                PutBeside(thing, theWindow, menu);
        }
        ShowUI(theWindow);
        m_currentContextSourceTransform = theWindow.OrNull() is { } shown && shown.Get<I_BesideThing>() is null ? contextSource : null;
        m_contextLaserLine.OrNull()?.SetActive(m_currentContextSourceTransform is not null);
        UpdateLaser();
    }

    /// <summary>Makes room for a page that is larger than those before it. It stays under the mouse, and rather hides things for a moment.</summary>
    public override void OnTitleChanged()
    {
        if (GetCurrentUI() is not { } window || window.Get<I_BesideThing>() is not { } menu || menu.Room.Width <= m_roomFor)
            return;
        m_roomFor = menu.Room.Width;
        menu.MakeRoom();
        window.Transform.Position = WindowsInView.KeepWhole(menu.Room, new Pose(window.Transform.Position, window.Transform.Rotation));
    }

    public override void ReleaseUI()
    {
        m_currentContextSourceTransform = null;
        m_contextLaserLine.OrNull()?.SetActive(false);
        base.ReleaseUI();
    }

    public override void SetProjectionColor(Colour colour)
    {
        base.SetProjectionColor(colour);
        m_contextLaserLine.OrNull()?.SetColors(colour, colour);
    }

    public override void ResetProjectionColor()
    {
        base.ResetProjectionColor();
        m_contextLaserLine.OrNull()?.SetDefaultColors();
    }

    protected override void OnFrame()
    {
        if (GetCurrentUI() is not { } window)
            return;
        if (IsLeft(window.Transform.Position))
            ReleaseUI();
        else
            UpdateLaser();
    }

    /// <summary>Puts a menu as near to its thing as it can be without hiding that or others, and not under the mouse.</summary>
    private void PutBeside(BoxCollider thing, SceneObject window, I_BesideThing menu)
    {
        const float nearest = 0.1f;
        m_roomFor = menu.Room.Width;
        Rect own = WindowsInView.AreaSeenFrom(GameUtils.EyePose, thing);
        // A thing may have been put down far from it.
        Rect[] free = [own, .. GameUtils.FindMouse()];
        Transform eye = GameUtils.Eye.Transform;
        Vector3 seen = eye.ToLocalPoint(thing.WorldBounds.Center);
        Vector3 wanted = eye.ToWorldPoint(seen / MathF.Max(seen.Z, nearest) * m_distance);
        Vector3 place = Find(menu.Others, out bool isFree);
        if (!isFree || IsFartherThan(1))
        {
            menu.MakeRoom();
            place = Find(menu.Others, out _);
        }
        // Rather it hides others for a moment.
        if (IsFartherThan(k_mostWidths))
            place = Find([], out _);
        window.Transform.Position = place;

        bool IsFartherThan(float widths) => Vector3.Distance(place, wanted) > widths * menu.Room.Width + own.Size.Length() / 2 * m_distance;
        Vector3 Find(IEnumerable<BoxCollider> others, out bool isFree) => WindowsInView.FindPlaceFor(window, wanted, menu.Room, free, others, out isFree);
    }

    /// <summary>
    /// A place for the window whose middle lies where the user sees the pointer, so that no button is under it. Where
    /// the view ends it stands beside the pointer instead.
    /// </summary>
    private static Vector3 FindPlaceAt(Vector3 pointer)
    {
        Vector3 way = GameUtils.KeepInView(pointer, s_windowSize) - pointer;
        float length = way.Length();
        return length < k_middle ? pointer + way : pointer + way / length * MathF.Max(length, s_windowSize.X / 2);
    }

    private bool IsLeft(Vector3 window)
    {
        if (World.Xr.Rig.IsLedByMouse)
            return !GameUtils.IsInCameraView(window, GameCamera.main, 0);
        return m_myCursor.OrNull() is { } cursor && SightOf(cursor) is var sight && IsAway(sight, m_startSight) && IsAway(sight, SightTo(window));
    }

    private static bool IsAway(Vector3 sight, Vector3 from) => Vector3.Dot(sight, from) < k_leastAgreement;

    /// <summary>Direction from the eyes to what is pointed at.</summary>
    private static Vector3 SightOf(BodyPartCursor cursor) => SightTo(cursor.GetCursorPosition());
    private static Vector3 SightTo(Vector3 place) => (place - GameCamera.main.Transform.Position).NormalisedOrZero();

    private void UpdateLaser()
    {
        if (m_currentContextSourceTransform is { } source && source.SceneObject.IsAlive() && GetCurrentUI() is { } window)
            m_contextLaserLine.OrNull()?.SetPositions(source.Position, window.Transform.Position);
    }
}
