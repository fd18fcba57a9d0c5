/*
 * Serves a library of models: categories, search, descriptions and a download in two steps. Link
 * asks for a library token and hands out an address that carries an archive token of its own;
 * Download then needs only that address. Search goes through the shelf's models, whereas a single
 * model is looked up in the catalogue. Both ways of describing a model start from the same
 * dictionary.
 */
using Cloud.Accounts;
using Cloud.Files;
using Cloud.Things;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;

namespace Cloud.Shelves;

/// <summary>The model library's search, descriptions and archives.</summary>
internal sealed class ModelRoutes(Shelf shelf, Catalogue catalogue, FileStore files, Tokens tokens) : I_Routes
{
    private const int k_page = 24;

    /// <summary>
    /// Sets both the life of the archive token and the "expires" told to the client, so the two
    /// stay in step.
    /// </summary>
    private static readonly TimeSpan s_lifeOfLink = TimeSpan.FromSeconds(300);

    public void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/models/v3/categories", ListCategories);
        routes.MapGet("/models/v3/search", Search);
        routes.MapGet("/models/v3/me/search", context => context.Answer(new
        {
            results = Array.Empty<object>(),
            cursors = new { previous = (string?)null, next = (string?)null },
        }));
        // MapGet would take GET alone, so HEAD is named here to let clients ask without a body.
        routes.MapMethods("/models/v3/models/{uid}", ["GET", "HEAD"], Describe);
        routes.MapGet("/models/v3/models/{uid}/download", Link);
        routes.MapGet("/models/archives/{token}", Download);
    }

    /// <summary>
    /// Categories are those the models carry, so one without models is not listed. "Animals" gets
    /// the slug "animals", and Search ignores case, so name and slug both work as its filter.
    /// </summary>
    private Task ListCategories(HttpContext context) => context.Answer(new
    {
        results = shelf.Models.Select(model => model.Category).Distinct().Select(name => new { name, slug = name.ToLowerInvariant() }),
    });

    private Task Search(HttpContext context)
    {
        IQueryCollection query = context.Request.Query;
        // A most of 0 means no upper limit: with least 1000 and most 0, a model of 50000 faces
        // fits.
        int least = context.Number("min_face_count"), most = context.Number("max_face_count");
        string category = query["categories"].ToString(), order = query["sort_by"].ToString();
        IEnumerable<ShelfModel> fitting = shelf.Models.Where(model =>
            model.Faces >= least && (most == 0 || model.Faces <= most)
            && (query["staffpicked"] != "true" || model.IsPicked)
            && (query["animated"] != "true" || model.Animations > 0)
            && (category.Length == 0 || model.Category.Equals(category, StringComparison.OrdinalIgnoreCase)));
        // Reversing has to come before the search, whose sort is stable: models with equally many
        // hits keep this order, and without a query it is the order of the whole list.
        if (order == "-publishedAt")
            fitting = fitting.Reverse();
        ShelfModel[] found = [.. Shelf.Search(fitting, query["q"], model => $"{model.Name} {model.Words}")];
        // The cursor is an offset. With 60 models found, cursor 24 gives models 24 to 47 and next
        // "48"; cursor 48 gives the last 12 and no next.
        int start = context.Number("cursor");
        return context.Answer(new
        {
            results = found.Skip(start).Take(k_page).Select(Describe),
            cursors = new { previous = (string?)null, next = start + k_page < found.Length ? $"{start + k_page}" : null },
        });
    }

    private async Task Describe(HttpContext context)
    {
        if (await catalogue.FindCountedModel(UidIn(context), context.Machine(), context.RequestAborted) is not { } model)
        {
            context.Refuse(404);
            return;
        }
        // The dictionary is made anew by each call, so the fields added here do not show up in
        // search results.
        Dictionary<string, object> answer = Describe(model);
        answer["animationCount"] = model.Animations;
        answer["license"] = new { label = model.Licence, fullName = model.Licence, requirements = "" };
        await context.Answer(answer);
    }

    /// <summary>
    /// A PictureWidth of 0 stands for no picture and gives an empty list of images.
    /// </summary>
    private static Dictionary<string, object> Describe(ShelfModel model) => new()
    {
        ["uid"] = model.Uid,
        ["name"] = model.Name,
        ["description"] = model.Description,
        ["user"] = new { displayName = model.Author },
        ["vertexCount"] = model.Vertices,
        ["faceCount"] = model.Faces,
        ["archives"] = new { gltf = new { size = model.Size } },
        ["isDownloadable"] = true,
        ["isAgeRestricted"] = false,
        ["thumbnails"] = new { images = model.PictureWidth == 0 ? [] : new[] { new { width = model.PictureWidth, url = $"/files/{model.Picture}" } } },
    };

    /// <summary>Gives members an address that serves the archive for a while.</summary>
    private async Task Link(HttpContext context)
    {
        // The token is checked before the model, so a caller without one gets 401 whether or not
        // the uid exists.
        if (context.Bearer(tokens, TokenUse.Library) is null)
            context.Refuse(401);
        else if (catalogue.FindModel(UidIn(context)) is not { } model)
            context.Refuse(404);
        else
        {
            // The token carries the name of the archive, not the uid, so Download can open the
            // file without asking the catalogue.
            string url = $"{context.Home()}/models/archives/{tokens.Make(TokenUse.Archive, model.Archive, s_lifeOfLink)}";
            await context.Answer(new { gltf = new { url, expires = (int)s_lifeOfLink.TotalSeconds, size = model.Size } });
        }
    }

    private async Task Download(HttpContext context)
    {
        // A token that fails its check and an archive that cannot be opened are both answered with
        // 403. Range processing lets a client resume a broken download.
        if (tokens.Check((string)context.GetRouteValue("token")!, TokenUse.Archive) is { } archive && files.Open(archive) is { } content)
            await TypedResults.Stream(content, "application/zip", "model.zip", enableRangeProcessing: true).ExecuteAsync(context);
        else
            context.Refuse(403);
    }

    private static string UidIn(HttpContext context) => (string)context.GetRouteValue("uid")!;
}
