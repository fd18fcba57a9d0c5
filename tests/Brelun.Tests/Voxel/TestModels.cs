using Brelun.VoxelEngine;
using Platform.Maths;

namespace Brelun.Tests.Voxels;

/// <summary>Voxels to test and measure with.</summary>
public static class TestModels
{
    private static readonly Colour32[] s_colours = [new(214, 90, 74), new(238, 143, 66), new(116, 176, 92), new(71, 102, 189)];

    /// <summary>Scattered voxels and lumps, in a few colours so that faces merge.</summary>
    public static Voxel[] Random(VoxelGrid size, int seed, double filled = 0.5)
    {
        var random = new Random(seed);
        var voxels = new Voxel[size.Count];
        for (int i = 0; i < voxels.Length; i++)
            if (random.NextDouble() < filled)
                voxels[i] = Voxel.Solid(s_colours[random.Next(8) == 0 ? random.Next(4) : 0]);
        return voxels;
    }
}
