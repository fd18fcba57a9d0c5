/*
 * Shows the pages for saving and loading kept brushes inside the edit window. SavePressed and
 * LoadPressed clear the page before, get a new one from the inventory controller and hand it to
 * Show. Going back, or disabling the plate, runs ClearCurrentPage, which destroys the page and
 * drops a prepared save. Page titles are passed on to the edit window, whose own title returns
 * when the plate is disabled.
 */
using Brelun.Menus;

namespace Brelun.VoxelEditor;

/// <summary>Brushes that are kept: boxes and slots on the plate of the edit window.</summary>
public sealed class VoxelEditorBrushInventoryPage : Component, I_UIWindowObserver
{
    [Authored] private VoxelEditWindow m_editWindow = null!;
    [Authored] private RoundWindow m_contentWindow = null!;

    private UIPage3D? m_currentPage;
    /// <summary>
    /// Remembered from PrepareForSave on, so that ClearCurrentPage can undo the preparation; null
    /// while loading.
    /// </summary>
    private VoxelBrushController? m_brushBeingSaved;

    private static InventorySaveLoadController Brushes => InventoryManager.Instance.GetInventoryController(InventoryManager.m_brushesIdKey)!;

    internal static VoxelEditorBrushInventoryPage Add(Ui ui, VoxelEditWindow window)
    {
        RoundWindow boxes = null!;
        SceneObject plate = ui.Plate("Kept brushes", () => boxes = ui.RoundWindow("Boxes"));
        // The boxes are assigned in the callback given to Plate, so this relies on Plate having
        // run it before it returned.
        return plate.Add<VoxelEditorBrushInventoryPage>(page => (page.m_editWindow, page.m_contentWindow) = (window, boxes));
    }

    public void SavePressed(VoxelBrushController? brush)
    {
        // Must come before the new brush is stored, or its own preparation would be dropped at
        // once. With a null brush the former page is gone all the same.
        ClearCurrentPage();
        if (brush is null)
        {
            Log.Error("can't save a null brush");
            return;
        }
        m_brushBeingSaved = brush;
        brush.PrepareForSave();
        Show(Brushes.GetSavePage(m_contentWindow, OnBackButtonPressed, PerformBack, new InventorySaveDataSource(brush.Get<Persistence>()!), BPNode.None));
    }

    public void LoadPressed()
    {
        ClearCurrentPage();
        Show(Brushes.GetLoadPage(m_contentWindow, OnBackButtonPressed));
    }

    public void ClearCurrentPage()
    {
        if (m_currentPage.OrNull() is not { } page)
            return;
        // Forgotten before it is destroyed, so a second call that arrives meanwhile finds nothing
        // to do.
        m_currentPage = null;
        Brushes.DestroyPage(page);
        m_brushBeingSaved.OrNull()?.DropPreparedSave();
        m_brushBeingSaved = null;
    }

    public void OnContentChanged() { }

    public void OnTitleChanged()
    {
        // "Small<br>animals" becomes "Brush: small animals". A missing or empty title leaves the
        // window's title alone, which also keeps title[0] within range.
        if (m_contentWindow.GetCurrentActivePage()?.GetTitle() is { Length: > 0 } title)
            m_editWindow.SetWindowTitleText($"Brush: {char.ToLowerInvariant(title[0])}{title[1..]}".Replace("<br>", " "));
    }

    protected override void OnCreated() => m_contentWindow.AddWindowObserver(this);

    protected override void OnDisabled()
    {
        ClearCurrentPage();
        m_editWindow.ResetWindowTitleText();
    }

    private void Show(UIPage3D page)
    {
        m_currentPage = page;
        m_contentWindow.ShowPage(page);
    }

    /// <summary>A little later: the pressed button goes with the page.</summary>
    private void OnBackButtonPressed() => After(0.001f, PerformBack);

    private void PerformBack()
    {
        // The page goes first; only then does the window hear that the inventory is done.
        ClearCurrentPage();
        m_editWindow.HandleBrushInventoryPanelDone();
    }
}
