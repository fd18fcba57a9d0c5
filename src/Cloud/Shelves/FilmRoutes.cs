/*
 * Answers searches for films and descriptions of them in the JSON shape of the YouTube Data API,
 * and tells where a film's streams are. A client takes an id from a search and passes it to
 * Describe or Resolve. All three read the shelf and change nothing, and Snippet builds the part
 * that searches and descriptions have in common.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;

namespace Cloud.Shelves;

/// <summary>Search for films, what is known of one, and where its streams are.</summary>
internal sealed class FilmRoutes(Shelf shelf) : I_Routes
{
    private const int k_longestPage = 50;

    public void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/videos/youtube/v3/search/", Search);
        routes.MapGet("/videos/youtube/v3/videos/", Describe);
        routes.MapGet("/films/watch", Resolve);
    }

    private Task Search(HttpContext context)
    {
        IQueryCollection query = context.Request.Query;
        ShelfFilm[] found = [.. Shelf.Search(shelf.Films, query["q"], film => $"{film.Title} {film.Words}")];
        // Page tokens are plain offsets into the films found. With 120 found, token 50 and size
        // 50, the answer holds films 50 to 99, next "100" and previous "0". A token past the end
        // is pulled back to the end and gives an empty page.
        int start = Math.Clamp(context.Number("pageToken"), 0, found.Length), size = Math.Clamp(context.Number("maxResults"), 1, k_longestPage);
        return context.Answer(new
        {
            nextPageToken = start + size < found.Length ? $"{start + size}" : null,
            prevPageToken = start > 0 ? $"{Math.Max(start - size, 0)}" : null,
            items = found.Skip(start).Take(size).Select(film => new { id = new { videoId = film.Id }, snippet = Snippet(film) }),
        });
    }

    /// <summary>
    /// An unknown id gives an empty list here, whereas Resolve refuses it with 404. A single stream
    /// of 720 lines or more is enough to make the film "hd".
    /// </summary>
    private Task Describe(HttpContext context) => context.Answer(new
    {
        items = shelf.Films.Where(film => film.Id == context.Request.Query["id"]).Select(film => new
        {
            id = film.Id,
            snippet = Snippet(film),
            contentDetails = new
            {
                duration = film.Duration,
                dimension = "2d",
                definition = film.Streams.Any(stream => stream.Height >= 720) ? "hd" : "sd",
                caption = "false",
                licensedContent = false,
                projection = "rectangular",
                contentRating = new { },
            },
            status = new { license = "creativeCommon", embeddable = true, madeForKids = false },
        }),
    });

    private async Task Resolve(HttpContext context)
    {
        if (shelf.Films.FirstOrDefault(film => film.Id == context.Request.Query["v"]) is not { } film)
        {
            context.Refuse(404);
            return;
        }
        // Stream addresses are built on context.Home(), unlike the thumbnails in Snippet, which
        // are bare paths.
        await context.Answer(new
        {
            title = film.Title,
            streams = film.Streams.Select(stream => new { height = stream.Height, url = $"{context.Home()}/files/{stream.File}" }),
        });
    }

    private static object Snippet(ShelfFilm film)
    {
        // One file stands for all four thumbnail sizes, and its width and height are fixed here,
        // not read from the picture.
        var picture = new { url = $"/files/{film.Picture}", width = 320, height = 180 };
        return new
        {
            publishedAt = "2026-01-01T00:00:00Z",
            channelId = film.Channel,
            title = film.Title,
            description = film.Description,
            channelTitle = film.Channel,
            categoryId = "1",
            liveBroadcastContent = "none",
            tags = film.Words.Split(' ', StringSplitOptions.RemoveEmptyEntries),
            thumbnails = new { @default = picture, medium = picture, high = picture, standard = picture },
        };
    }
}
