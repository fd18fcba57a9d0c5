namespace Brelun.VoxelEngine;

public sealed partial class VoxelVolumeController
{
    /// <summary>Drawn here, and not seen by the others, or only in a part, before the edit ends.</summary>
    internal bool HasUnsharedFrames => IsNetworkViewMine && m_myVolume.Frames.Exists(frame => frame.IsDirty);

    /// <summary>What was drawn here is still being compressed for the others.</summary>
    internal bool IsSharingFrames => IsNetworkViewMine && m_myVolume.IsWrittingFrames();

    /// <summary>The first frame as it was last shared. Null before that, and while the model has another size.</summary>
    internal SerializedVoxelVolume? LastShared =>
        Get<PropertyClass>()?.GetProperties(this)?.GetValueOrDefault(k_frame + 0) is byte[] block && Grid(m_volumeSize.Value) == m_myVolume.Size
            ? m_myVolume.Snapshot([block])
            : null;

    public void StartedEditing()
    {
        Get<EditLock>()?.Take();
        m_myVolume.DiscardWriteFrameTasks();
        m_myVolume.SetIsBeingEdited(true);
        ShowSoon();
    }

    public void FinishedEditing()
    {
        Get<EditLock>()?.Release();
        // The last strokes may still wait.
        if (HasUnsharedFrames)
            NoteDrawing();
        m_myVolume.SetIsBeingEdited(false);
        Cancel(ShowDrafts);
        // Somebody may have reached for it in the moment when the edit began.
        if (!IsEditedByAnother)
            m_networkView.OrNull()?.TryTakeOver();
        WriteToPropertyClass();
    }

    /// <summary>Lets each stroke count as work at once: the others, and the disk, get it later.</summary>
    private void NoteDrawing()
    {
        if (m_myVolume.GetIsBeingEdited())
            World.Service<Handiwork>().Note(Handiwork.DEED.CHANGED, m_networkView);
    }

    /// <summary>Shares what changed: settings at once, frames as soon as they are compressed.</summary>
    public void WriteToPropertyClass()
    {
        if (!IsNetworkViewMine)
        {
            Log.Error("got save command but i'm not the owner of the view!");
            return;
        }
        ShareVolume();
        m_shared.SendNow();
        PerformWriteFrameProperties();
    }

    private void ShareVolume()
    {
        m_voxelSize.Set(m_myVolume.VoxelSize);
        m_volumeSize.Set(m_myVolume.Size.ToVector());
        m_chunkSizes.Set(m_myVolume.ChunkSize.ToVector());
        m_largestChunk.Set(m_maxChunkSize);
        m_meshingMode.Set(m_myVolume.GetMeshingMode());
        m_selfShading.Set(m_myVolume.GetSelfShadingIntensity());
        m_collisionMode.Set(m_myVolume.m_collisionMode);
        m_material.Set(m_currentMaterialIndex);
        m_is2D.Set(m_myVolume.Is2DVoxel());
    }

    public void PerformWriteFrameProperties()
    {
        if (m_myVolume.Frames.Exists(frame => frame.IsDirty))
            m_myVolume.CompressDirtyFrames(this);
    }

    public void OnCompressFramesComplete(IReadOnlyDictionary<int, byte[]> serializedFrames)
    {
        if (serializedFrames.Count == 0)
            return;
        var table = new PropertyTable { [k_numFrames] = m_myVolume.NumFrames };
        foreach ((int index, byte[] blob) in serializedFrames)
        {
            table[k_frame + index] = blob;
            table[k_frameId + index] = m_myVolume.GetCompressedFrameMD5(index);
        }
        m_shared.SendNow(table);
    }
}
