/*
 * Answers what the rest of the program asks about body parts from two GlassesController objects,
 * one for each hand. OnFrame refreshes both once a frame and feeds touches of the phone's screen
 * to that hand's TapRecognizer; the query methods then only read this state. A touchpad press has
 * two sources, a recognised tap or the hand's own button, while the other actions map to one
 * button each. Hand menus hang before the eyes for a phone, and otherwise near the controller.
 */
using Platform.Xr;

namespace Brelun.Xr;

/// <summary>AR glasses with a controller, which may be a phone: no hands, no sticks, and a tap on the touchpad is a press.</summary>
[FrameOrder(FrameOrder.BodyPartProviders)]
public sealed class BodyPartManagerNRealImplementation : Component, I_BodyPartManagerImplementation
{
    [Authored] public Template m_handUIPrefab = null!;
    [Authored] public Template m_secondarySelectIcon = null!;

    /// <summary>The controller is a phone, whose place nobody tracks.</summary>
    [Authored(optional: true)] public bool m_isPhone = true;

    /// <summary>Where the menu of a phone stands, seen from the eyes: before the phone it would hide what one points at.</summary>
    private static readonly Vector3 s_menuInView = new(-0.15f, -0.11f, 0.5f);

    /// <summary>
    /// Only touches of the phone's screen reach these, and GlassesController reports them for the
    /// right hand alone, so the left one never sees a tap.
    /// </summary>
    private readonly TapRecognizer m_tapRecognizerLeft = new(), m_tapRecognizerRight = new();
    private GlassesController m_leftController = null!, m_rightController = null!;
    private Transform? m_handUIContainer;

    protected override void OnCreated()
    {
        (m_leftController, m_rightController) = (new(World.Xr.Rig, isLeft: true), new(World.Xr.Rig, isLeft: false));
        if (UIManager.Instance.OrNull() is { } manager)
            manager.m_chuiMoveTooltipMC = "";
    }

    protected override void OnFrame()
    {
        foreach (BPNode hand in (ReadOnlySpan<BPNode>)[BPNode.LeftHand, BPNode.RightHand])
        {
            GlassesController controller = ControllerOf(hand);
            // Comes before the check below, so that the held and previous states move on even
            // while the hand is down. A second call in one frame would wipe out WentDown and
            // WentUp.
            controller.Update();
            if (!controller.IsAvailable)
                continue;
            TapRecognizer taps = TapsOf(hand);
            // Has to run before this frame's touch is told. A tap is recognised in the frame in
            // which the finger is gone: IsTapActive is set at once, IsTapDown follows one frame
            // later, IsTapUp the frame after, and then all three are clear.
            taps.UpdateInternals();
            // ScreenTouch and not Touch: a thumb on the hand's own pad makes no taps, since that
            // pad has a real press.
            if (controller.ScreenTouch is { } touch)
                taps.TouchActive(touch);
            else
                taps.TouchInactive();
            // A touch while the trigger moves is part of that.
            if (controller.WentDown(GlassesButton.Trigger) || controller.WentUp(GlassesButton.Trigger))
                taps.InvalidateCurrentAction();
        }
    }

    private static bool IsHand(BPNode bodyPart) => bodyPart is BPNode.LeftHand or BPNode.RightHand;
    /// <summary>
    /// Whatever is not the left hand gets the right controller, which is why the pose queries ask
    /// IsHand first.
    /// </summary>
    private GlassesController ControllerOf(BPNode bodyPart) => bodyPart == BPNode.LeftHand ? m_leftController : m_rightController;
    private TapRecognizer TapsOf(BPNode bodyPart) => bodyPart == BPNode.LeftHand ? m_tapRecognizerLeft : m_tapRecognizerRight;

    /// <summary>
    /// TouchpadPress is missing because taps count for it too; the three action queries handle it
    /// before they come here. Null makes them answer false.
    /// </summary>
    private static GlassesButton? ButtonOf(BPAction action) => action switch
    {
        BPAction.Menu => GlassesButton.Home,
        BPAction.Select => GlassesButton.Trigger,
        BPAction.Grab => GlassesButton.Grip,
        BPAction.SecondarySelect => GlassesButton.App,
        _ => null,
    };

    public bool IsBodyPartActive(BPNode bodyPart) => IsHand(bodyPart) && ControllerOf(bodyPart).IsAvailable;

    public BPInputType GetBodyPartInputType(BPNode bodyPart) =>
        !IsHand(bodyPart) ? BPInputType.Gamepad : m_isPhone ? BPInputType.PhoneScreen : BPInputType.MotionControl;

    public void GetCursorConfig(BPNode bodyPart, out BodyPartCursorConfig cursorConfig) => cursorConfig = new BodyPartCursorConfig
    {
        inputType = GetBodyPartInputType(bodyPart),
        idealUIDistance = 1,
        idealContextUIDistance = 0.35f,
        minUIDistance = 0.2f,
        usesTouchpadCursor = IsHand(bodyPart),
    };

    /// <summary>
    /// With a phone the offset is zero, because the container already carries the distance from the
    /// eyes. Otherwise the menu gets no parent from here, just an offset of 0.14 along Z.
    /// </summary>
    public void GetHandUIConfig(BPNode bodyPart, out Vector3 localPositionOffset, out Quaternion localRotationOffset, out Transform? handUIParent)
    {
        (localPositionOffset, localRotationOffset, handUIParent) = (m_isPhone ? Vector3.Zero : new Vector3(0, 0, 0.14f), Quaternion.Identity, null);
        if (!m_isPhone)
            return;
        // Made at the first request and kept for both hands; made anew if it has been destroyed.
        // As a child of the camera's object it follows the head.
        if (!m_handUIContainer.IsAlive())
        {
            m_handUIContainer = World.CreateObject("Phone menu", GameCamera.main.SceneObject).Transform;
            m_handUIContainer.LocalPosition = s_menuInView;
        }
        handUIParent = m_handUIContainer;
    }

    public Vector3 GetPosition(BPNode bodyPart) => IsHand(bodyPart) ? ControllerOf(bodyPart).Pose.Position : Vector3.Zero;
    public Quaternion GetRotation(BPNode bodyPart) => IsHand(bodyPart) ? ControllerOf(bodyPart).Pose.Rotation : Quaternion.Identity;
    public Pose? GetPointer(BPNode bodyPart) => IsHand(bodyPart) ? ControllerOf(bodyPart).Pointer : null;

    public Template? Get3DModelRig(BPNode bodyPart, bool forRemotePeer, out bool doParentAndManage)
    {
        doParentAndManage = false;
        return null;
    }

    public bool GetActionStart(BPNode bodyPart, BPAction gesture) => gesture == BPAction.TouchpadPress
        ? TapsOf(bodyPart).IsTapDown || ControllerOf(bodyPart).WentDown(GlassesButton.Touchpad)
        : ButtonOf(gesture) is { } button && ControllerOf(bodyPart).WentDown(button);

    public bool GetActionActive(BPNode bodyPart, BPAction gesture) => gesture == BPAction.TouchpadPress
        ? TapsOf(bodyPart).IsTapActive || ControllerOf(bodyPart).IsHeld(GlassesButton.Touchpad)
        : ButtonOf(gesture) is { } button && ControllerOf(bodyPart).IsHeld(button);

    public bool GetActionEnd(BPNode bodyPart, BPAction gesture) => gesture == BPAction.TouchpadPress
        ? TapsOf(bodyPart).IsTapUp || ControllerOf(bodyPart).WentUp(GlassesButton.Touchpad)
        : ButtonOf(gesture) is { } button && ControllerOf(bodyPart).WentUp(button);

    /// <summary>
    /// Buttons know only down or up, so the strength jumps between 0 and 1. Actions other than Grab
    /// and Select give 0 even while they are held.
    /// </summary>
    public float GetActionStrength(BPNode bodyPart, BPAction gesture) =>
        gesture is BPAction.Grab or BPAction.Select && GetActionActive(bodyPart, gesture) ? 1 : 0;

    public bool SupportsGesture(BPNode bodyPart, BPAction gesture) => true;
    public Template? GetGestureIcon(BPNode bodyPart, BPAction gesture) => m_secondarySelectIcon;
    public float GetAxis(BPNode bodyPart, BPAxis anAxis) => 0;

    public bool GetTouchpad(BPNode bodyPart, out Vector2 touchPosition)
    {
        // A tap becomes a press only after the finger has left, when Touch is already null. The
        // place where the tap began stands in until the press is over, so that the press still has
        // a position.
        Vector2? touch = ControllerOf(bodyPart).Touch ?? (TapsOf(bodyPart).IsTapActive ? TapsOf(bodyPart).GetTapPosition() : null);
        touchPosition = touch ?? Vector2.Zero;
        return touch is not null;
    }

    public float GetTouchpadRadius(BPNode bodyPart) => 0.00725f;
    /// <summary>
    /// The cast relies on both enums giving the hands the same numbers.
    /// </summary>
    public void PerformTouchPadClickFeedback(BPNode bodyPart) => World.Xr.DeviceAt((XrNode)bodyPart)?.SendImpulse(0.8f, 0.1f);
    public void PerformCollisionFeedback(BPNode bodyPart, float relativeSpeed) => PerformTouchPadClickFeedback(bodyPart);
    public bool SupportsHandTracking() => false;
    public bool HandTrackingCanBeToggled() => false;
    public void SetHandTrackingEnabled(bool isEnabled) { }
    public bool SupportsEyeTracking() => false;

    public Template? GetEditHandUIPrefabFor(BPNode bodyPart) => IsHand(bodyPart) ? m_handUIPrefab : null;
}
