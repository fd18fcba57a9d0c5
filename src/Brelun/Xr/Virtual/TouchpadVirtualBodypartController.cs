/*
 * Acts as the data source of a pointer driven by a thumb on a hand's touchpad. UpdateData places a
 * helper transform above the disc from the touch position, and the pointer reads its world pose
 * from there. A press of the touchpad is passed on as Select. ConfigureWith must run before any
 * pose is asked for, because it creates that transform; UpdateData then has to be called each
 * frame by the owner of the disc.
 */
namespace Brelun.Xr;

/// <summary>Moves a pointer over the disc of a hand menu as the thumb moves on the touchpad. It points down onto the disc.</summary>
public sealed partial class TouchpadVirtualBodypartController : BaseVirtualBodypartController, I_BodyPartVirtualDataSource
{
    private static readonly BodyPartCursorConfig s_cursorConfig = new()
    {
        inputType = BPInputType.Virtual,
        idealUIDistance = 0.01f,
        idealContextUIDistance = 0.01f,
        cursorNumSamples = 0,
    };

    private Transform? m_myTouchPadCursorTransform;

    protected override (BPNode Left, BPNode Right) Slots => (BPNode.LeftTouchpadCursor, BPNode.RightTouchpadCursor);

    public override void ConfigureWith(BodyPart myBodypart)
    {
        base.ConfigureWith(myBodypart);
        m_virtualBodyPart!.SetDataSource(this);
        // A second call may bring another hand or a new pointer, which is dealt with above, but
        // the helper transform is kept.
        if (m_myTouchPadCursorTransform is not null)
            return;
        // A child of this object, so it moves along with the disc while the pointer stands by
        // itself.
        m_myTouchPadCursorTransform = World.CreateObject("Touchpad cursor", SceneObject).Transform;
        // Pitched by 90 degrees, its forward axis points down onto the disc.
        m_myTouchPadCursorTransform.LocalEuler = new Vector3(90, 0, 0);
    }

    public override void SetActiveState(bool isActive)
    {
        base.SetActiveState(isActive);
        // The base may have refused because the hand is inactive, hence the look at the object's
        // real state.
        if (SceneObject.IsActive)
            m_virtualBodyPart.OrNull()?.GetCursor().ConfigureWith(s_cursorConfig);
    }

    /// <summary>Moves the pointer to where the thumb is, once a frame.</summary>
    /// <param name="currentDiskRadius">What the touchpad's unit disc becomes.</param>
    /// <param name="currentRaycastHeight">Above the disc.</param>
    public void UpdateData(bool shouldShowCursor, float currentDiskRadius, float currentRaycastHeight)
    {
        if (m_virtualBodyPart.OrNull() is not { } part || m_masterBodyPart.OrNull() is not { } master)
            return;
        if (!shouldShowCursor || !master.GetTouchpad(out Vector2 touch))
        {
            // Switches off the pointer alone. This object stays active, so the pointer can return
            // with the next touch.
            part.SetActiveState(false);
            return;
        }
        // The touchpad's Y becomes depth. A touch at (0.5, -1) with radius 0.04 and height 0.005
        // gives (0.02, 0.005, -0.04).
        m_myTouchPadCursorTransform!.LocalPosition = new Vector3(touch.X * currentDiskRadius, currentRaycastHeight, touch.Y * currentDiskRadius);
        if (part.GetActiveState())
            return;
        // Reached only when the pointer was off. It is switched on after the transform has been
        // moved, and updated at once so that it does not start from where the last touch ended.
        part.SetActiveState(true);
        part.ForceUpdate();
    }

    public Vector3 GetVirtualBodyPartPosition() => m_myTouchPadCursorTransform!.Position;
    public Quaternion GetVirtualBodyPartRotation() => m_myTouchPadCursorTransform!.Rotation;
    /// <summary>
    /// Asks for Select are answered with the hand's TouchpadPress; other actions never occur.
    /// </summary>
    public bool GetDeviceActionStart(BPAction anAction) => anAction == BPAction.Select && (m_masterBodyPart.OrNull()?.GetActionStart(BPAction.TouchpadPress) ?? false);
    public bool GetDeviceActionActive(BPAction anAction) => anAction == BPAction.Select && (m_masterBodyPart.OrNull()?.GetActionActive(BPAction.TouchpadPress) ?? false);
    public bool GetDeviceActionEnd(BPAction anAction) => anAction == BPAction.Select && (m_masterBodyPart.OrNull()?.GetActionEnd(BPAction.TouchpadPress) ?? false);

    public void PerformInterfaceClickFeedback()
    {
        // The pointer has no device to click, so the feedback goes to the hand's node.
        if (m_masterBodyPart.OrNull() is { } master)
            BodyPartManager.Instance.PerformTouchPadClickFeedback(master.m_bodyPartNode);
    }
}
