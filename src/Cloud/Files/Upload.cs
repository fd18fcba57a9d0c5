using System.Security.Cryptography;
using Platform.Storage;

namespace Cloud.Files;

/// <summary>A file that somebody has sent. It is gone when this is disposed, unless it was kept.</summary>
internal sealed class Upload(IncomingFile file) : IDisposable
{
    private const int k_head = 16;

    private readonly IncrementalHash m_hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
    private byte[] m_head = [];

    internal long Length { get; private set; }

    /// <summary>The first bytes, which tell its kind.</summary>
    internal ReadOnlySpan<byte> Head => m_head;

    internal void Add(ReadOnlySpan<byte> piece)
    {
        if (m_head.Length < k_head)
            m_head = [.. m_head, .. piece[..Math.Min(piece.Length, k_head - m_head.Length)]];
        m_hash.AppendData(piece);
        file.Content.Write(piece);
        Length += piece.Length;
    }

    /// <summary>The name that its content gives it.</summary>
    internal string NameAs(string extension) => ContentFiles.NameFor(m_hash.GetCurrentHash(), extension);

    internal void Keep(string name) => file.Keep(ContentFiles.PlaceOf(name));

    public void Dispose()
    {
        m_hash.Dispose();
        file.Dispose();
    }
}
