namespace Brelun.VoxelEngine;

/// <summary>A size in voxels, and the order of these in every array: x fastest, z slowest.</summary>
public readonly record struct VoxelGrid(int X, int Y, int Z)
{
    /// <summary>Most voxels of a model: larger ones are refused wherever they come from.</summary>
    public const int k_largestVolume = 8_000_000;

    public int Count => X * Y * Z;

    public Vector3 ToVector() => new(X, Y, Z);

    public int IndexOf(int x, int y, int z) => x + X * (y + Y * z);

    public bool Contains(int x, int y, int z) => (uint)x < (uint)X && (uint)y < (uint)Y && (uint)z < (uint)Z;

    /// <summary>How many chunks of a size it takes along each axis; the last may be thinner.</summary>
    public VoxelGrid CutInto(VoxelGrid chunk)
    {
        return new VoxelGrid(Count(X, chunk.X), Count(Y, chunk.Y), Count(Z, chunk.Z));

        static int Count(int size, int chunkSize) => (size - 1) / chunkSize + 1;
    }

    /// <summary>Whether sizes from outside may be built at all.</summary>
    public bool IsReasonable => X >= 1 && Y >= 1 && Z >= 1 && (long)X * Y <= k_largestVolume && (long)X * Y * Z <= k_largestVolume;
}
