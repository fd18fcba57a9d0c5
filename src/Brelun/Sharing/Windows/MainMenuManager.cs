namespace Brelun.Sharing;

/// <summary>
/// Knows what the menu button shows: the main menu, or the panel of whatever the user edits or makes at the time.
/// </summary>
public sealed partial class MainMenuManager : Singleton<MainMenuManager>
{
    private const float k_breadcrumbStart = 0.7f;
    private const float k_breadcrumbScale = 1.25f;

    private readonly Observers<I_FreeFloatingMenuWindow> m_freeFloatingWindows = new();
    private SceneObject? m_currentMainMenu;
    private Vector3 m_lastKnownMenuPosition;
    private Quaternion m_lastKnownMenuRotation = Quaternion.Identity;
    private bool m_menuButtonTogglesVisibility;

    /// <summary>The user has hidden the panel of what is edited. Editing goes on.</summary>
    internal bool IsPanelHidden => IsMenuHidden && IsEditing;

    /// <summary>The panel of an editor stands for the main menu.</summary>
    internal bool IsEditing => m_currentMainMenu.IsAlive() && m_currentMainMenu != UIManager.Instance.MainMenu;

    /// <summary>Whether nothing is shown, and the menu button would bring the menu.</summary>
    internal bool IsMenuHidden => m_currentMainMenu.IsAlive() && m_needRoom.Count == 0 && LocalPlayer is { } player && !player.IsShowingUI();

    /// <summary>The menu button would bring what it shows: that is hidden, or nobody sees it.</summary>
    internal bool IsMenuOutOfSight => m_currentMainMenu.IsAlive() && m_needRoom.Count == 0 && LocalPlayer is { } player && !IsSeen(player.GetCurrentlyShowingUI());

    private static Player? LocalPlayer => PlayerManager.Instance.OrNull()?.m_localPlayer.OrNull();

    protected override void OnCreated() =>
        m_menuButtonTogglesVisibility = DeviceManager.Instance.GetDeviceConfiguration().menuButtonTogglesVisibility;

    [Notice]
    private void OnLocalPlayerDespawned()
    {
        SetCurrentMainMenu(null);
        m_needRoom.Clear();
    }

    public void SetCurrentMainMenu(SceneObject? menu)
    {
        if (m_currentMainMenu.OrNull() is { } current)
        {
            RememberPlaceOf(current.Transform);
            if (menu is null)
                LocalPlayer?.StopShowingUI(current);
        }
        ForEachWindow(window => window.ManagerRequestsClose());
        (m_currentMainMenu, m_edited) = (menu, null);
    }

    /// <summary>
    /// Shows the menu where the last one stood if all of it is seen there, else before the user. With <paramref name="force"/>
    /// always before the user. After a question it comes when that is answered.
    /// </summary>
    public void ShowMainMenuInFrontOfPlayer(bool force) => ShowMainMenu(force, placeBefore: null);

    /// <param name="placeBefore">Where it stood itself before it gave way.</param>
    private void ShowMainMenu(bool force, Pose? placeBefore)
    {
        if (m_currentMainMenu.OrNull() is not { } menu || LocalPlayer is not { } player
            || !force && (GameManager.Instance.IsStartingUp || GameCamera.IsAway))
            return;
        if (player.IsShowingModalDialog())
        {
            Show(player, menu, BPNode.CenterEye);
            return;
        }
        if (player.GetCurrentlyShowingUI() != menu || !menu.IsActive)
        {
            Show(player, menu, BPNode.CenterEye);
            player.MoveUI(placeBefore ?? new Pose(m_lastKnownMenuPosition, m_lastKnownMenuRotation));
            if (placeBefore is null)
                StandClear(menu);
        }
        if (!force && IsWhollySeen(menu))
            return;
        player.RecalculateUIPosition();
        player.MoveUIAside();
        StandClear(menu);
        if (force)
            ShowBreadcrumbTo(menu);
    }

    /// <summary>Shows or hides the menu. False when there is none to show.</summary>
    public bool MenuButtonPressed(BPNode triggeringBodyPart)
    {
        if (m_currentMainMenu.OrNull() is not { } menu || LocalPlayer is not { } player)
            return false;
        if (m_menuButtonTogglesVisibility && !player.IsShowingModalDialog() && IsSeen(player.GetCurrentlyShowingUI()))
            DismissMainMenu();
        else if (player.IsShowingModalDialog() || player.IsShowingUI())
        {
            BringWindowAlong();
            if (player.GetCurrentlyShowingUI().OrNull() is { } shown)
                ShowBreadcrumbTo(shown);
        }
        else
        {
            foreach (object other in m_needRoom.ToArray())
                (other as I_FreeFloatingMenuWindow)?.ManagerRequestsClose();
            Show(player, menu, triggeringBodyPart);
            player.MoveUIAside();
            StandClear(menu);
        }
        return true;
    }

    /// <summary>Brings the shown window before the user who has come home: from far out in the country one is there at once.</summary>
    [Notice]
    private void OnRoomIsBack() => After(0, () =>
    {
        if (LocalPlayer is { } player && !IsSeen(player.GetCurrentlyShowingUI()))
            BringWindowAlong();
    });

    /// <summary>Puts what is shown before the user again, as if it had just opened.</summary>
    public void BringWindowAlong()
    {
        if (m_currentMainMenu.OrNull() is not { } menu || LocalPlayer is not { } player || !player.IsShowingUI())
            return;
        player.RecalculateUIPosition();
        if (player.GetCurrentlyShowingUI() == menu)
            player.MoveUIAside();
        StandClear(menu);
    }

    private static bool IsSeen(SceneObject? window) => window.IsAlive() && GameUtils.IsInCameraView(window.Transform.Position, GameCamera.main, 0);

    public void DismissMainMenu()
    {
        m_menuAside = null;
        LocalPlayer?.StopShowingUI();
    }

    public void OnStageIsBeingCleared() => ForEachWindow(window => window.StageIsBeingCleared());

    public void RegisterFreeFloatingWindow(I_FreeFloatingMenuWindow window)
    {
        if (!m_freeFloatingWindows.Add(window))
            Log.Error($"A free floating window was registered twice: {window}");
    }

    public void UnRegisterFreeFloatingWindow(I_FreeFloatingMenuWindow window)
    {
        if (!m_freeFloatingWindows.Remove(window))
            Log.Error($"A free floating window wasn't registered: {window}");
    }

    private static void Show(Player player, SceneObject menu, BPNode bodyPart) =>
        player.ShowUI(menu, bodyPart, null, autoRotation: true, fastTracking: false, keepInView: false);

    /// <summary>Leads the eye to a window outside of the view.</summary>
    private static void ShowBreadcrumbTo(SceneObject window)
    {
        Camera camera = GameCamera.main;
        if (!GameUtils.IsInCameraView(window.Transform.Position, camera, 0))
            FloatingTextManager.Instance.OrNull()?.ShowBreadcrumb(
                camera.Transform.Position + camera.Transform.Forward * k_breadcrumbStart, window.Transform.Position, 1, k_breadcrumbScale);
    }

    private void ForEachWindow(Action<I_FreeFloatingMenuWindow> tell) =>
        m_freeFloatingWindows.Tell(tell, "I_FreeFloatingMenuWindow callback exception: ");
}
