using OpType = Brelun.VoxelEngine.PendingVoxelOperation.OpType;

namespace Brelun.VoxelEngine;

/// <summary>
/// Applies one queue to a model's voxels, strictly in order, and marks the chunks it changed. Every edit changes a
/// voxel from that voxel's own old values alone, so the model can be cut into layers that each run the whole queue.
/// </summary>
internal sealed class ApplyBatchOperationsJob(
    Voxel[] voxels, VoxelGrid size, VoxelPendingOperationQueue queue, DirtyChunks dirty, AdjustStroke? stroke = null) : I_Job
{
    /// <summary>Least number of voxel updates for several threads: below, one is faster.</summary>
    private const long k_worthSharing = 100_000;

    // Taken on the main thread; a job must not ask a component.
    private readonly Voxel[] m_brushVoxels = queue.Brush?.GetBrushVoxels() ?? [];
    private readonly VoxelPoint m_brushSize = queue.Brush?.GetBrushSize() ?? new VoxelPoint(0, 0, 0);
    private readonly ColorBlendMode m_brushBlendMode = queue.Brush?.GetBlendMode() ?? ColorBlendMode.NONE;

    public void Execute() => Execute(null);

    /// <param name="layers">Null for as many as the work is worth.</param>
    internal void Execute(int? layers)
    {
        BrushStamp brush = Pool<BrushStamp>.Rent();
        brush.Read(m_brushVoxels, m_brushSize, m_brushBlendMode);
        // More pieces than threads: a stroke touches only some of them.
        int count = layers ?? (int)Math.Clamp(EstimateWork(brush.Offsets.Length) / k_worthSharing + 1, 1, Math.Clamp(size.Z / 4, 1, Environment.ProcessorCount * 3));
        if (count == 1)
            Apply(brush, 0, size.Z);
        else
            Parallel.For(0, count, i => Apply(brush, size.Z * i / count, size.Z * (i + 1) / count));
        Pool<BrushStamp>.Return(brush);
    }

    private void Apply(BrushStamp brush, int zStart, int zEnd)
    {
        var slab = new VoxelSlab(voxels, size, dirty, brush, stroke, zStart, zEnd);
        foreach (ref readonly PendingVoxelOperation operation in queue.Operations)
            slab.Apply(operation);
    }

    private long EstimateWork(int brushVoxels)
    {
        long work = 0;
        foreach (ref readonly PendingVoxelOperation operation in queue.Operations)
            work += operation.operationType switch
            {
                OpType.APPLY_BRUSH or OpType.REMOVE_BRUSH or OpType.ADJ_COL_BRUSH => brushVoxels * 8L,
                OpType.ADJUST_ALL_COLORS => size.Count,
                OpType.ADD_BOX or OpType.PAINT_BOX or OpType.REMOVE_BOX => size.Count / 4,
                OpType.ADD_SPHERE or OpType.PAINT_SPHERE or OpType.REMOVE_SPHERE => (long)Math.Min(8 * Math.Pow(operation.threshold, 3), size.Count),
                _ => 1,
            };
        return work;
    }
}
