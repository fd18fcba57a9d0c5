using System.Globalization;

namespace Brelun.VoxelEngine;

/// <summary>Whole-number coordinates of a voxel, or a size in voxels.</summary>
public sealed record VoxelPoint(int X, int Y, int Z)
{
    /// <summary>Truncates towards zero.</summary>
    public VoxelPoint(Vector3 point) : this((int)point.X, (int)point.Y, (int)point.Z) { }

    public Vector3 ToFloatVector() => new(X, Y, Z);

    public override int GetHashCode() => X ^ (Y << 2) ^ (Z >> 2);

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"({X},{Y},{Z})");
}
