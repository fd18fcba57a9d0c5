using System.Net;
using Microsoft.AspNetCore.Http;

namespace Cloud.Pages;

/// <summary>What all pages look like. Everything that people wrote passes <see cref="Text"/>.</summary>
internal static class Page
{
    /// <summary>The program's own: lacquered windows with cream letters, in a light room.</summary>
    private const string k_style = """
        @font-face { font-family: Inter; src: url(/fonts/Inter) } @font-face { font-family: Fredoka; src: url(/fonts/Fredoka) }
        @font-face { font-family: Inter; font-weight: 600; src: url(/fonts/Inter%20Bold) }
        :root { color-scheme: dark; --edge: inset 0 1px #ffe6c633, inset 0 -1px #0a061880 }
        body { margin: 0; min-height: 100vh; font: 17px/1.5 Inter, system-ui, sans-serif; color: #ffe6c6;
          background: #d8c7ac radial-gradient(ellipse at 25% 0, #f6ead4, #d8c7ac 70%) fixed }
        header { display: flex; align-items: center; gap: .5rem; margin: 0 .25rem .75rem; color: #2a2044; font: 1.4rem Fredoka, sans-serif }
        header img { width: 2.25rem }
        main { max-width: 30rem; margin: 0 auto; padding: 1rem 1rem 2rem } .pair { display: grid; gap: 0 1.25rem; align-items: start }
        .card { background: #251d3d; border-radius: 1.1rem; padding: 1.25rem; margin-bottom: 1.25rem; min-width: 0;
          box-shadow: var(--edge), 0 .5rem 1.5rem #150c2259 }
        h1, h2 { font: 1.6rem/1.25 Fredoka, sans-serif; margin: 0 0 .5rem; overflow-wrap: anywhere } h2 { font-size: 1.3rem }
        p { margin: .5rem 0; overflow-wrap: anywhere } .soft { color: #cbbdc9; font-size: .9rem } a { color: #b9bcff }
        img.wide { width: 100%; aspect-ratio: 4/3; object-fit: contain; background: #f3e2c9; border-radius: .75rem; display: block; margin-bottom: 1rem }
        img.code { width: 9rem; image-rendering: pixelated; display: block; margin: 1rem auto; border-radius: .5rem }
        label { display: block; margin: .75rem 0 .25rem }
        input { font: inherit; color: inherit; width: 100%; box-sizing: border-box; padding: .6rem .75rem; border: 1px solid #857da6;
          border-radius: .6rem; background: #171029 }
        input[type=file] { padding: 1.5rem .75rem; border-style: dashed; font-size: .9rem } input::placeholder { color: #a498ae }
        button, ::file-selector-button { font: inherit; font-weight: 600; color: #ffe6c6; border: 0; border-radius: .6rem; cursor: pointer }
        button { width: 100%; margin-top: .75rem; padding: .65rem; background: #9a4d2e; box-shadow: inset 0 0 0 1px #eca866, 0 2px 5px #0a061880 }
        button.small, ::file-selector-button { width: auto; margin: 0; padding: .3rem .75rem; font-size: .9rem; background: #43386b; box-shadow: var(--edge) }
        ::file-selector-button { margin-right: .5rem } button:hover, ::file-selector-button:hover { background: #5650a6 }
        :focus-visible { outline: 3px solid #7e84ff; outline-offset: 2px }
        li { display: flex; gap: .75rem; align-items: center; padding: .5rem 0; border-top: 1px solid #43386b } ul { list-style: none; margin: 0; padding: 0 }
        li img { width: 3rem; height: 3rem; object-fit: cover; border-radius: .5rem } li span { flex: 1; min-width: 0; overflow-wrap: anywhere }
        .error { background: #7f2b46; border-radius: .6rem; padding: .6rem .75rem }
        @media (min-width: 56rem) and (min-height: 36rem) { main { padding-top: 12vh } }
        @media (min-width: 56rem) { main:has(.pair) { max-width: 62rem } .pair { grid-template-columns: 1fr 1fr } }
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
            <link rel="icon" href="{PageParts.k_icon}">
            {(about is var (text, picture) ? Introduce(title, text, context.Home() + picture) : "")}
            <style>{k_style}</style>
            <main><header><img src="{PageParts.k_icon}" alt="">Brelun XR</header>{body}</main>
            <script src="{PageParts.k_script}"></script>
            </html>
            """, context.RequestAborted);
    }

    internal static Task ShowNothing(this HttpContext context) =>
        context.ShowPage("Nothing here", """
            <div class=card>
              <h1>Nothing here</h1>
              <p>This link leads nowhere, or what it led to isn't published any more.</p>
              <p class=soft>Whoever sent it to you may have a new one.</p>
            </div>
            """, 404);

    /// <summary>Programs read the number; people in a browser get a page.</summary>
    internal static async Task ExplainNothing(HttpContext context, RequestDelegate next)
    {
        await next(context);
        bool isPerson = HttpMethods.IsGet(context.Request.Method) && context.Request.Headers.Accept.ToString().Contains("text/html");
        if (isPerson && context.Response is { StatusCode: 404, HasStarted: false })
            await context.ShowNothing();
    }

    private static string Introduce(string title, string text, string picture) => $"""
        <meta name="description" content="{Text(text)}">
        <meta property="og:type" content="website"><meta property="og:site_name" content="Brelun XR">
        <meta property="og:title" content="{Text(title)}"><meta property="og:description" content="{Text(text)}">
        <meta property="og:image" content="{Text(picture)}">
        """;
}
