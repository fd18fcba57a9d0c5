/*
 * Forwards voxel access, queued edits, chunk updates and statistics to whichever frame
 * GetCurrentFrame returns, so the same call reaches another frame once the current one changes.
 * Coordinates are passed on as they come; nothing here checks them. GetCompressedFrameMD5 differs,
 * as it picks its frame by number.
 */
namespace Brelun.VoxelEngine;

/// <summary>Reads and writes single voxels of the current frame.</summary>
public partial class Volume
{
    public Voxel? GetVoxelAtWorldPosition(Vector3 point) => GetCurrentFrame().GetVoxelAtWorldPosition(point);
    public Voxel? GetVoxelAtArrayPosition(int x, int y, int z) => GetCurrentFrame().GetVoxelAtArrayPosition(x, y, z);
    public bool GetVoxelExistsAtArrayPosition(int x, int y, int z) => GetCurrentFrame().GetVoxelExistsAtArrayPosition(x, y, z);
    public Voxel? SampleVoxelsFromFloatArrayPosition(float x, float y, float z) => GetCurrentFrame().SampleVoxelsFromFloatArrayPosition(x, y, z);
    public void SetVoxelAtArrayPosition(int x, int y, int z, Voxel voxel) => GetCurrentFrame().SetVoxelAtArrayPosition(x, y, z, voxel);
    public Vector3 GetVoxelPosition(Vector3 point) => GetCurrentFrame().GetVoxelPosition(point);
    public VoxelPoint GetVoxelArrayPosition(Vector3 point) => GetCurrentFrame().GetVoxelArrayPosition(point);
    public Vector3 GetVoxelWorldPosition(int x, int y, int z) => GetCurrentFrame().GetVoxelWorldPosition(x, y, z);
    public VoxelPendingOperationQueue GetNewPendingOperationsQueue(int initialSize) => GetCurrentFrame().GetNewPendingOperationsQueue(initialSize);
    public void ApplyPendingOperationQueue(VoxelPendingOperationQueue queue) => GetCurrentFrame().ApplyPendingOperationQueue(queue);
    public void UpdateChunks(bool immediate) => GetCurrentFrame().UpdateChunks(immediate);
    public void UpdateAllChunks(bool immediate) => GetCurrentFrame().UpdateAllChunks(immediate);
    public void ClearCurrentFrame() => GetCurrentFrame().ClearAllChunks();

    /// <summary>
    /// Answers 0 for a model without frames, so it never asks for a current frame that isn't there;
    /// the forwarding members above have no such guard.
    /// </summary>
    public int GetTriangleCount() => NumFrames > 0 ? GetCurrentFrame().GetTriangleCount() : 0;
    public long GetMemoryUse() => NumFrames > 0 ? GetCurrentFrame().GetMemoryUse() : 0;

    /// <summary>
    /// With 3 frames, the numbers 0 to 2 are valid; -1 or 3 logs an error and gives null, which
    /// callers have to handle.
    /// </summary>
    public string? GetCompressedFrameMD5(int frameNumber)
    {
        if (frameNumber >= 0 && frameNumber < NumFrames)
            return Frames[frameNumber].GetCompressedFrameMD5();
        Log.Error("no frames!, can't give you unique id");
        return null;
    }
}
