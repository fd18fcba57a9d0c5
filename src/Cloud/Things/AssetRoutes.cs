/*
 * Answers questions about things and takes in the files of those not yet published. A file comes
 * in two steps: OpenUpload checks user and thing and writes back an address with a fresh id, then
 * a PUT to that address stores the bytes and ends the upload. The PUT reads no token, since the id
 * alone leads to the thing and the kind of file.
 */
using Cloud.Accounts;
using Cloud.Files;
using Cloud.Shelves;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;

namespace Cloud.Things;

/// <summary>Published things, and the way their files come here.</summary>
internal sealed class AssetRoutes(Assets assets, Catalogue catalogue, Users users, FileStore files, Uploads uploads, Shelf shelf, Tokens tokens) : I_Routes
{
    /// <summary>Bytes of a preview at most: each view of a page reads one whole.</summary>
    private const int k_largestPreview = 1024 * 1024;

    public void Map(IEndpointRouteBuilder routes)
    {
        routes.MapPost("/cloud/v1/asset", Describe);
        routes.MapPost("/cloud/v1/featured", ListFeatured);
        routes.MapGet("/cloud/v1/share", OpenUpload);
        routes.MapPut("/cloud/uploads/{id}", Upload);
    }

    private async Task Describe(HttpContext context)
    {
        string? uid = (await context.ReadJson())["uid"].Text;
        Asset? asset = catalogue.FindThing(uid);
        bool isOpen = asset?.Status == Asset.k_published;
        // An unpublished thing of somebody else gets the same empty item as an unknown uid, so the
        // answer doesn't tell that it exists.
        if (asset is null || (!isOpen && asset.Owner != context.Bearer(tokens, TokenUse.Id)))
        {
            await context.Answer(new { data = new { item = (object?)null } });
            return;
        }
        // The owner of an unpublished thing gets its status but no links, as its files may not
        // have come yet.
        object[] links = isOpen ? [new { type = "prev", url = $"/files/{asset.Preview}" }, new { type = "dat", url = $"/files/{asset.Data}" }] : [];
        var meta = new Dictionary<string, string> { ["title"] = asset.Title, ["description"] = asset.Description };
        // Stays empty until Assets.Publish sets it, and is then left out of the answer.
        if (asset.Version.Length > 0)
            meta["version"] = asset.Version;
        await context.Answer(new
        {
            data = new { item = new { type = asset.Type, meta, status = asset.Status, links, owner = new { nickname = users.NicknameOf(asset.Owner) } } },
        });
    }

    private Task ListFeatured(HttpContext context) => context.Answer(new
    {
        data = new { featured = shelf.Things.Select(thing => new { uid = thing.Uid, meta = new { version = thing.Version } }) },
    });

    private async Task OpenUpload(HttpContext context)
    {
        IQueryCollection query = context.Request.Query;
        // 401 means no known user; 403 covers a kind other than "prev" or "dat", and a thing that
        // is unknown, another's or already published.
        if (context.Bearer(tokens, TokenUse.Id) is not { } user)
            context.Refuse(401);
        else if (assets.OpenUpload(user, query["asset_uid"], query["asset_type"]) is not { } id)
            context.Refuse(403);
        else
            await context.Response.WriteAsync($"{context.Home()}/cloud/uploads/{id}");
    }

    private async Task Upload(HttpContext context)
    {
        string id = (string)context.GetRouteValue("id")!;
        if (assets.FindUpload(id) is not { } kind)
        {
            context.Refuse(403);
            return;
        }
        using Upload upload = await uploads.Receive(context, kind == "prev" ? k_largestPreview : Uploads.k_largestFile);
        string name = upload.NameAs(kind);
        // The file is stored before the thing names it, so a thing doesn't point to a file still
        // on its way.
        files.Add(name, upload, context.Machine());
        // Checked again because the thing may have been published since FindUpload, while the
        // bytes were coming in.
        if (!assets.EndUpload(id, kind, name))
            context.Refuse(403);
    }
}
