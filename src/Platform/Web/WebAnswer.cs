/*
 * Carries the outcome of a web call; None gives code 0, no bytes and the reason.
 */
using System.Collections.Frozen;

namespace Platform.Web;

internal sealed record WebAnswer(int Code, byte[] Body, string Error)
{
    internal IReadOnlyDictionary<string, string> Headers { get; init; } = FrozenDictionary<string, string>.Empty;

    internal static WebAnswer None(string error) => new(0, [], error);
}
