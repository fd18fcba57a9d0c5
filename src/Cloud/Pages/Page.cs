using System.Net;
using Microsoft.AspNetCore.Http;

namespace Cloud.Pages;

/// <summary>What all pages look like. Everything that people wrote passes <see cref="Text"/>.</summary>
internal static class Page
{
    internal const string k_icon = "/icon.svg";

    private const string k_style = """
        :root { color-scheme: light dark }
        body { margin: 0; font: 17px/1.5 system-ui, sans-serif; color: #2e2a4f; background: #ded0ba }
        main { max-width: 30rem; margin: 0 auto; padding: 1.25rem }
        .card { background: #fbf4e8; border-radius: 1rem; padding: 1.25rem; box-shadow: 0 .25rem 1rem #5a3f3333; margin-bottom: 1rem }
        h1 { font-size: 1.5rem; line-height: 1.25; margin: 0 0 .5rem } h2 { font-size: 1.1rem; margin: 0 0 .5rem }
        p { margin: .5rem 0; overflow-wrap: anywhere } .soft { color: #6d6690; font-size: .9rem }
        img.wide { width: 100%; border-radius: .75rem; display: block; margin-bottom: 1rem }
        img.code { width: 9rem; image-rendering: pixelated; display: block; margin: .5rem auto }
        label { display: block; margin: .75rem 0 .25rem }
        input { font: inherit; color: inherit; width: 100%; box-sizing: border-box; padding: .6rem .75rem; border: 1px solid #857660;
          border-radius: .6rem; background: #fff }
        input[type=file] { padding: 1.5rem .75rem; border-style: dashed; font-size: .9rem } input::placeholder { color: inherit; opacity: .7 }
        button { font: inherit; font-weight: 600; width: 100%; margin-top: .75rem; padding: .65rem; border: 0; border-radius: .6rem;
          background: #46407c; color: #fff; cursor: pointer }
        button.small, ::file-selector-button { width: auto; margin: 0; padding: .3rem .75rem; font-size: .9rem; background: #e6dac4; color: #2e2a4f }
        ::file-selector-button { font: inherit; font-weight: 600; border: 0; border-radius: .6rem; margin-right: .5rem }
        li { display: flex; gap: .75rem; align-items: center; padding: .5rem 0; border-top: 1px solid #e6dac4 } ul { list-style: none; margin: 0; padding: 0 }
        li img { width: 3rem; height: 3rem; object-fit: cover; border-radius: .5rem } li span { flex: 1; min-width: 0; overflow-wrap: anywhere }
        .id { user-select: all; -webkit-user-select: all }
        .error { background: #7c2b46; color: #fff; border-radius: .6rem; padding: .6rem .75rem }
        @media (prefers-color-scheme: dark) {
          body { color: #f7ebd6; background: #1b1730 } .card { background: #2e2a4f } .soft { color: #b9b2d8 }
          input { background: #1b1730; border-color: #8a83cf } li { border-color: #46407c }
          button { background: #a6552f } button.small, ::file-selector-button { background: #46407c; color: #f7ebd6 }
        }
        """;

    internal static string Text(string? text) => WebUtility.HtmlEncode(text ?? "");

    /// <param name="about">What those see to whom a link to the page is sent: a description, and the path of a picture.</param>
    internal static Task ShowPage(this HttpContext context, string title, string body, int code = 200, (string Text, string Picture)? about = null)
    {
        context.Response.StatusCode = code;
        context.Response.ContentType = "text/html; charset=utf-8";
        // Without it browsers don't tell of forms whose they are.
        context.Response.Headers["Referrer-Policy"] = "same-origin";
        return context.Response.WriteAsync($"""
            <!doctype html>
            <html lang="en">
            <meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1">
            <title>{Text(title)}</title>
            <link rel="icon" href="{k_icon}">
            {(about is var (text, picture) ? Introduce(title, text, context.Home() + picture) : "")}
            <style>{k_style}</style>
            <main>{body}</main>
            </html>
            """, context.RequestAborted);
    }

    internal static Task ShowNothing(this HttpContext context) =>
        context.ShowPage("Nothing here",
            "<div class=card><h1>Nothing here</h1><p>This link leads nowhere, or what it led to isn't published any more.</div>", 404);

    /// <summary>Programs read the number; people in a browser get a page.</summary>
    internal static async Task ExplainNothing(HttpContext context, RequestDelegate next)
    {
        await next(context);
        bool isPerson = HttpMethods.IsGet(context.Request.Method) && context.Request.Headers.Accept.ToString().Contains("text/html");
        if (isPerson && context.Response is { StatusCode: 404, HasStarted: false })
            await context.ShowNothing();
    }

    /// <summary>The program's sign: a little cube seen from a corner.</summary>
    internal static Task ShowIcon(HttpContext context)
    {
        context.Response.ContentType = "image/svg+xml";
        return context.Response.WriteAsync("""
            <svg xmlns="http://www.w3.org/2000/svg" viewBox="-100 -100 200 200">
            <path fill="#EDA02F" d="M0-78 78-39 0 0-78-39z"/><path fill="#E4573D" d="M-78-39 0 0V78L-78 39z"/><path fill="#666DBB" d="M78-39 0 0V78L78 39z"/>
            </svg>
            """);
    }

    private static string Introduce(string title, string text, string picture) => $"""
        <meta name="description" content="{Text(text)}">
        <meta property="og:type" content="website"><meta property="og:site_name" content="Brelun XR">
        <meta property="og:title" content="{Text(title)}"><meta property="og:description" content="{Text(text)}">
        <meta property="og:image" content="{Text(picture)}">
        """;
}
