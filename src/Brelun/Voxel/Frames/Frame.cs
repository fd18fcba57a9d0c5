namespace Brelun.VoxelEngine;

/// <summary>
/// One animation frame of a voxel model: its voxels, the edits that wait for them, and the chunks that show them.
/// </summary>
public partial class Frame : Component
{
    public enum FrameStatus { NotInitialized = 0, ProcessingChunks = 1, Ready = 2 }

    private bool m_beingEdited;

    /// <summary>Whether there is something worth meshing.</summary>
    private bool m_hasData;

    public Volume ParentVolume { get; internal set; } = null!;

    /// <summary>Size in voxels.</summary>
    public VoxelGrid Size { get; private set; } = new(32, 32, 32);

    public FrameStatus Status { get; private set; }

    public bool AllChunksReady => Status == FrameStatus.Ready;

    /// <summary>Whether nothing of it is yet to come to those who look at the model.</summary>
    internal bool IsSettled => AllChunksReady || m_isAsleep;

    public void SetAsInitialized() => m_hasData = true;

    protected override void OnFrame()
    {
        if (m_isAsleep)
            WakeUp();
        ServicePendingOperationsBatchList();
        if (Status == FrameStatus.ProcessingChunks)
            WatchMeshing();
        else if (HasMarkedChunks && m_operationsInProcess is null)
            UpdateChunks(immediate: false);
    }

    protected override void OnDestroyed()
    {
        ForgetDecoding();
        // The job may have ended after the frame was given up: then nobody was told.
        if (JobSystemScheduler.Instance.OrNull() is { } jobs && jobs.HasRegisteredJob(m_applyPendingOpsJobHandle))
            jobs.CancelJob(m_applyPendingOpsJobHandle);
        m_pendingOperationBatchesList.Clear();
        DestroyImageIfPresent();
        DestroyAllChunks();
    }
}
