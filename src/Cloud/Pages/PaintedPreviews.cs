using System.Collections.Concurrent;
using Cloud.Files;

namespace Cloud.Pages;

/// <summary>
/// Pictures of published things. Anybody may ask for them as often as they like: each is painted once, and never two at a time,
/// because rooms live on the same computer.
/// </summary>
/// <param name="paint">Makes a PNG of a voxel preview, or null.</param>
internal sealed class PaintedPreviews(FileStore files, Func<byte[], byte[]?> paint)
{
    private const int k_mostKept = 200;

    private readonly ConcurrentDictionary<string, byte[]?> m_painted = [];
    private readonly SemaphoreSlim m_turn = new(1);

    /// <param name="preview">Name of its file, which is that of its content.</param>
    internal async Task<byte[]?> Find(string preview, CancellationToken cancel)
    {
        if (m_painted.TryGetValue(preview, out byte[]? picture))
            return picture;
        using IDisposable turn = await m_turn.Take(cancel);
        if (m_painted.TryGetValue(preview, out picture) || files.Read(preview) is not { } record)
            return picture;
        if (m_painted.Count >= k_mostKept)
            m_painted.Clear();
        return m_painted[preview] = paint(record);
    }
}
