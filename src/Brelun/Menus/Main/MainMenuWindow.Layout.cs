/*
 * Builds the main menu's controls and stores them in the fields that the rest of MainMenuWindow
 * works with. Template runs Layout on a window: first the row of tabs, then a column with the
 * panels of page buttons and the mode switch, and last the inner window with the pages. A page
 * button holds a function that reads its page's field on a press and hands the page to its panel.
 * Positions in the toggle groups and some button names matter beyond the layout, because the
 * window's handlers use the same numbers and names.
 */
using Platform.Text;

namespace Brelun.Menus;

public sealed partial class MainMenuWindow
{
    /// <summary>The most page buttons that a tab may ever show.</summary>
    private const int k_mostPageButtons = 8;

    internal static readonly Template Template = Ui.Window<MainMenuWindow>("Main menu", theme: 0, (window, ui) => window.Layout(ui));

    /// <summary>
    /// The callbacks of rows and columns must have run when their call returns: right after the
    /// first row m_videoCaptureIcon is used, which that row sets. m_body is made first because
    /// controls in both rows are tied to it with Follow.
    /// </summary>
    private void Layout(Ui ui)
    {
        ui.Frame(0.32f);
        // Wide pages are no higher than others, so that they hide no toy either.
        m_body = ui.Widens(0.37f, 0);
        ui.Row(() =>
        {
            ui.Column(UiStyle.k_widgetHeight, () => m_videoCaptureIcon = ui.Group("Recording", () => ui.Text(Icons.Recording).m_font = Fonts.Icons));
            ui.Spacer();
            UIToggleGroup tabs = ui.Tabs(0.071f, ("Home", HomeTabPressed), ("Scene", SceneTabPressed), ("Settings", SettingsTabPressed));
            // Indexes follow the order of the tabs above. A tab put in front of Home would shift
            // these three and the index 0 that OnStart marks.
            m_homeTabButton = tabs.m_togglesToPreregister[0];
            m_sceneTabButton = tabs.m_togglesToPreregister[1];
            m_settingsTabButton = tabs.m_togglesToPreregister[2];
            ui.Spacer();
            m_body.Follow(ui.CloseButton(HidePressed, "Hide").SceneObject, right: true);
        });
        // Hidden until OnStart asks the camera whether a capture is running.
        m_videoCaptureIcon.SetActive(false);
        ui.Row(() =>
        {
            ui.Column(0.086f, () =>
            {
                ui.Column(() => ui.Stack(() => AddPanels(ui)));
                ui.Spacer();
                // The switch and the sign with its text share one place;
                // OnQuickModeSwitchPreferenceChanged shows one or the other.
                ui.Column(() => ui.Stack(() =>
                {
                    // Play is index 0 and Create index 1; OnPlayModeToggleChanged and
                    // SetPlaymodeConfig count on that order.
                    m_modeSwitchToggleGroup = ui.Choice(OnPlayModeToggleChanged, "Play", "Create");
                    ui.Row(() =>
                    {
                        m_modeSign = ui.Icon(Icons.Tools, UiStyle.k_smallIcon);
                        m_modeButtonText = ui.Detail("Create");
                    });
                }));
                m_body.Follow(m_modeSwitchToggleGroup.SceneObject, down: true);
                m_body.Follow(m_modeSign.SceneObject, down: true);
                m_body.Follow(m_modeButtonText.SceneObject, down: true);
            });
            m_pagesCentralWindow = ui.InnerWindow<MainMenuCentralWindow>("Pages", () => AddPages(ui));
            // The inner window's ShowPage uses this without a null check, so it must be set before
            // the first page is shown.
            m_pagesCentralWindow.m_mainMenuWindow = this;
        });
    }

    private void AddPages(Ui ui)
    {
        m_welcomePage = ui.Page<MainMenuWelcomePage>("Welcome", TooltipID.MAIN_PANEL);
        m_newPage = ui.Page<MainMenuNewItemPage>("New");
        m_inventoryPage = ui.Page<MainMenuItemLoadPage>("Inventory");
        m_oldItemsPage = ui.Page<MainMenuOldItemsPage>("Build");
        m_browsePage = ui.Page<MainMenuBrowsePage>("Discover", isWide: true);
        m_importSelectPage = ui.Page<MainMenuImportSelectPage>("Import");
        m_importPage = ui.Page<MainMenuImportPage>("Web imports", isWide: true);
        m_featuredItemsPage = ui.Page<MainMenuFeaturedItemsPage>("Featured");
        m_scanPage = ui.Page<MainMenuScanQRPage>("Enter a code");
        m_welcomePage.m_mainMenuWindow = m_importSelectPage.m_mainMenuWindow =
            m_scanPage.m_mainMenuWindow = m_featuredItemsPage.m_mainMenuWindow = m_importPage.m_mainMenuWindow = this;
        m_modePage = ui.Page<MainMenuModePage>("Mode", TooltipID.MODE);
        m_multiplayerPage = ui.Page<MainMenuMultiplayerPage>("Multiplayer");
        m_tutorialPage = ui.Page<MainMenuTutorialPage>("Tutorials");
        m_clearScenePage = ui.Page<MainMenuClearScenePage>("Clear scene");
        m_saveScenePage = ui.Page<MainMenuSaveScenePage>("Save scene");
        m_publishScenePage = ui.Page<MainMenuPublishScenePage>("Publish scene");
        m_roomCenterPage = ui.Page<MainMenuRoomCenterPage>("Room centre", TooltipID.SCENE_CENTER);
        m_physicsPage = ui.Page<MainMenuPhysicsPage>("Physics");
        m_wallsPage = ui.Page<MainMenuWallsPage>("Walls");
        m_roomItemsPage = ui.Page<MainMenuRoomItemsPage>("Room items", TooltipID.SCENE);
        m_settingsPage = ui.Page<MainMenuSettingsPage>("Settings");
        m_workshopPage = ui.Page<MainMenuWorkshopPage>("Workshop");
        m_accountPage = ui.Page<MainMenuAccountPage>("Account");
        m_legalPage = ui.Page<MainMenuLegalPage>("Legal");
        m_quitPage = ui.Page<MainMenuQuitPage>("Quit");
        m_inventoryPage.m_mainMenuWindow = m_clearScenePage.m_mainMenuWindow = m_saveScenePage.m_mainMenuWindow = this;
    }

    /// <summary>
    /// Home has 8 buttons, as many as k_mostPageButtons, so a ninth needs that constant raised.
    /// Play mode hides New and Build, which leaves 6; Settings goes from 5 to 4.
    /// </summary>
    private void AddPanels(Ui ui)
    {
        m_homePanel = AddPanel(ui, "Home", add =>
        {
            add("New", Icons.New, () => m_newPage).m_visibleInPlaymode = false;
            add("Inventory", Icons.Inventory, () => m_inventoryPage);
            m_discoverButton = add("Discover", Icons.Discover, () => m_browsePage);
            add("Import", Icons.Import, () => m_importSelectPage);
            add("Mode", Icons.Mode, () => m_modePage);
            m_multiplayerButton = add("Multiplayer", Icons.Multiplayer, () => m_multiplayerPage);
            add("Tutorials", Icons.Tutorials, () => m_tutorialPage);
            add("Build", Icons.Tools, () => m_oldItemsPage).m_visibleInPlaymode = false;
        });
        m_scenePanel = AddPanel(ui, "Scene", add =>
        {
            add("Clear scene", Icons.Clear, () => m_clearScenePage);
            // SceneTabPressed finds this button by the name "Save scene", and SettingsTabPressed
            // finds "Settings" likewise, so a new caption must be changed there too.
            add("Save scene", Icons.Save, () => m_saveScenePage);
            add("Room centre", Icons.Centre, () => m_roomCenterPage);
            add("Publish", Icons.Publish, () => m_publishScenePage);
            add("Physics", Icons.Physics, () => m_physicsPage);
            add("Walls", Icons.Walls, () => m_wallsPage);
            add("Room items", Icons.List, () => m_roomItemsPage);
        });
        m_settingsPanel = AddPanel(ui, "Settings", add =>
        {
            add("Settings", Icons.Settings, () => m_settingsPage);
            m_accountButton = add("Account", Icons.Account, () => m_accountPage);
            add("Workshop", Icons.Tools, () => m_workshopPage).m_visibleInPlaymode = false;
            add("Legal", Icons.Legal, () => m_legalPage);
            add("Quit", Icons.Quit, () => m_quitPage);
        });
        // GetPanelLayoutFor takes entry count - 1, so 8 buttons use entry 7.
        m_panelLayouts = ui.ColumnPlaces(k_mostPageButtons);
    }

    /// <summary>
    /// Returns the button, so that the caller can limit its modes or keep it in a field.
    /// </summary>
    private delegate UIToggle3DMainMenu AddPageButton(string caption, string icon, Func<UIPage3D> page);

    /// <summary>Adds the page buttons of a tab. The pages are made later than these, so they ask for them when pressed.</summary>
    private MainMenuPanel AddPanel(Ui ui, string name, Action<AddPageButton> addButtons)
    {
        // Declared before it is made because the buttons' callbacks capture the variable. By the
        // time of a press it holds the finished panel.
        MainMenuPanel panel = null!;
        panel = ui.PageButtons<MainMenuPanel>(name, group => addButtons((caption, icon, page) =>
            ui.PageButton<UIToggle3DMainMenu>(group, caption, icon, () => panel.ShowPage(page()))));
        panel.m_pagesToggleGroup = panel.Get<UIToggleGroup>()!;
        panel.m_myWindow = this;
        return panel;
    }
}
