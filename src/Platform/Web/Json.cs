using System.Globalization;
using System.Text.Json;
using System.Text.RegularExpressions;

namespace Platform.Web;

/// <summary>
/// A lenient reader for answers of strangers: whatever is missing or of another kind reads as nothing.
/// </summary>
public readonly partial struct Json
{
    private readonly JsonElement? m_element;

    private Json(JsonElement element) => m_element = element;

    /// <summary>Reads JSON. Other text gives an absent node.</summary>
    public static Json Parse(string text)
    {
        try
        {
            return new Json(JsonElement.Parse(WithoutHalfLetters(text)));
        }
        catch (JsonException)
        {
            return default;
        }
    }

    /// <summary>A text as it stands in JSON, with its quotes. GraphQL writes texts the same way.</summary>
    public static string Quote(string? text) => JsonSerializer.Serialize(text ?? "");

    /// <summary>Whether it is neither missing nor null.</summary>
    public bool Exists => m_element is { ValueKind: not (JsonValueKind.Null or JsonValueKind.Undefined) };

    public Json this[string name] =>
        m_element is { ValueKind: JsonValueKind.Object } element && element.TryGetProperty(name, out JsonElement value) ? new Json(value) : default;

    /// <summary>What stands in an array, in its order.</summary>
    public IEnumerable<Json> Items =>
        m_element is { ValueKind: JsonValueKind.Array } element ? element.EnumerateArray().Select(static item => new Json(item)) : [];

    /// <summary>Numbers and truth values read as text too.</summary>
    public string? Text => m_element?.ValueKind switch
    {
        JsonValueKind.String => m_element.Value.GetString(),
        JsonValueKind.Number or JsonValueKind.True or JsonValueKind.False => m_element.Value.GetRawText(),
        _ => null,
    };

    /// <summary>0 for what is no whole number, in digits or in quotes.</summary>
    public int Number => int.TryParse(Text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int number) ? number : 0;

    public bool Flag => bool.TryParse(Text, out bool flag) && flag;

    /// <summary>The node as it was written.</summary>
    public override string ToString() => m_element?.GetRawText() ?? "";

    /// <summary>Takes out halves of letters. Titles are often cut off within one that takes two escapes, which would make them unreadable.</summary>
    private static string WithoutHalfLetters(string text) =>
        Escape().Replace(text, static escape => escape.Groups["half"].Success ? @"\uFFFD" : escape.Value);

    [GeneratedRegex(@"\\u[dD][89abAB]..\\u[dD][c-fC-F]..|(?<half>\\u[dD][89a-fA-F]..)|\\.")]
    private static partial Regex Escape();
}
