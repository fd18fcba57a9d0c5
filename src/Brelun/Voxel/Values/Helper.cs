/*
 * Copies voxels between flat arrays whose grids may differ in size, so the index of a cell is
 * worked out separately for source and destination. The overload without boxes passes both whole
 * grids to the one with boxes.
 */
namespace Brelun.VoxelEngine;

/// <summary>Copies between arrays of voxels of different sizes.</summary>
[Agreed]
public static class Helper
{
    /// <summary>
    /// Throws when the destination is shorter than the source; a longer one keeps its tail.
    /// </summary>
    [Agreed]
    public static void CloneVoxels(Voxel[] source, Voxel[] destination) => source.CopyTo(destination, 0);

    /// <summary>What lies outside of either array is left out.</summary>
    public static void CopyVoxelsInBox(
        Voxel[] source, Voxel[] destination, VoxelBox sourceBox, VoxelBox destinationBox, VoxelPoint sourceSize, VoxelPoint destinationSize, bool activeOnly)
    {
        // The source box sets the extent; of the destination box only the lower corner counts.
        VoxelGrid from = new(sourceSize.X, sourceSize.Y, sourceSize.Z), to = new(destinationSize.X, destinationSize.Y, destinationSize.Z);
        (VoxelPoint min, VoxelPoint max, VoxelPoint start) = (sourceBox.BottomLeftFront, sourceBox.TopRightBack, destinationBox.BottomLeftFront);
        for (int z = min.Z; z <= max.Z; z++)
            for (int y = min.Y; y <= max.Y; y++)
                for (int x = min.X; x <= max.X; x++)
                {
                    (int dx, int dy, int dz) = (start.X + x - min.X, start.Y + y - min.Y, start.Z + z - min.Z);
                    if (!from.Contains(x, y, z) || !to.Contains(dx, dy, dz))
                        continue;
                    Voxel voxel = source[from.IndexOf(x, y, z)];
                    // With activeOnly, a voxel that is not active leaves what the destination
                    // already holds there.
                    if (voxel.Active || !activeOnly)
                        destination[to.IndexOf(dx, dy, dz)] = voxel;
                }
    }

    [Agreed]
    public static void CopyVoxelsInBox(Voxel[] source, Voxel[] destination, VoxelPoint sourceSize, VoxelPoint destinationSize, bool activeOnly) =>
        CopyVoxelsInBox(source, destination, Whole(sourceSize), Whole(destinationSize), sourceSize, destinationSize, activeOnly);

    /// <summary>
    /// Corners are inclusive, hence the -1. A size of 0 gives -1..0, which Contains turns away.
    /// </summary>
    private static VoxelBox Whole(VoxelPoint size) => new(0, 0, 0, size.X - 1, size.Y - 1, size.Z - 1);
}
