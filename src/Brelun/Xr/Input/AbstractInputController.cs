/*
 * Translates stored axis and key codes into indices of named inputs and asks World.Input about
 * them. Two static tables, filled once by their initialisers, hold the index for each code, so the
 * enum numbers double as array positions. Every read goes through IndexOf, which turns a code
 * outside its table into -1. CodeOf goes the other way for game controllers, from a button to its
 * stored code.
 */
using Platform.Input;
using Platform.Xr;

namespace Brelun.Xr;

/// <summary>Reads buttons and axes by the codes that toys and key maps store.</summary>
public sealed class AbstractInputController : Component
{
    /// <summary>
    /// The order must match the numbers of InputCodeAxis, from R_HORIZ at 0 to L_TOUCHPAD_VERT at
    /// 10. GetAxis works TRIGGER out from TRIGGER_L and TRIGGER_R, so the entry at 4 only keeps the
    /// later ones in place.
    /// </summary>
    private static readonly int[] s_axes = Array.ConvertAll(
    [
        "CONTROLLER_RIGHT_STICK_HORIZONTAL", "CONTROLLER_RIGHT_STICK_VERTICAL",
        "CONTROLLER_LEFT_STICK_HORIZONTAL", "CONTROLLER_LEFT_STICK_VERTICAL",
        "XBOX_SHARED_TRIGGER", "CONTROLLER_LEFT_TRIGGER", "CONTROLLER_RIGHT_TRIGGER",
        "MO_CO_TOUCH_X_RIGHT", "MO_CO_TOUCH_Y_RIGHT", "MO_CO_TOUCH_X_LEFT", "MO_CO_TOUCH_Y_LEFT",
    ], NamedInputs.FindAxis);

    /// <summary>Each button with its names: as keys are stored, as input settings call it, and on a game controller. Some codes have none.</summary>
    private static readonly (InputCodeKey Code, string Name, GamepadButtons Button)[] s_buttons =
    [
        (InputCodeKey.B_R_DOWN, "XBOX_A", GamepadButtons.A), (InputCodeKey.B_R_RIGHT, "XBOX_B", GamepadButtons.B),
        (InputCodeKey.B_R_LEFT, "XBOX_X", GamepadButtons.X), (InputCodeKey.B_R_UP, "XBOX_Y", GamepadButtons.Y),
        (InputCodeKey.L_BUMPER, "XBOX_LEFT_BUMPER", GamepadButtons.LeftBumper), (InputCodeKey.R_BUMPER, "XBOX_RIGHT_BUMPER", GamepadButtons.RightBumper),
        (InputCodeKey.L_MENU, "CONTROLLER_LEFT_MENU", GamepadButtons.Back), (InputCodeKey.R_MENU, "CONTROLLER_RIGHT_MENU", GamepadButtons.Start),
        (InputCodeKey.L_THUMB, "CONTROLLER_LEFT_STICK_CLICK", GamepadButtons.LeftStick),
        (InputCodeKey.R_THUMB, "CONTROLLER_RIGHT_STICK_CLICK", GamepadButtons.RightStick),
        (InputCodeKey.L_GRAB, "MO_CO_GRIP_LEFT", default), (InputCodeKey.R_GRAB, "MO_CO_GRIP_RIGHT", default),
        (InputCodeKey.L_SELECT, "MO_CO_SELECT_LEFT", default), (InputCodeKey.R_SELECT, "MO_CO_SELECT_RIGHT", default),
        (InputCodeKey.L_TOUCHPRESS, "MO_CO_TOUCHPADPRESS_LEFT", default), (InputCodeKey.R_TOUCHPRESS, "MO_CO_TOUCHPADPRESS_RIGHT", default),
        (InputCodeKey.L_TOUCHPADTOUCH, "MO_CO_TOUCHPADTOUCH_LEFT", default), (InputCodeKey.R_TOUCHPADTOUCH, "MO_CO_TOUCHPADTOUCH_RIGHT", default),
    ];

    /// <summary>
    /// Has to stand below s_buttons, because static fields are initialised in textual order. There
    /// is one entry for each code below NONE; for a code without a row, such as B_L_UP, Array.Find
    /// gives a default tuple whose Name is null, and the empty name is looked up instead.
    /// </summary>
    private static readonly int[] s_keys =
        [.. Enumerable.Range(0, (int)InputCodeKey.NONE).Select(code => NamedInputs.FindButton(Array.Find(s_buttons, button => (int)button.Code == code).Name ?? ""))];

    /// <summary>
    /// The first row with an equal button wins, and a button without a row gives NONE.
    /// </summary>
    public static InputCodeKey CodeOf(GamepadButtons button)
    {
        foreach ((InputCodeKey code, _, GamepadButtons own) in s_buttons)
            if (own == button)
                return code;
        return InputCodeKey.NONE;
    }

    /// <summary>How far an axis is deflected. Vertical ones are positive downwards.</summary>
    public float GetAxis(InputCodeAxis axis) => axis == InputCodeAxis.TRIGGER
        ? GetAxis(InputCodeAxis.TRIGGER_R) - GetAxis(InputCodeAxis.TRIGGER_L)
        : World.Input.Axis(IndexOf(s_axes, (int)axis));

    public bool GetKey(InputCodeKey key) => World.Input.IsHeld(IndexOf(s_keys, (int)key));
    public bool GetKeyDown(InputCodeKey key) => World.Input.WentDown(IndexOf(s_keys, (int)key));
    public bool GetKeyUp(InputCodeKey key) => World.Input.WentUp(IndexOf(s_keys, (int)key));

    /// <summary>
    /// The cast makes a negative code huge, so one comparison checks both ends: -1 becomes
    /// 4294967295, and NONE, 22, equals the length of s_keys, so both give -1.
    /// </summary>
    private static int IndexOf(int[] indices, int code) => (uint)code < indices.Length ? indices[code] : -1;

    public enum InputCodeAxis
    {
        R_HORIZ = 0,
        R_VERT = 1,
        L_HORIZ = 2,
        L_VERT = 3,

        /// <summary>The right trigger less the left one.</summary>
        TRIGGER = 4,

        TRIGGER_L = 5,
        TRIGGER_R = 6,
        R_TOUCHPAD_HORIZ = 7,
        R_TOUCHPAD_VERT = 8,
        L_TOUCHPAD_HORIZ = 9,
        L_TOUCHPAD_VERT = 10,
        NONE = 11,
        COUNT = 12,
    }

    public enum InputCodeKey
    {
        B_L_RIGHT = 0,
        B_L_LEFT = 1,
        B_L_UP = 2,
        B_L_DOWN = 3,
        B_R_RIGHT = 4,
        B_R_LEFT = 5,
        B_R_UP = 6,
        B_R_DOWN = 7,
        R_BUMPER = 8,
        L_BUMPER = 9,
        R_MENU = 10,
        L_MENU = 11,
        R_THUMB = 12,
        L_THUMB = 13,
        L_GRAB = 14,
        R_GRAB = 15,
        L_SELECT = 16,
        R_SELECT = 17,
        L_TOUCHPRESS = 18,
        R_TOUCHPRESS = 19,
        L_TOUCHPADTOUCH = 20,
        R_TOUCHPADTOUCH = 21,
        /// <summary>
        /// Also sets the length of s_keys, so a key code can only be read if its number is below
        /// this one.
        /// </summary>
        NONE = 22,
        COUNT = 23,
    }
}
