/*
 * Copies the real controller's sticks, triggers and buttons into the simulated one and, if
 * withKeys is set, lays the keyboard over that copy, so that both work at the same time.
 */
using Platform.Input;
using Platform.Xr;

namespace Brelun.Xr;

/// <summary>Game controllers, and keys that stand for one.</summary>
internal static class PadKeys
{
    private static readonly (Key Key, GamepadButtons Button)[] s_buttons =
    [
        (Key.Space, GamepadButtons.A), (Key.E, GamepadButtons.B), (Key.Q, GamepadButtons.X), (Key.Z, GamepadButtons.Y),
        (Key.LeftShift, GamepadButtons.LeftBumper), (Key.LeftControl, GamepadButtons.RightBumper), (Key.Tab, GamepadButtons.Start),
    ];

    internal static void Update(SimulatedGamepad gamepad, DeskInput input, bool withKeys)
    {
        SimulatedGamepad real = input.Gamepad;
        (gamepad.LeftStick, gamepad.RightStick) = (real.LeftStick, real.RightStick);
        (gamepad.LeftTrigger, gamepad.RightTrigger) = (real.LeftTrigger, real.RightTrigger);
        // Assigning here drops what keys added in the last call; the loop at the end only ever
        // adds.
        gamepad.Buttons = real.Buttons;
        if (!withKeys)
            return;
        // Stick and keys add up, then each axis is limited by itself: a sum of 1.6 becomes 1,
        // while a diagonal of (1, 1) stays as it is.
        gamepad.LeftStick = Limit(gamepad.LeftStick + new Vector2(input.Axis(Key.A, Key.D), input.Axis(Key.S, Key.W)));
        gamepad.RightStick = Limit(gamepad.RightStick + new Vector2(input.Axis(Key.Left, Key.Right), input.Axis(Key.Down, Key.Up)));
        if (input.IsHeld(Key.F))
            gamepad.LeftTrigger = 1;
        if (input.IsHeld(Key.R))
            gamepad.RightTrigger = 1;
        foreach ((Key key, GamepadButtons button) in s_buttons)
            if (input.IsHeld(key))
                gamepad.Buttons |= button;

        static Vector2 Limit(Vector2 stick) => Vector2.Clamp(stick, -Vector2.One, Vector2.One);
    }
}
