namespace Brelun.VoxelEngine;

/// <summary>
/// Applies one queue to a model's voxels, strictly in order, and marks the chunks it changed. Every edit changes a
/// voxel from that voxel's own old value alone, so the model can be cut into layers that each run the whole queue.
/// </summary>
internal sealed class ApplyBatchOperationsJob(
    Voxel[] voxels, VoxelGrid size, VoxelPendingOperationQueue queue, DirtyChunks dirty) : I_Job
{
    /// <summary>Below this many voxel updates one thread is faster than several.</summary>
    private const long k_worthSharing = 100_000;

    private readonly BrushStamp m_brush = BrushStamp.From(queue.Brush);

    public void Execute()
    {
        // More pieces than threads: a stroke touches only some of them.
        int layers = (int)Math.Clamp(EstimateWork() / k_worthSharing + 1, 1, Math.Clamp(size.Z / 4, 1, Environment.ProcessorCount * 3));
        if (layers == 1)
            Apply(0, size.Z);
        else
            Parallel.For(0, layers, i => Apply(size.Z * i / layers, size.Z * (i + 1) / layers));
    }

    internal void Apply(int zStart, int zEnd)
    {
        var slab = new VoxelSlab(voxels, size, dirty, m_brush, zStart, zEnd);
        foreach (ref readonly PendingVoxelOperation operation in queue.Operations)
            slab.Apply(operation);
    }

    private long EstimateWork()
    {
        long work = 0;
        foreach (ref readonly PendingVoxelOperation operation in queue.Operations)
            work += operation.operationType switch
            {
                PendingVoxelOperation.OpType.APPLY_BRUSH or PendingVoxelOperation.OpType.REMOVE_BRUSH => m_brush.Count * 8L,
                PendingVoxelOperation.OpType.ADJ_COL_BRUSH => m_brush.Count * 16L,
                PendingVoxelOperation.OpType.ADJUST_ALL_COLORS => size.Count * 4L,
                PendingVoxelOperation.OpType.ADD_BOX or PendingVoxelOperation.OpType.PAINT_BOX or PendingVoxelOperation.OpType.REMOVE_BOX => size.Count / 4,
                PendingVoxelOperation.OpType.ADD_SPHERE or PendingVoxelOperation.OpType.PAINT_SPHERE or PendingVoxelOperation.OpType.REMOVE_SPHERE =>
                    (long)Math.Min(8 * Math.Pow(operation.threshold, 3), size.Count),
                _ => 1,
            };
        return work;
    }
}
