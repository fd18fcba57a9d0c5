/*
 * Turns the thumb on the touchpad into input for the edit tracker of the hand's held thing.
 * SetActive fetches the cursor, tracker and target beacon, and drops them again once the input is
 * zeroed. In between, OnFrame reads the touch, shapes it and either sends it to the tracker and
 * the layer of the current mode, or puts both to rest. m_scaleMode decides whether a deflection
 * scales or moves, and m_virtualGamepad remembers where the touch began.
 */
using System.Globalization;

namespace Brelun.Manipulation;

/// <summary>
/// The touchpad as a floating joystick for the held thing: it moves and turns it or, after a double press, scales it.
/// </summary>
[FrameOrder(FrameOrder.HandMenus)]
public sealed partial class HandUIPageGrabbingTouchpad : HandUIPage
{
    /// <summary>Turns metres of a sliding thumb into deflection.</summary>
    private const float k_slideGain = 1200;

    private const float k_deadzone = 0.1f;

    /// <summary>How many times as strong as the other one axis must be to rule alone.</summary>
    private const float k_axisLock = 0.3f;

    private const float k_leastInput = 0.05f;

    [Authored] public HandUIPageGrabbingTouchpadLayer m_moveLayer = null!;
    [Authored] public HandUIPageGrabbingTouchpadLayer m_scaleLayer = null!;

    private readonly FloatingVirtualGamepad m_virtualGamepad = new(1);
    /// <summary>
    /// Null while no target is taken, and also when the hand's tracker is not a BeaconTrackerEdit;
    /// input then goes nowhere.
    /// </summary>
    private BeaconTrackerEdit? m_editTracker;
    private BodyPartCursor? m_myBodyPartCursor;
    private Beacon? m_targetBeacon;
    /// <summary>
    /// In metres; TakeTarget replaces it with the radius of the hand's own touchpad.
    /// </summary>
    private float m_touchpadRadius = 0.0135f;
    private Vector2 m_lastTouchpadPos;

    /// <summary>The disc is pressed, and not a petal at its rim.</summary>
    private bool m_isDiscPressed;

    protected override void OnCreated()
    {
        MakeSounds();
        MakePetals();
    }

    protected override void OnStart()
    {
        base.OnStart();
        if (GetBodyPart() is not { } hand)
            return;
        // Once per layer only: for the left hand the call mirrors the hint by multiplying with -1,
        // so a second call would flip it back.
        m_moveLayer.SetControllingBodypart(hand.m_bodyPartNode);
        m_scaleLayer.SetControllingBodypart(hand.m_bodyPartNode);
    }

    public override void SetActive(bool value)
    {
        base.SetActive(value);
        if (GetBodyPart() is not { } hand)
            return;
        if (value)
            TakeTarget(hand);
        else
            ForgetTarget();
    }

    public override void BodyPartInputTypeChanged(BPInputType inputType)
    {
        m_moveLayer.BodyPartInputTypeChanged(inputType);
        m_scaleLayer.BodyPartInputTypeChanged(inputType);
    }

    protected override void OnFrame()
    {
        if (GetBodyPart() is not { } hand || m_myBodyPartCursor.OrNull() is not { } cursor)
            return;
        bool isTouched = hand.GetTouchpad(out Vector2 touch);
        m_moveLayer.SetTouchpadActive(isTouched);
        m_scaleLayer.SetTouchpadActive(isTouched);
        if (hand.GetActionStart(BPAction.SecondarySelect))
            TriggerModeChange();
        // Judged anew only at a press or while sliding over the menu, so a press that began on the
        // disc keeps counting while the thumb moves on. Sliding without a new press clears it.
        if (DeskControls.IsSlidingOverMenuOf(hand) || hand.GetActionStart(BPAction.TouchpadPress))
            m_isDiscPressed = hand.GetActionStart(BPAction.TouchpadPress) && !IsThumbAtRim(hand);
        Vector2 input = ReadInput(isTouched, touch);
        // Must follow ReadInput, which brings the virtual axis up to this frame.
        if (m_virtualGamepad.GetVirtualAxis().Length() > k_longestPress)
            m_doublePressCounter.StopCooldown();
        // On the desk's hand menu the disc must be pressed as well; elsewhere a touch with enough
        // deflection will do.
        if (input.Length() > k_leastInput && (m_isDiscPressed || !DeskControls.IsOnHandMenu))
            Apply(input, cursor);
        else
            Rest();
    }

    private void TakeTarget(BodyPart hand)
    {
        m_myBodyPartCursor = hand.GetCursor();
        m_editTracker = BeaconTrackerManager.Instance.GetBeaconTracker(hand.m_bodyPartNode) as BeaconTrackerEdit;
        m_editTracker.OrNull()?.SetInputMotionVector(Vector3.Zero);
        m_targetBeacon = m_editTracker.OrNull()?.GetTargetBeacon();
        m_touchpadRadius = hand.GetTouchpadRadius();
        ShowWhatTargetAllows();
        StartInMoveMode();
    }

    private void ForgetTarget()
    {
        // Before the fields are cleared, because StopInput reaches the tracker through
        // m_editTracker; otherwise the last motion would stay set there.
        StopInput();
        (m_editTracker, m_myBodyPartCursor, m_targetBeacon) = (null, null, null);
        m_virtualGamepad.TouchEnd();
    }

    /// <summary>Where the thumb is, and a push in the direction in which it slides.</summary>
    private Vector2 ReadInput(bool isTouched, Vector2 touch)
    {
        if (!isTouched)
        {
            m_virtualGamepad.TouchEnd();
            return Vector2.Zero;
        }
        if (!m_virtualGamepad.IsOperating())
        {
            // A mouse sees the arrows on the disc.
            m_virtualGamepad.TouchBegin(DeskControls.IsOnHandMenu ? Vector2.Zero : touch);
            // Makes the slide of the first frame zero, whatever place the previous touch ended at.
            m_lastTouchpadPos = touch;
        }
        m_virtualGamepad.TouchUpdate(touch);
        // With a radius of 0.0135 the factor is 16.2, so a change of 0.05 in one frame adds 0.81
        // to the deflection.
        Vector2 slide = (touch - m_lastTouchpadPos) * (m_touchpadRadius * k_slideGain);
        m_lastTouchpadPos = touch;
        return Shape(slide + m_virtualGamepad.GetVirtualAxis());
    }

    private static Vector2 Shape(Vector2 input)
    {
        // Slide and stick together can exceed 1; shortening the vector keeps its direction.
        if (input.LengthSquared() > 1)
            input = Vector2.Normalize(input);
        input = new Vector2(GameManager.ApplyDeadzone(input.X, k_deadzone), GameManager.ApplyDeadzone(input.Y, k_deadzone));
        // The lock compares the difference of the strengths: 0.8 and 0.4 differ by 0.4, so the
        // weaker axis becomes 0, while 0.6 and 0.4 both stay.
        float difference = MathF.Abs(input.X) - MathF.Abs(input.Y);
        return difference > k_axisLock ? input with { Y = 0 } : difference < -k_axisLock ? input with { X = 0 } : input;
    }

    private void Apply(Vector2 input, BodyPartCursor cursor)
    {
        // Scaling uses the vertical part only. A null text in move mode leaves the cursor without
        // one.
        if (m_scaleMode)
            m_editTracker.OrNull()?.SetInputScaleValue(input.Y);
        else
            m_editTracker.OrNull()?.SetInputMotionVector(new Vector3(input, 0));
        (m_scaleMode ? m_scaleLayer : m_moveLayer).SetTransforming(m_scaleMode ? ScaleText : null, input, cursor);
    }

    private void Rest()
    {
        m_moveLayer.SetNotTransforming();
        m_scaleLayer.SetNotTransforming();
        StopInput();
    }

    private void StopInput()
    {
        m_editTracker.OrNull()?.SetInputMotionVector(Vector3.Zero);
        m_editTracker.OrNull()?.SetInputScaleValue(0);
    }

    /// <summary>
    /// At most two decimals, with a point in any language: 1.256 gives "1.26" and 1 gives "1". Null
    /// when nothing is being edited.
    /// </summary>
    private string? ScaleText => m_editTracker.OrNull()?.GetInteractibleBeingEdited()?.m_currentScale.ToString("0.##", CultureInfo.InvariantCulture);
}
