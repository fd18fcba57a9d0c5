using System.Globalization;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using Cloud.Accounts;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.AspNetCore.WebUtilities;
using Microsoft.Net.Http.Headers;

namespace Cloud;

/// <summary>What all routes do with a request and its answer.</summary>
internal static class Exchange
{
    private const int k_largestText = 64 * 1024;
    private const int k_mostParts = 1000;
    private const string k_noForm = "This is no form";

    private static readonly FormOptions s_texts = new()
    {
        ValueCountLimit = 20,
        ValueLengthLimit = k_largestText,
        MultipartBodyLengthLimit = k_largestText,
    };

    internal static readonly JsonSerializerOptions s_format = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    /// <summary>The body as JSON; what is too long or no JSON reads as nothing.</summary>
    internal static async Task<Json> ReadJson(this HttpContext context)
    {
        byte[]? body = await context.Request.Body.ReadAtMost(k_largestText, context.RequestAborted);
        return body is null ? default : Json.Parse(Encoding.UTF8.GetString(body));
    }

    /// <summary>A form with a few texts.</summary>
    /// <exception cref="BadHttpRequestException">The body is something else.</exception>
    internal static async Task<IFormCollection> ReadForm(this HttpContext context)
    {
        try
        {
            return await context.Request.ReadFormAsync(s_texts, context.RequestAborted);
        }
        catch (Exception e) when (e is InvalidDataException or InvalidOperationException)
        {
            throw new BadHttpRequestException(k_noForm, e);
        }
    }

    /// <summary>The parts of a form with large files, each to be read before the next.</summary>
    /// <exception cref="BadHttpRequestException">The body is something else.</exception>
    internal static async IAsyncEnumerable<MultipartSection> ReadParts(this HttpContext context)
    {
        if (!MediaTypeHeaderValue.TryParse(context.Request.ContentType, out MediaTypeHeaderValue? type) || type.Boundary.Length == 0)
            throw new BadHttpRequestException(k_noForm);
        var reader = new MultipartReader(HeaderUtilities.RemoveQuotes(type.Boundary).Value!, context.Request.Body);
        for (int count = 0; await Next() is { } part; count++)
            yield return count < k_mostParts ? part : throw new BadHttpRequestException("These are too many files at once");

        async Task<MultipartSection?> Next()
        {
            try
            {
                return await reader.ReadNextSectionAsync(context.RequestAborted);
            }
            catch (Exception e) when (e is InvalidDataException or IOException and not BadHttpRequestException)
            {
                throw new BadHttpRequestException(k_noForm, e);
            }
        }
    }

    /// <summary>Reads a stream to its end. Null when there is more than this.</summary>
    internal static async Task<byte[]?> ReadAtMost(this Stream source, int largest, CancellationToken cancel)
    {
        using var all = new MemoryStream();
        byte[] piece = new byte[16 * 1024];
        for (int read; (read = await source.ReadAsync(piece, cancel)) > 0; all.Write(piece, 0, read))
            if (all.Length + read > largest)
                return null;
        return all.ToArray();
    }

    /// <summary>The machine that sends, as far as a network tells.</summary>
    internal static string Machine(this HttpContext context) => context.Connection.RemoteIpAddress is { } address ? Origin.Of(address) : "";

    internal static Task Answer(this HttpContext context, object answer) =>
        context.Response.WriteAsJsonAsync(answer, s_format, "application/json", context.RequestAborted);

    internal static void Refuse(this HttpContext context, int code) => context.Response.StatusCode = code;

    /// <summary>A number in the address; 0 when there is none.</summary>
    internal static int Number(this HttpContext context, string name) =>
        int.TryParse(context.Request.Query[name], NumberStyles.None, CultureInfo.InvariantCulture, out int number) ? number : 0;

    /// <summary>Address of this service as the asker reaches it.</summary>
    internal static string Home(this HttpContext context) => $"{context.Request.Scheme}://{context.Request.Host}";

    /// <summary>Finds whom or what a bearer token speaks of.</summary>
    internal static string? Bearer(this HttpContext context, Tokens tokens, TokenUse use)
    {
        const string scheme = "Bearer ";
        string header = context.Request.Headers.Authorization.ToString();
        return header.StartsWith(scheme, StringComparison.OrdinalIgnoreCase) ? tokens.Check(header[scheme.Length..], use) : null;
    }
}
