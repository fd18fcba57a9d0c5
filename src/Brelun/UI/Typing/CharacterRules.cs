namespace Brelun.UI;

/// <summary>Which characters a field takes, each judged by the text it would follow.</summary>
public static class CharacterRules
{
    private const string k_emailSigns = "!#$%&'*+-/=?^_`{|}~";

    /// <returns>The character to append, perhaps in another case, or null to refuse it.</returns>
    public static char? Validate(UIInputTextField.CONTENT_TYPE type, string text, char c)
    {
        char last = text.Length > 0 ? text[^1] : ' ';
        // Many number pads have a comma for it.
        if (type == UIInputTextField.CONTENT_TYPE.DECIMAL && c == ',')
            c = '.';
        return type switch
        {
            UIInputTextField.CONTENT_TYPE.INTEGER => Take(char.IsAsciiDigit(c) || c == '-' && text.Length == 0),
            UIInputTextField.CONTENT_TYPE.DECIMAL =>
                Take(char.IsAsciiDigit(c) || c == '-' && text.Length == 0 || c == '.' && !text.Contains('.')),
            UIInputTextField.CONTENT_TYPE.ALPHANUMERIC => Take(char.IsAsciiLetterOrDigit(c) || c == '_'),
            UIInputTextField.CONTENT_TYPE.NAME => ValidateName(text, last, c),
            UIInputTextField.CONTENT_TYPE.EMAIL => Take(
                char.IsAsciiLetterOrDigit(c) || k_emailSigns.Contains(c) || c == '@' && !text.Contains('@') || c == '.' && (text.Length == 0 || last != '.')),
            _ => c,
        };

        char? Take(bool isAllowed) => isAllowed ? c : null;
    }

    /// <returns>Both parts as one text, or null where one letter of the second can't stand there.</returns>
    internal static string? Join(UIInputTextField.CONTENT_TYPE type, string first, string second)
    {
        if (type == UIInputTextField.CONTENT_TYPE.DEFAULT)
            return first + second;
        foreach (char letter in second)
        {
            if (Validate(type, first, letter) is not { } taken)
                return null;
            first += taken;
        }
        return first;
    }

    /// <summary>Words begin with a capital and go on in small letters, but for one after an apostrophe.</summary>
    private static char? ValidateName(string text, char last, char c)
    {
        if (char.IsLetter(c))
            return last == ' ' ? char.ToUpperInvariant(c) : last == '\'' ? c : char.ToLowerInvariant(c);
        bool followsLetter = last is not (' ' or '\'');
        return c == ' ' && followsLetter || c == '\'' && followsLetter && !text.Contains('\'') ? c : null;
    }
}
