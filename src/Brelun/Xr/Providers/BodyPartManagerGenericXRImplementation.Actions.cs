/*
 * Answers what a hand or the gaze is doing, from one of two sources. For a hand with a tracking
 * module, BareHands returns that module and its answer to a gesture stands; otherwise the slot's
 * BodyPartKeyMapping names the key or axis to read from the local input controller. GetAxis goes
 * by the mapping alone. Haptics run the other way, through Pulse to the device of the node.
 */
using Platform.Xr;
using static Brelun.Xr.AbstractInputController;

namespace Brelun.Xr;

/// <summary>Buttons, sticks, touchpads and haptics, by the key mapping of each slot.</summary>
public partial class BodyPartManagerGenericXRImplementation
{
    private AbstractInputController? Controls => m_localInput.OrNull();

    /// <summary>The module that answers for a bare hand. Null for hands with controllers, and for the gaze.</summary>
    private HandTrackingModule? BareHands(BPNode bodyPart) => IsHand(bodyPart) ? m_handTrackingModule.OrNull() : null;

    /// <summary>
    /// A false from the module is an answer too: the keys are asked only when there is no module,
    /// so a controller is not heard beside bare hands.
    /// </summary>
    public bool GetActionStart(BPNode bodyPart, BPAction gesture) =>
        BareHands(bodyPart)?.GetActionStart(bodyPart, gesture) ?? Controls?.GetKeyDown(MappingOf(bodyPart).KeyOf(gesture)) ?? false;

    public bool GetActionActive(BPNode bodyPart, BPAction gesture) =>
        BareHands(bodyPart)?.GetActionActive(bodyPart, gesture) ?? Controls?.GetKey(MappingOf(bodyPart).KeyOf(gesture)) ?? false;

    public bool GetActionEnd(BPNode bodyPart, BPAction gesture) =>
        BareHands(bodyPart)?.GetActionEnd(bodyPart, gesture) ?? Controls?.GetKeyUp(MappingOf(bodyPart).KeyOf(gesture)) ?? false;

    public float GetActionStrength(BPNode bodyPart, BPAction gesture)
    {
        if (BareHands(bodyPart) is { } hands)
            return hands.GetActionStrength(bodyPart, gesture);
        return gesture == BPAction.Select ? Controls?.GetAxis(MappingOf(bodyPart).m_selectAxis) ?? 0 : GetActionActive(bodyPart, gesture) ? 1 : 0;
    }

    /// <summary>
    /// The comparison binds tighter than the ?? before it, so the key counts only when no module
    /// answers.
    /// </summary>
    public bool SupportsGesture(BPNode bodyPart, BPAction gesture) =>
        BareHands(bodyPart)?.SupportsGesture(bodyPart, gesture) ?? MappingOf(bodyPart).KeyOf(gesture) != InputCodeKey.NONE;

    public Template? GetGestureIcon(BPNode bodyPart, BPAction gesture) =>
        gesture == BPAction.SecondarySelect ? MappingOf(bodyPart).m_secondarySelectIcon : null;

    public float GetAxis(BPNode bodyPart, BPAxis anAxis)
    {
        BodyPartKeyMapping mapping = MappingOf(bodyPart);
        InputCodeAxis code = anAxis switch
        {
            BPAxis.Horizontal => mapping.m_horizontalAxis,
            BPAxis.Vertical => mapping.m_verticalAxis,
            _ => InputCodeAxis.NONE,
        };
        return GameManager.ApplyDeadzone(Controls?.GetAxis(code) ?? 0, mapping.m_axisDeadzone);
    }

    public virtual bool GetTouchpad(BPNode bodyPart, out Vector2 touchPosition)
    {
        touchPosition = Vector2.Zero;
        if (BareHands(bodyPart) is { } hands)
            return hands.GetHandTouchpad(bodyPart, out touchPosition);
        BodyPartKeyMapping mapping = MappingOf(bodyPart);
        if (Controls is not { } controls || !controls.GetKey(mapping.m_touchpadTouchKey))
            return false;
        touchPosition = new Vector2(controls.GetAxis(mapping.m_touchpadHAxis), -controls.GetAxis(mapping.m_touchpadVAxis));
        // Brings the corners of a square pad onto the unit circle: (1, 1) becomes about (0.71,
        // 0.71), while (0.6, 0.6), with a squared length of 0.72, stays.
        if (touchPosition.LengthSquared() > 1)
            touchPosition = Vector2.Normalize(touchPosition);
        return true;
    }

    public float GetTouchpadRadius(BPNode bodyPart) => 0.00725f;

    public void PerformTouchPadClickFeedback(BPNode bodyPart) => Pulse(bodyPart, 0.06f, 0.12f);

    /// <summary>
    /// A speed of 3 gives a strength of 0.3; from 9.9 up it stays at 0.99, and 0 still gives 0.001.
    /// </summary>
    public void PerformCollisionFeedback(BPNode bodyPart, float relativeSpeed) =>
        Pulse(bodyPart, Math.Clamp(relativeSpeed * 0.1f, 0.001f, 0.99f), 0.06f);

    private void Pulse(BPNode bodyPart, float strength, float seconds)
    {
        // The cast keeps the node's number, so these three must have the same values in BPNode and
        // XrNode. A node without a device gets no pulse.
        if (bodyPart is BPNode.CenterEye or BPNode.LeftHand or BPNode.RightHand)
            World.Xr.DeviceAt((XrNode)bodyPart)?.SendImpulse(strength, seconds);
        else
            Log.Error($"Don't know how to convert: {bodyPart}");
    }
}
