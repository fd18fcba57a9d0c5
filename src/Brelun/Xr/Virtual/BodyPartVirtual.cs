/*
 * Passes each question about pose, actions and click feedback on to a data source, which a
 * controller sets through SetDataSource. Without a source it rests at the origin, unrotated, and
 * reports no action.
 */
namespace Brelun.Xr;

/// <summary>A body part without a device: fingertips and touchpads that act as pointers.</summary>
public sealed class BodyPartVirtual : BodyPart
{
    private I_BodyPartVirtualDataSource? m_dataSource;

    /// <summary>
    /// Checked at each use, so a source that has been destroyed counts as none and the fallbacks
    /// below apply.
    /// </summary>
    private I_BodyPartVirtualDataSource? Source => m_dataSource.OrNull();

    public void SetDataSource(I_BodyPartVirtualDataSource? source) => m_dataSource = source;

    public override Vector3 GetPosition() => Source?.GetVirtualBodyPartPosition() ?? Vector3.Zero;
    public override Quaternion GetRotation() => Source?.GetVirtualBodyPartRotation() ?? Quaternion.Identity;
    public override bool GetDeviceActionStart(BPAction anAction) => Source?.GetDeviceActionStart(anAction) ?? false;
    public override bool GetDeviceActionActive(BPAction anAction) => Source?.GetDeviceActionActive(anAction) ?? false;
    public override bool GetDeviceActionEnd(BPAction anAction) => Source?.GetDeviceActionEnd(anAction) ?? false;
    public override void PerformInterfaceClickFeedback() => Source?.PerformInterfaceClickFeedback();

    /// <summary>
    /// A pointer of this kind has no touchpad or axes of its own, whatever its source is.
    /// </summary>
    public override bool GetTouchpad(out Vector2 touchPosition)
    {
        touchPosition = Vector2.Zero;
        return false;
    }

    public override float GetAxis(BPAxis anAxis) => 0;
}
