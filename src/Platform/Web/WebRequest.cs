using System.Text;

namespace Platform.Web;

/// <summary>What is asked of the web. Nothing is sent before <see cref="WebClient.Send"/>.</summary>
/// <param name="Address">http or https; it may come from anybody.</param>
public sealed record WebRequest(string Address)
{
    public HttpMethod Method { get; init; } = HttpMethod.Get;

    /// <summary>Headers of the request, which are sent just as they are.</summary>
    public IReadOnlyList<(string Name, string Value)> Headers { get; init; } = [];

    /// <summary>
    /// The host that is asked where the address names none; null for whoever is at home by now. What is secret belongs
    /// to one of them.
    /// </summary>
    public Uri? Home { get; init; }

    public byte[]? Body { get; init; }

    /// <summary>Kind of what is in the body; without one nothing is said about it.</summary>
    public string? ContentType { get; init; }

    /// <summary>Fields of a multipart form, in place of a body.</summary>
    public IReadOnlyList<(string Name, string Value)>? Form { get; init; }

    /// <summary>Most bytes of the answer: a longer one is not taken.</summary>
    public long LargestAnswer { get; init; } = 256 * 1024 * 1024;

    /// <summary>How long nothing may move, or next to nothing. The whole may take any time.</summary>
    public TimeSpan LongestSilence { get; init; } = TimeSpan.FromMinutes(1);

    public static WebRequest PostJson(string address, string json) => new(address)
    {
        Method = HttpMethod.Post,
        Body = Encoding.UTF8.GetBytes(json),
        ContentType = "application/json",
    };

    /// <summary>Brings a file to an address, without a content type, which addresses that are signed for one upload refuse.</summary>
    public static WebRequest Put(string address, byte[] body) => new(address) { Method = HttpMethod.Put, Body = body };
}
