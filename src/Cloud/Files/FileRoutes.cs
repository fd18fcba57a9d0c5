/*
 * Hands out files by name and takes them by PUT if the name fits the content. The two sides meet
 * in m_arriving: Take counts a sender in before it reads the body and out when it ends, while a
 * GET for a missing file watches that count to know whether waiting is worthwhile.
 */
using System.Collections.Concurrent;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;
using Platform.Storage;

namespace Cloud.Files;

/// <summary>Files for whoever knows their name.</summary>
internal sealed class FileRoutes(FileStore files, Uploads uploads) : I_Routes
{
    private static readonly TimeSpan s_patience = TimeSpan.FromSeconds(3);
    private static readonly TimeSpan s_betweenLooks = TimeSpan.FromSeconds(0.1), s_betweenLateLooks = TimeSpan.FromSeconds(1);

    /// <summary>Files on their way here, and how many people send each: one who breaks off ends nobody's waiting.</summary>
    private readonly ConcurrentDictionary<string, int> m_arriving = [];

    public void Map(IEndpointRouteBuilder routes)
    {
        routes.MapMethods("/files/{name}", ["GET", "HEAD"], Give);
        routes.MapPut("/files/{name}", Take);
    }

    private async Task Give(HttpContext context)
    {
        string name = (string)context.GetRouteValue("name")!;
        if (HttpMethods.IsGet(context.Request.Method))
            await AwaitArrival(name, context.RequestAborted);
        if (files.Open(name) is not { } content)
        {
            context.Refuse(404);
            return;
        }
        byte[] head = new byte[16];
        int length = await content.ReadAtLeastAsync(head, head.Length, throwOnEndOfStream: false);
        // Back to the start, or the answer would lack the bytes read to tell the type.
        content.Position = 0;
        string type = FileKinds.TypeOf(head.AsSpan(0, length));
        context.Response.Headers.CacheControl = "public, max-age=31536000, immutable";
        await TypedResults.Stream(content, type, type == FileKinds.k_unknown ? name : null, enableRangeProcessing: true).ExecuteAsync(context);
    }

    /// <summary>Waits for a file that is on its way: who hears of a thing may ask for it before the one who brought it has sent it.</summary>
    private async Task AwaitArrival(string name, CancellationToken cancel)
    {
        // After 30 looks, 0.1 s apart, just a name in m_arriving keeps this waiting, with a look
        // each second. A malformed name ends it at once.
        for (TimeSpan waited = default; ContentFiles.IsName(name) && !files.Has(name) && (waited < s_patience || m_arriving.ContainsKey(name)); waited += s_betweenLooks)
            await Task.Delay(waited < s_patience ? s_betweenLooks : s_betweenLateLooks, cancel);
    }

    private async Task Take(HttpContext context)
    {
        string name = (string)context.GetRouteValue("name")!;
        if (!ContentFiles.IsName(name))
        {
            context.Refuse(400);
            return;
        }
        m_arriving.AddOrUpdate(name, 1, static (_, senders) => senders + 1);
        try
        {
            using Upload upload = await uploads.Receive(context);
            // For "x.png" the ending "png" and the hash of the received bytes give a name, which
            // must equal the whole name asked for. A mismatch is dropped when the upload is
            // disposed.
            if (upload.NameAs(name[(name.IndexOf('.') + 1)..]) == name)
                files.Add(name, upload, context.Machine());
            else
                context.Refuse(400);
        }
        finally
        {
            m_arriving.AddOrUpdate(name, 0, static (_, senders) => senders - 1);
            // Removes the entry only while its count is 0: a sender who came since the line above
            // has made it 1, and it stays.
            m_arriving.TryRemove(new KeyValuePair<string, int>(name, 0));
        }
    }
}
