namespace Brelun.VoxelEngine;

/// <summary>
/// What one stroke of "Adjust" has done so far. However often it passes over a voxel, that ends as the strongest single
/// press on it would leave it, reckoned from its colour before the stroke.
/// </summary>
internal sealed class AdjustStroke(Voxel[] voxels, VoxelGrid size)
{
    internal readonly Voxel[] Before = voxels.AsSpan(0, size.Count).ToArray();

    /// <summary>The strongest change yet of each voxel.</summary>
    internal readonly float[] Strongest = new float[size.Count];

    /// <summary>How much of each voxel the present press covers. Zero between presses.</summary>
    internal readonly float[] Covered = new float[size.Count];
}
