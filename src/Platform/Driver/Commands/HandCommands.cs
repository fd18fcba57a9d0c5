/*
 * Turns driver commands into poses, buttons and touches of the simulated rig. Commands that return
 * a string are done at once; the others yield the seconds to wait before they go on, where 0 lasts
 * until the next frame. Words are taken from the call in the order they were typed, so the order
 * of reads is the syntax of a command. Pressing, holding and clicking all end in Hold, which
 * changes the hand's state.
 */
using Platform.Xr;

namespace Platform.Driver.Commands;

/// <summary>Head and hands. A hand stays where a script put it, but goes along with the head.</summary>
internal static class HandCommands
{
    /// <summary>Frames that a pointer rests on a widget before its press: focus may take that long to change.</summary>
    private const int k_restingFrames = 6;

    /// <summary>
    /// Seconds that a button stays down in a click, or in a press that names no time.
    /// </summary>
    private const float k_shortPress = 0.05f;
    /// <summary>
    /// Seconds that a thumb takes to its goal, however far that is.
    /// </summary>
    private const float k_thumbSlide = 0.1f;

    [DriverCommand("head", "X Y Z [YAW PITCH]")]
    private static string Head(DriverCall call)
    {
        Vector3 position = call.Point();
        // Yaw is typed before pitch, though FromEuler takes pitch first. Left out, each is 0, so
        // the head then looks straight ahead.
        float yaw = call.HasMore ? call.Number("yaw") : 0, pitch = call.HasMore ? call.Number("pitch") : 0;
        call.Rig.MoveTo(new Pose(position, Rotation.FromEuler(pitch, yaw, 0)));
        return "";
    }

    [DriverCommand("hand", "left|right X Y Z | left|right raise|lower")]
    private static string Hand(DriverCall call)
    {
        SimulatedHand hand = call.Hand();
        // Read as a word, since it may be a number or a verb; x is parsed from it below.
        string word = call.Word("x, raise or lower");
        if (word is "raise" or "lower")
        {
            hand.IsRaised = word == "raise";
            return "";
        }
        if (!float.TryParse(word, System.Globalization.CultureInfo.InvariantCulture, out float x))
            throw new DriverException($"x: {word} is no number");
        hand.IsRaised = true;
        // Replaces the place alone: the hand keeps its rotation, so a target aimed at earlier has
        // to be aimed at again.
        hand.Pose = hand.Pose with { Position = new Vector3(x, call.Number("y"), call.Number("z")) };
        return "";
    }

    [DriverCommand("aim", "left|right TARGET")]
    private static string Aim(DriverCall call)
    {
        SimulatedHand hand = call.Hand();
        Aim(hand, call.Target());
        return "";
    }

    [DriverCommand("click", "TARGET")]
    private static IEnumerable<float> Click(DriverCall call)
    {
        SimulatedHand hand = call.Rig.Right;
        Aim(hand, call.Target());
        for (int i = 0; i < k_restingFrames; i++)
            yield return 0;
        // Passes on each pause of the press, or the button would not stay down between its two
        // halves.
        foreach (float pause in Press(hand, HandButtons.Select, k_shortPress))
            yield return pause;
    }

    [DriverCommand("press", "left|right BUTTON [SECONDS]")]
    private static IEnumerable<float> Press(DriverCall call) =>
        Press(call.Hand(), Button(call), call.HasMore ? call.Number("seconds") : k_shortPress);

    [DriverCommand("down", "left|right BUTTON")]
    private static IEnumerable<float> Down(DriverCall call)
    {
        Hold(call.Hand(), Button(call), true);
        // Gives the world a frame to notice the button, which stays down until it is let go.
        yield return 0;
    }

    [DriverCommand("up", "left|right BUTTON")]
    private static IEnumerable<float> Up(DriverCall call)
    {
        Hold(call.Hand(), Button(call), false);
        yield return 0;
    }

    [DriverCommand("thumb", "left|right X Y | left|right off")]
    private static IEnumerable<float> Thumb(DriverCall call)
    {
        SimulatedHand hand = call.Hand();
        string word = call.Word("x or off");
        if (word == "off")
        {
            hand.Thumb = null;
            yield return 0;
            yield break;
        }
        if (!float.TryParse(word, System.Globalization.CultureInfo.InvariantCulture, out float x))
            throw new DriverException($"x: {word} is no number");
        var end = new Vector2(x, call.Number("y"));
        // A thumb lands in the middle and slides: readers take the first touch as the centre.
        Vector2 start = hand.Thumb ?? Vector2.Zero;
        double begin = call.World.Clock.Time;
        // The first round shows the start itself for a frame. After 0.05 of the 0.1 seconds the
        // share is 0.5, halfway.
        for (float share = 0; share < 1; share = (float)(call.World.Clock.Time - begin) / k_thumbSlide)
        {
            hand.Thumb = Vector2.Lerp(start, end, share);
            yield return 0;
        }
        // The loop ends before it shows a share of 1, so the exact goal is set here.
        hand.Thumb = end;
        yield return 0;
    }

    private static void Aim(SimulatedHand hand, Target target)
    {
        hand.IsRaised = true;
        // The direction runs from the hand to the target, so the hand must be in its place before
        // it aims.
        hand.Pose = hand.Pose with { Rotation = Rotation.LookRotation(target.SeenFrom(hand.Pose.Position) - hand.Pose.Position) };
    }

    private static IEnumerable<float> Press(SimulatedHand hand, HandButtons button, float seconds)
    {
        Hold(hand, button, true);
        yield return seconds;
        Hold(hand, button, false);
        yield return 0;
    }

    private static void Hold(SimulatedHand hand, HandButtons button, bool isHeld)
    {
        // Select is worked by the trigger, pulled fully or not at all.
        if (button == HandButtons.Select)
            hand.PullTrigger(isHeld ? 1 : 0);
        else
            hand.Set(button, isHeld);
        // A press needs a touch: without one the thumb lands in the middle, otherwise it stays
        // where it is. Letting go leaves it there.
        if (button == HandButtons.TouchpadPress && isHeld)
            hand.Thumb ??= Vector2.Zero;
    }

    /// <summary>
    /// Words must be in lower case, as the switch compares them exactly.
    /// </summary>
    private static HandButtons Button(DriverCall call) => call.Word("button") switch
    {
        "select" => HandButtons.Select,
        "grab" => HandButtons.Grab,
        "menu" => HandButtons.Menu,
        "cancel" => HandButtons.Cancel,
        "second" => HandButtons.SecondSelect,
        "touchpad" => HandButtons.TouchpadPress,
        string other => throw new DriverException($"no button {other}: select, grab, menu, cancel, second or touchpad"),
    };
}
