namespace Brelun.Menus;

/// <summary>Makes the pages of one inventory, one at a time. Whoever asks for a page shows it in a window of their own.</summary>
public sealed class InventorySaveLoadController : Component
{
    private InventoryStorage m_storage = null!;
    private Template m_pagePrefab = null!;
    private Template m_boxPrefab = null!;
    private Template m_backButtonPrefab = null!;
    private InventoryBoxSelectPage? m_currentBoxSelectPage;

    public void ConfigureWith(string inventoryId, Template pagePrefab, Template boxPrefab, Template backButtonPrefab)
    {
        m_storage = new InventoryStorage(inventoryId);
        (m_pagePrefab, m_boxPrefab, m_backButtonPrefab) = (pagePrefab, boxPrefab, backButtonPrefab);
    }

    /// <param name="backAction">Gives the page a button that leads back.</param>
    public UIPage3D GetSavePage(UIWindow3D parentWindow, Action? backAction, Action saveCompleteAction, InventorySaveDataSource dataSource, BPNode triggeringBodyPart) =>
        MakePage(parentWindow, backAction, new InventorySaveRequest(dataSource, triggeringBodyPart, saveCompleteAction));

    public UIPage3D GetLoadPage(UIWindow3D parentWindow, Action? backAction) => MakePage(parentWindow, backAction, null);

    /// <summary>To be called when the page is hidden or replaced. Somebody else may have asked for another one since.</summary>
    public void DestroyPage(UIPage3D page)
    {
        if (page == m_currentBoxSelectPage)
            DestroyCurrentPage();
    }

    private void DestroyCurrentPage()
    {
        m_currentBoxSelectPage.OrNull()?.SceneObject.DestroyNow();
        m_currentBoxSelectPage = null;
    }

    private InventoryBoxSelectPage MakePage(UIWindow3D parentWindow, Action? backAction, InventorySaveRequest? save)
    {
        DestroyCurrentPage();
        SceneObject page = OptionsMenuGenerator.BuildUIElementFromPrefab(m_pagePrefab);
        page.SetParent(parentWindow.SceneObject, keepWorldPose: false);
        m_currentBoxSelectPage = page.Get<InventoryBoxSelectPage>()!;
        m_currentBoxSelectPage.ConfigureWith(m_storage, m_boxPrefab, m_backButtonPrefab, backAction, save);
        m_currentBoxSelectPage.SetParentWindow(parentWindow);
        return m_currentBoxSelectPage;
    }
}

/// <summary>A save that waits for its slot.</summary>
/// <param name="BodyPart">The one that asked for it.</param>
internal sealed record InventorySaveRequest(InventorySaveDataSource Source, BPNode BodyPart, Action? OnComplete);
