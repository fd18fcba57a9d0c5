namespace Brelun.VoxelEngine;

public sealed partial class VoxelVolumeController
{
    private const string k_voxelSize = "VOX_S";
    private const string k_numFrames = "VOX_N_F";
    private const string k_frame = "VOX_F-";
    private const string k_frameId = "VOX_FI-";
    private const string k_volumeSize = "VOX_VOL_S";
    private const string k_chunkSizes = "VOX_CHU_S";
    private const string k_largestChunk = "VOX_CHM";
    private const string k_meshingMode = "VOX_ME_R";
    private const string k_collisionMode = "VOX_C";
    private const string k_material = "VOX_M";
    private const string k_selfShading = "VOX_SH";
    private const string k_is2D = "VOX_2";

    public void StartedEditing()
    {
        m_myVolume.DiscardWriteFrameTasks();
        m_myVolume.SetIsBeingEdited(true);
    }

    public void FinishedEditing()
    {
        m_myVolume.SetIsBeingEdited(false);
        WriteToPropertyClass();
    }

    /// <summary>Shares what changed: settings at once, frames as soon as they are compressed.</summary>
    public void WriteToPropertyClass()
    {
        if (!IsNetworkViewMine)
        {
            Log.Error("got save command but i'm not the owner of the view!");
            return;
        }
        PropertyTable known = m_myProperties.GetProperties(this)!;
        PropertyTable changed = Settings();
        foreach ((string key, object? value) in changed)
            if (known.TryGetValue(key, out object? old) && IsSame(key, old, value))
                changed.Remove(key);
        if (changed.Count > 0)
            m_myProperties.SetProperties(this, changed);
        PerformWriteFrameProperties();
    }

    private static bool IsSame(string key, object? old, object? value) =>
        key == k_selfShading && old is float a && value is float b ? Scalar.Approximately(a, b) : Equals(old, value);

    private PropertyTable Settings() => new()
    {
        [k_voxelSize] = m_myVolume.VoxelSize,
        [k_volumeSize] = m_myVolume.Size.ToVector(),
        [k_chunkSizes] = m_myVolume.ChunkSize.ToVector(),
        [k_meshingMode] = (int)m_myVolume.GetMeshingMode(),
        [k_collisionMode] = (int)m_myVolume.m_collisionMode,
        [k_largestChunk] = m_maxChunkSize,
        [k_material] = m_currentMaterialIndex,
        [k_selfShading] = m_myVolume.GetSelfShadingIntensity(),
        [k_is2D] = m_myVolume.Is2DVoxel(),
    };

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
        m_myProperties.SetProperties(this, table);
    }
}
