namespace Brelun.Menus;

/// <summary>Saves the scene into a slot of the user's choice.</summary>
public sealed class MainMenuSaveScenePage : UIPage3D, I_UIWindowObserver, I_UiLayout<MainMenuSaveScenePage>
{
    private const string k_title = "Save scene";

    [Authored] public MainMenuWindow m_mainMenuWindow = null!;
    [Authored] public RoundWindow m_saveContentWindow = null!;
    [Authored] public SceneObject m_confirmDialog = null!;

    private UIPage3D? m_currentInventoryPage;

    public static void Layout(MainMenuSaveScenePage page, Ui ui) => ui.Stack(() =>
    {
        page.m_confirmDialog = ui.Group("Question", () =>
        {
            ui.Text("Keeps everything that was placed.<br>Load it again from your inventory.", lines: 2);
            ui.MainButton("Save", Icons.Save, page.SavePressed);
        });
        page.m_saveContentWindow = ui.RoundWindow("Slots");
    });

    private static InventorySaveLoadController? Scenes => InventoryManager.Instance.OrNull()?.GetInventoryController(InventoryManager.m_scenesIdKey);

    protected override void OnCreated()
    {
        m_saveContentWindow.AddWindowObserver(this);
        m_saveContentWindow.SceneObject.SetActive(true);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        m_confirmDialog.SetActive(true);
        SetTitle(k_title);
    }

    protected override void OnDisabled() => ClearSavePage();

    public void OnContentChanged() { }

    public void OnTitleChanged()
    {
        if (m_saveContentWindow.GetCurrentActivePage() is { } page)
            SetTitle(page.GetTitle());
    }

    private void SavePressed()
    {
        if (GameManager.Instance.GetStage() is not { } stage)
            return;
        if (stage.GetItemCount() <= 0)
        {
            FloatingTextManager.Instance.Display("Can't save an empty Scene", Transform.Position);
            return;
        }
        m_confirmDialog.SetActive(false);
        ClearSavePage();
        var scene = new InventorySaveDataSource(stage.SceneObject.Get<Persistence>()!);
        m_currentInventoryPage = Scenes!.GetSavePage(m_saveContentWindow, null, OnSaveComplete, scene, BPNode.None);
        m_saveContentWindow.ShowPage(m_currentInventoryPage);
    }

    private void OnSaveComplete()
    {
        ClearSavePage();
        m_mainMenuWindow.ClearShownPage();
    }

    private void ClearSavePage()
    {
        if (m_currentInventoryPage.OrNull() is not { } page)
            return;
        m_currentInventoryPage = null;
        Scenes?.DestroyPage(page);
    }
}
