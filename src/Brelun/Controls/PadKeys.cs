/*
 * Lets keyboard keys act as a game controller. The group built here pairs keys with Steers
 * actions, which write into whichever pad they are handed. Update first copies the real
 * controller's state into the simulated one, then runs the action of each held use on top, so keys
 * and controller work together. The copy must come first, or it would wipe out what the keys did.
 */
using Platform.Input;
using Platform.Xr;
using static Brelun.Controls.DeskState;

namespace Brelun.Controls;

/// <summary>The keys for game controllers, and those that stand for one.</summary>
internal static class PadKeys
{
    /// <summary>
    /// Key order matters: Direction reads up, left, down, right, and Axis gives -1 for the first of
    /// two, so F pulls the left trigger and R the right.
    /// </summary>
    internal static KeyGroup MakeGroup() => new("Drive",
        new(Driving, "Forward, back; turn", Key.W, Key.A, Key.S, Key.D) { Steers = (keys, pad) => pad.LeftStick += keys.Direction, PadNames = ["L"] },
        new(Driving, "Higher, lower; roll", Key.Up, Key.Left, Key.Down, Key.Right) { Steers = (keys, pad) => pad.RightStick += keys.Direction, PadNames = ["R"] },
        new(Driving, "Pedals", Key.F, Key.R) { Steers = (keys, pad) => Pull(pad, keys.Axis), PadNames = NamesOf(PadAxis.Pedals) },
        Press("Jump", Key.Space, GamepadButtons.A),
        Press("Kick, engine", Key.E, GamepadButtons.B),
        Press("Change over", Key.Q, GamepadButtons.X),
        Press("", Key.Z, GamepadButtons.Y),
        Press("Boost", Key.LeftShift, GamepadButtons.LeftBumper),
        Press("", Key.LeftControl, GamepadButtons.RightBumper),
        Press("", Key.V, GamepadButtons.LeftStick),
        Press("", Key.C, GamepadButtons.RightStick),
        Press("Menu of the thing", Key.M, GamepadButtons.Back),
        Press("", Key.Tab, GamepadButtons.Start));

    private static string NameOf(GamepadButtons button) => button switch
    {
        GamepadButtons.LeftBumper => "LB",
        GamepadButtons.RightBumper => "RB",
        GamepadButtons.LeftStick => "LS",
        GamepadButtons.RightStick => "RS",
        _ => button.ToString(),
    };

    internal static string[] NamesOf(PadAxis axis) => axis switch
    {
        PadAxis.Pedals => ["RT", "LT"],
        PadAxis.LeftAcross or PadAxis.LeftAlong => ["L"],
        _ => ["R"],
    };

    internal static void Update(SimulatedGamepad gamepad, SimulatedGamepad real, DeskKeys keys)
    {
        (gamepad.LeftStick, gamepad.RightStick) = (real.LeftStick, real.RightStick);
        (gamepad.LeftTrigger, gamepad.RightTrigger) = (real.LeftTrigger, real.RightTrigger);
        // Overwriting drops the bits that keys set in an earlier call, so a released key lets go
        // of its button.
        gamepad.Buttons = real.Buttons;
        for (int i = 0; i < keys.Groups.Count; i++)
            foreach (KeyUse use in keys.Groups[i].Uses)
                if (use.IsHeld)
                    use.Steers?.Invoke(use, gamepad);
        // Stick and keys add up: 0.7 forward plus W makes 1.7, cut to 1. Each axis is limited
        // separately, so diagonals may be longer than 1.
        gamepad.LeftStick = Vector2.Clamp(gamepad.LeftStick, -Vector2.One, Vector2.One);
        gamepad.RightStick = Vector2.Clamp(gamepad.RightStick, -Vector2.One, Vector2.One);
    }

    internal static KeyUse Press(string effect, Key key, GamepadButtons button, Func<bool>? isSwitchedOn = null) =>
        new(Driving, effect, key) { Buttons = button, Steers = (_, pad) => pad.Buttons |= button, PadNames = [NameOf(button)], IsSwitchedOn = isSwitchedOn };

    internal static void Pull(SimulatedGamepad pad, float value)
    {
        // With -1 this becomes at least 1 and the right trigger keeps its pull.
        pad.LeftTrigger = MathF.Max(pad.LeftTrigger, -value);
        pad.RightTrigger = MathF.Max(pad.RightTrigger, value);
    }
}
