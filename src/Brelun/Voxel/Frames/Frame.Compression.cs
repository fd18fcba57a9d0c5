namespace Brelun.VoxelEngine;

public partial class Frame
{
    private readonly Voxel.SERIALIZATION_FORMAT m_serializationFormat = Voxel.SERIALIZATION_FORMAT.SRGB;
    private CompressedFrame? m_ownBlock;
    private bool m_changedSinceDigest;
    private Task? m_decompressFramesTask;
    private bool m_isDirty;

    /// <summary>Whether this frame's block waits to be read until it becomes the current frame.</summary>
    private bool m_isAsleep;

    /// <summary>Changed since it was last compressed for the other peers and the save file, or about to change.</summary>
    public bool IsDirty => m_isDirty || HasOperationsLeft;

    /// <summary>How often its voxels have changed.</summary>
    internal int Changes { get; private set; }

    public void MarkAsDirty() => m_isDirty = true;
    public void ClearDirtyFlag() => m_isDirty = false;

    /// <summary>Name of the last block that was made of this frame.</summary>
    public string? GetCompressedFrameMD5()
    {
        if (m_ownBlock is null)
            Log.Error("Can't tell you the MD5 without first compressing the frame");
        return m_ownBlock?.Name;
    }

    /// <summary>Applies what waits, and answers work for another thread: it reads a copy, so edits may go on.</summary>
    internal Func<CompressedFrame> PrepareForThreadedOperation()
    {
        ApplyAllPendingOperations();
        m_changedSinceDigest = false;
        (Voxel[] voxels, VoxelGrid size, Voxel.SERIALIZATION_FORMAT format) = (ReadVoxels()!.AsSpan(0, Size.Count).ToArray(), Size, m_serializationFormat);
        return () => CompressedFrame.Of(voxels, size, format);
    }

    /// <summary>Packs the frame as it is now, though it doesn't count as written.</summary>
    internal CompressedFrame ToCompressedByteArray()
    {
        ApplyAllPendingOperations();
        return CompressedFrame.Of(ReadVoxels()!, Size, m_serializationFormat);
    }

    /// <summary>Compresses it beside the scene, as it will be in a moment.</summary>
    internal void CompressCopy(Action<CompressedFrame> take) => PrepareCopy(copy =>
    {
        CompleteCurrentOperationsInProcess();
        (VoxelGrid size, Voxel.SERIALIZATION_FORMAT format) = (Size, m_serializationFormat);
        if (copy.Length != size.Count)
            Array.Resize(ref copy, size.Count);
        ReadVoxels().AsSpan(0, size.Count).CopyTo(copy);
        World.Background.Run(this, () => CompressedFrame.Of(copy, size, format), take);
    });

    internal void SetCompressed(CompressedFrame block) => m_ownBlock = block;

    /// <summary>
    /// Shows the content of a block. One that this frame made itself is not read again; with
    /// <paramref name="isEcho"/> not even after newer edits, which it would undo.
    /// </summary>
    public void FromCompressedByteArray(byte[] block, bool useThreading, bool isEcho = false)
    {
        ForgetDecoding();
        CompleteCurrentOperationsInProcess();
        bool isKnown = (isEcho || !m_changedSinceDigest) && m_ownBlock?.Holds(block) == true;
        if (isKnown)
        {
            m_hasData = true;
            UpdateAllChunks(immediate: !useThreading);
            return;
        }
        m_ownBlock = null;
        if (ParentVolume.GetCurrentFrame() != this)
        {
            Sleep(block);
            return;
        }
        (VoxelGrid size, Voxel.SERIALIZATION_FORMAT format) = (Size, m_serializationFormat);
        Voxel[]? voxels = null;
        if (useThreading)
            m_decompressFramesTask = MultithreadedTaskManager.Instance.RunActionInParalell(Decode, () => FromCompressedFinished(voxels, block, immediate: false));
        else
        {
            Decode();
            FromCompressedFinished(voxels, block, immediate: true);
        }

        void Decode()
        {
            try
            {
                voxels = FrameBlob.Decompress(block, size, format);
            }
            catch (Exception e)
            {
                Log.Error("A voxel frame can't be read", e);
            }
        }
    }

    private void Sleep(byte[] block)
    {
        ForceCompleteAllChunks();
        DestroyAllChunks();
        EndAdjusting();
        (m_voxels, m_voxelPreviewArray, m_packed) = (null, null, block);
        Marks.MarkAll();
        m_hasData = m_isAsleep = true;
    }

    private void WakeUp()
    {
        m_isAsleep = false;
        if (m_packed is { } block)
            FromCompressedByteArray(block, useThreading: true);
        else
            UpdateAllChunks(immediate: false);
    }

    private void FromCompressedFinished(Voxel[]? voxels, byte[] block, bool immediate)
    {
        m_decompressFramesTask = null;
        if (voxels is not null)
        {
            if (Status == FrameStatus.ProcessingChunks)
                ForceCompleteAllChunks();
            (m_voxels, m_packed, m_voxelPreviewArray) = (voxels, block, null);
            m_hasData = true;
        }
        else
            FloatingTextManager.Instance.OrNull()?.Display("A part of a figure<br>can't be read");
        UpdateAllChunks(immediate);
    }

    private void ForgetDecoding()
    {
        if (m_decompressFramesTask is not { } task)
            return;
        m_decompressFramesTask = null;
        MultithreadedTaskManager.Instance.OrNull()?.ForgetTask(task);
    }

    /// <summary>The main array was changed, by whomever.</summary>
    private void NoteChanged()
    {
        m_changedSinceDigest = true;
        m_isDirty = true;
        Changes++;
        ParentVolume.FrameHasChanged();
    }
}
