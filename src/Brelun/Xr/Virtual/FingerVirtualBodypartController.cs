/*
 * Acts as the data source of a pointer that sits on the index fingertip. Whoever asks the pointer
 * for its pose arrives at UpdateData, which reads the fingertip once a frame and then either keeps
 * a press going or looks for a widget to press. The action queries only read m_myGestureState,
 * which OnFrame advances. ConfigureWith has to come first, since it provides both the hand and the
 * pointer.
 */
namespace Brelun.Xr;

/// <summary>Presses widgets by touching them with the index fingertip of a bare hand. Distances are metres at world scale 1.</summary>
public sealed partial class FingerVirtualBodypartController : BaseVirtualBodypartController, I_BodyPartVirtualDataSource
{
    private static readonly BodyPartCursorConfig s_cursorConfig = new()
    {
        inputType = BPInputType.Virtual,
        idealUIDistance = 0.01f,
        idealContextUIDistance = 0.01f,
        cursorNumSamples = 0,
    };

    private readonly HandGestureState m_myGestureState = new(BPAction.Select);
    private Vector3 m_position;
    private Quaternion m_rotation = Quaternion.Identity;
    /// <summary>
    /// Matches no frame, so the first query does update.
    /// </summary>
    private int m_updatedOnFrameCount = -1;

    private BodyPartCursor? Cursor => m_virtualBodyPart.OrNull()?.GetCursor();

    protected override (BPNode Left, BPNode Right) Slots => (BPNode.LeftFingerCursor, BPNode.RightFingerCursor);

    public override void ConfigureWith(BodyPart myBodypart)
    {
        base.ConfigureWith(myBodypart);
        // Only after the base call, which creates the pointer if there is none yet.
        m_virtualBodyPart!.SetDataSource(this);
    }

    public override void SetActiveState(bool isActive)
    {
        base.SetActiveState(isActive);
        // Asks the object rather than the argument, because the base refuses to activate while the
        // hand is inactive.
        if (SceneObject.IsActive)
            Cursor?.ConfigureWith(s_cursorConfig);
    }

    protected override void OnFrame()
    {
        m_myGestureState.Update();
        // The knob shows only while its ray meets a widget or a handle, not on other things.
        if (Cursor is { SceneObject.IsActive: true } cursor)
            cursor.SetCursorVisibility(cursor.GetHitLayer() is Layers.UI or Layers.UI_GRAB_ONLY);
    }

    public Vector3 GetVirtualBodyPartPosition()
    {
        UpdateData();
        return m_position;
    }

    public Quaternion GetVirtualBodyPartRotation()
    {
        UpdateData();
        return m_rotation;
    }

    /// <summary>
    /// Select is the one action a fingertip knows. These three do not call UpdateData, so they tell
    /// the state as the last pose query or OnFrame left it.
    /// </summary>
    public bool GetDeviceActionStart(BPAction anAction) => anAction == BPAction.Select && m_myGestureState.m_gestureDown;
    public bool GetDeviceActionActive(BPAction anAction) => anAction == BPAction.Select && m_myGestureState.m_gestureActive;
    public bool GetDeviceActionEnd(BPAction anAction) => anAction == BPAction.Select && m_myGestureState.m_gestureUp;
    public void PerformInterfaceClickFeedback() { }

    /// <summary>Looks where the fingertip is, once in a frame however many ask.</summary>
    public void UpdateData()
    {
        // Without a hand the last pose stays valid and the frame is not marked as done.
        if (m_updatedOnFrameCount == World.Clock.Frame || m_masterBodyPart.OrNull() is not { } hand)
            return;
        // Marked before the work, so that a pose query made in the course of it returns at once
        // instead of starting over.
        m_updatedOnFrameCount = World.Clock.Frame;
        bool isTracked = hand.GetIndexFingerPosition(out Vector3 tip);
        NoteMotion(isTracked, tip);
        // While a start or an end is being reported nothing may begin or stop, so that readers get
        // to see each of them. The motion is still noted above, which keeps the speed free of
        // gaps.
        if (m_myGestureState.m_gestureDown || m_myGestureState.m_gestureUp)
            return;
        // Losing the finger hides the cursor but does not end a press; that is decided when the
        // finger is tracked again.
        if (!isTracked)
            Cursor?.SceneObject.SetActive(false);
        else if (m_elementBeingActivated.IsHeld())
            KeepPressing(hand, tip);
        else
            LookForElement(hand, tip);
    }
}
