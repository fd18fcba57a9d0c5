namespace Brelun.VoxelEditor;

/// <summary>Holds a small model of some object.</summary>
[Pending]
public sealed class VoxelPreviewScanIcon : Component
{
    public VoxelPreviewController? GetVoxelPreview() => null;
}
