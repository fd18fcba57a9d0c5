namespace Brelun.VoxelEngine;

/// <summary>The solid voxels of a brush, placed around its centre voxel.</summary>
internal sealed class BrushStamp
{
    private static readonly BrushStamp s_none = new([], [], ColorBlendMode.NONE);

    private BrushStamp(Vector3[] offsets, Vector4[] colours, ColorBlendMode blendMode) =>
        (Offsets, Colours, BlendMode) = (offsets, colours, blendMode);

    internal Vector3[] Offsets { get; }
    internal Vector4[] Colours { get; }
    internal ColorBlendMode BlendMode { get; }
    internal int Count => Offsets.Length;

    internal static BrushStamp From(I_VoxelBrush? brush)
    {
        if (brush is null)
            return s_none;
        VoxelPoint size = brush.GetBrushSize();
        var grid = new VoxelGrid(size.X, size.Y, size.Z);
        Voxel[] voxels = brush.GetBrushVoxels();
        var offsets = new List<Vector3>();
        var colours = new List<Vector4>();
        for (int x = 0; x < size.X; x++)
            for (int y = 0; y < size.Y; y++)
                for (int z = 0; z < size.Z; z++)
                {
                    Voxel voxel = voxels[grid.IndexOf(x, y, z)];
                    if (!voxel.Active)
                        continue;
                    offsets.Add(new Vector3(x - size.X / 2, y - size.Y / 2, z - size.Z / 2));
                    colours.Add(voxel.Color.ToVector());
                }
        return new BrushStamp([.. offsets], [.. colours], brush.GetBlendMode());
    }
}
