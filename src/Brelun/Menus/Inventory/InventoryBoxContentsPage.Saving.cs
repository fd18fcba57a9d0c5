/*
 * Writes a save request into a slot of the box. PrepareSaving keeps the request and begins a scan
 * for its thumbnail; SaveRequest then writes at once, or first asks through a popup if the slot
 * has a file. Save hands over to Write, whose outcome arrives in SaveEnded. Writing begins only
 * while m_save is set and m_beingWritten is null; success or leaving the page clears both, while a
 * failure keeps the request and scans again.
 */
using Brelun.Keeping;

namespace Brelun.Menus;

public sealed partial class InventoryBoxContentsPage : I_UIPopupMenuToggleResponder
{
    /// <summary>The way from a slot to the question about it, which stands before the thumbnail too.</summary>
    private static readonly Vector3 s_beforeButton = new(0, 0, -0.02f);

    private InventorySaveRequest? m_save;

    /// <summary>The save that is on its way to the disk: until it is there, nothing else is saved here.</summary>
    private InventorySaveRequest? m_beingWritten;
    private VoxelPreviewController? m_voxelPreviewGenerator;

    /// <summary>There is a picture to save. What can't be turned into voxels gets the thumbnail of its kind.</summary>
    private bool m_hasThumbnail;

    private UIPopupMenuToggleTrigger? m_confirmTrigger;
    private ConfirmPopupMenu? m_confirmPopup;
    /// <summary>
    /// The slot that the open question is about, empty when there is none.
    /// </summary>
    private string m_selectedSlot = "";

    /// <summary>Saves into a slot. Asks first when there is something in it.</summary>
    internal void SaveRequest(string slotId, InventoryButtonSaveLoad pressedButton)
    {
        if (m_save is { IsTooNew: true })
            return;
        if (!PersistenceManager.Instance.DataFileExists(m_storage.GetContentFilename(m_selectedBag, slotId)!))
        {
            Save(slotId);
            return;
        }
        // Kept before the popup is triggered, because YesCallback learns from it where to save.
        m_selectedSlot = slotId;
        m_confirmTrigger!.ButtonPopupTriggered(pressedButton);
    }

    void I_UIPopupMenuToggleResponder.PopupMenuTriggered(I_UIElementFocuseable? theTrigger)
    {
        if (theTrigger is not InventoryButtonSaveLoad button)
            return;
        // Made for the first question and used again for later ones; NoCallback only hides it.
        if (!m_confirmPopup.IsAlive())
        {
            SceneObject popup = World.Instantiate(UIManager.Instance.m_confirmPopupPrefab, SceneObject);
            m_confirmPopup = popup.Get<ConfirmPopupMenu>()!;
            m_confirmPopup.SetCallbacks(YesCallback, NoCallback);
            m_confirmPopup.m_question.SetText("Replace it?");
        }
        // The offset is added in the button's own space, so the popup stands before the button
        // however that is turned.
        Vector3 place = button.Transform.ToWorldPoint(button.GetCenterLocalPosition() + s_beforeButton);
        m_confirmPopup.Transform.SetPose(place, button.Transform.Rotation);
        m_confirmPopup.SceneObject.SetActive(true);
    }

    /// <summary>
    /// Dismissing the question counts as a no.
    /// </summary>
    void I_UIPopupMenuToggleResponder.PopupMenuDismissed(I_UIElementFocuseable? theTrigger) => NoCallback();

    private void YesCallback()
    {
        // Copied first, since NoCallback empties the field. A second yes then finds an empty id
        // and saves nothing.
        string slotId = m_selectedSlot;
        NoCallback();
        if (slotId.Length > 0)
            Save(slotId);
    }

    private void NoCallback()
    {
        m_selectedSlot = "";
        m_confirmPopup.OrNull()?.SceneObject.SetActive(false);
    }

    /// <summary>
    /// ConfigureWith calls this before it goes through the slots, which are registered with the
    /// trigger made here.
    /// </summary>
    private void PrepareSaving(InventorySaveRequest save)
    {
        m_save = save;
        m_confirmTrigger = SceneObject.Add<UIPopupMenuToggleTrigger>();
        m_confirmTrigger.ConfigureWith(this, UIPopupMenuToggleTrigger.TriggerType.NoTrigger, autoDismiss: true);
        MakeThumbnail(save);
    }

    /// <summary>Begins a thumbnail for the next try: each save takes the last one along.</summary>
    private void MakeThumbnail(InventorySaveRequest save)
    {
        // A source without a living object can't be scanned; it may bring finished data and a
        // preview instead, which Write takes as they are.
        if (save.Source.m_persistence.OrNull() is not { } persistence)
            return;
        m_voxelPreviewGenerator = m_voxelPreviewGenerator.OrNull() ?? PoolManager.Instance.BorrowVoxelPreview(SceneObject);
        m_hasThumbnail = m_voxelPreviewGenerator.Scan(persistence.SceneObject, serializeVolumeToo: true, null);
    }

    private void Save(string slotId)
    {
        // Further presses are ignored while a save is being written.
        if (m_beingWritten is not null)
            return;
        if (m_save is not { } save)
        {
            FloatingTextManager.Instance.Display("Error while saving");
            Log.Error("Can't save if i don't have data!");
            return;
        }
        // True only means that writing has begun; whether it succeeded is told to SaveEnded. If it
        // didn't begin, a new scan starts at once for the next try.
        if (Write(save.Source, m_storage.GetContentFilename(m_selectedBag, slotId)!, whyNot => SaveEnded(save, slotId, whyNot)))
            m_beingWritten = save;
        else
            MakeThumbnail(save);
    }

    /// <param name="whyNot">Null when it is written.</param>
    private void SaveEnded(InventorySaveRequest save, string slotId, string? whyNot)
    {
        // Shown even if the page was left. ForgetSave has cleared m_beingWritten in that case, so
        // the comparison below fails and the rest is skipped.
        FloatingTextManager.Instance.OrNull()?.Display(whyNot is null ? $"Saved to {m_selectedBag} - {slotId}" : $"Error while saving<br>{whyNot}");
        // The user may have left the page since.
        if (m_beingWritten != save)
            return;
        m_beingWritten = null;
        if (whyNot is null)
        {
            // Recorded before OnComplete runs, so that whoever is told can already read where the
            // content is. The page has let go of the request by then too.
            save.Source.SavedTo = (m_selectedBag, slotId, m_storage.GetContentFilename(m_selectedBag, slotId)!);
            ForgetSave();
            save.OnComplete?.Invoke();
        }
        else
        {
            MakeThumbnail(save);
        }
    }

    /// <summary>Begins to write. Tells the user when it can't.</summary>
    private bool Write(InventorySaveDataSource source, string name, Action<string?> onEnd)
    {
        bool hasBegun;
        // Needs both data and preview. With only one of them the source is treated as a living
        // object and saved from the scene.
        if (source is { m_dataSave: { } data, m_preview: { } preview })
        {
            hasBegun = PersistenceManager.Instance.SaveOnDisk(name, data, preview, onEnd);
        }
        else if (source.m_persistence.OrNull() is not { } persistence || !persistence.SceneObject.IsActiveInHierarchy)
        {
            Log.Error("Can't save because aPersistence is not valid");
            return false;
        }
        else if (FinishThumbnail(persistence.SceneObject) is not { } thumbnail)
        {
            FloatingTextManager.Instance.Display("Try again");
            return false;
        }
        else
        {
            // Combined delegates run in order, so what KeptScenes adds for a stage runs before
            // SaveEnded.
            if (persistence.Get<Stage>() is { } stage)
                onEnd = KeptScenes.FollowSave(stage, name) + onEnd;
            hasBegun = PersistenceManager.Instance.SaveToDisk(name, persistence.SceneObject, thumbnail, onEnd);
        }
        if (!hasBegun)
            FloatingTextManager.Instance.Display("Error while saving");
        return hasBegun;
    }

    /// <summary>
    /// Null only when a scan was begun and can't be finished, for which Write says to try again.
    /// Without a scan there is the picture of the kind, or else an empty preview.
    /// </summary>
    private VoxelPreview? FinishThumbnail(SceneObject thing)
    {
        if (!m_hasThumbnail)
            return ShippedPreviews.OfKind(thing) ?? new VoxelPreview();
        // The scan may still be running when a slot is pressed, so the rest of it is forced here.
        if (!m_voxelPreviewGenerator!.ScanIsReady())
            m_voxelPreviewGenerator.ForceCompleteScan();
        return m_voxelPreviewGenerator.ScanIsReady() ? m_voxelPreviewGenerator.GetSerializedPreview() : null;
    }

    /// <summary>
    /// Doesn't stop a write that is under way: its end is only no longer acted on, apart from the
    /// message.
    /// </summary>
    private void ForgetSave() => m_save = m_beingWritten = null;

    private void ReturnThumbnail()
    {
        // A preview that was destroyed already is not given back, only forgotten.
        if (m_voxelPreviewGenerator.IsAlive())
            PoolManager.Instance.OrNull()?.ReturnVoxelPreviewToPool(m_voxelPreviewGenerator);
        m_voxelPreviewGenerator = null;
    }
}
