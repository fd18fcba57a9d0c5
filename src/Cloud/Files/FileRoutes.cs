using System.Security.Cryptography;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;

namespace Cloud.Files;

/// <summary>Files for whoever knows their name.</summary>
internal sealed class FileRoutes(FileStore files) : I_Routes
{
    public void Map(IEndpointRouteBuilder routes)
    {
        routes.MapMethods("/files/{name}", ["GET", "HEAD"], Give);
        routes.MapPut("/files/{name}", Take);
    }

    private async Task Give(HttpContext context)
    {
        string name = (string)context.GetRouteValue("name")!;
        if (files.Open(name) is not { } content)
        {
            context.Refuse(404);
            return;
        }
        byte[] head = new byte[16];
        int length = await content.ReadAtLeastAsync(head, head.Length, throwOnEndOfStream: false);
        content.Position = 0;
        string type = FileKinds.TypeOf(head.AsSpan(0, length));
        context.Response.Headers.CacheControl = "public, max-age=31536000, immutable";
        await TypedResults.Stream(content, type, type == FileKinds.k_unknown ? name : null, enableRangeProcessing: true).ExecuteAsync(context);
    }

    private async Task Take(HttpContext context)
    {
        string name = (string)context.GetRouteValue("name")!;
        if (!FileStore.IsName(name) || await context.ReadBody(FileStore.k_largest) is not { } content)
            context.Refuse(413);
        else if (Convert.ToHexString(SHA256.HashData(content)) != name[..name.IndexOf('.')])
            context.Refuse(400);
        else if (!files.Add(name, content, context.Connection.RemoteIpAddress?.ToString() ?? ""))
            context.Refuse(429);
    }
}
