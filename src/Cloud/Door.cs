/*
 * Wraps the rest of the pipeline: LetIn checks the host, sets two headers, runs what follows and
 * has CodeFor turn an escaping exception into a status. Once the response has started or the asker
 * has gone, the exception passes on to the caller instead.
 */
using System.Net;
using Microsoft.AspNetCore.Http;
using Microsoft.Data.Sqlite;

namespace Cloud;

/// <summary>What every request passes first.</summary>
/// <param name="isForThisMachine">Any web page can reach a port of this machine: only who names its address is let in.</param>
internal sealed class Door(bool isForThisMachine)
{
    private const int k_diskFull = 13;

    internal async Task LetIn(HttpContext context, RequestDelegate next)
    {
        HostString host = context.Request.Host;
        if (isForThisMachine && !(host.Host is "localhost" || (IPAddress.TryParse(host.Host, out IPAddress? address) && IPAddress.IsLoopback(address))))
        {
            context.Refuse(403);
            return;
        }
        // Set before what follows runs, since headers are fixed once a response starts; a refusal
        // changes just the status and keeps them.
        context.Response.Headers.XContentTypeOptions = "nosniff";
        context.Response.Headers.ContentSecurityPolicy = "default-src 'self'; style-src 'self' 'unsafe-inline'; frame-ancestors 'none'";
        try
        {
            await next(context);
        }
        catch (Exception e) when (!context.RequestAborted.IsCancellationRequested && !context.Response.HasStarted)
        {
            context.Refuse(CodeFor(e));
            if (e is BadHttpRequestException)
                await context.Response.WriteAsync(e.Message);
            else
                Log.Error("A service failed", e);
        }
    }

    /// <summary>
    /// BadHttpRequestException is itself an IOException, so its arm must stay first: a 429 from
    /// FileStore.Add would otherwise become 507.
    /// </summary>
    private static int CodeFor(Exception failure) => failure switch
    {
        BadHttpRequestException bad => bad.StatusCode,
        IOException or UnauthorizedAccessException or SqliteException { SqliteErrorCode: k_diskFull } => StatusCodes.Status507InsufficientStorage,
        _ => StatusCodes.Status500InternalServerError,
    };
}
