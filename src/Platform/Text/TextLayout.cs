using System.Runtime.InteropServices;

namespace Platform.Text;

/// <summary>Sets a text: every letter gets its place. Keeps its lists for the next text.</summary>
internal sealed partial class TextLayout
{
    /// <summary>Way from letter to letter in vertical texts, in multiples of the size.</summary>
    private const float k_letterPitch = 1.45f;

    private const string k_ellipsis = "…";

    private readonly TextMarkup m_markup = new();
    private readonly List<ShapedGlyph> m_shaped = [];
    private readonly List<PlacedLetter> m_letters = [];
    private readonly List<TextLine> m_lines = [];
    private int m_run;
    private TextJustify m_justify;
    private bool m_isCut;

    internal ReadOnlySpan<PlacedLetter> Letters => CollectionsMarshal.AsSpan(m_letters);
    internal TextSize Size { get; private set; }

    internal void Arrange(string text, in TextStyle style)
    {
        m_letters.Clear();
        m_lines.Clear();
        m_markup.Parse(text, style);
        m_run = 0;
        m_justify = style.Justify;
        m_isCut = false;
        int start = 0;
        for (int end; start <= m_markup.Shown.Length && !m_isCut; start = end + 1)
        {
            if (style is { MostLines: > 0, KeepsCaret: false } && m_lines.Count == style.MostLines)
            {
                Cut(style);
                break;
            }
            int length = m_markup.Shown[start..].IndexOf('\n');
            end = length < 0 ? m_markup.Shown.Length : start + length;
            SetParagraph(start, end, style);
        }
        if (style.KeepsCaret)
            KeepCaret(style);
        if (style.IsVertical)
            PlaceColumns(style);
        else
            PlaceLines(style);
    }

    private void SetParagraph(int start, int end, in TextStyle style)
    {
        int first = m_letters.Count, line = m_lines.Count;
        float pen = 0, size = 0, indent = 0;
        List<TextRun> runs = m_markup.Runs;
        while (true)
        {
            TextRun run = runs[m_run];
            bool isLast = m_run + 1 == runs.Count;
            int from = Math.Max(run.Start, start), to = isLast ? end : Math.Min(runs[m_run + 1].Start, end);
            m_justify = run.Justify ?? m_justify;
            if (run.Start >= start)
                pen += run.GapBefore;
            if (m_letters.Count == first)
                indent = MathF.Max(pen, 0);
            if (to > from)
            {
                size = MathF.Max(size, run.Look.Size);
                SetRun(from, to, run.Look, style, ref pen);
            }
            if (isLast || runs[m_run + 1].Start > end)
                break;
            m_run++;
        }
        if (size == 0)
            size = runs[m_run].Look.Size;
        if (style.LineWidth > 0 && !style.IsVertical && (!style.KeepsCaret || style.MostLines > 1))
            Wrap(first, indent, style, size);
        else
            m_lines.Add(new TextLine(first, m_letters.Count, size, m_justify));
        Span<TextLine> lines = CollectionsMarshal.AsSpan(m_lines)[line..];
        (lines[0].Start, lines[0].Indent) = (start, indent);
        for (int i = 1; i < lines.Length; i++)
        {
            lines[i].Start = m_letters[lines[i].First].Place;
            // Behind the space at which a line was broken, the next one begins.
            lines[i - 1].Until = m_letters[lines[i].First - 1] is { IsSpace: true, Place: var space } ? space : lines[i].Start;
        }
        lines[^1].Until = m_isCut ? m_letters[^1].Place : end;
    }

    /// <summary>Sets letters of one look. Those that its font lacks are taken from one that has them.</summary>
    private void SetRun(int from, int to, in LetterLook look, in TextStyle style, ref float pen)
    {
        while (from < to)
        {
            Font font = FontFor(from, to, Fonts.All[look.Font], out int end);
            SetPiece(m_markup.Shown[from..end], from, font, look, style, ref pen);
            from = end;
        }
    }

    private void SetPiece(ReadOnlySpan<char> piece, int place, Font font, in LetterLook look, in TextStyle style, ref float pen)
    {
        // Icons are drawn larger than letters, and their thin lines would not stand rough curves.
        GlyphDetail detail = style.IsSolid || font == Fonts.All[Fonts.Icons] ? GlyphDetail.Fine : GlyphDetail.Coarse;
        float scale = look.Size / font.CapHeight;
        m_shaped.Clear();
        font.Shape(piece, m_shaped);
        foreach (ShapedGlyph glyph in m_shaped)
        {
            m_letters.Add(new PlacedLetter
            {
                Shape = font.ShapeOf(glyph.Glyph, detail),
                Plate = style.PlateColour.A > 0 ? font.ShapeOf(glyph.Glyph, GlyphDetail.Plate) : GlyphShape.s_empty,
                Position = new Vector2(pen, -font.BaseLine * scale) + glyph.Offset * scale,
                Scale = scale,
                Advance = glyph.Advance * scale,
                Look = look,
                Place = place + glyph.Cluster,
                IsSpace = piece[glyph.Cluster] == ' ',
            });
            pen += glyph.Advance * scale + style.LetterSpacing * look.Size;
        }
    }

    private Font FontFor(int from, int to, Font wanted, out int end)
    {
        Font? font = null;
        for (end = from; end < to;)
        {
            System.Text.Rune.DecodeFromUtf16(m_markup.Shown[end..to], out System.Text.Rune rune, out int length);
            if (font is null)
                font = Fonts.For(rune.Value, wanted);
            else if (!BelongsToLetterBefore(rune.Value) && Fonts.For(rune.Value, wanted) != font)
                break;
            end += length;
        }
        return font ?? wanted;
    }

    /// <summary>Whether a sign shows nothing itself, and only joins or chooses emoji.</summary>
    private static bool BelongsToLetterBefore(int codePoint) => codePoint is 0x200D or >= 0xFE00 and <= 0xFE0F;

    /// <summary>Breaks at the last space that fits, or within a word that is too long by itself.</summary>
    private void Wrap(int first, float indent, in TextStyle style, float size)
    {
        Span<PlacedLetter> letters = CollectionsMarshal.AsSpan(m_letters);
        int breakAt = -1;
        for (int i = first; i < letters.Length; i++)
        {
            float right = indent + letters[i].Position.X + letters[i].Advance - letters[first].Position.X;
            if (right > style.LineWidth && i > first && !letters[i].IsSpace)
            {
                if (m_lines.Count + 1 == style.MostLines && !style.KeepsCaret)
                {
                    m_lines.Add(new TextLine(first, letters.Length, size, m_justify));
                    Cut(style);
                    return;
                }
                int next = breakAt > first ? breakAt : i;
                m_lines.Add(new TextLine(first, next, size, m_justify));
                first = next;
                indent = 0;
                breakAt = -1;
            }
            if (letters[i].IsSpace)
                breakAt = i + 1;
        }
        m_lines.Add(new TextLine(first, letters.Length, size, m_justify));
    }

    /// <summary>Ends the last line, and the text with it, by an ellipsis for which it may lose letters.</summary>
    private void Cut(in TextStyle style)
    {
        m_isCut = true;
        ref TextLine line = ref CollectionsMarshal.AsSpan(m_lines)[^1];
        LetterLook look = m_letters.Count > line.First ? m_letters[line.First].Look : m_markup.Runs[m_run].Look;
        float start = m_letters.Count > line.First ? m_letters[line.First].Position.X : 0, pen = start;
        Font font = Fonts.For(k_ellipsis[0], Fonts.All[look.Font]);
        SetPiece(k_ellipsis, m_markup.Shown.Length, font, look, style, ref pen);
        float room = style.LineWidth > 0 ? style.LineWidth - (pen - start) : float.PositiveInfinity;
        int end = m_letters.Count - 1;
        while (end > line.First && (m_letters[end - 1].IsSpace || m_letters[end - 1].Position.X + m_letters[end - 1].Advance - start > room))
            end--;
        pen = end > line.First ? m_letters[end - 1].Position.X + m_letters[end - 1].Advance : start;
        line.Until = m_letters[end].Place;
        m_letters.RemoveRange(end, m_letters.Count - end);
        SetPiece(k_ellipsis, line.Until, font, look, style, ref pen);
        line.End = m_letters.Count;
    }

    private void PlaceLines(in TextStyle style)
    {
        Span<TextLine> lines = CollectionsMarshal.AsSpan(m_lines);
        float width = 0;
        foreach (ref TextLine line in lines)
        {
            (line.Left, line.Right) = InkOf(Letters[line.First..line.End]);
            line.Left -= line.Indent;
            width = MathF.Max(width, line.Right - line.Left);
        }
        float baseLine = 0;
        for (int i = 1; i < lines.Length; i++)
            baseLine += TextStyle.k_linePitch * lines[i].Size * style.LineSpacing;
        Size = new TextSize(width, baseLine + lines[0].Size, lines.Length, m_isCut) { FirstShown = lines[0].Start };

        Vector2 corner = CornerOf(style.Anchor);
        float y = corner.Y - lines[0].Size;
        int caretLine = LineOf(m_markup.Caret);
        for (int i = 0; i < lines.Length; i++)
        {
            ref TextLine line = ref lines[i];
            if (i > 0)
                y -= TextStyle.k_linePitch * line.Size * style.LineSpacing;
            float spare = width - (line.Right - line.Left);
            float x = corner.X - line.Left + spare * (int)line.Justify / 2;
            line.Base = y;
            if (i == caretLine)
                Size = Size with { Caret = new Vector2(x + PenAt(m_markup.Caret, line), y) };
            foreach (ref PlacedLetter letter in CollectionsMarshal.AsSpan(m_letters)[line.First..line.End])
                letter.Position += new Vector2(x, y);
        }
    }

    private void PlaceColumns(in TextStyle style)
    {
        float width = 0, height = 0;
        foreach (TextLine line in m_lines)
        {
            width += line.Size * (width > 0 ? TextStyle.k_linePitch * style.LineSpacing : 1);
            float column = 0;
            foreach (PlacedLetter letter in Letters[line.First..line.End])
                column += letter.Look.Size * (column > 0 ? k_letterPitch : 1);
            height = MathF.Max(height, column);
        }
        Size = new TextSize(width, height, m_lines.Count);

        Vector2 corner = CornerOf(style.Anchor);
        float x = corner.X;
        for (int i = 0; i < m_lines.Count; i++)
        {
            TextLine line = m_lines[i];
            x += line.Size * (i > 0 ? TextStyle.k_linePitch * style.LineSpacing - 0.5f : 0.5f);
            float y = corner.Y;
            foreach (ref PlacedLetter letter in CollectionsMarshal.AsSpan(m_letters)[line.First..line.End])
            {
                y -= letter.Look.Size * (y < corner.Y ? k_letterPitch : 1);
                float middle = (letter.Shape.Min.X + letter.Shape.Max.X) / 2 * letter.Scale;
                letter.Position = new Vector2(x - middle, y);
            }
            x += line.Size / 2;
        }
    }

    /// <summary>The text's upper left corner.</summary>
    private Vector2 CornerOf(TextAnchor anchor) => new(-Size.Width * ((int)anchor % 3) / 2, Size.Height * ((int)anchor / 3) / 2);

    private static (float Left, float Right) InkOf(ReadOnlySpan<PlacedLetter> letters)
    {
        float left = float.PositiveInfinity, right = float.NegativeInfinity;
        foreach (ref readonly PlacedLetter letter in letters)
        {
            if (letter.Shape.IsEmpty)
                continue;
            left = MathF.Min(left, letter.Position.X + letter.Shape.Min.X * letter.Scale);
            right = MathF.Max(right, letter.Position.X + letter.Shape.Max.X * letter.Scale);
        }
        return left <= right ? (left, right) : (0, 0);
    }

    private struct TextLine(int first, int end, float size, TextJustify justify)
    {
        internal readonly float Size = size;
        internal readonly TextJustify Justify = justify;

        /// <summary>Its first letter, and the one behind its last.</summary>
        internal int First = first, End = end;

        /// <summary>The places between letters where it begins and ends, counted in the shown text.</summary>
        internal int Start, Until;

        /// <summary>What a tag leaves free before its first letter.</summary>
        internal float Indent;

        internal float Left, Right;

        /// <summary>Height of its base line.</summary>
        internal float Base;
    }
}

/// <summary>What a text takes up: the width of its ink and the height from the top of the capitals to the last base line.</summary>
/// <param name="IsCut">There was more than its lines could take.</param>
public readonly record struct TextSize(float Width, float Height, int Lines, bool IsCut = false)
{
    /// <summary>Where the next letter will stand: at the caret, or else at the end. On the base line, as seen from the text's object.</summary>
    public Vector2 Caret { get; init; }

    /// <summary>Number of the letter with which the shown part begins, for <see cref="TextStyle.FirstShown"/>.</summary>
    public int FirstShown { get; init; }
}

internal struct PlacedLetter
{
    internal GlyphShape Shape;
    internal GlyphShape Plate;

    /// <summary>Where the letter's origin is on the base line, in metres.</summary>
    internal Vector2 Position;

    /// <summary>Metres of an em.</summary>
    internal float Scale;

    internal float Advance;
    internal LetterLook Look;
    internal bool IsSpace;

    /// <summary>Number of its first character in the shown text.</summary>
    internal int Place;
}
