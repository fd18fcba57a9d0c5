namespace Brelun.VoxelEngine;

public sealed partial class VoxelVolumeController : I_BeforeSaveHook
{
    private const int k_dataModelVersion = 9;

    /// <summary>Paintings smaller than this were not drawn flat in older models.</summary>
    private const int k_smallestOldPainting = 85;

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

    public PropertyTable? PerformDataModelConversion(int oldVersion, PropertyTable oldProperties)
    {
        var table = new PropertyTable(oldProperties);
        VoxelGrid size = Grid(table, k_volumeSize, default);
        bool isFlat = size is { X: 1 } or { Y: 1 } or { Z: 1 };
        if (oldVersion <= 0)
            table[k_collisionMode] = (int)CollisionMode.MeshColliderConvex;
        if (oldVersion <= 1)
            table.Remove("VOX_MS");
        if (oldVersion <= 3)
        {
            ToNumber(table, k_collisionMode);
            ToNumber(table, k_meshingMode);
            table.Remove("VOX_ME_C");
        }
        if (oldVersion <= 2 && table.Get(k_collisionMode, 1) is (int)CollisionMode.None or (int)CollisionMode.MeshColliderConcave)
            table[k_collisionMode] = (int)CollisionMode.MeshColliderConvex;
        if (oldVersion <= 4)
            table[k_chunkSizes] = Volume.CalculateOptimalChunkSizeFor(size, k_defaultMaxChunkSize).ToVector();
        if (oldVersion <= 5)
            table[k_largestChunk] = k_defaultMaxChunkSize;
        if (oldVersion <= 6)
        {
            table[k_material] = 0;
            table[k_selfShading] = isFlat ? 0f : 0.2f;
            if (isFlat)
                table[k_chunkSizes] = Volume.CalculateOptimalChunkSizeFor(size, k_default2DMaxChunkSize).ToVector();
        }
        if (oldVersion <= 7 && table.Get(k_meshingMode, 0) == (int)MeshingMode.Culled)
            table[k_meshingMode] = (int)MeshingMode.Greedy;
        if (oldVersion <= 8)
            NameFramesAndFindPaintings(table, size, isFlat);
        return table;
    }

    private static void NameFramesAndFindPaintings(PropertyTable table, VoxelGrid size, bool isFlat)
    {
        for (int i = 0; i < Math.Min(table.Get(k_numFrames, 0), table.Count); i++)
        {
            if (table.GetValueOrDefault(k_frame + i) is byte[] blob)
                table[k_frameId + i] = FrameBlob.NameOf(blob);
            else
                Log.Error("this should not be possible");
        }
        int thickSides = new[] { size.X, size.Y, size.Z }.Count(side => side > k_smallestOldPainting);
        bool isPainting = isFlat && thickSides == 2;
        table[k_is2D] = isPainting;
        if (isPainting && table.ContainsKey(k_meshingMode))
            table[k_meshingMode] = (int)MeshingMode.Marching;
    }

    private static void ToNumber(PropertyTable table, string key)
    {
        if (table.GetValueOrDefault(key) is Enum value)
            table[key] = Convert.ToInt32(value);
    }

    private static VoxelGrid Grid(PropertyTable table, string key, VoxelGrid otherwise) =>
        table.GetValueOrDefault(key) is Vector3 size ? new VoxelGrid((int)size.X, (int)size.Y, (int)size.Z) : otherwise;
}
