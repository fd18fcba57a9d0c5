using System.Text.RegularExpressions;

namespace Cloud.Pages;

/// <summary>What a pasted link or code stands for, by its form.</summary>
internal static partial class ImportLinks
{
    internal const int k_picture = 0;
    internal const int k_model = 2;
    internal const int k_thing = 3;
    internal const int k_film = 5;

    /// <summary>An id of something that services have, or a page with a moving picture. Null for anything else.</summary>
    internal static (int Type, string Data)? Read(string text)
    {
        if (Code().Match(text) is { Success: true } code)
            return (k_thing, code.Groups[1].Value);
        if (!Uri.TryCreate(text, UriKind.Absolute, out Uri? link))
            return null;
        if (SharePage().Match(link.AbsolutePath) is { Success: true } page)
            return (k_thing, page.Groups[1].Value);
        if (ModelPage().Match(link.AbsolutePath) is { Success: true } model)
            return (k_model, model.Groups[1].Value);
        if (Film().Match(link.PathAndQuery) is { Success: true } film)
            return (k_film, film.Groups[1].Value);
        return link.AbsolutePath.EndsWith(".gifv", StringComparison.OrdinalIgnoreCase) ? (k_picture, link.AbsoluteUri) : null;
    }

    /// <summary>What the program takes for a published thing.</summary>
    internal static string CodeOf(string thing) => $"BRL:A:{thing}";

    [GeneratedRegex(@"^BRL:A:([\w-]+)$")]
    private static partial Regex Code();

    [GeneratedRegex(@"/asset/([\w-]+)$")]
    private static partial Regex SharePage();

    [GeneratedRegex(@"/3d-models/(?:.*-)?(\w+)$")]
    private static partial Regex ModelPage();

    [GeneratedRegex(@"(?:/watch\?(?:.*&)?v=|/short/)([\w-]+)")]
    private static partial Regex Film();
}
