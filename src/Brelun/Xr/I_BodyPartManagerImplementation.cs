namespace Brelun.Xr;

/// <summary>
/// Everything that depends on the device family, asked slot by slot. Every call accepts every slot: what the device
/// does not drive is inactive, zero or absent.
/// </summary>
public interface I_BodyPartManagerImplementation
{
    /// <summary>Whether the body part is tracked and usable now.</summary>
    bool IsBodyPartActive(BPNode bodyPart);

    BPInputType GetBodyPartInputType(BPNode bodyPart);

    /// <summary>How the slot's pointer behaves. This is a new object each time: the caller owns it.</summary>
    void GetCursorConfig(BPNode bodyPart, out BodyPartCursorConfig cursorConfig);

    /// <summary>Where the hand menu sits; without a parent, under the body part.</summary>
    void GetHandUIConfig(BPNode bodyPart, out Vector3 localPositionOffset, out Quaternion localRotationOffset, out Transform? handUIParent);

    Vector3 GetPosition(BPNode bodyPart);
    Quaternion GetRotation(BPNode bodyPart);

    /// <summary>Where the part's ray begins, in its own frame, for devices that hold hand and pointer apart.</summary>
    Pose? GetPointer(BPNode bodyPart) => null;

    bool IsInPointingState(BPNode bodyPart) => true;

    bool GetIndexFingerPosition(BPNode bodyPart, out Vector3 position)
    {
        position = Vector3.Zero;
        return false;
    }

    /// <summary>The pose from which a voxel brush draws.</summary>
    bool GetCursorForHandDrawing(BPNode bodyPart, out Quaternion handToPinchCenterRotation, out Vector3 cursorOrigin)
    {
        (handToPinchCenterRotation, cursorOrigin) = (GetRotation(bodyPart), GetPosition(bodyPart));
        return true;
    }

    /// <summary>The visible model, if the device brings one; else <see cref="BodyPartManager"/> has its own.</summary>
    Template? Get3DModelRig(BPNode bodyPart, bool forRemotePeer, out bool doParentAndManage);

    /// <summary>The user's own model where the device keeps one.</summary>
    BodyPart3DModelRig? FindStandingRig(BPNode bodyPart) => null;

    /// <summary>Whether a press begins: true in one frame for each.</summary>
    bool GetActionStart(BPNode bodyPart, BPAction gesture);

    bool GetActionActive(BPNode bodyPart, BPAction gesture);

    /// <summary>How strongly the action is pressed, from 0 to 1.</summary>
    float GetActionStrength(BPNode bodyPart, BPAction gesture);

    /// <summary>Whether a press ends: true in one frame for each.</summary>
    bool GetActionEnd(BPNode bodyPart, BPAction gesture);

    bool SupportsGesture(BPNode bodyPart, BPAction gesture);
    Template? GetGestureIcon(BPNode bodyPart, BPAction gesture);
    float GetAxis(BPNode bodyPart, BPAxis anAxis);
    bool GetTouchpad(BPNode bodyPart, out Vector2 touchPosition);
    void PerformTouchPadClickFeedback(BPNode bodyPart);

    /// <summary>Metres from the middle of the touchpad to its rim.</summary>
    float GetTouchpadRadius(BPNode bodyPart);

    void PerformCollisionFeedback(BPNode bodyPart, float relativeSpeed);
    bool SupportsHandTracking();
    bool HandTrackingCanBeToggled();
    void SetHandTrackingEnabled(bool isEnabled);
    bool SupportsEyeTracking();

    bool GetEyesFixationPoint(out Vector3 fixationPoint)
    {
        fixationPoint = Vector3.Zero;
        return false;
    }

    /// <summary>Makes the slot's hand menu of edit mode; null for slots that carry none.</summary>
    Template? GetEditHandUIPrefabFor(BPNode bodyPart);
}
