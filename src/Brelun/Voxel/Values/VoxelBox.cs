namespace Brelun.VoxelEngine;

/// <summary>A box of voxels; both corners belong to it.</summary>
public sealed class VoxelBox : IEquatable<VoxelBox>
{
    public VoxelBox(int x1, int y1, int z1, int x2, int y2, int z2)
    {
        BottomLeftFront = new VoxelPoint(Math.Min(x1, x2), Math.Min(y1, y2), Math.Min(z1, z2));
        TopRightBack = new VoxelPoint(Math.Max(x1, x2), Math.Max(y1, y2), Math.Max(z1, z2));
    }

    public VoxelBox(VoxelPoint corner1, VoxelPoint corner2)
        : this(corner1.X, corner1.Y, corner1.Z, corner2.X, corner2.Y, corner2.Z) { }

    public VoxelPoint BottomLeftFront { get; private set; }
    public VoxelPoint TopRightBack { get; private set; }

    /// <summary>Shrinks this box to what both share; false, and no change, when they share nothing.</summary>
    public bool Intersect(VoxelBox other)
    {
        (VoxelPoint min, VoxelPoint max) = (other.BottomLeftFront, other.TopRightBack);
        if (TopRightBack.X < min.X || TopRightBack.Y < min.Y || TopRightBack.Z < min.Z ||
            BottomLeftFront.X > max.X || BottomLeftFront.Y > max.Y || BottomLeftFront.Z > max.Z)
            return false;
        BottomLeftFront = Clamp(BottomLeftFront);
        TopRightBack = Clamp(TopRightBack);
        return true;

        VoxelPoint Clamp(VoxelPoint p) =>
            new(Math.Clamp(p.X, min.X, max.X), Math.Clamp(p.Y, min.Y, max.Y), Math.Clamp(p.Z, min.Z, max.Z));
    }

    /// <summary>The product of the corner distances: 0 for a box one voxel thick.</summary>
    public int GetBoxVolumeSize() =>
        (TopRightBack.X - BottomLeftFront.X) * (TopRightBack.Y - BottomLeftFront.Y) * (TopRightBack.Z - BottomLeftFront.Z);

    public bool Equals(VoxelBox? other) =>
        other is not null && BottomLeftFront == other.BottomLeftFront && TopRightBack == other.TopRightBack;

    public override bool Equals(object? other) => Equals(other as VoxelBox);
    public override int GetHashCode() => HashCode.Combine(BottomLeftFront, TopRightBack);
}
