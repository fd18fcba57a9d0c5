using Platform.Xr;

namespace Platform.Driver.Commands;

/// <summary>The game controller that drives toys.</summary>
internal static class GamepadCommands
{
    private const float k_shortPress = 0.05f;

    [DriverCommand("stick", "left|right X Y")]
    private static string Stick(DriverCall call)
    {
        bool isLeft = call.Word("left or right") == "left";
        var stick = new Vector2(call.Number("x"), call.Number("y"));
        if (isLeft)
            call.Rig.Gamepad.LeftStick = stick;
        else
            call.Rig.Gamepad.RightStick = stick;
        return "";
    }

    [DriverCommand("triggers", "LEFT RIGHT")]
    private static string Triggers(DriverCall call)
    {
        (call.Rig.Gamepad.LeftTrigger, call.Rig.Gamepad.RightTrigger) = (call.Number("left"), call.Number("right"));
        return "";
    }

    [DriverCommand("pad", "BUTTON [SECONDS]")]
    private static IEnumerable<float> Press(DriverCall call)
    {
        string name = call.Word("button");
        if (!Enum.TryParse(name, ignoreCase: true, out GamepadButtons button))
            throw new DriverException($"no button {name}: {string.Join(", ", Enum.GetNames<GamepadButtons>().Skip(1))}");
        float seconds = call.HasMore ? call.Number("seconds") : k_shortPress;
        call.Rig.Gamepad.Buttons |= button;
        yield return seconds;
        call.Rig.Gamepad.Buttons &= ~button;
        yield return 0;
    }
}
