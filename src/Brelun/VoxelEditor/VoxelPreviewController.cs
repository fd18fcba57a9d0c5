namespace Brelun.VoxelEditor;

[Pending]
public sealed class VoxelPreviewController : SpinningModel
{
    /// <summary>What the preview grows to when it is shown.</summary>
    public Vector3 m_finalScale = Vector3.One;

    public void ClearPreview() { }
}
