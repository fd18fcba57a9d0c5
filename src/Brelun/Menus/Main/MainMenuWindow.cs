/*
 * Steers the main menu between its tabs, pages and modes. A tab's handler opens one panel and
 * deactivates the other two; the panel remembers its page and passes it to ShowMainMenuPage, which
 * gives it to the central window. Methods that open a page from code set the toggles with
 * callbacks, and so take the same path as a press. The play mode is kept in GameSettings: the
 * switch only writes it, and SetPlaymodeConfig, listening from OnStart to OnDestroyed, adapts the
 * tabs and buttons.
 */
namespace Brelun.Menus;

/// <summary>The main menu: tabs, the page buttons of each, and the chosen page.</summary>
public sealed partial class MainMenuWindow : UIWindow3D, I_VideoCaptureObserver
{
    // Two wide tabs close up around the middle; three leave room for the one between them.
    private const float k_outerTabOfTwo = 0.05f;
    private const float k_outerTabOfThree = 0.075f;

    [Authored] public MainMenuPanel m_homePanel = null!, m_scenePanel = null!, m_settingsPanel = null!;
    [Authored] public UIToggle3D m_homeTabButton = null!, m_sceneTabButton = null!, m_settingsTabButton = null!;
    [Authored] public MainMenuCentralWindow m_pagesCentralWindow = null!;
    [Authored] public MainMenuWelcomePage m_welcomePage = null!;
    [Authored] public MainMenuNewItemPage m_newPage = null!;
    [Authored] public MainMenuItemLoadPage m_inventoryPage = null!;
    [Authored] public MainMenuOldItemsPage m_oldItemsPage = null!;
    [Authored] public MainMenuBrowsePage m_browsePage = null!;
    [Authored] public MainMenuImportSelectPage m_importSelectPage = null!;
    [Authored] public MainMenuImportPage m_importPage = null!;
    [Authored] public MainMenuFeaturedItemsPage m_featuredItemsPage = null!;
    [Authored] public MainMenuScanQRPage m_scanPage = null!;
    [Authored] public MainMenuModePage m_modePage = null!;
    [Authored] public MainMenuMultiplayerPage m_multiplayerPage = null!;
    [Authored] public MainMenuClearScenePage m_clearScenePage = null!;
    [Authored] public MainMenuSaveScenePage m_saveScenePage = null!;
    [Authored] public MainMenuPublishScenePage m_publishScenePage = null!;
    [Authored] public MainMenuRoomCenterPage m_roomCenterPage = null!;
    [Authored] public MainMenuPhysicsPage m_physicsPage = null!;
    [Authored] public MainMenuWallsPage m_wallsPage = null!;
    [Authored] public MainMenuRoomItemsPage m_roomItemsPage = null!;
    [Authored] public MainMenuQuitPage m_quitPage = null!;
    [Authored] public MainMenuSettingsPage m_settingsPage = null!;
    [Authored] public MainMenuWorkshopPage m_workshopPage = null!;
    [Authored] public MainMenuAccountPage m_accountPage = null!;
    /// <summary>
    /// Kept in fields because OpenAccount, OpenPictures and OpenMultiplayer press them from code.
    /// </summary>
    [Authored] public UIToggle3D m_accountButton = null!, m_discoverButton = null!, m_multiplayerButton = null!;
    [Authored] public MainMenuTutorialPage m_tutorialPage = null!;
    [Authored] public MainMenuLegalPage m_legalPage = null!;
    /// <summary>
    /// MainMenuCentralWindow sets its width for each page that it shows.
    /// </summary>
    [Authored] public UIWindowBody m_body = null!;
    [Authored] public SceneObject m_videoCaptureIcon = null!;
    [Authored] public UIToggleGroup m_modeSwitchToggleGroup = null!;
    [Authored] public UIText3D m_modeButtonText = null!;
    [Authored] private UIText3D m_modeSign = null!;

    /// <summary>The places of page buttons, for each number of them.</summary>
    [Authored] public Transform[] m_panelLayouts = null!;

    protected override void OnStart()
    {
        GameSettings settings = GameSettings.Instance;
        // Listeners hear of later changes, so each handler is also called once here to show the
        // present state.
        settings.AddOnPlaymodeChangedListener(SetPlaymodeConfig);
        SetPlaymodeConfig();
        GameCamera.Instance.RegisterVideoCaptureObserver(this);
        // A capture may have begun before this window registered as an observer.
        m_videoCaptureIcon.SetActive(GameCamera.Instance.IsCapturing);
        settings.AddOnQuickModeSwitchChangedListener(OnQuickModeSwitchPreferenceChanged);
        OnQuickModeSwitchPreferenceChanged();
        m_homeTabButton.m_toggleGroup!.SetToggleVisualByIndex(0);
    }

    protected override void OnDestroyed()
    {
        // Either singleton may be gone before this window. The camera comes first, so that missing
        // settings, which end the method, don't keep the observer registered.
        GameCamera.Instance.OrNull()?.UnRegisterVideoCaptureObserver(this);
        if (GameSettings.Instance.OrNull() is not { } settings)
            return;
        settings.RemoveOnPlaymodeChangedListener(SetPlaymodeConfig);
        settings.RemoveOnQuickModeSwitchChangedListener(OnQuickModeSwitchPreferenceChanged);
    }

    /// <summary>Shows the first page. It is home's, and none of its buttons leads there.</summary>
    public void ShowWelcomePage()
    {
        // Makes home forget its page. If home is open, this already shows the welcome page; if
        // not, the tab's handler below opens home with nothing remembered, which leads there too.
        m_homePanel.ClearActivePage();
        m_homeTabButton.SetToggleState(true, performCallbacks: true);
    }

    /// <summary>Shows a page. Without one the first page comes: home is never empty.</summary>
    public void ShowMainMenuPage(UIPage3D? page)
    {
        // On the other tabs null stays null and empties the central window.
        page ??= m_homePanel.IsActive() ? m_welcomePage : null;
        // A page that is already on show isn't shown again, while null is passed on each time.
        if (page is null || m_pagesCentralWindow.GetCurrentActivePage() != page)
            m_pagesCentralWindow.ShowPage(page);
    }

    /// <summary>Shows a page without a button of its own, in the place of the one that leads there.</summary>
    public void ShowSubPage(UIPage3D page)
    {
        // Going through the open panel makes it remember the page, so that leaving the tab and
        // coming back shows it again. The marked button stays as it was.
        foreach (MainMenuPanel panel in (ReadOnlySpan<MainMenuPanel>)[m_homePanel, m_settingsPanel, m_scenePanel])
            if (panel.IsActive())
                panel.ShowPage(page);
    }

    /// <summary>Opens the page of logins, for those who need one first.</summary>
    /// <param name="ofLibrary">That of the model library.</param>
    public void OpenAccount(bool ofLibrary = false)
    {
        // The tab opens the settings panel, then the button replaces the page that came up with
        // it.
        m_settingsTabButton.SetToggleState(true, performCallbacks: true);
        m_accountButton.SetToggleState(true, performCallbacks: true);
        m_accountPage.m_choice.SetActiveToggleByIndex(ofLibrary ? 1 : 0);
    }

    internal void OpenRoom(DecodedQRCode code)
    {
        OpenMultiplayer();
        m_multiplayerPage.TakeCode(code);
    }

    internal void OpenMultiplayer()
    {
        m_homeTabButton.SetToggleState(true, performCallbacks: true);
        m_multiplayerButton.SetToggleState(true, performCallbacks: true);
    }

    public void OpenPictures()
    {
        m_discoverButton.SetToggleState(true, performCallbacks: true);
        m_browsePage.m_tabToggleGroup.SetActiveToggleByIndex(0);
    }

    /// <summary>Empties the menu's page. Pages call it when they are done.</summary>
    public void ClearShownPage()
    {
        // With home open the welcome page takes over; on another tab the central window is left
        // empty.
        foreach (MainMenuPanel panel in (ReadOnlySpan<MainMenuPanel>)[m_homePanel, m_settingsPanel, m_scenePanel])
            if (panel.IsActive())
                panel.ClearActivePage();
    }

    public void ShowSaveScenePage()
    {
        // Must come before the tab's handler: ShowIfEmpty brings the save page only if the scene
        // panel remembers no other, such as Physics.
        m_scenePanel.ClearActivePage();
        m_sceneTabButton.SetToggleState(true, performCallbacks: true);
    }

    /// <summary>Called when the tab "Home" is pressed: pressed again it leads back to the first page.</summary>
    private void HomeTabPressed()
    {
        // Asked before Open, which makes home active in any case. Coming from another tab, home
        // keeps its page; a press while it is open clears it.
        if (m_homePanel.IsActive())
            m_homePanel.ClearActivePage();
        Open(m_homePanel);
    }

    private void SceneTabPressed()
    {
        // Shows the page remembered from last time, if there is one. ShowIfEmpty then does
        // nothing.
        Open(m_scenePanel);
        m_scenePanel.ShowIfEmpty(m_saveScenePage, "Save scene");
    }

    private void SettingsTabPressed()
    {
        Open(m_settingsPanel);
        m_settingsPanel.ShowIfEmpty(m_settingsPage, "Settings");
    }

    private void HidePressed() => MainMenuManager.Instance.DismissMainMenu();

    private void Open(MainMenuPanel panel)
    {
        // The others go first: a panel without a page asks for null, and if home were still active
        // ShowMainMenuPage would put the welcome page on the wrong tab.
        foreach (MainMenuPanel other in (ReadOnlySpan<MainMenuPanel>)[m_homePanel, m_scenePanel, m_settingsPanel])
            if (other != panel)
                other.Deactivate();
        panel.Activate();
    }

    private void OnPlayModeToggleChanged()
    {
        // Index 0 is Play.
        bool playMode = m_modeSwitchToggleGroup.GetActiveToggleIndex() == 0;
        // Its tab goes.
        if (playMode && m_scenePanel.IsActive())
            m_homeTabButton.SetToggleState(true, performCallbacks: true);
        // The menu isn't redrawn here. SetPlaymodeConfig does that as a listener, also when the
        // mode is changed elsewhere, as by HandUIPageMode.
        GameSettings.Instance.SetEnablePlayMode(playMode);
    }

    private void SetPlaymodeConfig()
    {
        bool playMode = GameSettings.Instance.GetPlayModeEnabled();
        m_modeButtonText.SetText(playMode ? "Play" : "Create");
        m_modeSign.SetText(playMode ? Icons.Mode : Icons.Tools);
        m_modeSwitchToggleGroup.SetToggleVisualByIndex(playMode ? 0 : 1);
        // The scene panel is left out: its buttons aren't limited to a mode, and its tab is hidden
        // as a whole while playing.
        m_homePanel.PlaymodeChanged(playMode);
        m_settingsPanel.PlaymodeChanged(playMode);
        m_sceneTabButton.SetActive(!playMode);
        float outer = playMode ? k_outerTabOfTwo : k_outerTabOfThree;
        // Two tabs at -0.05 and 0.05 are each 0.1 wide less the gap, so they nearly meet in the
        // middle. Three stand 0.075 apart, and each outer one is that wide less the gap.
        float width = (playMode ? 2 * k_outerTabOfTwo : k_outerTabOfThree) - UiStyle.k_betweenEquals;
        PlaceTab(m_homeTabButton, -outer, width);
        PlaceTab(m_settingsTabButton, outer, width);
    }

    private static void PlaceTab(UIToggle3D tab, float x, float width)
    {
        // Moves the tab sideways only; Y and Z stay.
        tab.Transform.LocalPosition = tab.Transform.LocalPosition with { X = x };
        Ui.SetWidth(tab, width);
    }

    private void OnQuickModeSwitchPreferenceChanged()
    {
        bool hasSwitch = GameSettings.Instance.GetPreferenceQuickModeSwitch();
        m_modeSwitchToggleGroup.SetActive(hasSwitch);
        m_modeButtonText.SetActive(!hasSwitch);
        m_modeSign.SetActive(!hasSwitch);
    }

    public List<Vector3> GetPanelLayoutFor(int count)
    {
        // Entry 0 is for one button, so the 6 that home shows in play mode use entry 5. A count
        // out of range gives an empty list, on which PlaymodeChanged leaves the buttons where they
        // are.
        if (count >= 1 && count <= m_panelLayouts.Length)
            return [.. m_panelLayouts[count - 1].SceneObject.Children.Select(place => place.Transform.LocalPosition)];
        Log.Error($"I don't know how to layout for {count}");
        return [];
    }

    public void OnVideoCaptureStarted() => m_videoCaptureIcon.SetActive(true);
    public void OnVideoCaptureStopped() => m_videoCaptureIcon.SetActive(false);
    /// <summary>
    /// A failed capture takes the icon away just as a stopped one does.
    /// </summary>
    public void OnVideoCaptureError() => m_videoCaptureIcon.SetActive(false);
}
