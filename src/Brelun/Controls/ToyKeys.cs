using Platform.Input;
using Platform.Xr;
using static Brelun.Controls.DeskState;

namespace Brelun.Controls;

/// <summary>
/// The keys of toys. Each means the same on all of them; a toy chooses those that it has, the word for each and what it
/// stands for on a game controller.
/// </summary>
public static class ToyKeys
{
    /// <summary>Seconds after a jump in which another press means that it shall fly, also if it has just landed.</summary>
    public const float k_twice = 0.5f;

    /// <param name="strength">How far it pushes a stick: keys can only be pressed fully.</param>
    public static KeyUse ForwardBack(string words, PadAxis axis, float strength = 1) => UpDown(words, Key.W, Key.S, axis, strength);
    public static KeyUse Turn(string words, PadAxis axis, float strength = 1) => LeftRight(words, Key.A, Key.D, axis, strength);

    /// <summary>Keys for up and down of what has wings: up pulls the nose up, if the axis is that of a stick which is pulled for it.</summary>
    public static KeyUse HigherLower(string words, PadAxis axis, float strength = 1) => UpDown(words, Key.Up, Key.Down, axis, strength);

    /// <summary>A key to each side: the toy turns there, or rolls.</summary>
    public static KeyUse Sideways(string words, PadAxis axis, float strength = 1) => LeftRight(words, Key.Left, Key.Right, axis, strength);

    /// <summary>Key that lets it jump. In the air it hovers or flies.</summary>
    public static KeyUse Jump(string words, GamepadButtons button) => PadKeys.Press(words, Key.Space, button);

    /// <summary>Holds a boost or a gallop.</summary>
    public static KeyUse Boost(string words, GamepadButtons button) => PadKeys.Press(words, Key.LeftShift, button);

    /// <summary>Switches something such as smoke: one press on, the next one off.</summary>
    public static KeyUse Switch(string words, GamepadButtons button, Func<bool> isOn) => PadKeys.Press(words, Key.LeftShift, button, isOn);

    /// <summary>Key for what the toy does, such as kick, fire, brake or start.</summary>
    public static KeyUse Act(string words, GamepadButtons button) => PadKeys.Press(words, Key.E, button);

    /// <summary>Changes something with each press, such as gear or nozzles.</summary>
    public static KeyUse Change(string words, GamepadButtons button) => PadKeys.Press(words, Key.Q, button);

    private static KeyUse UpDown(string words, Key up, Key down, PadAxis axis, float strength) =>
        new(Driving, words, up, down) { Steers = (keys, pad) => Push(pad, axis, -keys.Axis * strength), PadNames = PadKeys.NamesOf(axis) };

    private static KeyUse LeftRight(string words, Key left, Key right, PadAxis axis, float strength) =>
        new(Driving, words, left, right) { Steers = (keys, pad) => Push(pad, axis, keys.Axis * strength), PadNames = PadKeys.NamesOf(axis) };

    private static void Push(SimulatedGamepad pad, PadAxis axis, float value)
    {
        switch (axis)
        {
            case PadAxis.LeftAcross: pad.LeftStick += new Vector2(value, 0); break;
            case PadAxis.LeftAlong: pad.LeftStick += new Vector2(0, value); break;
            case PadAxis.RightAcross: pad.RightStick += new Vector2(value, 0); break;
            case PadAxis.RightAlong: pad.RightStick += new Vector2(0, value); break;
            case PadAxis.RightPulled: pad.RightStick -= new Vector2(0, value); break;
            case PadAxis.Pedals: PadKeys.Pull(pad, value); break;
        }
    }
}

/// <summary>What the positive one of two keys does to a game controller.</summary>
public enum PadAxis
{
    /// <summary>Sticks, to the right.</summary>
    LeftAcross, RightAcross,

    /// <summary>Sticks, away from the user.</summary>
    LeftAlong, RightAlong,

    /// <summary>The right stick, towards the user.</summary>
    RightPulled,

    /// <summary>The right trigger; the left one for the other key.</summary>
    Pedals,
}
