namespace Brelun.VoxelEditor;

/// <summary>Shows the thumbnail of something saved, which can be taken off it.</summary>
[Pending]
public class ButtonWithVoxelPreview : UIButtonWithDeployablePreview
{
    public VoxelPreviewController? GetVoxelPreview() => null;

    /// <param name="filePath">The name that the thing was saved under.</param>
    public void LoadPreview(string filePath) { }
}
