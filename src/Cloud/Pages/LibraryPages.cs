/*
 * Answers two addresses to which the program leads: fixed terms for the videos, and a page about
 * one 3D model, looked up in the Catalogue by the id at the end of its address.
 */
using Cloud.Things;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;

namespace Cloud.Pages;

/// <summary>Pages to which the program sends people who want to know where a model or the videos come from.</summary>
internal sealed class LibraryPages(Catalogue catalogue) : I_Routes
{
    public void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/films", ShowTerms);
        routes.MapGet("/library/3d-models/{name}", ShowModel);
    }

    private static Task ShowTerms(HttpContext context) => context.ShowPage("Videos", """
        <div class=card>
          <h1>Videos</h1>
          <p>These videos came with Brelun XR, which has painted them itself. Everybody may show, change and share them (CC0).</p>
          <p>What you search for is sent to this server and compared with their titles. It is not kept.</p>
        </div>
        """);

    private async Task ShowModel(HttpContext context)
    {
        string name = (string)context.GetRouteValue("name")!;
        // The id is what follows the last hyphen: red-chair-abc gives abc. Without a hyphen
        // LastIndexOf gives -1, so the range starts at 0 and the whole name is the id.
        if (await catalogue.FindCountedModel(name[(name.LastIndexOf('-') + 1)..], context.Machine(), context.RequestAborted) is not { } model)
        {
            await context.ShowPage("Nothing here", "<div class=card><h1>Nothing here</h1><p>This 3D model isn't known here.</div>", 404);
            return;
        }
        string picture = $"/files/{model.Picture}";
        // Author and picture are left out when the model has none. The introduction for link
        // previews needs a picture too, so it also depends on PictureWidth.
        await context.ShowPage(model.Name, $"""
            <div class=card>
              {(model.PictureWidth > 0 ? Page.Picture(picture, "class=wide") : "")}
              <h1>{Page.Text(model.Name)}</h1>
              <p>{Page.Text(model.Description)}</p>
              <p class=soft>{(model.Author.Length > 0 ? $"By {Page.Text(model.Author)}. " : "")}Licence: {Page.Text(model.Licence)}. {model.Faces:N0} triangles</p>
            </div>
            """, about: model.PictureWidth > 0 ? (model.Description, picture) : null);
    }
}
