/*
 * Holds the instructions that users read, each as a HowTo with one wording for the mouse, the
 * keyboard, the gamepad and bare hands. Code that shows one takes a field and asks it for the
 * wording that suits the device in use, which also puts the labels of keys in place of the names
 * in braces. The texts of films come the other way round: FindFor gets the words that a film tells
 * and looks for an entry whose Mouse wording is exactly the same. So the Mouse words in that table
 * serve as keys, and one changed letter or full stop there breaks the match. Words without an
 * entry become a HowTo that says the same for every device.
 */
namespace Brelun.Core;

/// <summary>What users are told to do with their hands, each act in the words of every device. Whatever names one stands here.</summary>
internal static class Guide
{
    /// <summary>What the films tell, in the words of the mouse.</summary>
    private static readonly HowTo[] s_films =
    [
        new(Mouse: "Hold the left mouse button to take it", Keys: "Hold Enter to take it", Gamepad: "Hold Y to take it", Hands: "Pinch to take it"),
        new(Mouse: "The wheel moves it nearer or farther", Keys: "Up and down move it", Gamepad: "The left stick moves it", Hands: "It goes where your hand goes"),
        new(Mouse: "Swing it and let go to throw", Keys: "Turn and let go to throw", Gamepad: "Push the stick and let go to throw",
            Hands: "Swing it and let go to throw"),
        new(Mouse: "Hold {RightBracket} to make it larger", Keys: "Hold {RightBracket} to make it larger", Gamepad: "Hold B, push the left stick up",
            Hands: "Move two hands apart"),
        new(Mouse: "Hold {LeftBracket} to make it smaller", Keys: "Hold {LeftBracket} to make it smaller", Gamepad: "Down makes it smaller", Hands: "Move them together"),
        new(Mouse: "Click the right mouse button", Keys: "Press {F}", Gamepad: "Press Back", Hands: "Press the disc on your palm"),
        new(Mouse: "Hold the left mouse button to draw", Keys: "Hold Enter to draw", Gamepad: "Hold A to draw", Hands: "Pinch to draw"),
        new(Mouse: "{RightBracket} makes the brush larger, {LeftBracket} smaller", Keys: "{RightBracket} makes the brush larger, {LeftBracket} smaller",
            Gamepad: "The window makes the brush larger", Hands: "The window makes the brush larger"),
    ];

    /// <summary>
    /// A name in braces must be a member of Key, spelled with the same case, since NameKeys parses
    /// it with Enum.Parse, which throws on anything else; {Q} becomes the label that the user's
    /// keyboard has at that place. Words such as Enter, Tab, Shift and Esc stand without braces and
    /// are shown as they are. The &lt;br&gt; marks break the lines by hand, so a longer wording
    /// needs its breaks set anew. All four wordings are required, so an act that is the same
    /// everywhere, as in GetOut, still repeats itself where a device has no words of its own.
    /// </summary>
    internal static readonly HowTo
        TakeAndThrow = new(
            Mouse: "Point at the thing and hold the left mouse<br>button to take it. The wheel moves it nearer<br>or farther. Swing it and let go to throw.",
            Keys: "The arrows go to the thing, and Enter, held,<br>takes it. Up and down then move it. Turn with<br>{Q} or {E} and let go of Enter to throw.",
            Gamepad: "Look at the thing and hold Y to take it.<br>The left stick moves it. Let go of Y<br>while you push the stick to throw.",
            Hands: "Point at the thing and pinch to take it.<br>Swing your hand and open it to throw."),
        Resize = new(
            Mouse: "With a thing in hand, hold {RightBracket} to make it larger<br>"
                + "and {LeftBracket} to make it smaller. Or rest with<br>the mouse on them, on the card at the edge.",
            Keys: "Take the thing with Enter. While you hold it,<br>{RightBracket} makes it larger and {LeftBracket} smaller.",
            Gamepad: "Look at the thing, hold B and push the<br>left stick up to make it larger,<br>or down to make it smaller.",
            Hands: "Take the thing with both hands,<br>and move them apart or together."),
        Remove = new(
            Mouse: "Click the thing with the right mouse button<br>and choose Remove.",
            Keys: "Go to the thing with the arrows,<br>press {F} and choose Remove.",
            Gamepad: "Look at the thing, press Back<br>and choose Remove.",
            Hands: "Point at the thing, press the disc<br>on your palm and choose Remove."),
        Draw = new(
            Mouse: "Hold the left mouse button to draw.",
            Keys: "Hold Enter and draw with the arrows.",
            Gamepad: "Hold A and draw with the left stick.",
            Hands: "Pinch and draw with your hand."),
        HideMenu = new(
            Mouse: "Tab hides and shows the menu.<br>So do the cross, and the card that<br>then stands at the lower left.",
            Keys: "Tab hides the menu and brings it back.",
            Gamepad: "Start hides the menu and brings it back.",
            Hands: "The button at your wrist hides the menu<br>and brings it back."),
        Play = new(
            Mouse: "Take any toy: point at it, press and hold.<br>To build, write and save: Mode, then Create.",
            Keys: "Take any toy: go to it with the arrows, hold Enter.<br>To build, write and save: Mode, then Create.",
            Gamepad: "Take any toy: look at it and hold Y.<br>To build, write and save: Mode, then Create.",
            Hands: "Take any toy: point at it and pinch.<br>To build, write and save: Mode, then Create."),
        Create = new(
            Mouse: "Everything on the table can be moved:<br>press it, and press where it shall be.",
            Keys: "Everything on the table can be moved:<br>go to it with the arrows and hold Enter.",
            Gamepad: "Everything on the table can be moved:<br>look at it, hold Y and push the left stick.",
            Hands: "Everything on the table can be moved:<br>pinch it, and carry it where it shall be."),
        PullIntoRoom = new(
            Mouse: "Pull it into the room",
            Keys: "Hold Enter to pull it into the room",
            Gamepad: "Press A to pull it into the room",
            Hands: "Pull it into the room"),
        BoxBrush = new(
            Mouse: "Press on one corner and drag to the opposite one. Turn the wheel to make it higher, or a hole deeper. Esc gives it up.",
            Keys: "Hold Enter on one corner and go to the opposite one with the arrows. With Shift they make it higher. Esc gives it up.",
            Gamepad: "Hold A on one corner and go to the opposite one with the left stick. The triggers make it higher.",
            Hands: "Pinch at one corner and move your hand to the opposite one."),
        SphereBrush = new(
            Mouse: "Press on its middle and drag outwards. Esc gives it up.",
            Keys: "Hold Enter on its middle and go outwards with the arrows. Esc gives it up.",
            Gamepad: "Hold A on its middle and go outwards with the left stick.",
            Hands: "Pinch at its middle and move your hand outwards."),
        CopyPart = new(
            Mouse: "Press on one corner of the part<br>and drag to the opposite one.<br>Turn the wheel to make it higher.",
            Keys: "Hold Enter on one corner of the part<br>and go to the opposite one with the arrows.<br>With Shift they make it higher.",
            Gamepad: "Hold A on one corner of the part and go<br>to the opposite one with the left stick.<br>The triggers make it higher.",
            Hands: "Pinch at one corner of the part<br>and move your hand to the opposite one."),
        ScanSomething = new(
            Mouse: "put it<br>round a wall or furniture,<br>the wheel pushes it in",
            Keys: "put it<br>round a wall or furniture,<br>the up arrow pushes it in",
            Gamepad: "put it<br>round a wall or furniture,<br>the left stick pushes it in",
            Hands: "put it<br>round a wall or furniture"),
        JoinByCode = new(
            Mouse: "Type or paste a room's code, or drop<br>a picture of it on this window.",
            Keys: "Type or paste a room's code.",
            Gamepad: "Type a room's code.",
            Hands: "Type a room's code."),
        GetOut = new(Mouse: "Esc gets you out.", Keys: "Esc gets you out.", Gamepad: "Start gets you out.", Hands: "Esc gets you out."),

        /// <summary>What a card shows beside <see cref="Throw"/>, as the caps of keys are named.</summary>
        Taking = new(Mouse: "Mouse left", Keys: "Enter", Gamepad: "Y", Hands: "Pinch"),
        Throw = new(
            Mouse: "Hold it, swing, let go",
            Keys: "Hold it, turn with {Q} or {E}, let go",
            Gamepad: "Hold it, push the left stick, let go",
            Hands: "Hold it, swing, let go");

    /// <summary>Finds the words for what a film tells. Those that name no device are the same for all.</summary>
    internal static HowTo FindFor(string told) => Array.Find(s_films, how => how.Mouse == told) ?? told;
}
