/*
 * Places the icon's preview on creation, then at start scans the first metadata into it if that is
 * a SceneObject.
 */
namespace Brelun.Previews;

/// <summary>A button that shows a small model of the voxel object in its first metadata.</summary>
[Agreed]
public sealed class UIButton3DWithVoxelPreview : UIButton3D
{
    private static readonly Vector3 s_place = new(0, 0.01f, -0.02f), s_size = new(0.2f);

    [Authored] public VoxelPreviewScanIcon m_myScanIcon = null!;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_myScanIcon.SetOffset(s_place);
    }

    protected override void OnStart()
    {
        if (GetMetadata1() is not SceneObject shown || m_myScanIcon.GetVoxelPreview() is not { } preview)
            return;
        preview.SetIsSpinning(true);
        // Set before the scan, which finishes a voxel model within the call and applies this scale
        // then.
        preview.SetLocalScale(s_size);
        // Unserialized, a thing without voxel models is not scanned and FaceUser never runs.
        preview.Scan(shown, serializeVolumeToo: false, onCompleteCallback: preview.FaceUser);
        preview.SceneObject.SetActive(true);
    }
}
