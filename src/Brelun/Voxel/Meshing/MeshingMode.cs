namespace Brelun.VoxelEngine;

/// <summary>How voxels become a surface. Stored as numbers.</summary>
public enum MeshingMode
{
    /// <summary>Cubes, with equal neighbouring faces merged into rectangles.</summary>
    Greedy = 0,

    /// <summary>Cubes, one square for each visible face.</summary>
    Culled = 1,

    /// <summary>A closed surface of flat facets.</summary>
    Marching = 2,

    /// <summary>The same surface with soft edges.</summary>
    Smooth = 3,
}
