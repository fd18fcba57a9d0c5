/*
 * Makes, fills and finishes the voxel model that a scan writes into. BeginScan spawns it when
 * there is no living one and otherwise fills the same one again; the scanner gets this service as
 * its callback and reports through ProgressUpdate and ScanComplete. FinishEditingVoxelVolume ends
 * the editing, or despawns the model if it stayed empty. It must run before ClearScanSourceObject,
 * because the author is read from the object that was scanned.
 */
using Brelun.Content;
using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

/// <summary>The new model. Others see it whole, once the service is left.</summary>
public sealed partial class ModelScanningService
{
    private const int k_unlit = 2;

    private VoxelVolumeController? m_voxelVolumeTarget;

    /// <summary>
    /// Null while no living model exists, which lets getters fall back to the defaults kept for the
    /// next one.
    /// </summary>
    private VoxelVolume? Target => m_voxelVolumeTarget.OrNull()?.GetVoxelVolume();

    public void BeginScan(int voxelBudget, bool subSample, bool scanInside, Colour fillColor)
    {
        if (m_objectBeingScanned.OrNull() is not { } source || m_meshScanner.IsScanning())
            return;
        // A living model from an earlier scan is reused. Spawning happens here and not on
        // connecting, so leaving without a scan creates nothing.
        if (!m_voxelVolumeTarget.IsAlive() && !SpawnScanTargetVoxel(source))
            return;
        GetTargetModelDimensions(out float longest);
        // A reused model may have been resized since the last scan, so it returns to scale 1
        // before it is filled.
        m_voxelVolumeTarget!.Get<Interactible>()!.LocalScaleTo(1);
        m_editPanel.SetScanMenuEnabled(false);
        m_meshScanner.Scan(source, voxelBudget, useSingleChunk: false, longest, scanInside, fillColor, subSample, Target!, progessiveModelUpdate: true, this);
        m_voxelVolumeTarget!.Get<Interactible>()!.GetBeacon()?.RecalculateBounds();
    }

    public void CancelScanRequest()
    {
        if (!m_meshScanner.IsScanning())
            return;
        m_meshScanner.CancelScan();
        // Called directly so that the menu is enabled and the bounds are recalculated at once
        // after cancelling.
        ScanComplete();
    }

    public void ScanComplete()
    {
        m_editPanel.SetScanMenuEnabled(true);
        if (m_meshScanner.HasFailed)
            FloatingTextManager.Instance.Display("A part of it can't be<br>made of cubes");
        m_voxelVolumeTarget.OrNull()?.Get<Interactible>()!.GetBeacon()?.RecalculateBounds();
    }

    public void ProgressUpdate(float progress) => m_editPanel.UpdateScanProgess(progress);

    public void ReadyStateChanged(bool isReady)
    {
        // Counts taken in the middle of a scan would describe a half-filled model, so they wait
        // until the scanner is idle.
        if (isReady && m_voxelVolumeTarget.OrNull() is { } model && !m_meshScanner.IsScanning())
            m_editPanel.SetVoxelStats(model.GetTriangleCount(), model.GetMemoryUse());
    }

    /// <summary>Makes the new model beside the thing; false when there is none.</summary>
    private bool SpawnScanTargetVoxel(SceneObject source)
    {
        Pose place = FindPlaceBeside(source.Transform);
        SceneObject? made = ItemManager.Instance.Spawn(m_emptyVoxelItemId, ItemType.Internal,
            GameUtils.WorldToStagePoint(place.Position), GameUtils.WorldToStageRotation(place.Rotation), GameManager.Instance.GetStage()!.GetNetworkViewId());
        // Covers both a failed spawn and an item without a voxel controller; in the second case
        // the useless item is despawned again.
        if (made?.Get<VoxelVolumeController>() is not { } model)
        {
            Log.Error($"Couldn't spawn empty voxel volume. id: {m_emptyVoxelItemId}");
            made?.Get<Interactible>()?.DespawnRequest();
            return false;
        }
        m_voxelVolumeTarget = model;
        made.Name = "Scanned Volume";
        // Restrictions on the source, its children included, carry over to the model made from it.
        if (source.Get<NetworkObject>() is { } original)
            model.SetIsRestricted(original.GetIsRestrictedWithChildren());
        else
            Log.Error("no NetworkObject on scanned object?");
        model.AddReadyStateObserver(this);
        VoxelVolume volume = model.GetVoxelVolume();
        // Nothing has been meshed yet, so the look is only stored; the frame and its chunks follow
        // below.
        volume.ChangeMeshingMode(m_defaultMeshingMode, applyNow: false);
        volume.ChangeSelfShadingIntensity(m_objectIs2D ? 0 : m_defaultSelfShading, applyNow: false);
        if (m_objectIs2D)
            model.ChangeMaterial(k_unlit);
        volume.AddFrame(0);
        volume.CreateChunks(onlyAllocate: true);
        volume.MarkAsInitialized();
        model.StartedEditing();
        // Runs a little later, by which time the model may be gone; LetHandsTake ignores the null
        // beacon that results. DisconnectFromService cancels pending calls first.
        After(0.01f, AddVoxelVolumeToInteractibleBeacons);
        return true;
    }

    private void AddVoxelVolumeToInteractibleBeacons() => LetHandsTake(m_voxelVolumeTarget.OrNull()?.Get<Interactible>()?.GetBeacon());

    private void FinishEditingVoxelVolume()
    {
        if (m_voxelVolumeTarget.OrNull() is not { } model)
            return;
        // Forgotten before anything else, so both ways out below leave the service without a
        // target and a later scan spawns a new one.
        m_voxelVolumeTarget = null;
        model.RemoveReadyStateObserver(this);
        VoxelVolume volume = model.GetVoxelVolume();
        // Nobody would ever find an empty one again.
        if (!volume.GetCurrentFrame().HasVoxels())
        {
            model.Get<Interactible>()!.DespawnRequest();
            return;
        }
        volume.ChangeCollisionMode(m_editPanel.GetCollisionMode(), evaluateImmediately: true);
        volume.MarkCurrentFrameAsDirty();
        model.SetIs2DVoxel(m_objectIs2D);
        model.FinishedEditing();
        AddSourceAuthor(model);
    }

    private void AddSourceAuthor(VoxelVolumeController model)
    {
        // Only sources that came from Sketchfab carry an author to credit; others return without
        // an error.
        if (m_objectBeingScanned.OrNull()?.Get<SketchfabNetworkObject>() is not { } original)
            return;
        if (original.GetModelKey() is { Length: > 0 } id)
            model.AddAuthor(new ObjectAuthor(ObjectAuthor.Source_Type.SKETCHFAB, id));
        else
            Log.Error("didn't have a sketchfab author");
    }
}
