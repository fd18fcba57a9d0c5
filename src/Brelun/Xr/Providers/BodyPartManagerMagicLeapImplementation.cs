/*
 * Answers for the left and right hand from two MLBodyPartState records, and for the head's pose
 * from the main camera. OnFrame reads both simulated hands into the records, and the queries then
 * only look at what was read, so answers stay the same until the next read. StateOf is the gate
 * for the hand queries: it gives null for other slots, which turns into false, zero, null or
 * Gamepad. Cursor and menu placement come from the offsets that match the slot's current input
 * type.
 */
namespace Brelun.Xr;

/// <summary>A headset whose hands and controllers answer from a record each.</summary>
[FrameOrder(FrameOrder.BodyPartProviders)]
public sealed class BodyPartManagerMagicLeapImplementation : Component, I_BodyPartManagerImplementation
{
    /// <summary>How windows and menus sit on a slot, by what drives it. Degrees and metres.</summary>
    public sealed record InputTypeOffsets(BPInputType inputType)
    {
        public Vector3 m_cursorRotationOffset { get; init; }
        public Vector3 m_cursorPositionOffset { get; init; }
        public Vector3 m_chuiRotationOffset { get; init; }
        public Vector3 m_chuiPositionOffset { get; init; }
        /// <summary>
        /// The defaults of the three distances also serve an input type that has no authored entry,
        /// see OffsetsOf.
        /// </summary>
        public float m_idealUIdistance { get; init; } = 0.5f;
        public float m_idealContextUIdistance { get; init; } = 0.4f;
        public float m_minUIDistance { get; init; } = 0.3f;
    }

    private readonly MLBodyPartState m_leftState = new(), m_rightState = new();

    [Authored] public Template m_editModeHandUIPrefab = null!;
    [Authored] public InputTypeOffsets[] m_inputTypeOffsetsData = [];

    protected override void OnFrame()
    {
        // Must run once a frame and no more, because each read moves the gesture states on by one
        // sample; a second read would swallow the down and up moments.
        m_leftState.Read(World.Xr.Rig.Left);
        m_rightState.Read(World.Xr.Rig.Right);
    }

    private MLBodyPartState? StateOf(BPNode bodyPart) => bodyPart switch
    {
        BPNode.LeftHand => m_leftState,
        BPNode.RightHand => m_rightState,
        _ => null,
    };

    /// <summary>
    /// Null in two cases: the slot is no hand, or the hand's record keeps no gesture for that
    /// action. Callers turn both into false or zero.
    /// </summary>
    private MLGestureState? GestureOf(BPNode bodyPart, BPAction gesture) => StateOf(bodyPart)?.StateOf(gesture);

    private InputTypeOffsets OffsetsOf(BPNode bodyPart)
    {
        BPInputType type = GetBodyPartInputType(bodyPart);
        // The first entry with the type wins. Without one, a new record gives zero offsets and the
        // default distances, so callers need no null check.
        return Array.Find(m_inputTypeOffsetsData, offsets => offsets.inputType == type) ?? new InputTypeOffsets(type);
    }

    public bool IsBodyPartActive(BPNode bodyPart) => StateOf(bodyPart) is { m_handVisible: true };

    /// <summary>
    /// The record's controllerInUse flag decides between MotionControl and Hand, and through
    /// OffsetsOf it thereby also picks the cursor and menu offsets.
    /// </summary>
    public BPInputType GetBodyPartInputType(BPNode bodyPart) =>
        StateOf(bodyPart) is not { } state ? BPInputType.Gamepad : state.controllerInUse ? BPInputType.MotionControl : BPInputType.Hand;

    public void GetCursorConfig(BPNode bodyPart, out BodyPartCursorConfig cursorConfig)
    {
        InputTypeOffsets offsets = OffsetsOf(bodyPart);
        cursorConfig = new BodyPartCursorConfig
        {
            inputType = GetBodyPartInputType(bodyPart),
            idealUIDistance = offsets.m_idealUIdistance,
            idealContextUIDistance = offsets.m_idealContextUIdistance,
            minUIDistance = offsets.m_minUIDistance,
            usesTouchpadCursor = StateOf(bodyPart) is not null,
            localPositionOffset = offsets.m_cursorPositionOffset,
            localRotationOffset = Rotation.FromEuler(offsets.m_cursorRotationOffset),
        };
    }

    public void GetHandUIConfig(BPNode bodyPart, out Vector3 localPositionOffset, out Quaternion localRotationOffset, out Transform? handUIParent)
    {
        InputTypeOffsets offsets = OffsetsOf(bodyPart);
        (localPositionOffset, localRotationOffset, handUIParent) = (offsets.m_chuiPositionOffset, Rotation.FromEuler(offsets.m_chuiRotationOffset), null);
    }

    /// <summary>
    /// The head has no record, so its pose is taken live from the camera. Slots that are neither
    /// head nor hand get zero here and the identity in GetRotation.
    /// </summary>
    public Vector3 GetPosition(BPNode bodyPart) =>
        bodyPart == BPNode.CenterEye ? GameCamera.main.Transform.Position : StateOf(bodyPart)?.pose.Position ?? Vector3.Zero;

    public Quaternion GetRotation(BPNode bodyPart) =>
        bodyPart == BPNode.CenterEye ? GameCamera.main.Transform.Rotation : StateOf(bodyPart)?.pose.Rotation ?? Quaternion.Identity;

    public Pose? GetPointer(BPNode bodyPart) => StateOf(bodyPart)?.pointer;

    public Template? Get3DModelRig(BPNode bodyPart, bool forRemotePeer, out bool doParentAndManage)
    {
        doParentAndManage = true;
        return null;
    }

    public bool GetActionStart(BPNode bodyPart, BPAction gesture) => GestureOf(bodyPart, gesture)?.m_gestureDown ?? false;
    public bool GetActionActive(BPNode bodyPart, BPAction gesture) => GestureOf(bodyPart, gesture)?.m_gestureActive ?? false;
    public bool GetActionEnd(BPNode bodyPart, BPAction gesture) => GestureOf(bodyPart, gesture)?.m_gestureUp ?? false;

    /// <summary>
    /// Select uses the record's strength, which is 1 from the very sample where the gesture begins.
    /// The others follow GetActionActive, which turns true one sample later: on the first sample of
    /// a hold Select gives 1 and Grab gives 0.
    /// </summary>
    public float GetActionStrength(BPNode bodyPart, BPAction gesture) => gesture == BPAction.Select
        ? GestureOf(bodyPart, gesture)?.m_gestureStrength ?? 0
        : GetActionActive(bodyPart, gesture) ? 1 : 0;

    public bool SupportsGesture(BPNode bodyPart, BPAction gesture) => gesture != BPAction.SecondarySelect;
    public Template? GetGestureIcon(BPNode bodyPart, BPAction gesture) => null;

    public float GetAxis(BPNode bodyPart, BPAxis anAxis)
    {
        Vector2 axis = StateOf(bodyPart)?.m_virtualAxis ?? Vector2.Zero;
        // The vertical axis is turned over: a stick at (0.2, 0.5) gives 0.2 for Horizontal and
        // -0.5 for any other axis.
        return anAxis == BPAxis.Horizontal ? axis.X : -axis.Y;
    }

    public bool GetTouchpad(BPNode bodyPart, out Vector2 touchPosition)
    {
        // The nullable tells a touch in the very middle, which is true with (0, 0), from no touch,
        // which is false with the same place.
        Vector2? touch = StateOf(bodyPart)?.m_touch;
        touchPosition = touch ?? Vector2.Zero;
        return touch is not null;
    }

    public float GetTouchpadRadius(BPNode bodyPart) => 0.0135f;
    public void PerformTouchPadClickFeedback(BPNode bodyPart) { }
    public void PerformCollisionFeedback(BPNode bodyPart, float relativeSpeed) { }
    public bool SupportsHandTracking() => true;
    public bool HandTrackingCanBeToggled() => true;
    public void SetHandTrackingEnabled(bool isEnabled) { }
    public bool SupportsEyeTracking() => true;

    public Template? GetEditHandUIPrefabFor(BPNode bodyPart) => StateOf(bodyPart) is not null ? m_editModeHandUIPrefab : null;
}
