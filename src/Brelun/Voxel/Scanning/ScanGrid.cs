namespace Brelun.VoxelEngine;

/// <summary>Where the voxels lie that a scan fills. It is one voxel larger all round than what is scanned.</summary>
internal readonly record struct ScanGrid(Bounds Box, VoxelGrid Size, float VoxelSize)
{
    /// <summary>Way from voxel to voxel. Rays run at half of it.</summary>
    internal Vector3 Step => Box.Size / Size.ToVector();

    /// <summary>The voxel at a place, or null beyond the grid.</summary>
    internal VoxelPoint? VoxelAt(Vector3 place) =>
        CellAt(0, place.X) is { } x && CellAt(1, place.Y) is { } y && CellAt(2, place.Z) is { } z ? new VoxelPoint(x, y, z) : null;

    /// <summary>The row of voxels at a place along one axis, or null beyond the grid.</summary>
    internal int? CellAt(int axis, float place)
    {
        int count = axis == 0 ? Size.X : axis == 1 ? Size.Y : Size.Z;
        int cell = count - 1 - (int)((Box.Max[axis] - place) / Step[axis]);
        return cell >= 0 && cell < count ? cell : null;
    }

    /// <summary>The same place between voxels, counted from their middles.</summary>
    internal Vector3 Between(Vector3 place) => Size.ToVector() - new Vector3(0.5f) - (Box.Max - place) / Step;
}
