/*
 * Downloads a link for ImportPages, which disposes the Upload it gets. PublicWeb is asked first,
 * then the body streams into Uploads, which limits its size and pace; expected failures become a
 * BadHttpRequestException whose message the sender reads.
 */
using Cloud.Files;
using Microsoft.AspNetCore.Http;

namespace Cloud.Pages;

/// <summary>Fetches what a link leads to, so that it stays there, whatever the link looks like.</summary>
/// <param name="web">Null for the internet.</param>
internal sealed class LinkedFiles(Uploads uploads, HttpMessageHandler? web) : IDisposable
{
    private const string k_near = "Links to this machine or its network can't be used. Save the file and choose it above";

    private static readonly TimeSpan s_patience = TimeSpan.FromSeconds(20);

    /// <summary>
    /// The callback runs for each new connection, also after a redirect, whereas MayHave sees only
    /// the first link. With a proxy it would be given the proxy's address instead of the site's.
    /// </summary>
    private readonly HttpClient m_http = new(web ?? new SocketsHttpHandler { UseProxy = false, ConnectCallback = PublicWeb.Connect })
    {
        // Covers the time until the headers are there, because Fetch asks for ResponseHeadersRead.
        // After that the pace kept by Uploads counts.
        Timeout = s_patience,
        DefaultRequestHeaders = { { "User-Agent", "BrelunXR" }, { "Accept", "image/png,image/jpeg,image/gif,*/*;q=0.5" } },
    };

    /// <exception cref="BadHttpRequestException">It can't be had, in words for whoever gave the link.</exception>
    internal async Task<Upload> Fetch(Uri link, string machine, CancellationToken cancel)
    {
        if (!PublicWeb.MayHave(link))
            throw new BadHttpRequestException(k_near);
        try
        {
            using HttpResponseMessage answer = await m_http.GetAsync(link, HttpCompletionOption.ResponseHeadersRead, cancel);
            if (!answer.IsSuccessStatusCode)
                throw new BadHttpRequestException($"{link.Host} answers with an error: {(int)answer.StatusCode}");
            return await uploads.Receive(await answer.Content.ReadAsStreamAsync(cancel), machine, cancel);
        }
        catch (HttpRequestException e)
        {
            throw new BadHttpRequestException(e.InnerException is NearAddressException ? k_near : $"{link.Host} can't be reached", e);
        }
        catch (Exception e) when (e is IOException and not BadHttpRequestException || (e is OperationCanceledException && !cancel.IsCancellationRequested))
        {
            // BadHttpRequestException is itself an IOException, so the filter leaves it out to
            // keep its own message. A cancellation by the caller passes unchanged.
            throw new BadHttpRequestException($"{link.Host} doesn't answer", e);
        }
    }

    public void Dispose() => m_http.Dispose();
}
