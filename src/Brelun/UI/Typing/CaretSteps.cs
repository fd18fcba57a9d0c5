using System.Globalization;

namespace Brelun.UI;

/// <summary>The places in a typed text where a caret can stand: between letters, never before an accent or in a tag.</summary>
internal static class CaretSteps
{
    /// <param name="hasTags">In a text with tags, each of them counts as one letter, and so does a doubled bracket.</param>
    internal static int Before(string text, int place, bool hasTags)
    {
        int step = 0;
        for (int next = 0; next < place; next = After(text, next, hasTags))
            step = next;
        return step;
    }

    internal static int After(string text, int place, bool hasTags)
    {
        if (place >= text.Length)
            return text.Length;
        int bracket = hasTags ? LengthOfBracket(text.AsSpan(place)) : 0;
        return place + (bracket > 0 ? bracket : StringInfo.GetNextTextElementLength(text, place));
    }

    /// <summary>The place that shows as many signs before it. Tags show none, but for that which breaks the line.</summary>
    internal static int OfShown(string text, int shown, bool hasTags)
    {
        int place = 0;
        while (place < text.Length && shown > 0)
        {
            int next = After(text, place, hasTags);
            string letter = text[place..next];
            shown -= !hasTags || LengthOfBracket(letter) == 0 ? letter.Length : letter is "<<" or ">>" or "<br>" or "<BR>" ? 1 : 0;
            place = next;
        }
        return place;
    }

    private static int LengthOfBracket(ReadOnlySpan<char> text)
    {
        if (text.StartsWith("<<") || text.StartsWith(">>"))
            return 2;
        return text[0] == '<' && text[1..].IndexOfAny('<', '>') is >= 0 and var end && text[end + 1] == '>' ? end + 2 : 0;
    }
}
