using System.Text;
using Cloud.Accounts;
using Cloud.Files;
using Cloud.Things;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;
using Platform.Storage;

namespace Cloud.Pages;

/// <summary>"My imports": pictures, models and links that wait in the program under Web imports.</summary>
/// <param name="titleOf">Of a published thing.</param>
internal sealed class ImportPages(Users users, Imports imports, Func<string, string?> titleOf, FileStore files, Tokens tokens, Action<string, string> deliver) : I_Routes
{
    private const string k_here = "/imports";
    private const string k_cookie = "imports";

    private static readonly TimeSpan s_lifeOfLogin = TimeSpan.FromDays(30);

    public void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet(k_here, Show);
        // The program calls this its web site.
        routes.MapGet("/share", GoBack);
        routes.MapGet("/", GoBack);
        routes.MapPost(k_here + "/login", FromHere(AskForCode));
        routes.MapPost(k_here + "/verify", FromHere(LogIn));
        routes.MapPost(k_here + "/logout", FromHere(LogOut));
        routes.MapPost(k_here + "/add", FromHere(Add));
        routes.MapPost(k_here + "/delete", FromHere(Delete));
    }

    private string? UserOf(HttpContext context) => tokens.Check(context.Request.Cookies[k_cookie], TokenUse.Page);

    /// <summary>Other sites can send forms here too, but not in the user's name.</summary>
    private static RequestDelegate FromHere(Func<HttpContext, IFormCollection, Task> answer) => async context =>
    {
        string origin = context.Request.Headers.Origin.ToString();
        if (origin.Length > 0 && origin != context.Home())
            context.Refuse(403);
        else
            await answer(context, await context.ReadForm());
    };

    private Task Show(HttpContext context) => UserOf(context) is { } user ? ShowImports(context, user, "") : ShowLogin(context, "");

    private static Task ShowLogin(HttpContext context, string error) => context.ShowPage("My imports", $"""
        <div class=card>
          <h1>My imports</h1>
          <p>Collect pictures, 3D models and links here. In Brelun XR they wait under Import, Web imports.</p>
          {Complaint(error)}
          <form method=post action="{k_here}/login">
            <label for=email>E-mail</label><input id=email name=email type=email required autocomplete=email placeholder="you@example.org">
            <button>Send me a code</button>
          </form>
          <p class=soft>No password: you get a code. Use the address with which you log in to the program.</p>
        </div>
        """);

    private static Task ShowVerify(HttpContext context, string email, string error) => context.ShowPage("My imports", $"""
        <div class=card>
          <h1>My imports</h1>
          <p>An access code has been sent to:<br><strong>{Page.Text(email)}</strong></p>
          {Complaint(error)}
          <form method=post action="{k_here}/verify">
            <input type=hidden name=email value="{Page.Text(email)}">
            <label for=code>Access code</label><input id=code name=code required autocomplete=one-time-code autocapitalize=characters>
            <button>Log in</button>
          </form>
          <p class=soft>It holds for 5 minutes. <a href="{k_here}">Another address</a></p>
        </div>
        """);

    private Task ShowImports(HttpContext context, string user, string error)
    {
        var list = new StringBuilder();
        foreach (Import import in imports.Of(user))
            list.Append($"""
                <li>{PictureOf(import)}<span>{Page.Text(import.Name)}</span>
                <form method=post action="{k_here}/delete"><input type=hidden name=uid value="{import.Uid}"><button class=small>Delete</button></form></li>
                """);
        return context.ShowPage("My imports", $"""
            <div class=card>
              <h1>My imports</h1>
              {Complaint(error)}
              <form method=post action="{k_here}/add" enctype="multipart/form-data">
                <label for=files>Pictures, GIFs or 3D models (GLB, or a zip with a glTF): choose them or drop them here</label>
                <input id=files name=files type=file multiple accept=".png,.jpg,.jpeg,.gif,.glb,.zip">
                <label for=link>or a link or code</label><input id=link name=link placeholder="https://">
                <button>Add</button>
              </form>
            </div>
            <div class=card>
              <h2>In the program under Web imports</h2>
              {(list.Length == 0 ? "<p class=soft>Nothing yet.</p>" : $"<ul>{list}</ul>")}
            </div>
            <form method=post action="{k_here}/logout"><button class=small>Log out</button></form>
            """);
    }

    /// <summary>Only of what lies here: other sites shall not hear who has collected them.</summary>
    private static string PictureOf(Import import) => import.Type == ImportLinks.k_picture && ContentFiles.NameIn(import.Data) is { } name
        ? $"<img src=\"{ContentFiles.k_address}{name}\" alt=\"\" loading=lazy>"
        : "";

    private static string Complaint(string error) => error.Length == 0 ? "" : $"<p class=error>{Page.Text(error)}</p>";

    private Task AskForCode(HttpContext context, IFormCollection form)
    {
        string email = form["email"].ToString().Trim();
        if (!users.MayAskForCode(email, context.Connection.RemoteIpAddress))
            return ShowLogin(context, "That were many codes. Wait five minutes");
        if (users.MakeCode(email) is not { } code)
            return ShowLogin(context, "This is no e-mail address");
        deliver(email, code);
        return ShowVerify(context, email, "");
    }

    private Task LogIn(HttpContext context, IFormCollection form)
    {
        if (users.TakeCode(form["email"], form["code"]) is not { } user)
            return ShowVerify(context, form["email"].ToString(), "Invalid code");
        context.Response.Cookies.Append(k_cookie, tokens.Make(TokenUse.Page, user.Uid, s_lifeOfLogin),
            new CookieOptions { HttpOnly = true, SameSite = SameSiteMode.Strict, Path = k_here, MaxAge = s_lifeOfLogin });
        return GoBack(context);
    }

    private static Task LogOut(HttpContext context, IFormCollection form)
    {
        context.Response.Cookies.Delete(k_cookie, new CookieOptions { Path = k_here });
        return GoBack(context);
    }

    private Task Delete(HttpContext context, IFormCollection form)
    {
        if (UserOf(context) is { } user)
            imports.Delete(user, form["uid"]);
        return GoBack(context);
    }

    private async Task Add(HttpContext context, IFormCollection form)
    {
        if (UserOf(context) is not { } user)
        {
            await ShowLogin(context, "Log in first");
            return;
        }
        var refused = new List<string>();
        foreach (IFormFile file in form.Files)
            if (!await Add(user, file))
                refused.Add(file.FileName);
        string link = form["link"].ToString();
        if (link.Length > 0 && !(ImportLinks.Read(link) is var (type, data) && imports.Add(user, TitleOf(type, data) ?? link, type, data)))
            refused.Add(link);
        await (refused.Count == 0 ? GoBack(context) : ShowImports(context, user, $"This can't be shown in the program: {string.Join(", ", refused)}"));
    }

    private string? TitleOf(int type, string data) => type == ImportLinks.k_thing ? titleOf(data[(data.LastIndexOf(':') + 1)..]) : null;

    private async Task<bool> Add(string user, IFormFile file)
    {
        using var content = new MemoryStream();
        await file.CopyToAsync(content);
        byte[] bytes = content.ToArray();
        if (FileKinds.ImportAs(bytes) is not { } extension)
            return false;
        string name = ContentFiles.NameOf(bytes, extension), title = Path.GetFileNameWithoutExtension(file.FileName);
        bool isModel = extension == FileKinds.k_model;
        return files.Add(name, bytes, user)
            && imports.Add(user, title, isModel ? ImportLinks.k_model : ImportLinks.k_picture, isModel ? Path.GetFileNameWithoutExtension(name) : ContentFiles.k_address + name);
    }

    /// <summary>So that loading the page again doesn't send the form again.</summary>
    private static Task GoBack(HttpContext context)
    {
        context.Response.StatusCode = StatusCodes.Status303SeeOther;
        context.Response.Headers.Location = k_here;
        return Task.CompletedTask;
    }
}
