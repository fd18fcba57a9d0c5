namespace Brelun.VoxelEngine;

/// <summary>
/// One animation frame of a voxel model: its voxels, the edits that wait for them, and the chunks that show them.
/// </summary>
public partial class Frame : Component
{
    public enum FrameStatus { NotInitialized = 0, ProcessingChunks = 1, Ready = 2 }

    private bool m_beingEdited;

    /// <summary>There is something worth meshing.</summary>
    private bool m_hasData;

    public Volume ParentVolume { get; internal set; } = null!;

    /// <summary>Size in voxels.</summary>
    public VoxelGrid Size { get; private set; } = new(32, 32, 32);

    public FrameStatus Status { get; private set; }

    public bool AllChunksReady => Status == FrameStatus.Ready;

    public void SetAsInitialized() => m_hasData = true;

    protected override void OnFrame()
    {
        ServicePendingOperationsBatchList();
        if (Status == FrameStatus.ProcessingChunks)
            WatchMeshing();
        else if (HasMarkedChunks && m_operationsInProcess is null)
            UpdateChunks(immediate: false);
    }

    protected override void OnDestroyed()
    {
        ForgetDecoding();
        if (m_operationsInProcess is not null)
            JobSystemScheduler.Instance.OrNull()?.CancelJob(m_applyPendingOpsJobHandle);
        m_pendingOperationBatchesList.Clear();
        DestroyImageIfPresent();
        DestroyAllChunks();
    }
}
