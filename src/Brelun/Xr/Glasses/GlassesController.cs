using Platform.Xr;

namespace Brelun.Xr;

public enum GlassesButton { Home, Trigger, Grip, Touchpad, App }

/// <summary>What AR glasses know of the controller in one hand: its own buttons, and those on the screen of a phone in the right one.</summary>
public sealed class GlassesController(SimulatedRig rig, bool isLeft)
{
    private static readonly int s_buttonCount = Enum.GetValues<GlassesButton>().Length;

    private readonly bool[] m_held = new bool[s_buttonCount], m_before = new bool[s_buttonCount];

    private SimulatedHand Hand => rig.Hand(isLeft);

    public bool IsAvailable => Hand.IsRaised;
    public Pose Pose => Hand.Pose;
    public Pose? Pointer => Hand.Pointer;

    /// <summary>-1 to 1 on each axis; null while nothing touches the pad.</summary>
    public Vector2? Touch => Hand.Thumb ?? ScreenTouch;

    /// <summary>Where the phone's screen is touched; null while it is not. A screen can't be pressed: it is tapped.</summary>
    public Vector2? ScreenTouch => isLeft ? null : rig.Phone.Touch;

    public bool IsHeld(GlassesButton button) => m_held[(int)button];
    public bool WentDown(GlassesButton button) => m_held[(int)button] && !m_before[(int)button];
    public bool WentUp(GlassesButton button) => !m_held[(int)button] && m_before[(int)button];

    /// <summary>Reads the buttons, once a frame.</summary>
    public void Update()
    {
        m_held.CopyTo(m_before, 0);
        PhoneButtons screen = isLeft ? PhoneButtons.None : rig.Phone.Buttons;
        m_held[(int)GlassesButton.Home] = Hand.Has(HandButtons.Menu) || (screen & PhoneButtons.Home) != 0;
        m_held[(int)GlassesButton.Trigger] = Hand.Has(HandButtons.Select) || (screen & PhoneButtons.Trigger) != 0;
        m_held[(int)GlassesButton.Grip] = Hand.Has(HandButtons.Grab);
        m_held[(int)GlassesButton.App] = (screen & PhoneButtons.App) != 0;
        m_held[(int)GlassesButton.Touchpad] = Hand.Has(HandButtons.TouchpadPress);
    }
}
