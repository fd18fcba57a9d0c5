namespace Brelun.VoxelEngine;

public sealed partial class VoxelVolumeController : I_BeforeSaveHook
{
    private const int k_dataModelVersion = 9;

    public int GetComponentId() => (int)NETWORK_COMPONENT_ID.VOXEL_VOLUME_COMPONENT;
    public int GetDataModelVersion() => k_dataModelVersion;

    public PROPERTY_METADATA GetMetadataFlagsFor(string propertyKey) =>
        propertyKey.StartsWith(k_frame, StringComparison.Ordinal) ? PROPERTY_METADATA.BINARY_BLOB : PROPERTY_METADATA.NONE;

    /// <summary>What is saved holds the newest frames.</summary>
    public void OnBeforeSaveDataEvent() => m_myVolume.ForceCompleteWriteFrames();

    public void OnPropertiesChanged(PropertyTable propertiesThatChanged)
    {
        PropertyTable changed = propertiesThatChanged;
        VoxelGrid size = Grid(changed, k_volumeSize, m_myVolume.Size);
        VoxelGrid chunkSize = Grid(changed, k_chunkSizes, m_myVolume.ChunkSize);
        float voxelSize = changed.Get(k_voxelSize, m_myVolume.VoxelSize);
        int frames = changed.Get(k_numFrames, m_myVolume.NumFrames);
        if (!VoxelVolume.AreReasonable(size, chunkSize, voxelSize, frames))
            return;

        bool reshape = changed.ContainsKey(k_voxelSize) || changed.ContainsKey(k_volumeSize) || changed.ContainsKey(k_chunkSizes);
        m_myVolume.VoxelSize = voxelSize;
        if (size != m_myVolume.Size)
            m_myVolume.UpdateCurrentFrameSize(size.X, size.Y, size.Z, clearData: false);
        m_myVolume.ChunkSize = chunkSize;
        m_maxChunkSize = changed.Get(k_largestChunk, m_maxChunkSize);
        bool remesh = TakeLook(changed);
        for (; m_myVolume.NumFrames < frames; reshape = true)
            m_myVolume.AddFrame(m_myVolume.NumFrames);
        if (reshape)
        {
            m_myVolume.CreateChunks(onlyAllocate: true);
            m_myVolume.PutPivotInMiddle();
        }
        for (int i = 0; i < m_myVolume.NumFrames; i++)
        {
            if (changed.GetValueOrDefault(k_frame + i) is byte[] blob)
                m_myVolume.Frames[i].FromCompressedByteArray(blob, useThreading: true, isEcho: true);
            else if (reshape || remesh)
                m_myVolume.Frames[i].UpdateAllChunks(immediate: false);
        }
    }

    /// <summary>True when the chunks must be meshed anew.</summary>
    private bool TakeLook(PropertyTable changed)
    {
        var mode = (MeshingMode)changed.Get(k_meshingMode, (int)m_myVolume.MeshingMode);
        float shading = changed.Get(k_selfShading, m_myVolume.SelfShadingIntensity);
        bool remesh = mode != m_myVolume.MeshingMode || !Scalar.Approximately(shading, m_myVolume.SelfShadingIntensity) || changed.ContainsKey(k_collisionMode);
        (m_myVolume.MeshingMode, m_myVolume.SelfShadingIntensity) = (mode, shading);
        m_myVolume.m_collisionMode = (CollisionMode)changed.Get(k_collisionMode, (int)m_myVolume.m_collisionMode);
        if (changed.Get(k_material, m_currentMaterialIndex) is var material && material != m_currentMaterialIndex)
            ChangeMaterial(material);
        if (changed.ContainsKey(k_is2D))
            m_myVolume.MarkAs2DVoxel(changed.Get(k_is2D, false));
        return remesh;
    }

    private static VoxelGrid Grid(PropertyTable table, string key, VoxelGrid otherwise) =>
        table.GetValueOrDefault(key) is Vector3 size ? new VoxelGrid((int)size.X, (int)size.Y, (int)size.Z) : otherwise;
}
