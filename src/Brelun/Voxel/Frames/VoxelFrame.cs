namespace Brelun.VoxelEngine;

/// <summary>A frame that remembers earlier states, each as a whole copy of its voxels.</summary>
public sealed class VoxelFrame : Frame
{
    private const int k_maxUndoHistory = 6;

    private readonly record struct VoxelUndoMemento(Voxel[] OldVoxels, VoxelGrid OldFrameSize);

    private readonly List<VoxelUndoMemento> m_undoList = [];
    private readonly List<VoxelUndoMemento> m_redoList = [];

    public bool CanUndo => m_undoList.Count > 0;
    public bool CanRedo => m_redoList.Count > 0;

    /// <summary>Call it before an edit.</summary>
    public void RecordUndo()
    {
        ApplyAllPendingOperations();
        if (m_undoList.Count >= k_maxUndoHistory)
            m_undoList.RemoveAt(0);
        m_undoList.Add(PresentState());
        m_redoList.Clear();
    }

    public void Undo() => Restore(m_undoList, m_redoList);

    public void Redo() => Restore(m_redoList, m_undoList);

    public void ClearHistory()
    {
        m_undoList.Clear();
        m_redoList.Clear();
    }

    private VoxelUndoMemento PresentState() => new(VoxelArray!.AsSpan(0, Size.Count).ToArray(), Size);

    private void Restore(List<VoxelUndoMemento> from, List<VoxelUndoMemento> to)
    {
        if (from.Count == 0)
            return;
        DiscardAllPendingOperations();
        VoxelUndoMemento memento = from[^1];
        if (memento.OldFrameSize != Size)
        {
            Log.Error("Undo error: the frame has changed size and we don't support it yet. deleting all undo history");
            ClearHistory();
            return;
        }
        from.RemoveAt(from.Count - 1);
        to.Add(PresentState());
        ReplaceVoxels(memento.OldVoxels);
    }
}
