using System.Net;
using Microsoft.AspNetCore.Http;

namespace Cloud.Pages;

/// <summary>What all pages look like. Everything that people wrote passes <see cref="Text"/>.</summary>
internal static class Page
{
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
        input { font: inherit; width: 100%; box-sizing: border-box; padding: .6rem .75rem; border: 1px solid #b9ab94; border-radius: .6rem; background: #fff; color: inherit }
        input[type=file] { padding: 1.5rem .75rem; border-style: dashed }
        button { font: inherit; font-weight: 600; width: 100%; margin-top: .75rem; padding: .65rem; border: 0; border-radius: .6rem; background: #46407c; color: #fff; cursor: pointer }
        button.small { width: auto; margin: 0; padding: .3rem .75rem; font-size: .9rem; background: #e6dac4; color: #2e2a4f }
        li { display: flex; gap: .75rem; align-items: center; padding: .5rem 0; border-top: 1px solid #e6dac4 } ul { list-style: none; margin: 0; padding: 0 }
        li img { width: 3rem; height: 3rem; object-fit: cover; border-radius: .5rem } li span { flex: 1; min-width: 0; overflow: hidden; text-overflow: ellipsis; white-space: nowrap }
        .error { background: #7c2b46; color: #fff; border-radius: .6rem; padding: .6rem .75rem }
        @media (prefers-color-scheme: dark) {
          body { color: #f7ebd6; background: #1b1730 } .card { background: #2e2a4f } .soft { color: #b9b2d8 }
          input { background: #1b1730; border-color: #575098 } li { border-color: #46407c } button { background: #a6552f } button.small { background: #46407c; color: #f7ebd6 }
        }
        """;

    internal static string Text(string? text) => WebUtility.HtmlEncode(text ?? "");

    internal static Task ShowPage(this HttpContext context, string title, string body, int code = 200)
    {
        context.Response.StatusCode = code;
        context.Response.ContentType = "text/html; charset=utf-8";
        context.Response.Headers["Referrer-Policy"] = "no-referrer";
        return context.Response.WriteAsync($"""
            <!doctype html>
            <html lang="en">
            <meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1">
            <title>{Text(title)}</title>
            <style>{k_style}</style>
            <main>{body}</main>
            </html>
            """, context.RequestAborted);
    }
}
