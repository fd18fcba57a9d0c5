/*
 * Serves the model library's login and the small profile its programs ask for. A name and
 * password, or nothing at all for a guest, are traded for a library token, and the profile routes
 * answer only to such a token through ForMembers.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;

namespace Cloud.Accounts;

/// <summary>Accounts of the model library.</summary>
internal sealed class LibraryLogin(LibraryMembers members, Tokens tokens) : I_Routes
{
    public void Map(IEndpointRouteBuilder routes)
    {
        routes.MapPost("/library/oauth2/token/", Login);
        // LibraryMembers.Login turns the guest name away, so nobody can set a password for it.
        routes.MapGet("/library/guest", context => context.Answer(new { access_token = members.Welcome() }));
        routes.MapGet("/library/v3/me", context => ForMembers(context, name => new
        {
            username = name,
            displayName = name.Split('@')[0],
            account = "basic",
            avatar = new { images = Array.Empty<object>() },
        }));
        routes.MapGet("/library/v3/me/account", context => ForMembers(context, _ => new { canProtectModels = false }));
    }

    private async Task Login(HttpContext context)
    {
        IFormCollection form = await context.ReadForm();
        string name = form["username"].ToString();
        // MayTry counts the try as it asks, right or wrong, so it must come once before each
        // Login. The eleventh for one name and machine within five minutes gets 429. A missing
        // field reads as empty text and ends in 401.
        if (!members.MayTry(name, context.Machine()))
            await Refuse(429, "Too many tries. Wait five minutes");
        else if (members.Login(name, form["password"].ToString(), context.Machine()) is { } token)
            await context.Answer(new { access_token = token });
        else
            await Refuse(401, "Wrong e-mail or password");

        Task Refuse(int code, string why)
        {
            context.Refuse(code);
            return context.Answer(new { error = "invalid_grant", error_description = why });
        }
    }

    private async Task ForMembers(HttpContext context, Func<string, object> answer)
    {
        if (context.Bearer(tokens, TokenUse.Library) is { } name)
            await context.Answer(answer(name));
        else
            context.Refuse(401);
    }
}
