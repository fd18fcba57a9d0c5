namespace Brelun.VoxelEngine;

/// <summary>Queued edits: one queue at a time runs on a worker, then exactly the chunks it touched are meshed.</summary>
public partial class Frame
{
    private readonly List<VoxelPendingOperationQueue> m_pendingOperationBatchesList = [];
    private VoxelPendingOperationQueue? m_operationsInProcess;
    private DirtyChunks? m_chunksTouched;
    private JobHandle m_applyPendingOpsJobHandle;
    private bool m_lastOperationsDidOperate;
    private AdjustStroke? m_adjusting;

    [Agreed]
    public bool AreOperationsInProcess => m_operationsInProcess is not null;
    public bool IsVoxelDataReadyToRead => m_operationsInProcess is null;
    public bool AllChunksReadyAndNoOperationsInProcess => AllChunksReady && m_operationsInProcess is null;

    private bool HasOperationsLeft => m_operationsInProcess is not null || m_pendingOperationBatchesList.Count > 0;

    /// <summary>Whether the last finished queue changed anything; answered once.</summary>
    public bool GetLastOperationsDidOperate()
    {
        bool didOperate = m_lastOperationsDidOperate;
        m_lastOperationsDidOperate = false;
        return didOperate;
    }

    public VoxelPendingOperationQueue GetNewPendingOperationsQueue(int initialSize) => new(initialSize);

    /// <summary>The frame owns the queue from now on.</summary>
    public void ApplyPendingOperationQueue(VoxelPendingOperationQueue queue)
    {
        if (Status == FrameStatus.NotInitialized)
            Status = FrameStatus.Ready;
        m_hasData = true;
        m_pendingOperationBatchesList.Add(queue);
        ServicePendingOperationsBatchList();
    }

    /// <summary>Applies one queue of edits at a time, and none while other voxels are being read in.</summary>
    private void ServicePendingOperationsBatchList()
    {
        if (m_operationsInProcess is null && m_decompressFramesTask is null && StartNextQueue() is { } job)
            m_applyPendingOpsJobHandle = JobSystemScheduler.Instance.ScheduleJob(job, OnPendingOperationsServiced);
    }

    public void CompleteCurrentOperationsInProcess()
    {
        if (!FinishCurrentOperations())
            return;
        if (AllChunksReady)
            UpdateChunks(immediate: false);
    }

    /// <summary>Applies the edits that are under way but leaves the meshes for later; false when there was nothing to finish.</summary>
    private bool FinishCurrentOperations()
    {
        if (m_operationsInProcess is null)
            return false;
        JobSystemScheduler.Instance.ForceCompleteJob(m_applyPendingOpsJobHandle);
        TakeServicedQueue();
        return true;
    }

    /// <summary>What is being applied is finished, what waits is dropped.</summary>
    public void DiscardAllPendingOperations()
    {
        CompleteCurrentOperationsInProcess();
        m_pendingOperationBatchesList.Clear();
    }

    /// <summary>Applies every edit and meshes every chunk before it returns.</summary>
    public void ForceComplete()
    {
        ApplyAllPendingOperations();
        ForceCompleteAllChunks();
        m_isAsleep = false;
        UpdateChunks(immediate: true);
    }

    private protected void ApplyAllPendingOperations()
    {
        if (m_decompressFramesTask is { } decoding)
            MultithreadedTaskManager.Instance.CompleteTask(decoding);
        FinishCurrentOperations();
        while (StartNextQueue() is { } job)
        {
            job.Execute();
            TakeServicedQueue();
        }
    }

    /// <summary>The oldest queue that holds anything.</summary>
    private ApplyBatchOperationsJob? StartNextQueue()
    {
        while (m_pendingOperationBatchesList.Count > 0)
        {
            VoxelPendingOperationQueue queue = m_pendingOperationBatchesList[0];
            m_pendingOperationBatchesList.RemoveAt(0);
            if (queue.GetLength() == 0)
                continue;
            m_operationsInProcess = queue;
            m_chunksTouched = NewDirtyChunks();
            if (queue.Adjusts)
                m_adjusting ??= new AdjustStroke(GetActiveVoxelArray()!, Size);
            return new ApplyBatchOperationsJob(GetActiveVoxelArray()!, Size, queue, m_chunksTouched, m_adjusting);
        }
        return null;
    }

    /// <summary>Forgets what the stroke of "Adjust" has done: another one begins, or the voxels are others.</summary>
    private protected void EndAdjusting() => m_adjusting = null;

    private void OnPendingOperationsServiced()
    {
        TakeServicedQueue();
        if (AllChunksReady)
            UpdateChunks(immediate: false);
    }

    private void TakeServicedQueue()
    {
        m_operationsInProcess!.Dispose();
        (DirtyChunks touched, m_operationsInProcess, m_chunksTouched, m_applyPendingOpsJobHandle) = (m_chunksTouched!, null, null, default);
        m_lastOperationsDidOperate = touched.Any;
        if (!touched.Any)
            return;
        if (!IsUsingPreviewBuffer)
            NoteChanged();
        Marks.Add(touched);
    }
}
