namespace Brelun.VoxelEngine;

/// <summary>
/// What is drawn in an open editor is saved with the scene, and every few seconds shown to the others: they keep it if the program ends.
/// It still counts as unshared, so that the end of the edit shares all of it.
/// </summary>
public sealed partial class VoxelVolumeController : I_KeepHook
{
    /// <summary>Seconds after which drafts no longer count; a copy that was given up leaves them behind.</summary>
    private const double k_oldDrafts = 10;

    /// <summary>Seconds until the others see what was drawn, and how many more for each voxel and each byte: large figures take time, and slow lines too.</summary>
    private const float k_betweenViews = 3, k_perVoxel = 2e-6f, k_perByte = 1e-5f;

    private Drafts? m_drafts;

    /// <summary>What the others see, or are about to.</summary>
    private Drafts? m_shown;

    private int m_changesShown;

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

    private void ShowSoon() =>
        After(k_betweenViews + m_myVolume.Size.Count * k_perVoxel + (m_shown?.Blocks.Values.Sum(block => block.Bytes.Length) ?? 0) * k_perByte, ShowDrafts);

    private void ShowDrafts()
    {
        ShowSoon();
        int changes = m_myVolume.Frames.Sum(frame => frame.Changes);
        if (changes == m_changesShown || !NetManager.Instance.IsOnline || !HasUnsharedFrames || Get<PropertyClass>() is { IsStillSending: true })
            return;
        m_changesShown = changes;
        BeginDrafts(Show);
    }

    private void Show(Drafts drafts)
    {
        if (!m_myVolume.GetIsBeingEdited() || !IsNetworkViewMine || drafts.Size != m_myVolume.Size)
            return;
        m_shown = drafts;
        ShareVolume();
        m_shared.SendNow();
        var table = new PropertyTable();
        AddFrames(table, drafts.Blocks);
        m_shared.SendNow(table);
    }

    /// <summary>Whether a block comes back that was shown while the figure was drawn: here it has gone on since.</summary>
    private bool IsShownDraft(int frame, byte[] block) => m_shown?.Blocks.GetValueOrDefault(frame)?.Bytes == block;

    private Drafts BeginDrafts(Action<Drafts>? ready = null)
    {
        var drafts = new Drafts(m_myVolume.Size, World.Clock.UnscaledTime);
        foreach ((int index, Frame frame) in m_myVolume.Frames.Index().Where(entry => entry.Item.IsDirty))
        {
            drafts.ToCome.Add(frame);
            frame.CompressCopy(block =>
            {
                drafts.ToCome.Remove(frame);
                drafts.Blocks.Add(index, block);
                if (drafts.AreReady)
                    ready?.Invoke(drafts);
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
