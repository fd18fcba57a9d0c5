namespace Brelun.VoxelEngine;

[Pending]
public sealed class VoxelVolumeController : Component;
