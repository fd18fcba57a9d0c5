/*
 * Cuts a laid out text down to the part that fits its field, so that the caret stays visible, and
 * translates between points and places in the text. KeepCaret first chooses the lines, then for a
 * single line the letters, and last drops the hidden letters. A line's First and End are indices
 * into m_letters, while Start and Until are places in the text; only the indices shift when
 * letters are removed.
 */
using System.Runtime.InteropServices;

namespace Platform.Text;

/// <summary>Texts that are being typed: what of them is shown, and where the caret is.</summary>
internal sealed partial class TextLayout
{
    private void KeepCaret(in TextStyle style)
    {
        int most = Math.Max(style.MostLines, 1), caretLine = LineOf(m_markup.Caret);
        int top = Math.Clamp(Math.Min(LineOf(style.FirstShown), m_lines.Count - most), Math.Max(caretLine - most + 1, 0), caretLine);
        m_lines.RemoveRange(0, top);
        m_lines.RemoveRange(Math.Min(most, m_lines.Count), Math.Max(m_lines.Count - most, 0));
        if (style.MostLines <= 1)
            KeepCaretInLine(ref CollectionsMarshal.AsSpan(m_lines)[0], style);
        int first = m_lines[0].First;
        // The tail goes first, as removing the head would shift the index where it begins.
        m_letters.RemoveRange(m_lines[^1].End, m_letters.Count - m_lines[^1].End);
        m_letters.RemoveRange(0, first);
        foreach (ref TextLine line in CollectionsMarshal.AsSpan(m_lines))
            (line.First, line.End) = (line.First - first, line.End - first);
    }

    private void KeepCaretInLine(ref TextLine line, in TextStyle style)
    {
        int caret = line.First;
        while (caret < line.End && m_letters[caret].Place < m_markup.Caret)
            caret++;
        int first = line.First, end = line.End;
        // Moves right until the letters up to the caret fit. With ten letters of width 1, room for
        // 4 and the caret at the end, first becomes 6.
        while (first < caret && (m_letters[first].Place < style.FirstShown || Width(first, caret) > style.LineWidth))
            first++;
        // Goes back left while the whole rest still fits, so no room is wasted after letters were
        // deleted.
        while (first > line.First && Width(first - 1, end) <= style.LineWidth)
            first--;
        while (end > caret && Width(first, end) > style.LineWidth)
            end--;
        if (end < line.End)
            line.Until = m_letters[end].Place;
        // If not even one letter before a caret at the end fits, there is no letter to ask, and
        // the caret gives the place.
        if (first > line.First)
            line.Start = first < m_letters.Count ? m_letters[first].Place : m_markup.Caret;
        (line.First, line.End) = (first, end);

        float Width(int from, int to) => to > from ? m_letters[to - 1].Position.X + m_letters[to - 1].Advance - m_letters[from].Position.X : 0;
    }

    /// <summary>The line that a place between letters is in; where one was broken, the lower one.</summary>
    private int LineOf(int place)
    {
        int line = m_lines.Count - 1;
        while (line > 0 && m_lines[line].Start > place)
            line--;
        return line;
    }

    /// <summary>The place between letters, counted in the shown text, that is nearest to a point.</summary>
    internal int FindPlace(Vector2 point)
    {
        TextLine line = m_lines.MinBy(line => MathF.Abs(line.Base + line.Size / 2 - point.Y));
        // The middle of a letter decides: one at 2 with advance 1 is chosen for x = 2.4, but for
        // 2.6 the next one is, or the line's end.
        foreach (ref readonly PlacedLetter letter in Letters[line.First..line.End])
            if (letter.Position.X + letter.Advance / 2 > point.X)
                return letter.Place;
        return line.Until;
    }

    /// <summary>How far along a line the letters before a place reach.</summary>
    private float PenAt(int place, in TextLine line)
    {
        // An empty line has no letter to start from, so the pen stands at its indent.
        float pen = line.End > line.First ? m_letters[line.First].Position.X : line.Indent;
        foreach (ref readonly PlacedLetter letter in Letters[line.First..line.End])
            if (letter.Place < place)
                pen = letter.Position.X + letter.Advance;
        return pen;
    }
}
