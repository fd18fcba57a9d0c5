/*
 * Builds cubes of voxels from a shape function and a colour function, and a ball-shaped brush made
 * the same way, for the measurements of edits and meshes.
 */
using Brelun.VoxelEngine;
using Platform.Maths;

namespace Bench.Voxels;

internal static class TestVoxels
{
    private static readonly Colour32[] s_colours = [new(214, 90, 74), new(238, 143, 66), new(116, 176, 92), new(71, 102, 189)];

    /// <summary>
    /// With side 30 the centre is 14.5 and the radius 14, so the ball leaves the outermost layer
    /// empty.
    /// </summary>
    internal static Func<int, int, int, bool> IsInBall(int side) =>
        (x, y, z) => Vector3.Distance(new Vector3(x, y, z), new Vector3((side - 1) / 2f)) < side / 2f - 1;

    internal static Voxel[] Make(int side, Func<int, int, int, bool> isSolid, Func<int, int, int, int> colour)
    {
        var voxels = new Voxel[side * side * side];
        // An index counts x first, then y, then z: 31 with side 30 is x = 1, y = 1, z = 0.
        for (int i = 0; i < voxels.Length; i++)
        {
            (int x, int y, int z) = (i % side, i / side % side, i / side / side);
            if (isSolid(x, y, z))
                voxels[i] = Voxel.Solid(s_colours[colour(x, y, z) & 3]);
        }
        return voxels;
    }
}

/// <summary>A ball 28 voxels wide.</summary>
internal sealed class TestBrush : I_VoxelBrush
{
    private const int k_side = 30;

    private readonly Voxel[] m_voxels = TestVoxels.Make(k_side, TestVoxels.IsInBall(k_side), (_, _, _) => 0);

    /// <summary>
    /// Counted anew at each read, over all 27,000 voxels.
    /// </summary>
    internal int SolidVoxels => m_voxels.Count(voxel => voxel.Active);

    public Voxel[] GetBrushVoxels() => m_voxels;
    public VoxelPoint GetBrushSize() => new(k_side, k_side, k_side);
    public ColorBlendMode GetBlendMode() => ColorBlendMode.MULTIPLY;
}
