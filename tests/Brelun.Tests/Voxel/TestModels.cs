using Brelun.VoxelEngine;
using Platform.Maths;

namespace Brelun.Tests.Voxel;

/// <summary>Voxels to test and measure with.</summary>
public static class TestModels
{
    private static readonly Colour32[] s_colours = [new(214, 90, 74), new(238, 143, 66), new(116, 176, 92), new(71, 102, 189)];

    /// <summary>Scattered voxels and lumps, in a few colours so that faces merge.</summary>
    public static VoxelEngine.Voxel[] Random(VoxelGrid size, int seed, double filled = 0.5)
    {
        var random = new Random(seed);
        var voxels = new VoxelEngine.Voxel[size.Count];
        for (int i = 0; i < voxels.Length; i++)
            if (random.NextDouble() < filled)
                voxels[i] = VoxelEngine.Voxel.Solid(s_colours[random.Next(8) == 0 ? random.Next(4) : 0]);
        return voxels;
    }

    public static VoxelEngine.Voxel[] Ball(int size)
    {
        var grid = new VoxelGrid(size, size, size);
        var voxels = new VoxelEngine.Voxel[grid.Count];
        float centre = (size - 1) / 2f, radius = size / 2f - 1;
        for (int z = 0; z < size; z++)
            for (int y = 0; y < size; y++)
                for (int x = 0; x < size; x++)
                    if (Vector3.Distance(new Vector3(x, y, z), new Vector3(centre)) <= radius)
                        voxels[grid.IndexOf(x, y, z)] = VoxelEngine.Voxel.Solid(s_colours[y * 4 / size]);
        return voxels;
    }
}
