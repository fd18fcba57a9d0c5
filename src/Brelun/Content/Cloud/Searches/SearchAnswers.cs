namespace Brelun.Content.Cloud;

/// <summary>What the answers of all searches need.</summary>
internal static class SearchAnswers
{
    /// <summary>Most bytes of a page of results. A real one has a hundredth of it.</summary>
    internal const long k_largestPage = 16 * 1024 * 1024;

    /// <summary>The text without letters that no font has, such as small pictures.</summary>
    internal static string ReadableText(string? text) => text is null ? "" : string.Concat(text.Where(letter => !char.IsSurrogate(letter)));

    /// <summary>An id at the beginning of what is left of a link.</summary>
    internal static string IdBefore(string rest) => rest.IndexOfAny(['?', '&', '#']) is var end and > 0 ? rest[..end] : rest;
}
