namespace Brelun.VoxelEditor;

[Pending]
public sealed class VoxelPreviewController : SpinningModel
{
    /// <summary>What the preview grows to when it is shown.</summary>
    public Vector3 m_finalScale = Vector3.One;

    public void ClearPreview() { }

    /// <summary>False when there is nothing to show.</summary>
    public bool Scan(SceneObject anObject, bool serializeVolumeToo, Action? onCompleteCallback) => false;

    public bool ScanIsReady() => false;
    public void ForceCompleteScan() { }
    public VoxelPreview? GetSerializedPreview() => null;
    public void LoadPreview(VoxelPreview aSavedPreview) { }
}
