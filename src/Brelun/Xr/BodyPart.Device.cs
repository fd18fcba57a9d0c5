namespace Brelun.Xr;

/// <summary>What the device of the slot answers. Virtual parts ask their data source instead.</summary>
public partial class BodyPart
{
    private static BodyPartManager Devices => BodyPartManager.Instance;

    public virtual Vector3 GetPosition() =>
        m_bodyPartNode == BPNode.CenterEye ? GameCamera.Head.Position : Devices.GetPosition(m_bodyPartNode);

    public virtual Quaternion GetRotation() =>
        m_bodyPartNode == BPNode.CenterEye ? GameCamera.Head.Rotation : Devices.GetRotation(m_bodyPartNode);

    public virtual bool IsInPointingState() =>
        !m_cursorTempDisableTimer.IsOnCooldown() && Devices.IsInPointingState(m_bodyPartNode);

    public bool GetIndexFingerPosition(out Vector3 position) => Devices.GetIndexFingerPosition(m_bodyPartNode, out position);

    /// <summary>Whether the touchpad is touched, and where in its unit disc.</summary>
    public virtual bool GetTouchpad(out Vector2 touchPosition) => Devices.GetTouchpad(m_bodyPartNode, out touchPosition);

    /// <summary>Whether the touchpad is touched by this hand's own thumb: on a bare hand, the other one may touch it, too.</summary>
    internal bool HasThumbOnTouchpad =>
        GetTouchpad(out _) && (!World.Xr.Rig.HasBareHands || World.Xr.Rig.Hand(m_bodyPartNode == BPNode.LeftHand).Thumb is not null);

    /// <summary>Metres from the middle of the touchpad to its rim.</summary>
    public virtual float GetTouchpadRadius() => Devices.GetTouchpadRadius(m_bodyPartNode);

    [Agreed]
    public virtual float GetAxis(BPAxis anAxis) => Devices.GetAxis(m_bodyPartNode, anAxis);

    public virtual bool GetDeviceActionStart(BPAction anAction) =>
        !m_tempSuspendSelectAction.IsOnCooldown() && Devices.GetActionStart(m_bodyPartNode, anAction);

    public virtual bool GetDeviceActionActive(BPAction anAction) => Devices.GetActionActive(m_bodyPartNode, anAction);
    public virtual float GetDeviceActionStrength(BPAction anAction) => Devices.GetActionStrength(m_bodyPartNode, anAction);
    public virtual bool GetDeviceActionEnd(BPAction anAction) => Devices.GetActionEnd(m_bodyPartNode, anAction);

    [Agreed]
    public bool SupportsAction(BPAction anAction) => Devices.SupportsGesture(m_bodyPartNode, anAction);
    public Template? GetActionIconPrefab(BPAction anAction) => Devices.GetGestureIcon(m_bodyPartNode, anAction);

    public virtual void PerformTouchPadClickFeedback() => Devices.PerformTouchPadClickFeedback(m_bodyPartNode);

    /// <summary>Plays the feedback for a click on an interface part; only some pointers have any.</summary>
    public virtual void PerformInterfaceClickFeedback() { }

    /// <summary>Lets the part not point for half a second: the hand touches something instead.</summary>
    public void TempDisablePointer() => m_cursorTempDisableTimer.StartCooldown(0.5f);

    /// <summary>Lets the device report no beginning of any action for half a second.</summary>
    public void TempSuspendSelectStartAction() => m_tempSuspendSelectAction.StartCooldown(0.5f);
}
