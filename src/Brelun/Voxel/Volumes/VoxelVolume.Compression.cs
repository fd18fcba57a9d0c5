/*
 * Compresses frames in a background task and hands the bytes to a receiver. CompressFramesThreaded
 * prepares the frames, keeps the run in m_compression and starts the task;
 * CompressFramesTaskComplete takes the run out of that field, stores the blocks in their frames
 * and calls the receivers. There is one run at a time, and starting another discards it. Dirty
 * flags are cleared when a run starts and set again when it fails or is discarded, so that the
 * next run includes those frames.
 */
namespace Brelun.VoxelEngine;

public interface I_VoxelVolumeCompressFramesCompleteCallback
{
    /// <summary>Takes the compressed frames by their index.</summary>
    void OnCompressFramesComplete(IReadOnlyDictionary<int, byte[]> serializedFrames);
}

public interface I_VoxelVolumeSerializationComplete
{
    /// <param name="serializedVolume">Null when a frame could not be compressed.</param>
    void VolumeSerializationComplete(SerializedVoxelVolume? serializedVolume);
}

public sealed partial class VoxelVolume
{
    /// <summary>
    /// Null when nothing runs. It is also how a completion learns that its run has been dropped: it
    /// finds null and does nothing.
    /// </summary>
    private FrameCompression? m_compression;

    /// <summary>One run: what it makes, and who waits for it.</summary>
    private sealed class FrameCompression
    {
        /// <summary>
        /// Filled by the task and read only after it has ended. The sorting matters: Snapshot takes
        /// the values in order, so a block's place in the record has to follow its frame's index.
        /// </summary>
        internal readonly SortedDictionary<int, CompressedFrame> Blocks = [];
        /// <summary>
        /// Frames whose dirty flag this run cleared, kept so that the flag can be set again if
        /// their blocks never arrive.
        /// </summary>
        internal readonly List<Frame> DirtyFrames = [];
        internal Task? Task;
        internal I_VoxelVolumeCompressFramesCompleteCallback? FramesCallback;
        internal I_VoxelVolumeSerializationComplete? VolumeCallback;
    }

    public bool IsWrittingFrames() => m_compression is not null;

    public void CompressDirtyFrames(I_VoxelVolumeCompressFramesCompleteCallback onCompleteCallback) =>
        CompressFramesThreaded(writeOnlyDirtyFrames: true, onCompleteCallback, null);

    /// <summary>Compresses off the main thread and tells the receivers on it. A run before this one is dropped.</summary>
    public void CompressFramesThreaded(
        bool writeOnlyDirtyFrames,
        I_VoxelVolumeCompressFramesCompleteCallback? onCompleteCallback,
        I_VoxelVolumeSerializationComplete? onSerializationCompleteCallback)
    {
        // Has to come before the loop: it marks the frames of the dropped run dirty again, so the
        // loop picks them up even when only dirty frames are wanted.
        DiscardWriteFrameTasks();
        var run = m_compression = new FrameCompression { FramesCallback = onCompleteCallback, VolumeCallback = onSerializationCompleteCallback };
        var work = new List<(int Index, Func<CompressedFrame> Compress)>();
        for (int i = 0; i < NumFrames; i++)
        {
            Frame frame = Frames[i];
            if (!frame.IsDirty && writeOnlyDirtyFrames)
                continue;
            // The preparation happens here, before the flag is cleared; only the function it
            // returns runs in the task.
            work.Add((i, frame.PrepareForThreadedOperation()));
            // What changes from here on belongs to the next run.
            if (frame.IsDirty)
                run.DirtyFrames.Add(frame);
            frame.ClearDirtyFlag();
        }
        // Starts even when no frame was picked; a frames receiver then gets an empty dictionary.
        run.Task = MultithreadedTaskManager.Instance.RunActionInParalell(
            () => work.ForEach(frame => run.Blocks.Add(frame.Index, frame.Compress())), CompressFramesTaskComplete);
    }

    private void CompressFramesTaskComplete()
    {
        if (m_compression is not { } run)
            return;
        // Cleared before the receivers are called, so that one of them can start a new run without
        // discarding this one.
        m_compression = null;
        if (run.Task!.IsFaulted)
        {
            // No block is stored after a failure, not even those that were finished. A volume
            // receiver hears null, while a frames receiver is not called and only a text is
            // displayed.
            run.DirtyFrames.ForEach(frame => frame.MarkAsDirty());
            run.VolumeCallback.OrNull()?.VolumeSerializationComplete(null);
            if (run.FramesCallback.IsAlive())
                FloatingTextManager.Instance.OrNull()?.Display("What was drawn last can't be<br>shared or saved yet");
            return;
        }
        // Frames may have gone while the task ran: with 5 at the start and 3 now, blocks 3 and 4
        // are not stored, though the receivers still get them.
        foreach ((int index, CompressedFrame block) in run.Blocks)
            if (index < NumFrames)
                Frames[index].SetCompressed(block);
        run.FramesCallback.OrNull()?.OnCompressFramesComplete(run.Blocks.ToDictionary(block => block.Key, block => block.Value.Bytes));
        run.VolumeCallback.OrNull()?.VolumeSerializationComplete(Snapshot(run.Blocks.Values.Select(block => block.Bytes)));
    }

    public void ForceCompleteWriteFrames()
    {
        if (m_compression?.Task is not { } task)
            return;
        try
        {
            MultithreadedTaskManager.Instance.CompleteTask(task);
        }
        catch (Exception e) when (task.IsFaulted)
        {
            // The exception of a failed task ends here. The completion is run by hand and takes
            // its faulted branch, which marks the frames dirty and tells the receivers. Exceptions
            // thrown while the task has not faulted pass on to the caller.
            Log.Error("A voxel frame can't be compressed", e);
            MultithreadedTaskManager.Instance.ForgetTask(task);
            CompressFramesTaskComplete();
        }
    }

    /// <summary>The receivers of a running compression never hear of it; dirty frames are dirty again.</summary>
    public void DiscardWriteFrameTasks()
    {
        if (m_compression is not { } run)
            return;
        m_compression = null;
        Log.Info("We already are working on writting frame properties. We will assume we don't care about the previous writeframe "
            + "job and forget about it. It's probably safe for this message to not be an error");
        MultithreadedTaskManager.Instance.OrNull()?.ForgetTask(run.Task!);
        run.DirtyFrames.ForEach(frame => frame.MarkAsDirty());
    }

    /// <summary>
    /// Drops the run without calling its receivers or marking frames dirty, and gives up the
    /// model's share of the scene's voxel memory.
    /// </summary>
    protected override void OnDestroyed()
    {
        if (m_compression?.Task is { } task)
            MultithreadedTaskManager.Instance.OrNull()?.ForgetTask(task);
        m_compression = null;
        m_memory?.Dispose();
    }

    /// <summary>A record of the whole model; a write for the other peers that is under way is finished first.</summary>
    public void GenerateSerializedVolume(I_VoxelVolumeSerializationComplete callback)
    {
        // Otherwise the new run would discard the one for the frames receiver, which would never
        // hear of it. A running snapshot gets no such wait and is dropped.
        if (m_compression?.FramesCallback is not null)
            ForceCompleteWriteFrames();
        CompressFramesThreaded(writeOnlyDirtyFrames: false, null, callback);
    }

    /// <summary>
    /// Needs a run with a volume receiver; with no run, or one for frames only, it logs an error
    /// and waits for nothing.
    /// </summary>
    public void ForceCompleteSerializeVolume()
    {
        if (m_compression?.VolumeCallback is null)
            Log.Error("I don't have a callback!");
        else
            ForceCompleteWriteFrames();
    }
}
