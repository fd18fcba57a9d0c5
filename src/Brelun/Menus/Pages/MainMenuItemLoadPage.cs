/*
 * Shows the saved items or the saved scenes, by tab, inside a round window. Opening the page,
 * pressing a tab and changes of the inventory or the master client all lead to ShowState, which
 * gives back the old inventory page and gets a new one from the controller of the chosen tab.
 * Scenes are closed to all but the master client; the others see a request panel instead. An
 * inventory without boxes is replaced by a hint with a tile or a picture.
 */
namespace Brelun.Menus;

/// <summary>What the user saved: things to place, and scenes to load.</summary>
public sealed class MainMenuItemLoadPage : UIPage3D, I_UIWindowObserver, I_UiLayout<MainMenuItemLoadPage>
{
    public enum PageShownState { NONE, ITEM, SCENE }

    /// <summary>Seconds after which a hidden page is given back: a window whose page goes may be about to show another one.</summary>
    private const float k_clearDelay = 0.001f;

    private const float k_tileHeight = 0.1f, k_pictureHeight = 0.118f;

    [Authored] public MainMenuWindow m_mainMenuWindow = null!;
    [Authored] public RoundWindow m_ourContentWindow = null!;
    [Authored] public UIToggleGroup m_tabToggleGroup = null!;
    [Authored] public SceneObject m_forbiddenToOperateContent = null!;
    [Authored] private UIRightEnd m_titleEnd = null!;
    [Authored] private SceneObject m_help = null!, m_emptyContent = null!;
    [Authored] private UIText3D m_emptyText = null!;
    [Authored] private UIPictureTile m_saveSceneTile = null!;
    [Authored] private UIShippedPicture m_picture = null!;

    private UIPage3D? m_currentInventoryPage;
    /// <summary>
    /// The chosen tab. It outlives closing, so the page opens again on the same tab; NONE lasts
    /// only until the first ShowState.
    /// </summary>
    private PageShownState m_currentPageState;
    /// <summary>
    /// The inventory that m_currentInventoryPage came from. It is kept apart from the tab because
    /// TabPressed changes the tab before ClearPage has given the old page back.
    /// </summary>
    private PageShownState m_currentLoadedPage;

    public static void Layout(MainMenuItemLoadPage page, Ui ui)
    {
        page.m_titleEnd = ui.TitleButtons(() =>
        {
            // The tabs stay under the mouse when it goes.
            page.m_help = ui.Help(TooltipID.COLLECTION).SceneObject;
            // The order counts: TabPressed reads index 1 as scenes.
            page.m_tabToggleGroup = ui.Choice(page.TabPressed, "Items", "Scenes");
        });
        ui.Stack(() =>
        {
            page.m_ourContentWindow = ui.RoundWindow("Boxes");
            page.m_emptyContent = ui.Group("Empty", () =>
            {
                page.m_emptyText = ui.Text("Things that you save wait here.", lines: 1);
                ui.Stack(() =>
                {
                    ui.Column(() =>
                    {
                        page.m_saveSceneTile = ui.PictureTile(k_tileHeight);
                        StageFigure.AddTo(page.m_saveSceneTile.m_case);
                        ui.Spacer();
                    });
                    ui.Column(() =>
                    {
                        page.m_picture = ui.Picture(k_pictureHeight, "photos/room.png");
                        ui.Spacer();
                    });
                });
            });
            page.m_forbiddenToOperateContent = RoomMasterPage.AddRequest(ui, "Only the room master can<br>load scenes.");
        });
    }

    protected override void OnCreated()
    {
        m_ourContentWindow.AddWindowObserver(this);
        m_saveSceneTile.Show("Save this scene", picture: null, m_mainMenuWindow.ShowSaveScenePage);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        ShowState();
    }

    protected override void OnDisabled() => ClearPage();

    [Notice]
    private void OnMasterClientChanged() => ShowAgain();

    [Notice]
    private void OnInventoryChanged() => ShowAgain();

    private void ShowAgain()
    {
        if (SceneObject.IsActiveInHierarchy)
            ShowState();
    }

    public void OnContentChanged()
    {
        // A page is still held here but the window shows none, so it was closed from within the
        // window and the menu's sub page should go too. The delay leaves time for another page to
        // appear.
        if (m_currentInventoryPage.IsAlive() && m_ourContentWindow.GetCurrentActivePage() is null)
            After(k_clearDelay, DelayedClearShownPage);
    }

    public void OnTitleChanged()
    {
        if (m_ourContentWindow.GetCurrentActivePage() is { } page)
            SetTitle(page.GetTitle());
    }

    private void TabPressed()
    {
        // Any index but 1, also none at all, means items.
        m_currentPageState = m_tabToggleGroup.GetActiveToggleIndex() == 1 ? PageShownState.SCENE : PageShownState.ITEM;
        ShowState();
    }

    private void ShowState()
    {
        // Has to come first: it needs m_currentLoadedPage to find the right controller, and that
        // is overwritten further down.
        ClearPage();
        if (m_currentPageState == PageShownState.NONE)
        {
            m_tabToggleGroup.SetToggleVisualByIndex(0);
            m_currentPageState = PageShownState.ITEM;
        }
        // Items are open to everyone; only loading scenes is kept for the master client.
        bool isForbidden = m_currentPageState == PageShownState.SCENE && !NetManager.Instance.IsMasterClient;
        m_forbiddenToOperateContent.SetActive(isForbidden);
        if (isForbidden)
        {
            ShowIfEmpty(false);
            // No inventory page is loaded in this case, so there is none to take a title from.
            SetTitle("Inventory");
            return;
        }
        m_currentLoadedPage = m_currentPageState;
        m_currentInventoryPage = Inventory(m_currentLoadedPage)!.GetLoadPage(m_ourContentWindow, null);
        m_ourContentWindow.ShowPage(m_currentInventoryPage);
        // Only the page for choosing a box can report that it is empty; any other page counts as
        // filled.
        ShowIfEmpty(m_currentInventoryPage.OrNull() is InventoryBoxSelectPage { IsEmpty: true });
    }

    private void ShowIfEmpty(bool isEmpty)
    {
        bool isOfScenes = m_currentPageState == PageShownState.SCENE;
        // First, or the scene would be scanned for a tile that nobody sees.
        bool canSave = isOfScenes && !GameSettings.Instance.GetPlayModeEnabled();
        m_saveSceneTile.SetActive(isEmpty && canSave);
        // It does not ask for isEmpty, since m_emptyContent around it is hidden when there are
        // boxes.
        m_picture.SceneObject.SetActive(!canSave);
        m_emptyContent.SetActive(isEmpty);
        m_emptyText.SetText(isOfScenes ? "Scenes that you save wait here." : "Things that you save wait here.");
        // Its title takes the place of the help.
        m_titleEnd.Show(m_help, !isEmpty);
    }

    private void ClearPage()
    {
        if (m_currentInventoryPage.OrNull() is not { } page)
            return;
        // Cleared before the page is destroyed: if the window then reports a change,
        // OnContentChanged finds no held page and does not close the menu's sub page.
        m_currentInventoryPage = null;
        // The inventory manager may already be gone, for instance at shutdown; then there is
        // nobody to give the page to.
        Inventory(m_currentLoadedPage)?.DestroyPage(page);
        m_currentLoadedPage = PageShownState.NONE;
    }

    private void DelayedClearShownPage() => m_mainMenuWindow.ClearShownPage();

    /// <summary>
    /// Every state but ITEM leads to the scenes. NONE does not get this far: ShowState replaces it,
    /// and ClearPage returns early when no page is held.
    /// </summary>
    private static InventorySaveLoadController? Inventory(PageShownState state) => InventoryManager.Instance.OrNull()?.GetInventoryController(
        state == PageShownState.ITEM ? InventoryManager.m_itemsIdKey : InventoryManager.m_scenesIdKey);
}
