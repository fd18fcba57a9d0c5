/*
 * Turns touches on the disc into input for the tracker that edits the held thing. SetActive takes
 * the hand's tracker when the page shows and stops its input when it hides. In between, OnFrame
 * first finds the pressed way, then eases m_motion towards it, and hands motion and scale to the
 * tracker. m_pressed links the buttons to this input, and m_moveView decides which arrows show.
 * Without a hand or a living tracker, a frame does nothing.
 */
using System.Globalization;

namespace Brelun.Manipulation;

/// <summary>
/// Buttons on the disc that move, turn and scale the held thing for as long as they are touched: for bare hands and
/// phones, which have no stick.
/// </summary>
[FrameOrder(FrameOrder.HandMenus)]
public sealed partial class HandUIPageGrabbing : HandUIPage
{
    /// <summary>How fast the input follows while a direction is pressed, and how fast it dies away.</summary>
    private static readonly (float Pressed, float Free) s_push = (1.5f, 20), s_turn = (2.5f, 7);

    private const float k_scaleInput = 0.5f;
    private const float k_leastInput = 0.001f;

    private BeaconTrackerEdit? m_editTracker;
    private BodyPartCursor? m_myBodyPartCursor;
    /// <summary>
    /// Eased input, each part from -1 to 1: x is left (plus) and right, y forward (plus) and back,
    /// z tilting up (plus) and down.
    /// </summary>
    private Vector3 m_motion;

    public override void SetActive(bool value)
    {
        base.SetActive(value);
        // Stands before the check for a hand, so that no old touch survives, even if there is no
        // hand.
        ClearAllActiveButtonStates();
        m_touchDetectorPressed = m_touchDetectorFocused = false;
        if (GetBodyPart() is not { } hand)
            return;
        if (value)
            TakeTarget(hand);
        else
            ForgetTarget();
    }

    protected override void OnFrame()
    {
        if (GetBodyPart() is not { } hand || m_editTracker.OrNull() is not { } tracker)
            return;
        if (hand.GetActionStart(BPAction.SecondarySelect) && m_optionsButton.GetActive())
        {
            OnOptionsPressed();
            return;
        }
        // Must run before m_pressed is read below, so that the input follows the touch of this
        // same frame.
        SimulateButtonPresses(hand);
        float delta = World.Clock.Delta;
        m_motion = new Vector3(
            Follow(m_motion.X, Way.Left, Way.Right, s_turn),
            Follow(m_motion.Y, Way.Forward, Way.Back, s_push),
            Follow(m_motion.Z, Way.TiltUp, Way.TiltDown, s_turn));
        tracker.SetInputMotionVector(new Vector3(Output(m_motion.X), Output(m_motion.Y), Output(m_motion.Z)));
        // Scaling isn't eased: it jumps to 0.5 or -0.5 and back to 0.
        tracker.SetInputScaleValue(m_pressed == Way.Grow ? k_scaleInput : m_pressed == Way.Shrink ? -k_scaleInput : 0);
        ShowInput(tracker);

        float Follow(float value, Way plus, Way minus, (float Pressed, float Free) speed)
        {
            float target = m_pressed == plus ? 1 : m_pressed == minus ? -1 : 0;
            // At 0.02 s a frame, a press of Forward covers 0.02 * 1.5 = 3% of the way to 1, giving
            // 0.03, then about 0.059. After release, 0.02 * 20 = 40% of the rest goes each frame.
            // The limit of 1 keeps a long frame from overshooting the target.
            return Scalar.Lerp(value, target, MathF.Min(delta * (target != 0 ? speed.Pressed : speed.Free), 1));
        }

        // Cuts only what goes out. If m_motion itself were cut, steps below 0.001 could never add
        // up from zero.
        static float Output(float value) => MathF.Abs(value) < k_leastInput ? 0 : value;
    }

    private void TakeTarget(BodyPart hand)
    {
        m_myBodyPartCursor = hand.GetCursor();
        m_editTracker = BeaconTrackerManager.Instance.GetBeaconTracker(hand.m_bodyPartNode) as BeaconTrackerEdit;
        // A tracker of another kind ends up here too, as the cast gives null. OnFrame then stays
        // idle.
        if (!m_editTracker.IsAlive())
        {
            Log.Error("No m_editTracker");
            return;
        }
        StopInput();
        if (m_editTracker.GetTargetBeacon() is { } beacon)
            m_targetSupportsScale = beacon.SupportsOperation(Beacon.SUPPORTED_OPERATIONS.EDIT_SCALE);
        m_optionsButton.SetActive(GetEditModeWindow()?.IsTargettingBeaconWithOptions() == true);
        GetParentHandUIWindow()?.OffsetFrame(k_loweredFrame);
        // Comes last, because it shows the petals by m_targetSupportsScale. It also clears the
        // motion left from the last use.
        SwitchToMovePress();
    }

    private void ForgetTarget()
    {
        // Before the tracker is dropped, since StopInput reaches it through m_editTracker.
        StopInput();
        (m_editTracker, m_myBodyPartCursor) = (null, null);
    }

    private void StopInput()
    {
        m_editTracker.OrNull()?.SetInputMotionVector(Vector3.Zero);
        m_editTracker.OrNull()?.SetInputScaleValue(0);
    }

    private void ShowInput(BeaconTrackerEdit tracker)
    {
        if (m_myBodyPartCursor.OrNull() is not { } cursor)
            return;
        if (m_moveView.IsActive)
        {
            m_moveCursorIconIndicator.OrNull()?.PlaceAt(cursor);
            m_moveCursorIconIndicator.OrNull()?.SetState(m_pressed == Way.Forward, m_pressed == Way.Back, m_pressed == Way.Left, m_pressed == Way.Right, null);
        }
        else if (tracker.GetInteractibleBeingEdited() is { } interactible)
        {
            // At most two decimals, with a point in every language: 1.256 shows as 1.26, and 1 as
            // 1.
            string scale = interactible.m_currentScale.ToString("0.##", CultureInfo.InvariantCulture);
            m_scaleText.SetText(scale);
            m_scaleCursorIconIndicator.OrNull()?.PlaceAt(cursor);
            m_scaleCursorIconIndicator.OrNull()?.SetState(m_pressed == Way.Grow, m_pressed == Way.Shrink, false, false, scale);
        }
    }
}
