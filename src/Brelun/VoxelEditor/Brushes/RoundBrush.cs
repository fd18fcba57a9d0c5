/*
 * Fills a volume with a ball of voxels: each cell of a cube is tested against a sphere, and the
 * hits are queued and applied together at the end.
 */
using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

/// <summary>White balls, which take the colour of the edit.</summary>
internal static class RoundBrush
{
    /// <param name="volume">Gets this size and one frame.</param>
    internal static void Fill(VoxelVolume volume, int size)
    {
        volume.UpdateCurrentFrameSize(size, size, size, clearData: true);
        if (volume.NumFrames == 0)
            volume.AddFrame(0);
        volume.CreateChunks(onlyAllocate: true);
        VoxelPendingOperationQueue queue = volume.GetNewPendingOperationsQueue(size * size * size);
        // Cells count from 0, so the middle of size 4 is 1.5. With radius 2, cell (0, 1, 1) at
        // distance 1.66 is in, and corner (0, 0, 0) at 2.6 is out.
        var middle = new Vector3((size - 1) / 2f);
        for (int x = 0; x < size; x++)
            for (int y = 0; y < size; y++)
                for (int z = 0; z < size; z++)
                    if (Vector3.Distance(new Vector3(x, y, z), middle) <= size / 2f)
                        queue.SetVoxel(Colour.White, new VoxelPoint(x, y, z));
        volume.ApplyPendingOperationQueue(queue);
    }
}
