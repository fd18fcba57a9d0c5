/*
 * Turns the colour words of figure texts into colours while VoxelFigure reads its parts, asking
 * the table here first and ShapePalette after it.
 */
namespace Brelun.VoxelEngine;

internal static class FigureColours
{
    /// <summary>
    /// Keys match exactly, case included. An entry here hides a ShapePalette colour of the same
    /// name; words such as "sky" or "gold" aren't here and so must exist there.
    /// </summary>
    private static readonly Dictionary<string, Colour> s_colours = new()
    {
        ["ink"] = Colour.Hex("#2E2A4F"), ["dough"] = Colour.Hex("#E4D3B8"),
        ["clay"] = Colour.Hex("#D0714C"), ["brick"] = Colour.Hex("#BC6040"), ["soil"] = Colour.Hex("#5A3F33"),
        ["screen"] = Colour.Hex("#8FE3FF"), ["stem"] = Colour.Hex("#559A5B"), ["leaf"] = Colour.Hex("#6DB36F"),
        ["pink"] = Colour.Hex("#EF7F9A"), ["blue"] = Colour.Hex("#5A8EC6"), ["navy"] = Colour.Hex("#3F68A0"),
        ["mist"] = Colour.Hex("#B9D2E8"), ["moss"] = Colour.Hex("#8FBB86"), ["pear"] = Colour.Hex("#A9CF9B"),
        ["leafy"] = Colour.Hex("#35503F"), ["blush"] = Colour.Hex("#F0A08F"), ["amber"] = Colour.Hex("#F4B848"),
        ["plum"] = Colour.Hex("#46407C"), ["grape"] = Colour.Hex("#575098"),
    };

    /// <summary>The colour of this name: one of the figures' own, or else of the toys.</summary>
    internal static Colour Named(string name) =>
        s_colours.TryGetValue(name, out Colour own) ? own : ShapePalette.Colours[name].Colour;
}
