using System.Text;
using Cloud.Accounts;
using Cloud.Files;
using Cloud.Things;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;
using Microsoft.AspNetCore.WebUtilities;
using Platform.Storage;
using CookieHeader = Microsoft.Net.Http.Headers.CookieHeaderValue;

namespace Cloud.Pages;

/// <summary>
/// "My imports": pictures, models and links that wait in the program under Web imports. Each form answers with the way back
/// to the one page.
/// </summary>
internal sealed partial class ImportPages(
    Users users, Visits visits, Imports imports, Catalogue catalogue, FileStore files, Uploads uploads, LinkedFiles links, Tokens tokens, CloudOptions options) : I_Routes
{
    private const string k_here = "/imports", k_offer = k_here + "/for";
    private const string k_cookie = "imports";
    private const int k_longestLink = 8 * 1024;

    private static readonly TimeSpan s_lifeOfLogin = TimeSpan.FromDays(30), s_lifeOfOffer = TimeSpan.FromMinutes(5);

    public void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet(k_here, Show);
        // The program calls this its web site.
        routes.MapGet("/share", GoBack);
        routes.MapGet("/share/for/{key}", Offer);
        routes.MapGet(k_offer, Enter);
        routes.MapPost(k_offer, FromHere(TakeOffer));
        routes.MapGet("/", GoBack);
        routes.MapGet(k_here + "/{form}", StartAnew);
        routes.MapPost(k_here + "/login", FromHere(AskForCode));
        routes.MapPost(k_here + "/verify", FromHere(LogIn));
        routes.MapPost(k_here + "/logout", FromHere(LogOut));
        routes.MapPost(k_here + "/add", FromHere(Add));
        routes.MapPost(k_here + "/delete", FromHere(Delete));
    }

    private string? UserOf(HttpContext context) => tokens.Check(context.Request.Cookies[k_cookie], TokenUse.Page);

    /// <summary>Answers forms that come from these pages. Other sites can send some here too, but not in the user's name.</summary>
    private static RequestDelegate FromHere(Func<HttpContext, Task<PageNote>> answer) => async context =>
    {
        if (!IsFromHere(context.Request))
        {
            context.Refuse(403);
            return;
        }
        (await answer(context)).Leave(context, k_here);
        await GoBack(context);
    };

    /// <summary>
    /// Whether a request comes from these pages. Browsers say it themselves where the line is safe. Behind a proxy the page may have another scheme and host
    /// than is asked for here.
    /// </summary>
    private static bool IsFromHere(HttpRequest request)
    {
        if (request.Headers["Sec-Fetch-Site"].ToString() is { Length: > 0 } site)
            return site == "same-origin";
        string origin = request.Headers.Origin.ToString();
        return origin.Length == 0 || (Uri.TryCreate(origin, UriKind.Absolute, out Uri? page) && page.Authority == request.Host.Value);
    }

    private Task Show(HttpContext context)
    {
        var note = PageNote.Take(context, k_here);
        return UserOf(context) is { } user ? ShowImports(context, user, note) : note.Email.Length > 0 ? ShowVerify(context, note) : ShowLogin(context, note);
    }

    private static Task StartAnew(HttpContext context)
    {
        new PageNote().Leave(context, k_here);
        return GoBack(context);
    }

    private async Task<PageNote> AskForCode(HttpContext context)
    {
        string email = (await context.ReadForm())["email"].ToString().Trim();
        if (!users.MayAskForCode(email, context.Machine()))
            return new PageNote(Error: "Those were many codes. Wait five minutes");
        if (users.MakeCode(email) is not { } code)
            return new PageNote(Error: "This is no e-mail address");
        options.DeliverCode(email, code);
        return new PageNote(email);
    }

    private async Task<PageNote> LogIn(HttpContext context)
    {
        IFormCollection form = await context.ReadForm();
        if (!users.MayTryCode(context.Machine()))
            return new PageNote(form["email"].ToString(), "Those were many tries. Wait five minutes");
        if (users.TakeCode(form["email"], form["code"], context.Machine()) is not { } user)
            return new PageNote(form["email"].ToString(), "Invalid code");
        Remember(context, user.Uid, k_here, s_lifeOfLogin);
        return new PageNote();
    }

    /// <summary>
    /// Offers a login to whoever follows a way in: the program has sent its user here, or somebody passes their own way in to others. No browser tells here who
    /// is logged in, so this login counts for one page only, which finds out.
    /// </summary>
    private Task Offer(HttpContext context)
    {
        if (visits.Enter((string)context.GetRouteValue("key")!) is not { } user || UserOf(context) is not null)
            return StartAnew(context);
        Remember(context, user, k_offer, s_lifeOfOffer);
        return Go(context, k_offer);
    }

    /// <summary>
    /// Lets in who has followed a way in. It asks whoever is somebody else here, and whoever comes from another site: then browsers hold back what they know.
    /// </summary>
    private Task Enter(HttpContext context)
    {
        if (LoginsOf(context) is not [var user])
            return ShowOffer(context);
        Remember(context, user, k_here, s_lifeOfLogin);
        return StartAnew(context);
    }

    private Task<PageNote> TakeOffer(HttpContext context)
    {
        if (LoginsOf(context) is not [var offered, ..])
            return Task.FromResult(new PageNote(Error: "This link is too old. Open it from the program again"));
        Remember(context, offered, k_here, s_lifeOfLogin);
        return Task.FromResult(new PageNote());
    }

    /// <summary>The different users as whom a browser is logged in; what holds for fewer pages comes first.</summary>
    private string[] LoginsOf(HttpContext context) => CookieHeader.TryParseList(context.Request.Headers.Cookie, out IList<CookieHeader>? cookies)
        ? [.. cookies.Where(static cookie => cookie.Name == k_cookie).Select(cookie => tokens.Check(cookie.Value.Value, TokenUse.Page)).OfType<string>().Distinct()]
        : [];

    private void Remember(HttpContext context, string user, string path, TimeSpan life) => context.Response.Cookies.Append(
        k_cookie, tokens.Make(TokenUse.Page, user, life), new CookieOptions { HttpOnly = true, SameSite = SameSiteMode.Strict, Path = path, MaxAge = life });

    private static Task<PageNote> LogOut(HttpContext context)
    {
        context.Response.Cookies.Delete(k_cookie, new CookieOptions { Path = k_here });
        return Task.FromResult(new PageNote());
    }

    private async Task<PageNote> Delete(HttpContext context)
    {
        if (UserOf(context) is { } user)
            imports.Delete(user, (await context.ReadForm())["uid"]);
        return new PageNote();
    }

    /// <summary>Takes in what somebody sends to their imports, and asks who that is before anything is read.</summary>
    private async Task<PageNote> Add(HttpContext context)
    {
        if (UserOf(context) is not { } user)
            return new PageNote(Error: "Log in first");
        string refused = "", link = "";
        try
        {
            await foreach (MultipartSection part in context.ReadParts())
                if (part.AsFileSection() is { } file)
                {
                    using Upload upload = await uploads.Receive(part.Body, context.Machine(), context.RequestAborted);
                    if (Add(context, user, Path.GetFileNameWithoutExtension(file.FileName), upload) is null && refused.Length < PageNote.k_longestText)
                        refused += refused.Length == 0 ? file.FileName : $", {file.FileName}";
                }
                else if (part.AsFormDataSection() is { Name: "link" })
                    link = Encoding.UTF8.GetString(await part.Body.ReadAtMost(k_longestLink, context.RequestAborted) ?? []).Trim();
            if (link.Length > 0)
                await AddLink(context, user, link);
        }
        catch (BadHttpRequestException e)
        {
            return new PageNote(Error: e.Message, Link: link);
        }
        return refused.Length == 0 ? new PageNote() : new PageNote(Error: $"This can't be shown in the program: {refused}");
    }

    /// <exception cref="BadHttpRequestException">The program could do nothing with it.</exception>
    private async Task AddLink(HttpContext context, string user, string link)
    {
        string? taken = ImportLinks.Read(link) switch
        {
            (ImportLinks.k_thing, var uid) =>
                imports.Add(user, (catalogue.FindPublished(uid) ?? throw Unknown("thing")).Title, ImportLinks.k_thing, ImportLinks.CodeOf(uid)),
            (ImportLinks.k_model, var uid) => imports.Add(user, (catalogue.FindModel(uid) ?? throw Unknown("3D model")).Name, ImportLinks.k_model, uid),
            (ImportLinks.k_film, var id) => imports.Add(user, (catalogue.FindFilm(id) ?? throw Unknown("video")).Title, ImportLinks.k_film, id),
            var (type, data) => imports.Add(user, link, type, data),
            null => await AddLinkedFile(),
        };
        if (taken is null)
            throw TooMany();

        async Task<string> AddLinkedFile()
        {
            if (!Uri.TryCreate(link, UriKind.Absolute, out Uri? address) || address.Scheme is not ("http" or "https"))
                throw new BadHttpRequestException("This is no link: it should begin with https://");
            using Upload upload = await links.Fetch(address, context.Machine(), context.RequestAborted);
            string name = Path.GetFileNameWithoutExtension(Uri.UnescapeDataString(address.AbsolutePath));
            return Add(context, user, name.Length == 0 ? address.Host : name, upload)
                ?? throw new BadHttpRequestException($"There is no picture and no 3D model at {address.Host}, only something else");
        }

        static BadHttpRequestException Unknown(string kind) => new($"This {kind} isn't known here");
    }

    private static BadHttpRequestException TooMany() => new("There are too many imports. Delete some first");

    /// <returns>The id of the import; null for what the program can't show.</returns>
    /// <exception cref="BadHttpRequestException">There is no room for it among the imports.</exception>
    private string? Add(HttpContext context, string user, string title, Upload upload)
    {
        if (FileKinds.ImportAs(upload.Head) is not { } extension)
            return null;
        string name = upload.NameAs(extension);
        files.Add(name, upload, context.Machine());
        bool isModel = extension == FileKinds.k_model;
        if (!(isModel ? files.HasModel(name) : files.HasPicture(name)))
            return null;
        (int kind, string data) = isModel ? (ImportLinks.k_model, Path.GetFileNameWithoutExtension(name)) : (ImportLinks.k_picture, ContentFiles.k_address + name);
        return imports.Add(user, title, kind, data) ?? throw TooMany();
    }

    private static Task GoBack(HttpContext context) => Go(context, k_here);

    private static Task Go(HttpContext context, string path)
    {
        context.Response.StatusCode = StatusCodes.Status303SeeOther;
        context.Response.Headers.Location = path;
        return Task.CompletedTask;
    }
}
