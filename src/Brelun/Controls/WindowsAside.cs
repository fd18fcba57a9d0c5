namespace Brelun.Controls;

/// <summary>Windows cover the best places in the room: while something is carried out of one, they step aside.</summary>
internal sealed class WindowsAside
{
    /// <summary>Degrees that it is moved before the windows go: a click alone moves nothing.</summary>
    private const float k_stirred = 1.5f;

    /// <summary>Metres.</summary>
    private const float k_rounding = 0.001f;

    /// <summary>Where nobody sees windows or points at them, though they go on with what they do.</summary>
    private static readonly Vector3 s_aside = new(0, -100, 0);

    private readonly List<(Transform Window, Vector3 Place)> m_windows = [];
    private Vector3 m_firstSight;

    /// <param name="carried">Which is still where it was taken.</param>
    internal void Begin(Transform carried) => m_firstSight = SightOf(carried);

    internal bool IsStirred(Transform carried) => Vector3.Dot(SightOf(carried), m_firstSight) < MathF.Cos(k_stirred * MathF.PI / 180);

    /// <summary>Moves two windows aside: the one that is shown, and the one that the thing comes from.</summary>
    internal void MoveAway(SceneObject from)
    {
        Player? player = PlayerManager.Instance.GetLocalPlayer();
        Add(player?.GetCurrentlyShowingUI());
        // Menus on hands are no hindrance.
        if (player is null || !from.IsBelow(player.SceneObject))
            Add(FindWindow(from));
    }

    /// <summary>The window that a part belongs to: all windows lie directly in one container.</summary>
    private static SceneObject FindWindow(SceneObject part)
    {
        while (part.Parent?.Parent is not null)
            part = part.Parent;
        return part;
    }

    /// <param name="placed">What was put down, if anything was.</param>
    internal void ComeBack(Bounds? placed = null)
    {
        foreach ((Transform window, Vector3 place) in m_windows)
            if (window.SceneObject.IsAlive() && IsAside(window, place))
                window.Position = place;
        m_windows.Clear();
        if (placed is { } thing)
            LeaveInSight(thing);
    }

    /// <summary>Moves the window that is shown to where it doesn't hide something new.</summary>
    /// <returns>Whether it did.</returns>
    internal static bool LeaveInSight(Bounds thing)
    {
        const float mayHide = 0.1f;
        Rect seen = WindowsInView.AreaSeenFrom(GameUtils.EyePose, thing);
        if (PlayerManager.Instance.GetLocalPlayer() is not { } player || player.GetCurrentlyShowingUI() is not { } window
            || WindowsInView.AreaOf(window).SharedWith(seen) < mayHide * seen.Surface)
            return false;
        // Each time a little farther away it would become ever smaller.
        Vector3 eye = GameCamera.main.Transform.Position, start = window.Transform.Position;
        if (UIManager.Instance.GetFixedUIPlacementReferenceTransform() is { } usual)
            start = eye + Vector3.Normalize(start - eye) * Vector3.Distance(eye, usual.Position);
        Vector3 place = WindowsInView.FindPlaceFor(window, start, UIWindowBody.RoomWithHandle(window), [seen],
            WindowsInView.FindThings(window.World), out _);
        player.MoveUI(new Pose(place, GameCamera.main.Transform.Rotation));
        return true;
    }

    /// <summary>Whether nobody has put a window elsewhere since. One that follows another stands there only nearly: far down, places are rounded.</summary>
    private static bool IsAside(Transform window, Vector3 place) => Vector3.Distance(window.Position, place + s_aside) < k_rounding;

    private void Add(SceneObject? window)
    {
        if (window.OrNull() is not { } shown || m_windows.Exists(moved => moved.Window == shown.Transform))
            return;
        m_windows.Add((shown.Transform, shown.Transform.Position));
        shown.Transform.Position += s_aside;
    }

    /// <summary>From where a window looks as it does from the eyes when it is back.</summary>
    internal static Pose SeenFrom(Pose eyes, Component window) =>
        window.Transform.Position.Y < s_aside.Y / 2 ? eyes with { Position = eyes.Position + s_aside } : eyes;

    private static Vector3 SightOf(Transform carried) => Vector3.Normalize(carried.Position - GameCamera.main.Transform.Position);
}
