using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;
using Platform.Text;

namespace Cloud.Pages;

/// <summary>What all pages ask for: the program's sign, its letters, its room and a little help with them.</summary>
internal sealed class PageParts(string? photo) : I_Routes
{
    internal const string k_icon = "/icon.svg", k_script = "/page.js", k_photo = "/room.png";

    /// <summary>A little cube seen from a corner.</summary>
    private const string k_cube = """
        <svg xmlns="http://www.w3.org/2000/svg" viewBox="-100 -100 200 200">
        <path fill="#EDA02F" d="M0-78 78-39 0 0-78-39z"/><path fill="#E4573D" d="M-78-39 0 0V78L-78 39z"/><path fill="#666DBB" d="M78-39 0 0V78L78 39z"/>
        </svg>
        """;

    /// <summary>A script for texts that are there to be copied: they are chosen whole, by mouse and keyboard.</summary>
    private const string k_choosing = """
        for (const way of ["focusin", "click"])
          addEventListener(way, event => event.target.readOnly && event.target.select());
        """;

    private static readonly Font[] s_fonts = [Fonts.All[Fonts.Plain], Fonts.All[Fonts.Bold], Fonts.All[Fonts.Round]];

    public void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet(k_icon, context => Give(context, "image/svg+xml", k_cube));
        routes.MapGet(k_script, context => Give(context, "text/javascript", k_choosing));
        routes.MapGet("/fonts/{name}", context => GiveFile(context, "font/ttf", FontNamed((string)context.GetRouteValue("name")!)));
        routes.MapGet(k_photo, context => GiveFile(context, "image/png", photo));
    }

    private static Task Give(HttpContext context, string type, string text)
    {
        context.Response.ContentType = type;
        return context.Response.WriteAsync(text);
    }

    private static string? FontNamed(string name) => Array.Find(s_fonts, font => font.Name == name)?.File;

    private static Task GiveFile(HttpContext context, string type, string? file)
    {
        if (!File.Exists(file))
        {
            context.Refuse(404);
            return Task.CompletedTask;
        }
        context.Response.Headers.CacheControl = "public, max-age=86400";
        return TypedResults.PhysicalFile(file, type).ExecuteAsync(context);
    }
}
