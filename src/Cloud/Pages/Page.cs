/*
 * Wraps a title and a body into one HTML document with the common style, and makes the small
 * pieces of which bodies consist: buttons, signs, pictures and encoded text. ShowPage writes the
 * body and atTop as they are, so callers must pass foreign text through Text when they put it in;
 * the title and the introduction are encoded here. ExplainNothing runs around a further handler
 * and turns a bare 404 into the page of ShowNothing. Nothing is kept between calls: what a page
 * needs comes in as arguments or from the HttpContext.
 */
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
        :root { color-scheme: dark; --edge: inset 0 1px #ffe6c633, inset 0 -1px #0a061880; font-size: clamp(1rem, .5rem + .65vw, 1.5rem) }
        body { margin: 0; font: 1.05rem/1.5 Inter, system-ui, sans-serif; color: #ffe6c6; background: #d8c7ac }
        body::before { content: ""; position: fixed; inset: -4rem; z-index: -1; filter: blur(.5rem);
          background: url(/room.png) 0 0/max(190vw, 200vh), radial-gradient(ellipse at 25% 0, #f6ead4, #d8c7ac 70%) }
        header { display: flex; align-items: center; gap: .6rem; color: #2a2044; font: 1.6rem Fredoka, sans-serif }
        header img { width: 2.5rem } header form { margin-left: auto }
        main { box-sizing: border-box; min-height: 100svh; max-width: 66rem; margin: 0 auto; padding: 1.25rem; display: grid; gap: 1.25rem;
          grid-template-rows: auto 1fr }
        .card { background: #251d3d; border-radius: 1.1rem; padding: 1.5rem; min-width: 0; box-shadow: var(--edge), 0 .75rem 2.5rem #150c2280 }
        main > .card { align-self: start; width: 100%; max-width: 31rem; box-sizing: border-box }
        .pair { display: grid; gap: 1.25rem; align-self: start }
        h1, h2 { font: 2rem/1.2 Fredoka, sans-serif; margin: 0 0 .75rem; overflow-wrap: anywhere } h2 { font-size: 1.5rem }
        p { margin: .6rem 0; overflow-wrap: anywhere } .soft { color: #d9ccd5; font-size: .95rem } a { color: #b9bcff }
        img.wide { width: 100%; aspect-ratio: 4/3; object-fit: contain; background: #f3e2c9; border-radius: .75rem; display: block; margin-bottom: 1.25rem }
        img.code { width: 11rem; image-rendering: pixelated; display: block; margin: 1.25rem auto; border-radius: .5rem }
        label { display: block; margin: 1rem 0 .35rem }
        input { font: inherit; color: inherit; width: 100%; box-sizing: border-box; padding: .7rem .85rem; border: 1px solid #857da6;
          border-radius: .6rem; background: #171029 }
        input::placeholder { color: #a498ae }
        button, ::file-selector-button { font: inherit; color: #ffe6c6; border: 0; border-radius: .6rem; cursor: pointer;
          background: linear-gradient(#483c72, #3e3463); box-shadow: var(--edge), 0 2px 5px #0a061880 }
        button { width: 100%; margin-top: 1rem; padding: .8rem; font-size: 1.15rem }
        button svg { width: 1.5em; margin-right: .5em; vertical-align: -.4em; fill: none; stroke: currentColor; stroke-width: 2 }
        button.small, ::file-selector-button { width: auto; margin: 0; padding: .35rem .85rem; font-size: .95rem }
        ::file-selector-button { margin-right: .6rem }
        button:hover, ::file-selector-button:hover { background: linear-gradient(#5c56b2, #504a9a); box-shadow: inset 0 0 0 1px #7e84ff, 0 2px 5px #0a061880 }
        button:active, ::file-selector-button:active { background: linear-gradient(#a55231, #8f482b); box-shadow: inset 0 0 0 1px #eca866 }
        :focus-visible { outline: 3px solid #7e84ff; outline-offset: 2px }
        .drop { display: grid } .drop > * { grid-area: 1/1; margin: 0 } .drop label { z-index: 1; padding-top: 1.1rem; text-align: center; pointer-events: none }
        .drop svg { display: block; width: 2.75rem; margin: 0 auto .3rem; fill: none; stroke: #b9bcff; stroke-width: 1.6 }
        .drop input { padding: 6.3rem 0 1.1rem calc(50% - 7.4rem); border: 2px dashed #857da6; font-size: .95rem } .drop input:hover { border-color: #7e84ff }
        ul { list-style: none; margin: 0; padding: 0; display: grid; gap: .85rem; grid-template-columns: repeat(2, minmax(0, 1fr)) }
        ul:has(li:nth-child(5)) { grid-template-columns: repeat(3, minmax(0, 1fr)) } li:only-child { grid-column: 1/-1 }
        li { display: flex; flex-direction: column; gap: .5rem; min-width: 0; padding: .5rem; border-radius: .85rem; background: #30274c; box-shadow: var(--edge) }
        li img { width: 100%; aspect-ratio: 4/3; object-fit: contain; border-radius: .5rem } li img.photo { object-fit: cover }
        li img.sign { background: #171029; padding: 10%; box-sizing: border-box }
        li form { display: flex; align-items: center; gap: .4rem } li span { flex: 1; min-width: 0; overflow: hidden; white-space: nowrap; text-overflow: ellipsis }
        li button.small { padding: .3rem; line-height: 0 } li button svg { width: 1.1rem; margin: 0 }
        .error { background: #7f2b46; border-radius: .6rem; padding: .7rem .85rem }
        @media (min-width: 56rem) {
          main { padding: 2rem } main > .card, .pair { align-self: center; margin-bottom: 3rem } main > .card { padding: 2rem }
          .pair { grid-template-columns: 1fr 1fr } .pair.list { grid-template-columns: 3fr 4fr } .pair.list:has(li:nth-child(7)) { align-items: start } }
        """;

    /// <summary>The signs of the program's own buttons, as lines on a square of 24.</summary>
    internal const string k_mail = "M3 5h18v14H3zM3 7l9 6 9-6", k_confirm = "M4 12l5.5 5.5L20 7", k_plus = "M12 5v14M5 12h14",
        k_bring = "M4 15v4h16v-4M12 15V4M7.5 8.5 12 4l4.5 4.5", k_remove = "M6 6l12 12M18 6 6 18";

    /// <summary>What sends a form.</summary>
    /// <param name="sign">Its lines, such as <see cref="k_mail"/>.</param>
    internal static string MainButton(string sign, string caption) => $"<button>{Sign(sign)}{caption}</button>";

    /// <summary>
    /// The lines go into the attribute unencoded, so they should be constants like those above. The
    /// style gives them their stroke and takes away the fill only inside a button or .drop;
    /// elsewhere a browser would fill the shape. Screen readers skip the sign, so a button with
    /// nothing else in it needs an aria-label, as the one for deleting has.
    /// </summary>
    internal static string Sign(string sign) => $"<svg viewBox=\"0 0 24 24\" aria-hidden=true><path d=\"{sign}\"/></svg>";

    /// <summary>A picture of any shape. Its corner, drawn large, goes on with its colour where it leaves room.</summary>
    /// <param name="more">Its other attributes.</param>
    internal static string Picture(string address, string more) =>
        $"<img {more} style=\"background: url({Text(address)}) 0 0/9999%\" src=\"{Text(address)}\" alt=\"\">";

    /// <summary>
    /// Null gives an empty string. Quotes are encoded as well as angle brackets, so the result fits
    /// between tags and inside quoted attributes, but an attribute without quotes would still end
    /// at the first space. Call it once, where the text goes into the markup: encoded twice, an
    /// ampersand would show up as its entity.
    /// </summary>
    internal static string Text(string? text) => WebUtility.HtmlEncode(text ?? "");

    /// <param name="atTop">At the right end of the first line.</param>
    /// <param name="about">What those see to whom a link to the page is sent: a description, and the path of a picture.</param>
    internal static Task ShowPage(this HttpContext context, string title, string body, int code = 200, (string Text, string Picture)? about = null,
        string atTop = "")
    {
        // The status and the headers have to be set before the first write, because they can't
        // change once the answer has started.
        context.Response.StatusCode = code;
        context.Response.ContentType = "text/html; charset=utf-8";
        // Without it browsers don't tell of forms whose they are.
        context.Response.Headers["Referrer-Policy"] = "same-origin";
        // The style is a plain constant put in as a value, so its braces need no doubling, unlike
        // braces written straight into this text. Without about there is no introduction. With it,
        // context.Home() goes in front of the picture's path, since whoever makes a preview of a
        // link reads the address outside this page. Writing stops when the browser has gone.
        return context.Response.WriteAsync($"""
            <!doctype html>
            <html lang="en">
            <meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1">
            <title>{Text(title)}</title>
            <link rel="icon" href="{PageParts.k_icon}">
            {(about is var (text, picture) ? Introduce(title, text, context.Home() + picture) : "")}
            <style>{k_style}</style>
            <main><header><img src="{PageParts.k_icon}" alt="">Brelun XR{atTop}</header>{body}</main>
            <script src="{PageParts.k_script}"></script>
            </html>
            """, context.RequestAborted);
    }

    /// <summary>
    /// The text is the same whether an address never existed or its content was withdrawn. A
    /// handler may call this itself: the answer has then started, and ExplainNothing adds no second
    /// page.
    /// </summary>
    internal static Task ShowNothing(this HttpContext context) =>
        context.ShowPage("Nothing here", """
            <div class=card>
              <h1>Nothing here</h1>
              <p>This link leads nowhere, or what it led to isn't published any more.</p>
              <p class=soft>Whoever sent it to you may have a new one.</p>
            </div>
            """, 404);

    /// <summary>Shows a page to people whose browser asks for what isn't there. Programs read the number.</summary>
    internal static async Task ExplainNothing(HttpContext context, RequestDelegate next)
    {
        // The rest runs first, because only the status it leaves tells whether anything was found.
        await next(context);
        // Browsers name text/html in Accept when they open a page. A program that asks for JSON or
        // for anything at all, a picture loaded by a page, and a POST or HEAD request keep the
        // bare 404.
        bool isPerson = HttpMethods.IsGet(context.Request.Method) && context.Request.Headers.Accept.ToString().Contains("text/html");
        // An answer that has started has its own body already, such as the 404 of
        // LibraryPages.ShowModel. A second page would be appended to it, and setting the status
        // again would throw.
        if (isPerson && context.Response is { StatusCode: 404, HasStarted: false })
            await context.ShowNothing();
    }

    /// <summary>
    /// Gives the description twice, because search engines read the plain one and link previews the
    /// Open Graph one. The values stand in quoted attributes and are encoded here, so callers hand
    /// over raw text; a description encoded before would show its entities in the preview. The
    /// picture must be a full address by now, which ShowPage sees to.
    /// </summary>
    private static string Introduce(string title, string text, string picture) => $"""
        <meta name="description" content="{Text(text)}">
        <meta property="og:type" content="website"><meta property="og:site_name" content="Brelun XR">
        <meta property="og:title" content="{Text(title)}"><meta property="og:description" content="{Text(text)}">
        <meta property="og:image" content="{Text(picture)}">
        """;
}
