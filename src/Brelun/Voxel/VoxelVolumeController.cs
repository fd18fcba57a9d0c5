namespace Brelun.Voxel;

[Pending]
public sealed class VoxelVolumeController : Component;
