using System.Buffers.Text;
using System.Text.Json;
using Microsoft.AspNetCore.Http;

namespace Cloud.Pages;

/// <summary>What a form leaves for the page that follows it, so that loading that page again sends nothing twice.</summary>
/// <param name="Email">Whose code is awaited.</param>
/// <param name="Link">What was refused, to be mended.</param>
internal sealed record PageNote(string Email = "", string Error = "", string Link = "")
{
    private const string k_cookie = "note";
    internal const int k_longestText = 800;

    private static readonly TimeSpan s_life = TimeSpan.FromMinutes(5);

    /// <summary>Takes what a form has left. An error is told once; a code may be awaited for longer.</summary>
    internal static PageNote Take(HttpContext context, string path)
    {
        PageNote note = Read(context.Request.Cookies[k_cookie]);
        if (note.Error.Length + note.Link.Length > 0)
            (note with { Error = "", Link = "" }).Leave(context, path);
        return note;
    }

    internal void Leave(HttpContext context, string path)
    {
        var options = new CookieOptions { HttpOnly = true, SameSite = SameSiteMode.Strict, Path = path, MaxAge = s_life };
        if (this == new PageNote())
            context.Response.Cookies.Delete(k_cookie, options);
        else
            context.Response.Cookies.Append(k_cookie, Base64Url.EncodeToString(JsonSerializer.SerializeToUtf8Bytes(Shortened, Exchange.s_format)), options);
    }

    /// <summary>The note with less text, because browsers drop what is larger than 4 KB.</summary>
    private PageNote Shortened => new(Email, Error.Length > k_longestText ? Error[..k_longestText] + "…" : Error, Link.Length > k_longestText ? "" : Link);

    private static PageNote Read(string? cookie)
    {
        try
        {
            return cookie is null ? new PageNote() : JsonSerializer.Deserialize<PageNote>(Base64Url.DecodeFromChars(cookie)) ?? new PageNote();
        }
        catch (Exception e) when (e is FormatException or JsonException)
        {
            return new PageNote();
        }
    }
}
