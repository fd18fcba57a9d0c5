namespace Brelun.Menus;

/// <summary>
/// Makes the pages of one inventory: one to save and one to load at a time. Whoever asks for a page shows it in a window of
/// their own.
/// </summary>
public sealed class InventorySaveLoadController : Component
{
    private InventoryStorage m_storage = null!;
    private Template m_pagePrefab = null!;
    private Template m_boxPrefab = null!;
    private Template m_backButtonPrefab = null!;
    private InventoryBoxSelectPage? m_loadPage;
    private InventoryBoxSelectPage? m_savePage;

    public void ConfigureWith(string inventoryId, Template pagePrefab, Template boxPrefab, Template backButtonPrefab)
    {
        m_storage = new InventoryStorage(inventoryId);
        (m_pagePrefab, m_boxPrefab, m_backButtonPrefab) = (pagePrefab, boxPrefab, backButtonPrefab);
    }

    /// <param name="backAction">Gives the page a button that leads back.</param>
    public UIPage3D GetSavePage(UIWindow3D parentWindow, Action? backAction, Action saveCompleteAction, InventorySaveDataSource dataSource, BPNode triggeringBodyPart) =>
        MakePage(parentWindow, backAction, new InventorySaveRequest(dataSource, triggeringBodyPart, () =>
        {
            saveCompleteAction();
            World.NotifyAll("OnInventoryChanged");
        }));

    public UIPage3D GetLoadPage(UIWindow3D parentWindow, Action? backAction) => MakePage(parentWindow, backAction, null);

    /// <summary>To be called when the page is hidden or replaced.</summary>
    public void DestroyPage(UIPage3D? page) => page.OrNull()?.SceneObject.DestroyNow();

    private InventoryBoxSelectPage MakePage(UIWindow3D parentWindow, Action? backAction, InventorySaveRequest? save)
    {
        ref InventoryBoxSelectPage? current = ref (save is null ? ref m_loadPage : ref m_savePage);
        DestroyPage(current);
        SceneObject page = OptionsMenuGenerator.BuildUIElementFromPrefab(m_pagePrefab);
        page.SetParent(parentWindow.SceneObject, keepWorldPose: false);
        current = page.Get<InventoryBoxSelectPage>()!;
        current.ConfigureWith(m_storage, m_boxPrefab, m_backButtonPrefab, backAction, save);
        current.SetParentWindow(parentWindow);
        return current;
    }
}

/// <summary>A save that waits for its slot.</summary>
/// <param name="BodyPart">The one that asked for it.</param>
internal sealed record InventorySaveRequest(InventorySaveDataSource Source, BPNode BodyPart, Action? OnComplete)
{
    private readonly double m_begun = World.Current.Clock.Time;

    /// <summary>The page has just come, perhaps below a mouse that still clicks.</summary>
    internal bool IsTooNew => World.Current.Clock.Time - m_begun < WaysOut.k_doubleClick;
}
