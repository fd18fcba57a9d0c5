using System.Globalization;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using Cloud.Accounts;
using Microsoft.AspNetCore.Http;

namespace Cloud;

/// <summary>What all routes do with a request and its answer.</summary>
internal static class Exchange
{
    private const int k_largestText = 64 * 1024;

    private static readonly JsonSerializerOptions s_format = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    /// <summary>The body as JSON; what is too long or no JSON reads as nothing.</summary>
    internal static async Task<Json> ReadJson(this HttpContext context)
    {
        byte[]? body = await context.ReadBody(k_largestText);
        return body is null ? default : Json.Parse(Encoding.UTF8.GetString(body));
    }

    /// <exception cref="BadHttpRequestException">The body is no form.</exception>
    internal static async Task<IFormCollection> ReadForm(this HttpContext context)
    {
        try
        {
            return await context.Request.ReadFormAsync(context.RequestAborted);
        }
        catch (Exception e) when (e is InvalidDataException or InvalidOperationException)
        {
            throw new BadHttpRequestException("This is no form", e);
        }
    }

    /// <summary>Null when it is longer than allowed.</summary>
    /// <param name="mayGrow">Asked for each piece, with its size.</param>
    internal static async Task<byte[]?> ReadBody(this HttpContext context, long largest, Predicate<int>? mayGrow = null)
    {
        if (context.Request.ContentLength > largest)
            return null;
        using var body = new MemoryStream();
        byte[] piece = new byte[64 * 1024];
        for (int read; (read = await context.Request.Body.ReadAsync(piece, context.RequestAborted)) > 0;)
        {
            if (body.Length + read > largest || mayGrow?.Invoke(read) == false)
                return null;
            body.Write(piece, 0, read);
        }
        return body.ToArray();
    }

    internal static Task Answer(this HttpContext context, object answer) => context.Response.WriteAsJsonAsync(answer, s_format, "application/json", context.RequestAborted);

    internal static void Refuse(this HttpContext context, int code) => context.Response.StatusCode = code;

    /// <summary>A number in the address; 0 when there is none.</summary>
    internal static int Number(this HttpContext context, string name) =>
        int.TryParse(context.Request.Query[name], NumberStyles.None, CultureInfo.InvariantCulture, out int number) ? number : 0;

    /// <summary>This service as the asker reaches it.</summary>
    internal static string Home(this HttpContext context) => $"{context.Request.Scheme}://{context.Request.Host}";

    /// <summary>Whom or what a bearer token speaks of.</summary>
    internal static string? Bearer(this HttpContext context, Tokens tokens, TokenUse use)
    {
        const string scheme = "Bearer ";
        string header = context.Request.Headers.Authorization.ToString();
        return header.StartsWith(scheme, StringComparison.OrdinalIgnoreCase) ? tokens.Check(header[scheme.Length..], use) : null;
    }
}
