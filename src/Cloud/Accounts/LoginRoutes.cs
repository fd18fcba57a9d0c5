/*
 * Turns a code sent to an address into tokens. Login makes and delivers the code, Verify trades it
 * for a refresh token good for a year and identity and access tokens good for an hour, and Refresh
 * renews those two. Guests skip the code and get only a refresh token, and OpenPage turns an
 * identity token into a key for the browser pages.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;

namespace Cloud.Accounts;

/// <summary>Login by a code that comes some other way.</summary>
internal sealed class LoginRoutes(Users users, Visits visits, Tokens tokens, CloudOptions options) : I_Routes
{
    public void Map(IEndpointRouteBuilder routes)
    {
        routes.MapPost("/cloud/v1/login", Login);
        routes.MapPost("/cloud/v1/verify", Verify);
        routes.MapPost("/cloud/v1/refresh", Refresh);
        routes.MapPost("/cloud/v1/guest", Welcome);
        routes.MapPost("/cloud/v1/page", OpenPage);
    }

    private async Task Login(HttpContext context)
    {
        Json body = await context.ReadJson();
        // Asking counts, even when the text is no address; that then counts against the machine
        // alone and gets 400 below.
        if (!users.MayAskForCode(body["email"].Text, context.Machine()))
        {
            context.Refuse(429);
            return;
        }
        if (users.MakeCode(body["email"].Text) is not { } code)
        {
            context.Refuse(400);
            return;
        }
        // The text can't be null here, since MakeCode gives a code only for a valid address.
        options.DeliverCode(body["email"].Text!.Trim(), code);
        await context.Answer(new { codeIs = options.CodePlace.ToString() });
    }

    private async Task Verify(HttpContext context)
    {
        Json body = await context.ReadJson();
        // This counts a wrong code in advance; TakeCode takes one count back on success, so right
        // codes don't use up the machine's hundred.
        if (!users.MayTryCode(context.Machine()))
        {
            context.Refuse(429);
            return;
        }
        // Wrong, used and ended codes, and too many tries for one address, all look the same to
        // the caller.
        if (users.TakeCode(body["email"].Text, body["code"].Text, context.Machine()) is not { } user)
        {
            context.Refuse(400);
            return;
        }
        // Refresh finds the user because TakeCode has just entered them, so its result has a
        // value.
        string refreshToken = users.MakeRefreshToken(user);
        (string id, string access) = users.Refresh(refreshToken)!.Value;
        await context.Answer(new { AuthenticationResult = new { AccessToken = access, RefreshToken = refreshToken, IdToken = id } });
    }

    /// <summary>Makes an account for a program that was never here.</summary>
    private async Task Welcome(HttpContext context)
    {
        // Guests draw on the same count per machine as requests for codes.
        if (users.EnterAsGuest(context.Machine()) is { } guest)
            await context.Answer(new { token = users.MakeRefreshToken(guest) });
        else
            context.Refuse(429);
    }

    /// <summary>The way to the user's imports in a browser, for one visit.</summary>
    private async Task OpenPage(HttpContext context)
    {
        if (context.Bearer(tokens, TokenUse.Id) is { } user)
            await context.Answer(new { key = visits.Open(user) });
        else
            context.Refuse(401);
    }

    private async Task Refresh(HttpContext context)
    {
        // Null also comes back when the user's row is gone. The refresh token itself isn't
        // renewed, so the login ends a year after it was made.
        if (users.Refresh((await context.ReadJson())["token"].Text) is not var (id, access))
            context.Refuse(401);
        else
            await context.Answer(new { AuthenticationResult = new { IdToken = id, AccessToken = access } });
    }
}
