namespace Brelun.VoxelEngine;

/// <summary>A small voxel shape that edits stamp. It must not change while a job stamps it.</summary>
public interface I_VoxelBrush
{
    Voxel[] GetBrushVoxels();
    VoxelPoint GetBrushSize();
    ColorBlendMode GetBlendMode();
}

/// <summary>How a brush's own colours meet the colour of the edit. Stored as numbers.</summary>
public enum ColorBlendMode { NONE = 0, MULTIPLY = 1 }
