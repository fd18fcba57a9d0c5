namespace Brelun.VoxelEngine;

/// <summary>Shape tools draw into a copy first; what is shown and edited then is the copy.</summary>
public partial class Frame
{
    private Voxel[]? m_voxelPreviewArray;

    /// <summary>Memory of the last shape's preview: the next one need not wait for new one.</summary>
    private Voxel[]? m_sparePreview;

    public bool IsUsingPreviewBuffer => m_voxelPreviewArray is not null;

    public void StartUsingPreviewBufer()
    {
        if (IsUsingPreviewBuffer)
            Log.Error("we were already using a preview buffer!");
        m_voxelPreviewArray = null;
        ApplyAllPendingOperations();
        Voxel[] voxels = VoxelArray!;
        Voxel[] copy = m_sparePreview?.Length == voxels.Length ? m_sparePreview : GC.AllocateUninitializedArray<Voxel>(voxels.Length);
        voxels.CopyTo(copy, 0);
        (m_voxelPreviewArray, m_sparePreview) = (copy, null);
    }

    /// <summary>What was drawn and not applied is dropped.</summary>
    public void StopUsingPreviewBuffer()
    {
        CompleteCurrentOperationsInProcess();
        (m_sparePreview, m_voxelPreviewArray) = (m_voxelPreviewArray ?? m_sparePreview, null);
    }

    [Agreed]
    public void ApplyPreviewChangesToRealBuffer(VoxelBox box)
    {
        DiscardAllPendingOperations();
        if (m_voxelPreviewArray is not { } preview || !CopyBox(preview, VoxelArray!, box))
            return;
        NoteChanged();
    }

    public void RevertChangesToPreviewBuffer(VoxelBox box)
    {
        DiscardAllPendingOperations();
        if (m_voxelPreviewArray is not { } preview || !CopyBox(VoxelArray!, preview, box))
            return;
        (VoxelPoint min, VoxelPoint max) = (box.BottomLeftFront, box.TopRightBack);
        MarkChunksAround(min.X, min.Y, min.Z, max.X, max.Y, max.Z);
    }

    /// <summary>Copies the part of the box that lies inside the model; false when there is none.</summary>
    private bool CopyBox(Voxel[] from, Voxel[] to, VoxelBox box)
    {
        var inside = new VoxelBox(0, 0, 0, Size.X - 1, Size.Y - 1, Size.Z - 1);
        if (!inside.Intersect(box))
            return false;
        (VoxelPoint min, VoxelPoint max) = (inside.BottomLeftFront, inside.TopRightBack);
        for (int z = min.Z; z <= max.Z; z++)
            for (int y = min.Y; y <= max.Y; y++)
            {
                int row = Size.IndexOf(min.X, y, z);
                from.AsSpan(row, max.X - min.X + 1).CopyTo(to.AsSpan(row));
            }
        return true;
    }
}
