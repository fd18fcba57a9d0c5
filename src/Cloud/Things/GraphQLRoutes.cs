/*
 * Answers the GraphQL documents with which users create, publish, collect and list their things.
 * GraphQLCall reduces a document to one field with flat arguments, Answer settles who asks, and
 * Run does the work by the field's name. Null from Run means refusal, whatever the reason, and
 * Answer turns it into an error message.
 */
using System.Text;
using Cloud.Accounts;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;

namespace Cloud.Things;

/// <summary>What users make and collect: each reads and changes only what is theirs.</summary>
internal sealed class GraphQLRoutes(Assets assets, Imports imports, Tokens tokens) : I_Routes
{
    public void Map(IEndpointRouteBuilder routes) => routes.MapPost("/cloud/v1/graphql", Answer);

    /// <summary>
    /// The name "info" is answered before the token is looked at, so it works without signing in. A
    /// missing query counts as empty text, which Parse can't read, and ends in 400. The result is
    /// keyed by the name asked for, as in {"data":{"deleteImport":{...}}}.
    /// </summary>
    private async Task Answer(HttpContext context)
    {
        string? document = (await context.ReadJson())["query"].Text;
        if (GraphQLCall.Parse(document ?? "") is not { } call)
            context.Refuse(400);
        else if (call.Name == "info")
            await context.Answer(new { data = new { info = "" } });
        else if (context.Bearer(tokens, TokenUse.Id) is not { } user)
            context.Refuse(401);
        else
            await context.Answer(Run(call, user) is { } answer
                ? new Dictionary<string, object> { ["data"] = new Dictionary<string, object> { [call.Name] = answer } }
                : new { errors = new[] { new { message = $"{call.Name} was refused" } } });
    }

    private object? Run(GraphQLCall call, string user)
    {
        // Only "user" names the user in "uid"; for "room" that argument is the room. Without the
        // argument, the token's user is meant.
        string? asked = call.Name == "user" ? call["uid"] : call["user_uid"];
        if (asked is not null && asked != user)
            return null;
        switch (call.Name)
        {
            case "createAsset":
                // A missing description decodes to empty text and is accepted; a missing title
                // does too, but Create refuses an empty one.
                return Decode(call["title"]) is { } title && Decode(call["description"]) is { } description && assets.Create(user, title, description) is { } made
                    ? new { uid = made.Uid, status = made.Status } : null;
            case "publishAsset":
                // Version needs at least two numbers: "3" is refused, while "1.02" is stored as
                // "1.2". Publish compares this normal form, so publishing again as "1.2" succeeds.
                return call["type"] is "0" or "1" && call["status"] == Asset.k_published && Version.TryParse(call["version"], out Version? version)
                    && assets.Publish(user, call["asset_uid"], call["type"] == "1" ? 1 : 0, version.ToString())
                    ? new { uid = call["asset_uid"], status = Asset.k_published, type = call["type"] } : null;
            case "createImport":
                return int.TryParse(call["type"], out int type) && imports.Add(user, call["name"] ?? "", type, call["data"] ?? "") is { } uid
                    ? new { status = "OK", uid } : null;
            case "deleteImport":
                return imports.Delete(user, call["import_uid"]) ? new { uid = call["import_uid"] } : null;
            case "user":
                // The program turns them round.
                var latest = imports.Of(user).AsEnumerable().Reverse();
                // Imports.Of gives the newest first, so the answer lists the oldest first.
                // AsEnumerable picks the Reverse that returns a sequence; the list's own returns
                // nothing.
                return new { imports = latest.Select(import => new { uid = import.Uid, name = import.Name, data = import.Data, type = import.Type }) };
            // A room is made by whoever enters it first; its code is only a way to write its name.
            case "room":
                // Nothing is looked up or stored: the answer repeats the uid.
                return string.IsNullOrWhiteSpace(call["uid"]) ? null : new
                {
                    uid = call["uid"],
                    title = call["uid"],
                    description = "",
                    owner = new { uid = "everybody" },
                };
            default:
                return null;
        }
    }

    private static string? Decode(string? base64)
    {
        // Four base64 letters hold at most three bytes, so the text's length is always room
        // enough: "TGFtcA==" has 8 letters and gives the 4 bytes of "Lamp". Malformed text gives
        // null instead of an exception.
        byte[] bytes = new byte[base64?.Length ?? 0];
        return Convert.TryFromBase64String(base64 ?? "", bytes, out int length) ? Encoding.UTF8.GetString(bytes, 0, length) : null;
    }
}
