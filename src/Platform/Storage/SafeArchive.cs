using System.Buffers.Binary;
using System.IO.Compression;

namespace Platform.Storage;

/// <summary>Opens zips that strangers have made.</summary>
public static class SafeArchive
{
    /// <summary>Of the list of entries, which is read whole: some 20,000 of them.</summary>
    private const int k_largestList = 2 * 1024 * 1024;

    private const int k_end = 22, k_longestComment = ushort.MaxValue, k_placeOfStart = 16;

    /// <exception cref="InvalidDataException">It is damaged, has far too many entries, or is no archive at all.</exception>
    public static ZipArchive Open(Stream file)
    {
        byte[] tail = new byte[Math.Min(file.Length, k_end + k_longestComment)];
        file.Position = file.Length - tail.Length;
        file.ReadExactly(tail);
        int end = tail.AsSpan().LastIndexOf("PK\x05\x06"u8);
        if (end < 0 || end + k_end > tail.Length)
            throw new InvalidDataException("This is no archive");
        long list = file.Length - tail.Length + end - BinaryPrimitives.ReadUInt32LittleEndian(tail.AsSpan(end + k_placeOfStart));
        if (list is < 0 or > k_largestList)
            throw new InvalidDataException("The archive holds far too many files");
        file.Position = 0;
        return new ZipArchive(file, ZipArchiveMode.Read, leaveOpen: true);
    }
}
