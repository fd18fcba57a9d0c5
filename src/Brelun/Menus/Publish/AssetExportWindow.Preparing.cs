/*
 * Collects the two things a publication needs, a saved form of the object and a voxel preview,
 * either from a live object or from an inventory slot. Both entries go through Begin, which clears
 * the last export and opens the form, so the user can type while the preview is scanned or the
 * files load. Results arrive in UsePreview and m_datasaveToPublish, and FinishPreparation tells
 * whether both are there. CleanupBeforeHide drops everything and gives the borrowed preview back
 * to the pool.
 */
using Brelun.Content.Cloud;

namespace Brelun.Menus;

/// <summary>Gathers what is to be published: the saved thing, and a small model of it.</summary>
public sealed partial class AssetExportWindow : I_PersistenceAsyncCallback
{
    /// <summary>
    /// Borrowed from the pool, both to scan a live object and to show the preview in the case.
    /// CleanupBeforeHide must return it.
    /// </summary>
    private VoxelPreviewController? m_voxelPreview;
    private VoxelPreview? m_previewToPublish;
    private DataSave? m_datasaveToPublish;

    /// <summary>The preview is still being made.</summary>
    private bool m_isScanning;

    /// <summary>
    /// Passed along with each load, so that PersistenceLoadOperationComplete can tell the two
    /// answers apart.
    /// </summary>
    private enum LoadedPart { Preview, Data }

    public void ExportLiveObject(SceneObject? liveObject)
    {
        if (!Begin())
            return;
        if (!liveObject.IsAlive())
        {
            DisplayError("invalid object");
            return;
        }
        // An object without an author gets the current one before BuildDataSave runs, as the save
        // is built from the object as it is then. A missing author is only logged and does not
        // stop the export.
        if (liveObject.Get<NetworkObject>() is { } thing && thing.GetLatestAuthor() is null)
        {
            if (ObjectAuthor.MakeCurrentAuthor() is { } author)
                thing.AddAuthor(author);
            else
                Log.Error("there is no author to add");
        }
        if (!PersistenceManager.Instance.BuildDataSave(liveObject, out DataSave save))
        {
            DisplayError("Couldn't persist object");
            return;
        }
        m_datasaveToPublish = save;
        m_voxelPreview = PoolManager.Instance.BorrowVoxelPreview(SceneObject);
        // The scan ends later in ModelScanComplete. When it cannot begin, a shipped preview is
        // used, or an empty one if there is none for this kind.
        m_isScanning = m_voxelPreview.Scan(liveObject, serializeVolumeToo: true, ModelScanComplete);
        if (!m_isScanning)
            UsePreview(ShippedPreviews.OfKind(liveObject) ?? new VoxelPreview());
    }

    public void ExportFromSave(InventoryStorage storage, string bagId, string slotId)
    {
        if (!Begin())
            return;
        string name = storage.GetContentFilename(bagId, slotId) ?? "";
        PersistenceManager persistence = PersistenceManager.Instance;
        if (name.Length == 0 || !persistence.DataFileExists(name))
        {
            DisplayError("That save file no longer exists");
            return;
        }
        if (persistence.PreviewFileExists(name))
            persistence.LoadPreviewFromDiskAsync(name, this, LoadedPart.Preview);
        else
            UsePreview(ShippedPreviews.FindMissingSign() ?? new VoxelPreview());
        persistence.LoadDataFromDiskAsync(name, this, LoadedPart.Data);
    }

    public void PersistenceLoadOperationComplete(object? result, string filename, object? yourParameters)
    {
        // Only the form waits for loads. If the data proved corrupt, for example, the state is
        // ERROR, and a preview that comes afterwards must not change the window.
        if (m_currentState != ExportState.INPUT_FORM)
            Log.Warning($"{filename} came too late");
        else if (yourParameters is LoadedPart.Data)
        {
            m_datasaveToPublish = result as DataSave;
            if (m_datasaveToPublish is null)
                DisplayError("Corrupt datasave");
        }
        else if (result is not VoxelPreview preview)
            DisplayError("Corrupt preview");
        else if (preview.versionNumber == 1)
            DisplayError("Outdated data save<br>overwrite the file and try again");
        else
            UsePreview(preview);
    }

    /// <summary>Begins to gather the thing. False when nobody is logged in.</summary>
    private bool Begin()
    {
        // Clears the previous export first, so that its preview, data or late answers cannot mix
        // with the new one. The typed texts are emptied here and not in ShowForm, which is also
        // the way back after a stop or a failure.
        CleanupBeforeHide();
        m_titleInput.SetTextString("");
        m_descriptionInput.SetTextString("");
        if (!CloudManager.Instance.IsAuthenticated())
        {
            ShowLoginRequired();
            return false;
        }
        // Sets the state to INPUT_FORM, which the load answers need in order to be accepted.
        ShowForm();
        UIManager.Instance.AwaitedField = m_titleInput;
        CloudManager.Instance.PingServer();
        return true;
    }

    private void ModelScanComplete()
    {
        m_isScanning = false;
        if (m_voxelPreview.OrNull()?.GetSerializedPreview() is not { } preview)
        {
            DisplayError("couldn't serialize model preview");
            return;
        }
        UsePreview(preview);
    }

    private void UsePreview(VoxelPreview preview)
    {
        // Set before ShowKind and WholeOf, as IsScene reads the object type from it.
        m_previewToPublish = preview;
        // A live object's scanner is used again for display; a saved slot has borrowed none yet.
        m_voxelPreview = m_voxelPreview.OrNull() ?? PoolManager.Instance.BorrowVoxelPreview(SceneObject);
        m_voxelPreview.LoadPreview(preview);
        m_case.Show(m_voxelPreview, WholeOf(preview));
        ShowKind();
    }

    private string WholeOf(VoxelPreview preview) => IsScene ? preview.description : "";

    private void ShowKind()
    {
        m_case.SetIsScene(IsScene);
        // The preview decides between "Publish Scene" and "Publish Model", but may only retitle
        // the form, not an error.
        if (m_currentState == ExportState.INPUT_FORM)
            m_titleText.SetText(FormTitle);
    }

    /// <summary>Ends the gathering. False when something is missing that is still to come.</summary>
    private bool FinishPreparation()
    {
        // "Publish" may be pressed during the scan, which is then completed at once. Saved files
        // are not waited for: while one is missing this returns false and the user is asked to try
        // again.
        if (m_isScanning)
        {
            m_voxelPreview!.ForceCompleteScan();
            ModelScanComplete();
        }
        return m_previewToPublish is not null && m_datasaveToPublish is not null;
    }

    private void CleanupBeforeHide()
    {
        StopPublication();
        // Loads still running must not report to a closed window or into the next export.
        PersistenceManager.Instance.OrNull()?.ForgetCallback(this);
        if (m_voxelPreview.IsHeld())
        {
            // The case lets go of the preview before the pool gets it back and may lend it to
            // another.
            m_case.Clear();
            PoolManager.Instance.OrNull()?.ReturnVoxelPreviewToPool(m_voxelPreview);
        }
        (m_voxelPreview, m_previewToPublish, m_datasaveToPublish, m_isScanning) = (null, null, null, false);
        m_currentState = ExportState.CLOSED;
    }
}
