namespace Brelun.VoxelEngine;

/// <summary>What colliders a voxel model gets. Stored as numbers.</summary>
public enum CollisionMode
{
    None = 0,
    MeshColliderConvex = 1,
    MeshColliderConcave = 2,
    BasicSphere = 3,
    BasicBox = 4,
}

/// <summary>What a new model begins with.</summary>
public enum FillMode { AllVoxels = 0, BaseOnly = 1, None = 2 }
