/*
 * Holds a fixed table of key names and effects as plain words, built once and tied to no key
 * binding, so a changed key has to be changed here by hand.
 */
namespace Brelun.Xr;

/// <summary>What every key does, for people.</summary>
internal static class ControlsHelp
{
    /// <summary>
    /// Where the keys of a row do different things, the effects stand in the order of the keys:
    /// Space is up and C is down.
    /// </summary>
    internal static IReadOnlyList<(string Keys, string Effect)> Lines { get; } =
    [
        ("Mouse", "points with the hand"),
        ("Left button", "selects; with Ctrl half pressed"),
        ("Middle button, G", "grabs"),
        ("Right button", "held: looks around"),
        ("Wheel", "hand nearer or farther"),
        ("W A S D", "walk; with Shift faster"),
        ("Space, C", "head up and down"),
        ("Arrows, Enter", "thumb on the touchpad, press"),
        ("Alt", "held: hand menu, mouse is the thumb"),
        ("Tab", "menu"),
        ("F, X", "menu of the thing pointed at, cancel"),
        ("V", "aim with the hand or reach with it"),
        ("R", "held: turns the wrist"),
        ("1, 2, 3", "left hand, right hand, both"),
        ("L", "this hand keeps its buttons"),
        ("0", "hands down: look to point"),
        ("F2", "keys are a game controller"),
        ("F5", "back to the start"),
        ("F11", "full screen"),
        ("Esc", "lets go of everything"),
        ("F1", "hides this"),
    ];
}
