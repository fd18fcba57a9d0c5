/*
 * Keeps the offsets and colours of a brush's active voxels in two lists with matching indices.
 * ApplyBatchOperationsJob fills them by Read before its layers start, the slabs then only read
 * them, and the stamp goes back to the pool after the last layer.
 */
using System.Runtime.InteropServices;

namespace Brelun.VoxelEngine;

/// <summary>The solid voxels of a brush, placed around its centre voxel.</summary>
internal sealed class BrushStamp
{
    private readonly List<Vector3> m_offsets = [];
    private readonly List<Vector4> m_colours = [];

    internal ReadOnlySpan<Vector3> Offsets => CollectionsMarshal.AsSpan(m_offsets);
    internal ReadOnlySpan<Vector4> Colours => CollectionsMarshal.AsSpan(m_colours);
    internal ColorBlendMode BlendMode { get; private set; }

    internal void Read(Voxel[] voxels, VoxelPoint size, ColorBlendMode blendMode)
    {
        m_offsets.Clear();
        m_colours.Clear();
        BlendMode = blendMode;
        var grid = new VoxelGrid(size.X, size.Y, size.Z);
        for (int x = 0; x < size.X; x++)
            for (int y = 0; y < size.Y; y++)
                for (int z = 0; z < size.Z; z++)
                {
                    Voxel voxel = voxels[grid.IndexOf(x, y, z)];
                    if (!voxel.Active)
                        continue;
                    // Whole division picks the centre: a side of 5 gives offsets from -2 to 2, a
                    // side of 4 from -2 to 1.
                    m_offsets.Add(new Vector3(x - size.X / 2, y - size.Y / 2, z - size.Z / 2));
                    m_colours.Add(voxel.Color.ToVector());
                }
    }
}
