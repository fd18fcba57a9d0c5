/*
 * Carries plain data without logic: voxel and chunk sizes, modes as numbers, the pivot, and a list
 * of byte arrays that starts empty rather than null.
 */
namespace Brelun.VoxelEngine;

/// <summary>A whole voxel model as it is stored.</summary>
public sealed class SerializedVoxelVolume
{
    public float voxelSize;
    public int xSize;
    public int ySize;
    public int zSize;
    public int xChunkSize;
    public int yChunkSize;
    public int zChunkSize;
    public int meshingMode;
    [Agreed] public int meshColliderMode;
    public int collisionMode;
    public Vector3 pivot;
    public int versionNumber;
    public List<byte[]> compressedFrames = [];
    public float selfShading;
}
