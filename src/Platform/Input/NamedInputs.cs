using Platform.Xr;

namespace Platform.Input;

/// <summary>
/// Buttons and axes by name, as input settings bind them to the simulated devices. A name without a binding is never
/// pressed and reads 0. Look names up once and ask by index.
/// </summary>
public sealed class NamedInputs
{
    // Vertical axes are positive downwards.
    private static readonly (string Name, Func<SimulatedRig, float> Read)[] s_axes =
    [
        ("CONTROLLER_LEFT_STICK_HORIZONTAL", rig => rig.Gamepad.LeftStick.X),
        ("CONTROLLER_LEFT_STICK_VERTICAL", rig => -rig.Gamepad.LeftStick.Y),
        ("CONTROLLER_RIGHT_STICK_HORIZONTAL", rig => rig.Gamepad.RightStick.X),
        ("CONTROLLER_RIGHT_STICK_VERTICAL", rig => -rig.Gamepad.RightStick.Y),
        ("CONTROLLER_LEFT_TRIGGER", rig => rig.Gamepad.LeftTrigger + rig.Left.Trigger),
        ("CONTROLLER_RIGHT_TRIGGER", rig => rig.Gamepad.RightTrigger + rig.Right.Trigger),
        ("MO_CO_TOUCH_X_LEFT", rig => rig.Left.Thumb?.X ?? 0),
        ("MO_CO_TOUCH_Y_LEFT", rig => -rig.Left.Thumb?.Y ?? 0),
        ("MO_CO_TOUCH_X_RIGHT", rig => rig.Right.Thumb?.X ?? 0),
        ("MO_CO_TOUCH_Y_RIGHT", rig => -rig.Right.Thumb?.Y ?? 0),
    ];

    private static readonly (string Name, Func<SimulatedRig, bool> IsHeld)[] s_buttons =
    [
        ("XBOX_A", rig => rig.Gamepad.Has(GamepadButtons.A) || rig.Right.Has(HandButtons.SecondSelect)),
        ("XBOX_B", rig => rig.Gamepad.Has(GamepadButtons.B) || rig.Right.Has(HandButtons.Cancel)),
        ("XBOX_X", rig => rig.Gamepad.Has(GamepadButtons.X) || rig.Left.Has(HandButtons.SecondSelect)),
        ("XBOX_Y", rig => rig.Gamepad.Has(GamepadButtons.Y) || rig.Left.Has(HandButtons.Cancel)),
        ("XBOX_LEFT_BUMPER", rig => rig.Gamepad.Has(GamepadButtons.LeftBumper)),
        ("XBOX_RIGHT_BUMPER", rig => rig.Gamepad.Has(GamepadButtons.RightBumper)),
        ("CONTROLLER_LEFT_MENU", rig => rig.Gamepad.Has(GamepadButtons.Back) || rig.Left.Has(HandButtons.Menu)),
        ("CONTROLLER_RIGHT_MENU", rig => rig.Gamepad.Has(GamepadButtons.Start) || rig.Right.Has(HandButtons.Menu)),
        ("CONTROLLER_LEFT_STICK_CLICK", rig => rig.Gamepad.Has(GamepadButtons.LeftStick)),
        ("CONTROLLER_RIGHT_STICK_CLICK", rig => rig.Gamepad.Has(GamepadButtons.RightStick)),
        ("MO_CO_GRIP_LEFT", rig => rig.Left.Has(HandButtons.Grab)),
        ("MO_CO_GRIP_RIGHT", rig => rig.Right.Has(HandButtons.Grab)),
        ("MO_CO_SELECT_LEFT", rig => rig.Left.Has(HandButtons.Select)),
        ("MO_CO_SELECT_RIGHT", rig => rig.Right.Has(HandButtons.Select)),
        ("MO_CO_TOUCHPADPRESS_LEFT", rig => rig.Left.Has(HandButtons.TouchpadPress)),
        ("MO_CO_TOUCHPADPRESS_RIGHT", rig => rig.Right.Has(HandButtons.TouchpadPress)),
        ("MO_CO_TOUCHPADTOUCH_LEFT", rig => rig.Left.Thumb is not null),
        ("MO_CO_TOUCHPADTOUCH_RIGHT", rig => rig.Right.Thumb is not null),
    ];

    private readonly SimulatedRig m_rig;
    private readonly float[] m_axes = new float[s_axes.Length];
    private readonly bool[] m_held = new bool[s_buttons.Length];
    private readonly bool[] m_heldBefore = new bool[s_buttons.Length];

    internal NamedInputs(SimulatedRig rig) => m_rig = rig;

    /// <summary>Number of an axis. -1 when nothing is bound to the name.</summary>
    public static int FindAxis(string name) => Array.FindIndex(s_axes, axis => axis.Name == name);

    /// <summary>Number of a button. -1 when nothing is bound to the name.</summary>
    public static int FindButton(string name) => Array.FindIndex(s_buttons, button => button.Name == name);

    /// <summary>Where an axis stands, from -1 to 1.</summary>
    public float Axis(int index) => index < 0 ? 0 : m_axes[index];

    public bool IsHeld(int index) => index >= 0 && m_held[index];

    /// <summary>Whether a button was pressed in this frame; never in the same one as <see cref="WentUp"/>.</summary>
    public bool WentDown(int index) => index >= 0 && m_held[index] && !m_heldBefore[index];

    public bool WentUp(int index) => index >= 0 && !m_held[index] && m_heldBefore[index];

    internal void Refresh()
    {
        for (int i = 0; i < m_axes.Length; i++)
            m_axes[i] = Math.Clamp(s_axes[i].Read(m_rig), -1, 1);
        m_held.CopyTo(m_heldBefore, 0);
        for (int i = 0; i < m_held.Length; i++)
            m_held[i] = s_buttons[i].IsHeld(m_rig);
    }
}
