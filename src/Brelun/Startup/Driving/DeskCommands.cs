/*
 * Lets driver commands work the program through mouse and keyboard events. Place turns two numbers
 * or a target into a place in the picture, and Move and Press send events to the world's
 * DeskInput, which Input fetches. The commands yield pauses, and their steps run only as the
 * driver goes through them, so a command that uses Move must pass its pauses on.
 */
using Platform.Driver;
using Platform.Input;

namespace Brelun.Startup;

/// <summary>
/// Mouse and keyboard before a picture of 1280 by 720, whose places count from the upper left. From the first of these
/// commands on they move head and hands, and the commands for those do not.
/// </summary>
internal static class DeskCommands
{
    private const float k_width = 1280, k_height = 720;
    private const float k_shortPress = 0.05f;

    [DriverCommand("mouse", "X Y [SECONDS] | TARGET")]
    private static IEnumerable<float> Mouse(DriverCall call)
    {
        Vector2 to = Place(call);
        return Move(call, to, call.HasMore ? call.Number("seconds") : 0);
    }

    /// <summary>Drags with the left button, which is pressed where the mouse is.</summary>
    [DriverCommand("drag", "X Y [SECONDS] | TARGET")]
    private static IEnumerable<float> Drag(DriverCall call)
    {
        // The arguments are read before the button goes down, so a bad one leaves no button held.
        Vector2 to = Place(call);
        float seconds = call.HasMore ? call.Number("seconds") : 0.3f;
        Press(call, Key.MouseLeft, true);
        yield return k_shortPress;
        foreach (float pause in Move(call, to, seconds))
            yield return pause;
        yield return k_shortPress;
        Press(call, Key.MouseLeft, false);
        yield return k_shortPress;
    }

    [DriverCommand("mouseclick", "X Y | TARGET")]
    private static IEnumerable<float> Click(DriverCall call)
    {
        foreach (float pause in Move(call, Place(call), 0))
            yield return pause;
        // As a hand does: it comes to rest, and only then presses.
        yield return 2 * k_shortPress;
        Press(call, Key.MouseLeft, true);
        yield return 2 * k_shortPress;
        Press(call, Key.MouseLeft, false);
        yield return 2 * k_shortPress;
    }

    [DriverCommand("wheel", "NOTCHES")]
    private static IEnumerable<float> Wheel(DriverCall call)
    {
        Input(call).Send(new DeskEvent(DeskEventKind.Wheel) { Way = new Vector2(0, call.Number("notches")) });
        yield return 0;
    }

    [DriverCommand("keyboard", "KEY [SECONDS] | KEY down|up")]
    private static IEnumerable<float> Keyboard(DriverCall call)
    {
        string name = call.Word("key");
        // Key also names the mouse buttons, so this command can hold those too; Press picks the
        // kind of event.
        if (!Enum.TryParse(name, ignoreCase: true, out Key key))
            throw new DriverException($"no key {name}: {string.Join(", ", Enum.GetNames<Key>())}");
        return call.Hold(isDown => Press(call, key, isDown));
    }

    /// <summary>Drops a file onto a place in the picture, by default its middle.</summary>
    [DriverCommand("drop", "FILE [X Y | TARGET]")]
    private static IEnumerable<float> Drop(DriverCall call)
    {
        // A relative path counts from the program's current directory.
        string path = Path.GetFullPath(call.Word("file"));
        call.World.DropFile(path, call.HasMore ? Place(call) : null);
        yield return 0;
    }

    private static IEnumerable<float> Move(DriverCall call, Vector2 to, float seconds)
    {
        DeskInput input = Input(call);
        Vector2 from = input.Position, last = from;
        double begin = call.World.Clock.Time;
        // Runs at least once, so a move without seconds still sends one event, at its goal. With 2
        // seconds, half a second in gives a share of 0.25.
        for (float share = 0; share < 1;)
        {
            share = seconds > 0 ? Scalar.Clamp01((float)(call.World.Clock.Time - begin) / seconds) : 1;
            // The factor makes both directions count in picture heights: 128 pixels across are 0.1
            // of the width, and 0.1 * 1.78 equals 128 / 720.
            Vector2 place = Vector2.Lerp(from, to, share), way = (place - last) * new Vector2(k_width / k_height, 1);
            last = place;
            input.Send(new DeskEvent(DeskEventKind.Move) { Position = place, Way = way });
            yield return 0;
        }
    }

    private static void Press(DriverCall call, Key key, bool isDown)
    {
        DeskInput input = Input(call);
        // The order of Key matters here and below: members after Mouse are sent as buttons, and
        // those up to Z also as a Letter.
        DeskEventKind kind = (key > Key.Mouse, isDown) switch
        {
            (true, true) => DeskEventKind.ButtonDown,
            (true, false) => DeskEventKind.ButtonUp,
            (false, true) => DeskEventKind.KeyDown,
            _ => DeskEventKind.KeyUp,
        };
        input.Send(new DeskEvent(kind) { Key = key, Letter = key <= Key.Z ? key : Key.None, Position = input.Position });
    }

    private static DeskInput Input(DriverCall call)
    {
        // The first desk command in a world adds the controls, and later ones find them.
        if (call.World.Find<DeskControls>() is null)
            call.World.CreateObject("Desk controls").Add<DeskControls>();
        return call.World.Desk;
    }

    /// <summary>A place in parts of the picture, from the lower left.</summary>
    private static Vector2 Place(DriverCall call)
    {
        string word = call.Word("x or target");
        // A number counts as X only if more follows. Y is turned over, as the result counts from
        // below: 320 180 gives 0.25 and 0.75.
        if (call.HasMore && float.TryParse(word, System.Globalization.CultureInfo.InvariantCulture, out float x))
            return new Vector2(x / k_width, 1 - call.Number("y") / k_height);
        Vector3 target = call.TargetOf(word).Center;
        Pose eyes = AutoFollowCamera.FindEyes(call.World);
        // Seen from the eyes, a target straight ahead lands at 0.5, 0.5, and one whose Y is
        // HalfHeight * Z at the upper edge. This needs a target in front, where Z is positive.
        Vector3 seen = eyes.Rotation.Inverse().Rotate(target - eyes.Position);
        Camera camera = GameCamera.main;
        return new Vector2(seen.X / camera.Aspect, seen.Y) / (2 * camera.HalfHeight * seen.Z) + new Vector2(0.5f);
    }
}
