/*
 * Turns a marked-up string into plain characters plus a list of runs that tell how they look.
 * Parse is the way in: it starts a run from the style, sends texts with brackets or control
 * characters through Prepare and TakeTagsOut, and copies others straight through. Show appends
 * characters and Apply turns a tag into a new run at the current count, so both must go in text
 * order. TextLayout then walks Shown and Runs side by side. Each Parse overwrites the results of
 * the one before.
 */
using System.Globalization;
using System.Runtime.InteropServices;
using System.Text.RegularExpressions;

namespace Platform.Text;

/// <summary>
/// Takes the tags out of a text and remembers what they say: size, color, font, zpos, depth, space and justify, as
/// in "&lt;color=red&gt;". "&lt;br&gt;" breaks the line, doubled brackets stand for themselves.
/// </summary>
internal sealed partial class TextMarkup
{
    /// <summary>
    /// Keeps tagged sizes above zero, which TextLayout.SetParagraph takes to mean that no letter
    /// has been set yet.
    /// </summary>
    private const float k_smallestSize = 0.001f;

    /// <summary>Most metres of any size or gap in a text. Texts come from peers and the web too: a letter of a kilometre helps nobody.</summary>
    private const float k_longestMeasure = 100;

    // As the caret, these two never occur in texts.
    private const char k_opening = '\uFDD0';
    private const char k_closing = '\uFDD1';

    /// <summary>
    /// Grows but never shrinks, and only the first m_count characters belong to the current text.
    /// </summary>
    private char[] m_shown = new char[64];
    private int m_count;

    /// <summary>The text without its tags.</summary>
    internal ReadOnlySpan<char> Shown => m_shown.AsSpan(0, m_count);

    /// <summary>The parts of the text that look alike: at least one, of which the first starts at 0.</summary>
    internal List<TextRun> Runs { get; } = [];

    /// <summary>Where in <see cref="Shown"/> the next letter comes in: at the end, unless the text has a caret.</summary>
    internal int Caret { get; private set; }

    internal void Parse(string text, in TextStyle style)
    {
        m_count = 0;
        Runs.Clear();
        // This run must exist before any tag is read, since Apply builds on the last run's look.
        Runs.Add(new TextRun(0, new LetterLook(style.Font, style.Size, style.Depth, 0, style.FrontColour.ToBytes())));
        if (text.AsSpan().ContainsAny("<>\0\t\r"))
            TakeTagsOut(Prepare(text));
        else
            Show(text);
        Caret = style.KeepsCaret ? TakeCaretOut() : m_count;
    }

    /// <summary>
    /// Closes the gap that the caret leaves: "ab", caret, "cd" becomes "abcd" with the caret at 2.
    /// Runs that start behind it move back by one; a run that starts right at it stays.
    /// </summary>
    private int TakeCaretOut()
    {
        int caret = Shown.IndexOf(TypedText.k_caret);
        if (caret < 0)
            return m_count;
        m_shown.AsSpan((caret + 1)..m_count--).CopyTo(m_shown.AsSpan(caret));
        foreach (ref TextRun run in CollectionsMarshal.AsSpan(Runs))
            if (run.Start > caret)
                run = run with { Start = run.Start - 1 };
        return caret;
    }

    /// <summary>
    /// Order matters. In "&lt;size=2&gt;&gt;&gt;" the first bracket has to end the tag, so the
    /// regex turns the other two into one closing sign before the plain replacement of "&gt;&gt;"
    /// could pair the first two. Line breaks come last, when doubled brackets can no longer be
    /// mistaken for theirs.
    /// </summary>
    private static string Prepare(string text) => BracketsBehindTag().Replace(text
            .Replace("\0", "")
            .Replace("\r", "")
            .Replace("\t", "    ")
            .Replace("<<", k_opening.ToString()),
            static tag => tag.Groups[1].Value + new string(k_closing, tag.Groups[2].Length / 2))
        .Replace(">>", k_closing.ToString())
        .Replace("<br>", "\n")
        .Replace("<BR>", "\n");

    /// <summary>Brackets at the end of a tag: the first of an odd number ends it, the others are letters.</summary>
    [GeneratedRegex("(<[^<>]*>)((?:>>)+)(?!>)")]
    private static partial Regex BracketsBehindTag();

    private void TakeTagsOut(string text)
    {
        ReadOnlySpan<char> rest = text;
        while (true)
        {
            int open = rest.IndexOf('<'), close = rest.IndexOf('>');
            // Also true when no closing bracket is left, as close is then -1. All that remains is
            // shown as it stands.
            if (open < 0 || close < open)
                break;
            Show(rest[..open]);
            Apply(rest[(open + 1)..close]);
            rest = rest[(close + 1)..];
        }
        Show(rest);
        // Only now, when no more tags are looked for, may real brackets return. One character
        // replaces one, so the starts of runs stay right.
        Shown.Replace(m_shown, k_opening, '<');
        Shown.Replace(m_shown, k_closing, '>');
    }

    private void Show(ReadOnlySpan<char> text)
    {
        if (m_count + text.Length > m_shown.Length)
            Array.Resize(ref m_shown, Math.Max(m_count + text.Length, m_shown.Length * 2));
        text.CopyTo(m_shown.AsSpan(m_count));
        m_count += text.Length;
    }

    private void Apply(ReadOnlySpan<char> tag)
    {
        // Spaces and quotes go first, so <color = "red"> reads as color=red. Anything without
        // exactly one equals sign vanishes from the text without effect.
        string[] parts = string.Concat(tag.ToString().Split(' ', '\t', '\n', '\r', '"', '\'')).Split('=');
        if (parts.Length != 2)
            return;
        (string name, string value) = (parts[0].ToLowerInvariant(), parts[1]);
        LetterLook look = Runs[^1].Look;
        switch (name)
        {
            case "size":
                if (TryParse(value, out float size))
                    Add(look with { Size = MathF.Max(size, k_smallestSize) });
                break;
            case "color":
                if (TryParseColour(value, out Colour32 colour))
                    Add(look with { Colour = colour });
                break;
            case "font":
                if (FindFont(value) is { } font)
                    Add(look with { Font = font });
                break;
            case "zpos":
                if (TryParse(value, out float z))
                    Add(look with { Z = z });
                break;
            case "depth":
                if (TryParse(value, out float depth))
                    Add(look with { Depth = MathF.Max(depth, 0) });
                break;
            case "space":
                // The gap counts in multiples of the current size and is limited again after
                // multiplying: 50 at size 10 gives 100, not 500.
                if (TryParse(value, out float gap))
                    Add(look, Math.Clamp(gap * look.Size, -k_longestMeasure, k_longestMeasure));
                break;
            case "justify":
                if (FindJustify(value) is { } justify)
                    Add(look, justify: justify);
                break;
            default:
                Log.Warning($"Unknown tag: {name}");
                break;
        }
    }

    /// <summary>
    /// Neighbouring tags give runs with the same start, of which the earlier are empty; their gaps
    /// still count in the layout. Without a justify the previous one stays in force.
    /// </summary>
    private void Add(LetterLook look, float gap = 0, TextJustify? justify = null) => Runs.Add(new TextRun(m_count, look, gap, justify));

    private static bool TryParse(string text, out float value)
    {
        // Clamping would let NaN through, so it is refused here, as is infinity.
        if (!float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out value) || !float.IsFinite(value))
            return false;
        value = Math.Clamp(value, -k_longestMeasure, k_longestMeasure);
        return true;
    }

    private static int? FindFont(string text)
    {
        // A number is only ever an index; out of range it gives null, and the tag changes nothing.
        // Names are compared without spaces because Apply has removed them from the value.
        if (int.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int index))
            return index >= 0 && index < Fonts.All.Count ? index : null;
        for (int i = 0; i < Fonts.All.Count; i++)
            if (Fonts.All[i].Name.Replace(" ", "").Equals(text, StringComparison.OrdinalIgnoreCase))
                return i;
        return null;
    }

    private static TextJustify? FindJustify(string text) => text switch
    {
        "left" => TextJustify.Left,
        "center" or "centre" => TextJustify.Center,
        "right" => TextJustify.Right,
        _ => null,
    };

    private static bool TryParseColour(string text, out Colour32 colour)
    {
        if (text.StartsWith('#'))
        {
            bool isColour = Colour.TryParseHex(text, out Colour parsed);
            // Any transparency in the hex value is dropped.
            colour = parsed.WithAlpha(1).ToBytes();
            return isColour;
        }
        Colour32? named = text.ToLowerInvariant() switch
        {
            "red" => new Colour32(255, 0, 0),
            "green" => new Colour32(0, 255, 0),
            "blue" => new Colour32(0, 0, 255),
            "white" => Colour32.White,
            "black" => new Colour32(0, 0, 0),
            "yellow" => new Colour32(255, 235, 4),
            "cyan" => new Colour32(0, 255, 255),
            "magenta" => new Colour32(255, 0, 255),
            "gray" or "grey" => new Colour32(128, 128, 128),
            _ => null,
        };
        colour = named ?? default;
        return named is not null;
    }
}
