/*
 * Serves a page for one published asset, with its preview and its import code, the latter both as
 * text and as a picture. Each of the three routes looks the asset up again by the uid in its
 * address, so none of them relies on an earlier request. The page only names its two images, and
 * the browser fetches them through the other routes. Previews come from PaintedPreviews, which
 * keeps them, while the picture of the code is drawn for each request.
 */
using Cloud.Accounts;
using Cloud.Things;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;
using Platform.Graphics;
using Platform.Maths;

namespace Cloud.Pages;

/// <summary>A published thing, for whoever got a link to it.</summary>
internal sealed class SharePages(Catalogue catalogue, Users users, PaintedPreviews pictures) : I_Routes
{
    private const int k_pointsOfCell = 4;

    public void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/share/asset/{uid}", Show);
        routes.MapGet("/share/asset/{uid}/picture.png", ShowPicture);
        routes.MapGet("/share/asset/{uid}/code.png", ShowCode);
    }

    /// <summary>Address of the picture of a thing that has this code.</summary>
    internal static string? PictureOf(string code) => ImportLinks.Read(code) is (ImportLinks.k_thing, var uid) ? $"{HereOf(uid)}/picture.png" : null;

    /// <summary>
    /// Map spells this path out in its own patterns, so a change here has to be made there too, or
    /// the page's images lead nowhere.
    /// </summary>
    private static string HereOf(string uid) => $"/share/asset/{uid}";

    private Asset? Find(HttpContext context) => catalogue.FindPublished((string)context.GetRouteValue("uid")!);

    private Task Show(HttpContext context)
    {
        if (Find(context) is not { } asset)
            return context.ShowNothing();
        // ShelfThing.AsAsset sets the same numbers: 1 for a scene, 0 for a thing.
        string kind = asset.Type == 1 ? "scene" : "thing", here = HereOf(asset.Uid);
        // Without a nickname the author's line is left out, and an empty description is replaced
        // by a sentence made from the kind.
        return context.ShowPage(asset.Title, $"""
            <div class=pair>
              <div class=card>
                <img class=wide src="{here}/picture.png" alt="">
                <h1>{Page.Text(asset.Title)}</h1>
                <p>{Page.Text(asset.Description)}</p>
                {(users.NicknameOf(asset.Owner) is { } author ? $"<p class=soft>A {kind} by {Page.Text(author)}</p>" : "")}
              </div>
              <div class=card>
                <h2>Bring it into your room</h2>
                <input readonly aria-label="Its code" value="{Page.Text(ImportLinks.CodeOf(asset.Uid))}">
                <img class=code src="{here}/code.png" alt="Its code as a picture">
                <p>Copy the code. In Brelun XR open Import, then Enter a code, and paste it there. Or drop the picture of the code on the window.</p>
              </div>
            </div>
            """, about: (asset.Description.Length > 0 ? asset.Description : $"A {kind} for Brelun XR", $"{here}/picture.png"));
    }

    private async Task ShowPicture(HttpContext context)
    {
        // A missing asset, a missing preview name and a preview that yields no picture all end in
        // the same 404. RequestAborted ends the wait for the painter's turn when the visitor has
        // gone.
        if (Find(context)?.Preview is { } preview && await pictures.Find(preview, context.RequestAborted) is { } picture)
            await Give(context, picture);
        else
            context.Refuse(404);
    }

    private async Task ShowCode(HttpContext context)
    {
        if (Find(context) is not { } asset)
        {
            context.Refuse(404);
            return;
        }
        Texture code = ScanCode.Draw(ImportLinks.CodeOf(asset.Uid), new Colour32(0, 0, 0), new Colour32(255, 255, 255), k_pointsOfCell);
        await Give(context, PictureFile.ToPng(code.Width, code.Height, code.Pixels));
    }

    private static async Task Give(HttpContext context, byte[] picture)
    {
        context.Response.ContentType = "image/png";
        await context.Response.Body.WriteAsync(picture, context.RequestAborted);
    }
}
