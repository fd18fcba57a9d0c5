using System.Text.RegularExpressions;

namespace Cloud.Pages;

/// <summary>What a pasted link or code stands for in the program.</summary>
internal static partial class ImportLinks
{
    private static readonly string[] s_pictures = [".png", ".jpg", ".jpeg", ".gif", ".gifv"];

    internal const int k_picture = 0;
    internal const int k_model = 2;
    internal const int k_thing = 3;
    internal const int k_film = 5;

    /// <summary>Null for what the program can't show.</summary>
    internal static (int Type, string Data)? Read(string text)
    {
        text = text.Trim();
        if (Code().Match(text) is { Success: true } code)
            return (k_thing, code.Value);
        if (!Uri.TryCreate(text, UriKind.Absolute, out Uri? link) || link.Scheme is not ("http" or "https"))
            return null;
        if (SharePage().Match(link.AbsolutePath) is { Success: true } page)
            return (k_thing, $"BRL:A:{page.Groups[1].Value}");
        if (ModelPage().Match(link.AbsolutePath) is { Success: true } model)
            return (k_model, model.Groups[1].Value);
        if (Film().Match(link.PathAndQuery) is { Success: true } film)
            return (k_film, film.Groups[1].Value);
        return s_pictures.Any(ending => link.AbsolutePath.EndsWith(ending, StringComparison.OrdinalIgnoreCase)) ? (k_picture, link.AbsoluteUri) : null;
    }

    [GeneratedRegex(@"^BRL:A:[\w-]+$")]
    private static partial Regex Code();

    [GeneratedRegex(@"/asset/([\w-]+)$")]
    private static partial Regex SharePage();

    [GeneratedRegex(@"/3d-models/(?:.*-)?(\w+)$")]
    private static partial Regex ModelPage();

    [GeneratedRegex(@"/watch\?(?:.*&)?v=([\w-]+)")]
    private static partial Regex Film();
}
