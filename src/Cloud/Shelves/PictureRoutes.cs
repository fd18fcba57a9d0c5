/*
 * Offers the shelf's pictures in three ways: a search for moving GIFs, listings by community, and
 * an HTML page that plays the film of one picture. The two JSON routes cut their results into
 * pages by offset and limit, each in its own answer format. The HTML route finds its picture by
 * the name of the file without its ending.
 */
using System.Globalization;
using System.Net;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;

namespace Cloud.Shelves;

/// <summary>Search for GIFs, listings of communities, and pages with one picture each.</summary>
internal sealed class PictureRoutes(Shelf shelf) : I_Routes
{
    private const int k_longestPage = 100;

    public void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/gifs/v1/{kind}/search", Search);
        routes.MapGet("/links/r/{community}/.json", List);
        routes.MapGet("/pictures/files/{name}", ShowFilm);
    }

    private Task Search(HttpContext context)
    {
        IQueryCollection query = context.Request.Query;
        // Still pictures are dropped before the search, so total_count counts GIFs alone.
        ShelfPicture[] found = [.. Shelf.Search(shelf.Pictures.Where(picture => picture.Moves), query["q"], picture => $"{picture.Title} {picture.Words}")];
        int offset = context.Number("offset");
        // With 130 found, offset 100 and limit 50, the page has 30 entries: count is 30 and
        // total_count 130. An offset past the end gives an empty page with the same total.
        ShelfPicture[] page = [.. found.Skip(offset).Take(Math.Clamp(context.Number("limit"), 1, k_longestPage))];
        return context.Answer(new
        {
            data = page.Select(gif => new
            {
                title = $"{gif.Title} by {gif.Author}",
                username = gif.Author,
                images = new { downsized = new { url = $"/files/{gif.File}" }, preview_gif = new { url = $"/files/{gif.File}" } },
            }),
            pagination = new { offset, count = page.Length, total_count = found.Length },
        });
    }

    /// <summary>Lists the pictures of a community. The name of one that nobody knows is a word to search for.</summary>
    private Task List(HttpContext context)
    {
        string community = (string)context.GetRouteValue("community")!;
        ShelfPicture[] posts = [.. shelf.Pictures.Where(picture => picture.Communities.Contains(community, StringComparer.OrdinalIgnoreCase))];
        // Search takes the s off longer words, so an unknown community "horses" lists pictures
        // with a word that begins with "horse". If that finds nothing either, the listing is empty
        // and not a 404.
        if (posts.Length == 0)
            posts = [.. Shelf.Search(shelf.Pictures, community, picture => $"{picture.Title} {picture.Words}")];
        // Both ends are kept within the array, because the slice below throws when out of range,
        // where Skip and Take would not. With 30 posts, after 25 and limit 10, it is 25..30 and
        // the next "after" is null.
        int start = Math.Clamp(context.Number("after"), 0, posts.Length);
        int end = Math.Min(start + Math.Clamp(context.Number("limit"), 1, k_longestPage), posts.Length);
        return context.Answer(new
        {
            data = new
            {
                after = end < posts.Length ? end.ToString(CultureInfo.InvariantCulture) : null,
                children = posts[start..end].Select(post => new
                {
                    data = new
                    {
                        url = $"/files/{post.File}",
                        title = post.Title,
                        author = post.Author,
                        thumbnail = $"/files/{post.File}",
                        over_18 = false,
                        removed_by_category = (string?)null,
                    },
                }),
            },
        });
    }

    /// <summary>Answers "ID.gifv" with a page that has the film, as sites for pictures do.</summary>
    private async Task ShowFilm(HttpContext context)
    {
        // "abc.gifv" becomes "abc", which is also the Id of a picture whose File is "abc.gif".
        string id = Path.GetFileNameWithoutExtension((string)context.GetRouteValue("name")!);
        // The pattern asks for a Film as well, so a picture without one is refused like an unknown
        // id.
        if (shelf.Pictures.FirstOrDefault(picture => picture.Id == id) is not { Film: { } film } picture)
        {
            context.Refuse(404);
            return;
        }
        context.Response.ContentType = "text/html; charset=utf-8";
        // The title is free text and is encoded, so that a "<" or "&" in it does not become
        // markup.
        await context.Response.WriteAsync($"""
            <!doctype html><title>{WebUtility.HtmlEncode(picture.Title)}</title>
            <video autoplay loop muted playsinline src="{context.Home()}/files/{film}"></video>
            """);
    }
}
