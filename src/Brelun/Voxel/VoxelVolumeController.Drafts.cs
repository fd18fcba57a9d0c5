namespace Brelun.VoxelEngine;

/// <summary>What is drawn in an open editor is saved with the scene, though the others see it only when that closes.</summary>
public sealed partial class VoxelVolumeController : I_KeepHook
{
    /// <summary>Seconds after which drafts no longer count; a copy that was given up leaves them behind.</summary>
    private const double k_oldDrafts = 10;

    private Drafts? m_drafts;

    /// <param name="Size">Frames can only be read at their size.</param>
    private sealed record Drafts(VoxelGrid Size, double Time)
    {
        internal Dictionary<int, CompressedFrame> Blocks { get; } = [];
        internal List<Frame> ToCome { get; } = [];
        internal bool AreReady => !ToCome.Exists(frame => frame.IsAlive());
    }

    public bool PrepareToBeKept()
    {
        if (!HasUnsharedFrames)
            return !m_myVolume.IsWrittingFrames();
        if (m_myVolume.GetIsBeingEdited())
        {
            if (m_drafts is null || World.Clock.UnscaledTime > m_drafts.Time + k_oldDrafts)
                m_drafts = BeginDrafts();
            return m_drafts.AreReady;
        }
        if (!m_myVolume.IsWrittingFrames())
            PerformWriteFrameProperties();
        return false;
    }

    public void AddDrafts(PropertyTable saved)
    {
        Drafts? drafts = m_drafts;
        m_drafts = null;
        if (!m_myVolume.GetIsBeingEdited())
            return;
        saved[k_meshingMode] = (int)m_myVolume.GetMeshingMode();
        saved[k_collisionMode] = (int)m_myVolume.m_collisionMode;
        saved[k_selfShading] = m_myVolume.GetSelfShadingIntensity();
        saved[k_material] = m_currentMaterialIndex;
        if (drafts is not { AreReady: true, Blocks.Count: > 0 } || drafts.Size != m_myVolume.Size)
            return;
        saved[k_voxelSize] = m_myVolume.VoxelSize;
        saved[k_volumeSize] = m_myVolume.Size.ToVector();
        saved[k_chunkSizes] = m_myVolume.ChunkSize.ToVector();
        AddFrames(saved, drafts.Blocks.Where(block => block.Key < m_myVolume.NumFrames));
    }

    private Drafts BeginDrafts()
    {
        var drafts = new Drafts(m_myVolume.Size, World.Clock.UnscaledTime);
        foreach ((int index, Frame frame) in m_myVolume.Frames.Index().Where(entry => entry.Item.IsDirty))
        {
            drafts.ToCome.Add(frame);
            frame.CompressCopy(block =>
            {
                drafts.ToCome.Remove(frame);
                drafts.Blocks.Add(index, block);
            });
        }
        return drafts;
    }

    private Drafts MakeDrafts()
    {
        var drafts = new Drafts(m_myVolume.Size, World.Clock.UnscaledTime);
        foreach ((int index, Frame frame) in m_myVolume.Frames.Index().Where(entry => entry.Item.IsDirty))
            drafts.Blocks.Add(index, frame.ToCompressedByteArray());
        return drafts;
    }

    private void AddFrames(PropertyTable table, IEnumerable<KeyValuePair<int, CompressedFrame>> blocks)
    {
        table[k_numFrames] = m_myVolume.NumFrames;
        foreach ((int index, CompressedFrame block) in blocks)
            (table[k_frame + index], table[k_frameId + index]) = (block.Bytes, block.Name);
    }
}
