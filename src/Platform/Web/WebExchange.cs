/*
 * Carries one web request from address to finished answer and turns the failures it expects into a
 * WebAnswer instead of an exception. Run finds the address, then Exchange writes the message, has
 * it sent through the ask delegate and reads the body piece by piece. All waiting steps share
 * m_silence, a token that fires when too little moves for too long or when the caller cancels.
 * Progress goes straight into the transfer while the work runs; the answer itself is only
 * returned.
 */
using System.Net;

namespace Platform.Web;

/// <summary>One request and its answer, away from the main thread.</summary>
internal sealed class WebExchange(Func<HttpRequestMessage, CancellationToken, Task<HttpResponseMessage>> ask, WebRequest request, Task<Uri?> home, WebTransfer transfer)
{
    /// <summary>Bytes of an answer in a second. Whoever brings less for as long as the longest silence is slower than a bad phone line.</summary>
    private const int k_leastPace = 2 * 1024;

    /// <summary>
    /// Run replaces this with a source linked to the caller's token before anything waits on it, so
    /// an instance serves one run.
    /// </summary>
    private CancellationTokenSource m_silence = new();

    /// <summary>Asks, and reads the answer. Never throws but when cancelled.</summary>
    internal async Task<WebAnswer> Run(CancellationToken cancel)
    {
        // Not disposed: an answer may come before the last piece of an upload has told that it left.
        m_silence = CancellationTokenSource.CreateLinkedTokenSource(cancel);
        try
        {
            // The clock starts before the address is known, so waiting for home counts as silence
            // too.
            SomethingMoves();
            return await FindAddress() is { } address ? await Exchange(address) : new WebAnswer((int)HttpStatusCode.BadRequest, [], "Not a web address");
        }
        catch (OperationCanceledException) when (!cancel.IsCancellationRequested)
        {
            // The filter tells the two cancellations apart: the silence clock ends here as an
            // answer with code 0, while the caller's own cancel passes through as an exception.
            return WebAnswer.None("No answer in time");
        }
        catch (HttpRequestException e) when (e.InnerException is NearAddressException near)
        {
            // Must stand before the general catch, which would turn this into code 0, and
            // WebClient takes code 0 as a sign that home is silent.
            return new WebAnswer(WebTransfer.k_near, [], near.Message);
        }
        catch (Exception e) when (e is HttpRequestException or IOException)
        {
            return WebAnswer.None(e.Message);
        }
    }

    private async Task<Uri?> FindAddress()
    {
        string address = request.Address;
        if (address.StartsWith('/'))
            address = (await home.WaitAsync(m_silence.Token) ?? throw new IOException("No service")).GetLeftPart(UriPartial.Authority) + address;
        // Null, for a malformed address or another scheme, becomes a 400 in Run without anything
        // being sent.
        return Uri.TryCreate(address, UriKind.Absolute, out Uri? whole) && whole.Scheme is "http" or "https" ? whole : null;
    }

    private async Task<WebAnswer> Exchange(Uri address)
    {
        using HttpRequestMessage message = Write(address);
        // Gives the request a full span of its own, whatever the wait for home has used up.
        SomethingMoves();
        using HttpResponseMessage response = await ask(message, m_silence.Token);
        if (await ReadBody(response.Content) is not { } body)
            return new WebAnswer((int)HttpStatusCode.RequestEntityTooLarge, [], "The answer is too large");
        string error = response.IsSuccessStatusCode ? "" : $"HTTP {(int)response.StatusCode} {response.ReasonPhrase}";
        return new WebAnswer((int)response.StatusCode, body, error)
        {
            Headers = response.Headers.Concat(response.Content.Headers)
                .ToDictionary(header => header.Key, header => string.Join(", ", header.Value), StringComparer.OrdinalIgnoreCase),
        };
    }

    private HttpRequestMessage Write(Uri address)
    {
        var message = new HttpRequestMessage(request.Method, address);
        foreach ((string name, string value) in request.Headers)
            message.Headers.TryAddWithoutValidation(name, value);
        if (Content() is { } content)
            message.Content = new CountedContent(content, ShowUploaded);
        return message;
    }

    private HttpContent? Content()
    {
        // A form wins over a body when both are set.
        if (request.Form is { } fields)
        {
            var form = new MultipartFormDataContent();
            foreach ((string name, string value) in fields)
                form.Add(new StringContent(value), name);
            return form;
        }
        if (request.Body is not { } body)
            return null;
        var content = new ByteArrayContent(body);
        if (request.ContentType is { } type)
            content.Headers.TryAddWithoutValidation("Content-Type", type);
        return content;
    }

    /// <summary>Reads an answer. Null when it is larger than the asker wants, or than there is room for.</summary>
    private async Task<byte[]?> ReadBody(HttpContent content)
    {
        // 0 stands for an unknown length; the limit is then kept only by the check inside the
        // loop.
        long length = content.Headers.ContentLength ?? 0;
        if (length > request.LargestAnswer)
            return null;
        using var body = new WebBody(length, m_silence.Cancel);
        await using Stream stream = await content.ReadAsStreamAsync(m_silence.Token);
        SomethingMoves();
        // With the default silence of 60 seconds this is 2048 * 60 = 122880 bytes. Only that much
        // news restarts the clock, so a trickle of single bytes cannot keep a transfer alive.
        double moved = 0, leastNews = k_leastPace * request.LongestSilence.TotalSeconds;
        while (await body.FindRoom(m_silence.Token) is { IsEmpty: false } free)
        {
            int read = await stream.ReadAsync(free, m_silence.Token);
            body.Length += read;
            if (body.Length - moved >= leastNews)
            {
                moved = body.Length;
                SomethingMoves();
            }
            if (length > 0)
                transfer.DownloadProgress = (float)body.Length / length;
            if (body.Length > request.LargestAnswer)
                return null;
            // Ends at the end of the stream or once the announced length is reached. With an
            // unknown length only an empty read ends it.
            if (read > 0 && body.Length != length)
                continue;
            transfer.DownloadProgress = 1;
            return body.ToArray();
        }
        // No room was left for more, which Exchange reports as too large, just like a passed
        // limit.
        return null;
    }

    private void ShowUploaded(float progress)
    {
        SomethingMoves();
        transfer.UploadProgress = progress;
    }

    /// <summary>
    /// Each call replaces the deadline set before; a source that has already fired stays cancelled.
    /// </summary>
    private void SomethingMoves() => m_silence.CancelAfter(request.LongestSilence);
}
