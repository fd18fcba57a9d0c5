/*
 * Makes a pivot posed by the two authored offsets, then borrows a pooled preview for it and zeroes
 * the preview's local pose, so that the pivot alone decides where it sits.
 */
namespace Brelun.Previews;

/// <summary>Borrows a preview and holds it at its place.</summary>
public sealed class VoxelPreviewScanIcon : Component
{
    [Authored(optional: true)] public Vector3 m_desiredOffset;

    /// <summary>Degrees by which the icon is turned.</summary>
    [Authored(optional: true)] public Vector3 m_desiredRotationOffset;

    private SceneObject? m_pivot;
    private VoxelPreviewController? m_voxelPreview;

    public VoxelPreviewController? GetVoxelPreview() => m_voxelPreview.OrNull();

    protected override void OnCreated()
    {
        m_pivot = World.CreateObject("offset Pivot", SceneObject);
        m_pivot.Transform.SetLocalPose(m_desiredOffset, Rotation.FromEuler(m_desiredRotationOffset));
        m_voxelPreview = PoolManager.Instance.BorrowVoxelPreview(m_pivot);
        m_voxelPreview.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
    }

    public void SetOffset(Vector3 offset)
    {
        m_desiredOffset = offset;
        // Before OnCreated has made the pivot, only the field changes, and OnCreated reads it for
        // the first pose.
        if (m_pivot.IsAlive())
            m_pivot.Transform.LocalPosition = offset;
    }
}
