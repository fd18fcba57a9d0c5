/*
 * Wraps another body and copies it to the network piece by piece, reporting the share sent after
 * each write. Headers and length come from the inner body, so the request looks the same.
 * Disposing the wrapper disposes the inner body too.
 */
using System.Net;

namespace Platform.Web;

/// <summary>A body that tells how much of it has left, 0 to 1.</summary>
internal sealed class CountedContent : HttpContent
{
    private const int k_piece = 64 * 1024;

    private readonly HttpContent m_inner;
    private readonly Action<float> m_sent;

    internal CountedContent(HttpContent inner, Action<float> sent)
    {
        (m_inner, m_sent) = (inner, sent);
        foreach ((string name, IEnumerable<string> values) in inner.Headers)
            Headers.TryAddWithoutValidation(name, values);
    }

    protected override Task SerializeToStreamAsync(Stream stream, TransportContext? context) =>
        SerializeToStreamAsync(stream, context, CancellationToken.None);

    protected override async Task SerializeToStreamAsync(Stream stream, TransportContext? context, CancellationToken cancel)
    {
        long length = m_inner.Headers.ContentLength ?? 0, sent = 0;
        await using Stream source = await m_inner.ReadAsStreamAsync(cancel);
        byte[] piece = new byte[k_piece];
        for (int read; (read = await source.ReadAsync(piece, cancel)) > 0;)
        {
            await stream.WriteAsync(piece.AsMemory(0, read), cancel);
            // 64 KiB of 256 KiB gives 0.25. With an unknown length the division by 0 gives
            // infinity, which Min turns into 1.
            m_sent(Math.Min((float)(sent += read) / length, 1));
        }
    }

    /// <summary>
    /// False tells the sender that the length is unknown, so it can't announce one beforehand.
    /// </summary>
    protected override bool TryComputeLength(out long length)
    {
        length = m_inner.Headers.ContentLength ?? 0;
        return m_inner.Headers.ContentLength is not null;
    }

    protected override void Dispose(bool disposing)
    {
        if (disposing)
            m_inner.Dispose();
        base.Dispose(disposing);
    }
}
