/*
 * Asks whether to save, hands the choice of a slot to a page made by the inventory controller for
 * scenes, and then reports where the scene went. Either button hides the question and opens a
 * fresh save page in the slots window. When saving is complete, OnSaveComplete removes that page
 * and brings the question back with new words. Enabling the page starts over with the question,
 * and disabling it destroys a save page that is still open.
 */
using System.Globalization;
using Brelun.VoxelEditor;

namespace Brelun.Menus;

/// <summary>Saves the scene into a slot of the user's choice, and says where it is.</summary>
public sealed class MainMenuSaveScenePage : UIPage3D, I_UIWindowObserver, I_UiLayout<MainMenuSaveScenePage>
{
    [Authored] public MainMenuWindow m_mainMenuWindow = null!;
    [Authored] public RoundWindow m_saveContentWindow = null!;
    [Authored] public SceneObject m_confirmDialog = null!;
    [Authored] private UIText3D m_words = null!, m_details = null!;
    [Authored] private UIButton3D m_saveButton = null!, m_againButton = null!;

    private UIPage3D? m_currentInventoryPage;
    /// <summary>
    /// Outlives SavePressed because OnSaveComplete reads from it where the scene was saved.
    /// </summary>
    private InventorySaveDataSource? m_scene;

    public static void Layout(MainMenuSaveScenePage page, Ui ui) => ui.Stack(() =>
    {
        page.m_confirmDialog = ui.Group("Question", () =>
        {
            StageFigure.Add(ui);
            page.m_words = ui.Text("Keeps everything that was placed.", lines: 1);
            page.m_details = ui.Detail("Load it again from your inventory.", lines: 1);
            ui.Stack(() =>
            {
                page.m_saveButton = ui.MainButton("Save", Icons.Save, page.SavePressed);
                page.m_againButton = ui.MainButton("Save once more", Icons.Save, page.SavePressed);
            }, growsHigh: false);
        });
        page.m_saveContentWindow = ui.RoundWindow("Slots");
    });

    private static InventorySaveLoadController? Scenes => InventoryManager.Instance.OrNull()?.GetInventoryController(InventoryManager.m_scenesIdKey);

    protected override void OnCreated()
    {
        // From here on the slots window reports its changes of title, which OnTitleChanged copies
        // to this page.
        m_saveContentWindow.AddWindowObserver(this);
        m_saveContentWindow.SceneObject.SetActive(true);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Show("Save scene", "Keeps everything that was placed.", "Load it again from your inventory.", isSaved: false);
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
        // Checked before the question is hidden, so a refusal leaves the page as it was.
        if (stage.GetItemCount() <= 0)
        {
            FloatingTextManager.Instance.Display("Can't save an empty Scene", Transform.Position);
            return;
        }
        m_confirmDialog.SetActive(false);
        // Only one save page is remembered, so an earlier one must go before the field is
        // overwritten, or nothing here could destroy it.
        ClearSavePage();
        m_scene = new InventorySaveDataSource(stage.SceneObject.Get<Persistence>()!);
        m_currentInventoryPage = Scenes!.GetSavePage(m_saveContentWindow, null, OnSaveComplete, m_scene, BPNode.None);
        m_saveContentWindow.ShowPage(m_currentInventoryPage);
    }

    private void OnSaveComplete()
    {
        ClearSavePage();
        if (m_scene?.SavedTo is not { } place)
            return;
        // In a time format the colon stands for the separator of the culture. The invariant one
        // keeps 14:05 from becoming 14.05 in some languages.
        string time = DateTime.Now.ToString("HH:mm", CultureInfo.InvariantCulture);
        Show("Saved", $"Saved to {place.BoxId} - {place.SlotId}, today at {time}.", "You find it in Home, Inventory, Scenes.", isSaved: true);
    }

    /// <summary>
    /// Both buttons call SavePressed and differ in their words only, so exactly one of them is
    /// switched on.
    /// </summary>
    private void Show(string title, string words, string details, bool isSaved)
    {
        m_confirmDialog.SetActive(true);
        SetTitle(title);
        m_words.SetText(words);
        m_details.SetText(details);
        m_saveButton.SetActive(!isSaved);
        m_againButton.SetActive(isSaved);
    }

    private void ClearSavePage()
    {
        if (m_currentInventoryPage.OrNull() is not { } page)
            return;
        // Emptied before the page is destroyed, so that a further call, such as OnDisabled after a
        // finished save, finds nothing to do.
        m_currentInventoryPage = null;
        Scenes?.DestroyPage(page);
    }
}
