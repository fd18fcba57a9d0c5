/*
 * Turns one sample of a simulated hand into a pose, a pointer, four gestures and a touchpad. Read
 * takes the sample and passes the thumb on to HandleTouchpad as a place with a pressure, which
 * drives both the floating joystick and the press gesture. The gestures compare each sample with
 * the one before, so Read belongs in the frame loop, once a frame.
 */
using Platform.Xr;

namespace Brelun.Xr;

/// <summary>One hand of the headset, or the controller in it.</summary>
public sealed class MLBodyPartState
{
    /// <summary>
    /// Pressure above which a touch counts as a press; Read also derives the pressure of a light
    /// touch from it.
    /// </summary>
    private const float k_press = 0.075f;

    private readonly FloatingVirtualGamepad m_virtualGamepad = new(maxMagnitude: 1);

    public readonly MLGestureState menuGesture = new(), selectGesture = new(), grabGesture = new(), touchpadPressGesture = new();

    public Pose pose = Pose.Identity;
    public Pose? pointer;
    public bool controllerInUse = true;
    public bool m_handVisible;

    /// <summary>A joystick that floats on the touchpad.</summary>
    public Vector2 m_virtualAxis => m_virtualGamepad.GetVirtualAxis();

    /// <summary>Where the touchpad is touched; null while nothing touches it.</summary>
    public Vector2? m_touch { get; private set; }

    public MLGestureState? StateOf(BPAction action) => action switch
    {
        BPAction.Menu => menuGesture,
        BPAction.Select => selectGesture,
        BPAction.Grab => grabGesture,
        BPAction.TouchpadPress => touchpadPressGesture,
        _ => null,
    };

    public void Read(SimulatedHand hand)
    {
        (pose, pointer, m_handVisible) = (hand.Pose, hand.Pointer, hand.IsRaised);
        menuGesture.Sample(hand.Has(HandButtons.Menu));
        selectGesture.Sample(hand.Has(HandButtons.Select));
        grabGesture.Sample(hand.Has(HandButtons.Grab));
        // Three levels: 0 without a thumb, 1 for a press, and 0.0375 for a mere touch, which is
        // above zero and so touches, but stays below the 0.075 of a press.
        float pressure = hand.Thumb is null ? 0 : hand.Has(HandButtons.TouchpadPress) ? 1 : k_press / 2;
        HandleTouchpad(new Vector3(hand.Thumb ?? Vector2.Zero, pressure));
    }

    /// <summary>Takes place and pressure of one sample; without pressure nothing touches.</summary>
    public void HandleTouchpad(Vector3 touch)
    {
        var place = new Vector2(touch.X, touch.Y);
        m_touch = touch.Z > 0 ? place : null;
        if (touch.Z <= 0)
            m_virtualGamepad.TouchEnd();
        else if (m_virtualGamepad.IsOperating())
            m_virtualGamepad.TouchUpdate(place);
        else
            m_virtualGamepad.TouchBegin(place);
        // Sampled without pressure too, as a lifted thumb must be able to end a press.
        touchpadPressGesture.Sample(touch.Z > k_press);
    }
}
