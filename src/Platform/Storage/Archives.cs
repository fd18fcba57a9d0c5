using System.Buffers.Binary;
using System.IO.Compression;
using System.Security.Cryptography;
using System.Text;

namespace Platform.Storage;

/// <summary>Files packed as a zip.</summary>
public static class Archives
{
    /// <summary>Bytes of the list of entries, which is read whole: enough for some 20,000 of them.</summary>
    private const int k_largestList = 2 * 1024 * 1024;

    private const int k_end = 22, k_longestComment = ushort.MaxValue, k_placeOfDisk = 4, k_placeOfCount = 10, k_placeOfStart = 16;

    /// <summary>The moment that stands for all: what is packed later is the same.</summary>
    private static readonly DateTimeOffset s_always = new(2000, 1, 1, 0, 0, 0, TimeSpan.Zero);

    /// <summary>The letters in which Windows still writes the names of files with umlauts and accents.</summary>
    private static readonly Encoding? s_oldNames = CodePagesEncodingProvider.Instance.GetEncoding(850);

    public static byte[] Pack(IEnumerable<(string Name, byte[] Content)> files)
    {
        using var result = new MemoryStream();
        using (var archive = new ZipArchive(result, ZipArchiveMode.Create))
            foreach ((string name, byte[] content) in files.OrderBy(static file => file.Name, StringComparer.Ordinal))
            {
                ZipArchiveEntry entry = archive.CreateEntry(name);
                entry.LastWriteTime = s_always;
                using Stream target = entry.Open();
                target.Write(content);
            }
        return result.ToArray();
    }

    /// <summary>A name for the files that holds however they are packed.</summary>
    public static string IdOf(IEnumerable<(string Name, byte[] Content)> files)
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        foreach ((string name, byte[] content) in files.OrderBy(static file => file.Name, StringComparer.Ordinal))
        {
            hash.AppendData(SHA256.HashData(Encoding.UTF8.GetBytes(name)));
            hash.AppendData(SHA256.HashData(content));
        }
        return Convert.ToHexStringLower(hash.GetHashAndReset().AsSpan(0, 16));
    }

    /// <summary>Opens what a stranger has made.</summary>
    /// <exception cref="InvalidDataException">It is damaged, has far too many entries, or is no archive at all.</exception>
    public static ZipArchive Open(Stream file)
    {
        byte[] tail = new byte[Math.Min(file.Length, k_end + k_longestComment)];
        file.Position = file.Length - tail.Length;
        file.ReadExactly(tail);
        int end = tail.AsSpan().LastIndexOf("PK\x05\x06"u8);
        if (end < 0 || end + k_end > tail.Length)
            throw new InvalidDataException("This is no archive");
        ReadOnlySpan<byte> record = tail.AsSpan(end, k_end);
        long list = file.Length - tail.Length + end - BinaryPrimitives.ReadUInt32LittleEndian(record[k_placeOfStart..]);
        if (list is < 0 or > k_largestList || IsContinued(record))
            throw new InvalidDataException("The archive holds far too many files");
        file.Position = 0;
        var archive = new ZipArchive(file, ZipArchiveMode.Read, leaveOpen: true);
        return archive.Entries.Any(static entry => entry.FullName.Contains('\uFFFD'))
            ? new ZipArchive(file, ZipArchiveMode.Read, leaveOpen: true, s_oldNames)
            : archive;
    }

    /// <summary>Whether an archive goes on where its last record has no room for it, which makes it larger than any archive here.</summary>
    private static bool IsContinued(ReadOnlySpan<byte> record) =>
        BinaryPrimitives.ReadUInt16LittleEndian(record[k_placeOfDisk..]) == ushort.MaxValue
        || BinaryPrimitives.ReadUInt16LittleEndian(record[k_placeOfCount..]) == ushort.MaxValue;
}
