using System.Net;
using System.Net.Http.Headers;
using System.Net.Sockets;
using System.Text;
using WebClient = Platform.Web.WebClient;

namespace Platform.Video;

/// <summary>
/// Hands a film from the web to ffmpeg, which never learns where it is: so all is asked for by the program's own rules, and
/// the film's server can send nobody elsewhere.
/// </summary>
internal sealed class FilmGate : IDisposable
{
    private const int k_longestHead = 16 * 1024;

    private readonly WebClient m_web;
    private readonly Uri m_film;
    private readonly TcpListener m_door = new(IPAddress.Loopback, 0);
    private readonly CancellationTokenSource m_end = new();

    internal FilmGate(WebClient web, Uri film)
    {
        (m_web, m_film) = (web, film);
        m_door.Start();
        Task.Run(LetIn);
    }

    /// <summary>Where ffmpeg finds the film.</summary>
    internal string Address => $"http://{m_door.LocalEndpoint}/";

    public void Dispose()
    {
        m_end.Cancel();
        m_door.Dispose();
    }

    private async Task LetIn()
    {
        try
        {
            while (true)
                _ = Serve(await m_door.AcceptTcpClientAsync(m_end.Token));
        }
        catch (Exception e) when (e is OperationCanceledException or SocketException or ObjectDisposedException)
        {
            // Nobody watches any more.
        }
    }

    /// <summary>Answers the one request of a connection.</summary>
    private async Task Serve(TcpClient client)
    {
        using (client)
            try
            {
                NetworkStream line = client.GetStream();
                using var question = new HttpRequestMessage(HttpMethod.Get, m_film);
                RangeHeaderValue? range = await ReadHead(line);
                question.Headers.Range = range;
                using HttpResponseMessage answer = await Ask(question);
                Stream film = await answer.Content.ReadAsStreamAsync(m_end.Token);
                if (answer.StatusCode == HttpStatusCode.OK && range?.Ranges.FirstOrDefault()?.From is { } start)
                    await CutOut(answer, film, start);
                await line.WriteAsync(Head(answer), m_end.Token);
                await film.CopyToAsync(line, m_end.Token);
            }
            catch (Exception e) when (e is IOException or HttpRequestException or OperationCanceledException or ObjectDisposedException)
            {
                // Whoever still wants it sees that it ends too early, and asks again.
            }
    }

    /// <summary>
    /// Passes on the end of a film from some place on, for servers that send nothing but all of it. Few films can be read without going back and forth.
    /// </summary>
    private async Task CutOut(HttpResponseMessage answer, Stream film, long start)
    {
        if (answer.Content.Headers.ContentLength is not { } length || start >= length)
            return;
        byte[] piece = new byte[64 * 1024];
        for (long left = start; left > 0;)
        {
            int read = await film.ReadAsync(piece.AsMemory(0, (int)Math.Min(left, piece.Length)), m_end.Token);
            if (read == 0)
                throw new EndOfStreamException();
            left -= read;
        }
        answer.StatusCode = HttpStatusCode.PartialContent;
        answer.Headers.AcceptRanges.Add("bytes");
        (answer.Content.Headers.ContentLength, answer.Content.Headers.ContentRange) = (length - start, new ContentRangeHeaderValue(start, length - 1, length));
    }

    private async Task<HttpResponseMessage> Ask(HttpRequestMessage question)
    {
        try
        {
            return await m_web.Ask(question, m_end.Token);
        }
        catch (HttpRequestException)
        {
            return new HttpResponseMessage(HttpStatusCode.BadGateway);
        }
    }

    /// <summary>Reads a request, of which only the part of the film that is wanted counts.</summary>
    private async Task<RangeHeaderValue?> ReadHead(Stream line)
    {
        byte[] head = new byte[k_longestHead];
        int length = 0;
        while (!head.AsSpan(0, length).EndsWith("\r\n\r\n"u8))
        {
            int read = await line.ReadAsync(head.AsMemory(length), m_end.Token);
            if (read == 0)
                throw new IOException("No question");
            length += read;
        }
        string? range = Encoding.ASCII.GetString(head, 0, length).Split("\r\n")
            .FirstOrDefault(static row => row.StartsWith("Range:", StringComparison.OrdinalIgnoreCase));
        return range is not null && RangeHeaderValue.TryParse(range["Range:".Length..], out RangeHeaderValue? value) ? value : null;
    }

    private static byte[] Head(HttpResponseMessage answer)
    {
        var head = new StringBuilder($"HTTP/1.1 {(int)answer.StatusCode} {answer.StatusCode}\r\nConnection: close\r\n");
        if (answer.Headers.AcceptRanges.Count > 0)
            head.Append($"Accept-Ranges: {answer.Headers.AcceptRanges}\r\n");
        if (answer.Content.Headers.ContentLength is { } length)
            head.Append($"Content-Length: {length}\r\n");
        if (answer.Content.Headers.ContentRange is { } part)
            head.Append($"Content-Range: {part}\r\n");
        return Encoding.ASCII.GetBytes(head.Append("\r\n").ToString());
    }
}
