namespace Brelun.Sharing;

/// <summary>One window at a time: the menu gives way to what needs the room, and comes back as it was.</summary>
public sealed partial class MainMenuManager
{
    private readonly HashSet<object> m_needRoom = [];

    /// <summary>The menu that gave way. Whoever hides it meanwhile doesn't want it back.</summary>
    private SceneObject? m_menuAside;

    /// <summary>Where the menu that gave way comes back.</summary>
    private Pose m_placeOfAside;

    /// <summary>Hides the menu until <see cref="ComeBackAfter"/> is called with the same.</summary>
    public void GiveWayTo(object whatNeedsRoom)
    {
        m_needRoom.Add(whatNeedsRoom);
        if (m_currentMainMenu.OrNull() is not { } menu || LocalPlayer is not { } player
            || player.GetCurrentlyShowingUI() != menu && !player.IsCovered(menu))
            return;
        m_placeOfAside = new Pose(menu.Transform.Position, menu.Transform.Rotation);
        player.StopShowingUI(menu);
        m_menuAside = menu;
    }

    /// <summary>Whether the menu gives way to nothing else, and nothing has come to its place.</summary>
    internal bool IsAsideOnlyFor(object whatNeedsRoom) =>
        m_needRoom.Count == 1 && m_needRoom.Contains(whatNeedsRoom) && LocalPlayer is { } player && !player.IsShowingUI();

    public void ComeBackAfter(object whatNeededRoom)
    {
        if (!m_needRoom.Remove(whatNeededRoom) || m_needRoom.Count > 0 || m_menuAside.OrNull() is not { } menu)
            return;
        m_menuAside = null;
        if (menu == m_currentMainMenu && LocalPlayer is { } player && (!player.IsShowingUI() || player.IsShowingModalDialog()))
            ShowMainMenu(force: false, m_placeOfAside);
    }
}
