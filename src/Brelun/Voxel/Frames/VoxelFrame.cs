/*
 * Keeps undo and redo as two stacks of full voxel copies, newest last. RecordUndo copies the
 * present state before an edit; Undo and Redo both go through Restore, which puts the present
 * state on the opposite list and hands the stored array to the base frame. Arrays of dropped
 * states go to a spare stack, from which the next copy is taken.
 */
using System.Runtime.InteropServices;

namespace Brelun.VoxelEngine;

/// <summary>A frame that remembers earlier states, each as a whole copy of its voxels.</summary>
public sealed class VoxelFrame : Frame
{
    /// <summary>Steps that can be undone.</summary>
    private const int k_maxUndoHistory = 6;

    private sealed record VoxelUndoMemento(Voxel[] OldVoxels, VoxelGrid OldFrameSize);

    private readonly List<VoxelUndoMemento> m_undoList = [];
    private readonly List<VoxelUndoMemento> m_redoList = [];

    /// <summary>Memory for coming states: the first frame of a stroke has no time to get fresh one.</summary>
    private readonly Stack<Voxel[]> m_spare = [];

    public bool CanUndo => m_undoList.Count > 0;
    public bool CanRedo => m_redoList.Count > 0;

    /// <summary>Notes the frame as it is, to be brought back. Call it before an edit.</summary>
    public void RecordUndo()
    {
        // Waiting edits belong to the step before, so they must be in the voxels before these are
        // copied.
        ApplyAllPendingOperations();
        EndAdjusting();
        ForgetIdleSteps();
        if (m_undoList.Count >= k_maxUndoHistory)
            Forget(m_undoList, 1);
        // A new edit makes the undone states unreachable; dropping them before the copy lets it
        // reuse their arrays.
        Forget(m_redoList, m_redoList.Count);
        m_undoList.Add(PresentState());
        PrepareNextState();
    }

    public void Undo()
    {
        if (!CanUndo)
            return;
        DiscardAllPendingOperations();
        // This may empty the list; Restore then does nothing.
        ForgetIdleSteps();
        Restore(m_undoList, m_redoList);
    }

    public void Redo() => Restore(m_redoList, m_undoList);

    public void ClearHistory()
    {
        m_undoList.Clear();
        m_redoList.Clear();
        m_spare.Clear();
        EndAdjusting();
    }

    public override void SetBeingEdited(bool isEdited)
    {
        base.SetBeingEdited(isEdited);
        if (isEdited)
            PrepareNextState();
    }

    /// <summary>Strokes that met nothing: who undoes wants to see something happen.</summary>
    private void ForgetIdleSteps()
    {
        // Sizes are compared first, since the slice of Size.Count would throw on a shorter old
        // array.
        while (m_undoList is [.., var last] && last.OldFrameSize == Size && BytesOf(last.OldVoxels).SequenceEqual(BytesOf(VoxelArray!)))
        {
            m_spare.Push(last.OldVoxels);
            m_undoList.RemoveAt(m_undoList.Count - 1);
        }

        ReadOnlySpan<byte> BytesOf(Voxel[] voxels) => MemoryMarshal.AsBytes(voxels.AsSpan(0, Size.Count));
    }

    private void Forget(List<VoxelUndoMemento> oldest, int count)
    {
        foreach (VoxelUndoMemento state in oldest.Take(count))
            m_spare.Push(state.OldVoxels);
        oldest.RemoveRange(0, count);
    }

    private void PrepareNextState()
    {
        if (m_spare.Count == 0)
            PrepareCopy(m_spare.Push);
    }

    private VoxelUndoMemento PresentState()
    {
        // A spare from another frame size is dropped, as a state's array is exactly Size.Count
        // long.
        if (!m_spare.TryPop(out Voxel[]? copy) || copy.Length != Size.Count)
            copy = GC.AllocateUninitializedArray<Voxel>(Size.Count);
        // The live array may be longer than the size needs, so only the used part is copied.
        VoxelArray!.AsSpan(0, Size.Count).CopyTo(copy);
        return new VoxelUndoMemento(copy, Size);
    }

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
        // The array becomes the frame's live voxels without a copy, so it must leave the history
        // or later edits would alter the stored state.
        from.RemoveAt(from.Count - 1);
        to.Add(PresentState());
        ReplaceVoxels(memento.OldVoxels);
    }
}
