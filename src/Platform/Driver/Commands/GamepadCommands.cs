/*
 * Lets driver commands move the sticks, triggers and buttons of simulated gamepads. Each command
 * reads its words first and then writes the same state to both pads that PadsOf returns. Sticks
 * and triggers keep their values until the next command.
 */
using Platform.Xr;

namespace Platform.Driver.Commands;

/// <summary>A game controller: that of the desk, which the rig's then follows, or without a desk the rig's own.</summary>
internal static class GamepadCommands
{
    [DriverCommand("stick", "left|right X Y")]
    private static string Stick(DriverCall call)
    {
        bool isLeft = call.Word("left or right") == "left";
        // Read before the loop, because the call hands out its words in turn and the second pad
        // must get the same numbers.
        var stick = new Vector2(call.Number("x"), call.Number("y"));
        foreach (SimulatedGamepad pad in PadsOf(call))
            if (isLeft)
                pad.LeftStick = stick;
            else
                pad.RightStick = stick;
        return "";
    }

    [DriverCommand("triggers", "LEFT RIGHT")]
    private static string Triggers(DriverCall call)
    {
        (float left, float right) = (call.Number("left"), call.Number("right"));
        foreach (SimulatedGamepad pad in PadsOf(call))
            (pad.LeftTrigger, pad.RightTrigger) = (left, right);
        return "";
    }

    [DriverCommand("pad", "BUTTON [SECONDS] | BUTTON down|up")]
    private static IEnumerable<float> Press(DriverCall call)
    {
        string name = call.Word("button");
        if (!Enum.TryParse(name, ignoreCase: true, out GamepadButtons button))
            throw new DriverException($"no button {name}: {string.Join(", ", Enum.GetNames<GamepadButtons>().Skip(1))}");
        // Changes just this button's bit, so that others already held stay down.
        return call.Hold(isDown =>
        {
            foreach (SimulatedGamepad pad in PadsOf(call))
                pad.Buttons = isDown ? pad.Buttons | button : pad.Buttons & ~button;
        });
    }

    /// <summary>
    /// The desk's pad comes first, then the rig's.
    /// </summary>
    private static SimulatedGamepad[] PadsOf(DriverCall call) => [call.World.Desk.Gamepad, call.Rig.Gamepad];
}
