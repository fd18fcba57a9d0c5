namespace Brelun.VoxelEngine;

/// <summary>What is drawn in an open editor is saved with the scene, though the others see it only when that closes.</summary>
public sealed partial class VoxelVolumeController : I_KeepHook
{
    private Drafts? m_drafts;

    /// <param name="Size">Frames can only be read at their size.</param>
    private sealed record Drafts(VoxelGrid Size)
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
            return (m_drafts ??= BeginDrafts()).AreReady;
        if (!m_myVolume.IsWrittingFrames())
            PerformWriteFrameProperties();
        return false;
    }

    public void AddDrafts(PropertyTable saved)
    {
        Drafts? drafts = m_drafts;
        m_drafts = null;
        if (drafts is not { AreReady: true, Blocks.Count: > 0 } || drafts.Size != m_myVolume.Size)
            return;
        saved[k_voxelSize] = m_myVolume.VoxelSize;
        saved[k_volumeSize] = m_myVolume.Size.ToVector();
        saved[k_chunkSizes] = m_myVolume.ChunkSize.ToVector();
        AddFrames(saved, drafts.Blocks.Where(block => block.Key < m_myVolume.NumFrames));
    }

    private Drafts BeginDrafts()
    {
        var drafts = new Drafts(m_myVolume.Size);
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
        var drafts = new Drafts(m_myVolume.Size);
        foreach ((int index, Frame frame) in m_myVolume.Frames.Index().Where(entry => entry.Item.IsDirty))
            drafts.Blocks.Add(index, frame.CompressNow());
        return drafts;
    }

    private void AddFrames(PropertyTable table, IEnumerable<KeyValuePair<int, CompressedFrame>> blocks)
    {
        table[k_numFrames] = m_myVolume.NumFrames;
        foreach ((int index, CompressedFrame block) in blocks)
            (table[k_frame + index], table[k_frameId + index]) = (block.Bytes, block.Name);
    }
}
