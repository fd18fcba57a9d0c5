namespace Brelun.VoxelEngine;

/// <summary>What a scan finds is gathered in a queue that the volume takes over, never while a worker writes into it.</summary>
public sealed partial class SceneObjectVoxelScanner
{
    private const float k_secondsBetweenProgressiveUpdates = 3;

    /// <summary>Part of a scan from which on a mesh is not shown half done: it is near its end.</summary>
    private const float k_nearlyDone = 0.98f;

    private bool m_progessiveModelUpdate;
    private double m_lastProgressiveUpdateTime;

    private void BeginQueue()
    {
        m_operationQueue = m_scanningIntoVoxelVolume!.GetNewPendingOperationsQueue(k_pendingOpsStartSize);
        m_lastProgressiveUpdateTime = World.Current.Clock.UnscaledTime;
    }

    private void HandQueueOver()
    {
        if (m_scanningIntoVoxelVolume.OrNull() is { } volume && m_operationQueue is { } queue)
            volume.ApplyPendingOperationQueue(queue);
        m_operationQueue = null;
    }

    private void ShowProgress()
    {
        if (!m_progessiveModelUpdate || World.Current.Clock.UnscaledTime - m_lastProgressiveUpdateTime < k_secondsBetweenProgressiveUpdates
            || m_taskBeingServiced!.Progress >= k_nearlyDone)
            return;
        HandQueueOver();
        BeginQueue();
    }
}
