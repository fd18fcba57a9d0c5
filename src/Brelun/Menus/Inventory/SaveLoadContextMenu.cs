/*
 * Shows a wheel of actions for one filled slot and passes each choice on to the page that owns the
 * menu, which carries it out. Configure ties the menu to a page and a slot, or releases it when
 * the page is null; without a living page the buttons' calls to it do nothing. Delete goes through
 * a confirmation popup first. The popup and the thumbnail are made when first needed and then
 * reused for later slots.
 */
namespace Brelun.Menus;

/// <summary>What can be done with a filled slot.</summary>
public sealed class SaveLoadContextMenu : UIWindow3D
{
    private static readonly Vector3 s_question = new(0, 0, -0.025f);
    private static readonly Vector3 s_thumbnail = new(0, 0.115f, 0);

    private InventoryBoxContentsPage? m_ownerPage;
    /// <summary>
    /// The box id from Configure; together with m_slotId it tells the page which slot to delete or
    /// share.
    /// </summary>
    private string m_bag = "";
    private string m_slotId = "";
    private ConfirmPopupMenu? m_confirmDeleteContextMenu;
    private VoxelPreviewController? m_previewIcon;

    public static readonly Template Template = Ui.Window<SaveLoadContextMenu>("Slot menu", theme: 2, (menu, ui) =>
        ui.Wheel(Icons.Close, "Close", menu.CenterPressed, () =>
        {
            ui.RingButton("Delete", Icons.Delete, menu.DeletePressed);
            if (UIManager.Instance.HasExportWindow)
                ui.RingButton("Share", Icons.Share, menu.SharePressed);
        }));

    /// <param name="ownerPage">Null when the menu goes back to its page.</param>
    /// <param name="contentName">The name that the slot's content was saved under.</param>
    public void Configure(InventoryBoxContentsPage? ownerPage, string boxId, string slotId, string contentName)
    {
        (m_ownerPage, m_bag, m_slotId) = (ownerPage, boxId, slotId);
        // Comes before the null check, so a question left open for the former slot is hidden on
        // release as well.
        CancelDelete();
        if (ownerPage is null)
            return;
        if (PersistenceManager.Instance.LoadPreviewFromDisk(contentName) is { } preview)
            Show(preview);
        else
            Log.Warning($"preview not found: {contentName}");
    }

    public void CenterPressed() => m_ownerPage.OrNull()?.ContextMenuCancelled();
    public void SharePressed() => m_ownerPage.OrNull()?.ShareContextButtonPressed(m_bag, m_slotId);

    /// <summary>Deletes what is in the slot. Asks first.</summary>
    public void DeletePressed()
    {
        // The callbacks read the box and slot only when pressed, so a popup made for one slot also
        // serves the next.
        if (!m_confirmDeleteContextMenu.IsAlive())
        {
            m_confirmDeleteContextMenu = World.Instantiate(UIManager.Instance.m_confirmPopupPrefab, SceneObject).Get<ConfirmPopupMenu>()!;
            m_confirmDeleteContextMenu.Transform.LocalPosition = s_question;
            m_confirmDeleteContextMenu.SetCallbacks(ConfirmDelete, CancelDelete);
            m_confirmDeleteContextMenu.m_question.SetText("Delete it?");
        }
        m_confirmDeleteContextMenu.SceneObject.SetActive(true);
    }

    public void ConfirmDelete() => m_ownerPage.OrNull()?.DeleteContextButtonPressed(m_bag, m_slotId);
    /// <summary>
    /// Only hides the popup, which DeletePressed shows again.
    /// </summary>
    public void CancelDelete() => m_confirmDeleteContextMenu.OrNull()?.SceneObject.SetActive(false);

    protected override void OnCreated()
    {
        base.OnCreated();
        SetTitle("Inventory Options");
    }

    protected override void OnDestroyed()
    {
        // The thumbnail is borrowed, so it goes back to the pool, unless the pool itself has
        // already gone.
        if (m_previewIcon is not null)
            PoolManager.Instance.OrNull()?.ReturnVoxelPreviewToPool(m_previewIcon);
    }

    private void Show(VoxelPreview preview)
    {
        if (!m_previewIcon.IsAlive())
        {
            m_previewIcon = PoolManager.Instance.BorrowVoxelPreview(SceneObject);
            m_previewIcon.Transform.SetLocalPose(s_thumbnail, Quaternion.Identity);
            m_previewIcon.Transform.LocalScale = new Vector3(0.25f);
            m_previewIcon.SceneObject.SetActive(true);
        }
        // A reused thumbnail still holds the former slot's preview, so that is cleared before the
        // new one loads.
        m_previewIcon.ClearPreview();
        m_previewIcon.LoadPreview(preview);
    }
}
