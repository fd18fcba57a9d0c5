namespace Brelun.VoxelEngine;

/// <summary>Where the voxels lie that a scan fills. It is one voxel larger all round than what is scanned.</summary>
internal readonly record struct ScanGrid(Bounds Box, VoxelGrid Size, float VoxelSize)
{
    /// <summary>From voxel to voxel. Rays run at half of it.</summary>
    internal Vector3 Step => Box.Size / Size.ToVector();

    /// <summary>The voxel at a place, or null beyond the grid.</summary>
    internal VoxelPoint? VoxelAt(Vector3 place)
    {
        Vector3 fromEnd = (Box.Max - place) / Step;
        var voxel = new VoxelPoint(Size.X - 1 - (int)fromEnd.X, Size.Y - 1 - (int)fromEnd.Y, Size.Z - 1 - (int)fromEnd.Z);
        return Size.Contains(voxel.X, voxel.Y, voxel.Z) ? voxel : null;
    }

    /// <summary>The same place between voxels, counted from their middles.</summary>
    internal Vector3 Between(Vector3 place) => Size.ToVector() - new Vector3(0.5f) - (Box.Max - place) / Step;
}
