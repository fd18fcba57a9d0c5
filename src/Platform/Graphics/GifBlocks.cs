namespace Platform.Graphics;

/// <summary>
/// How a GIF is put together. The codec compares each picture with all before it, so a file of a megabyte could hold it for
/// half a minute: whoever opens one counts them first.
/// </summary>
public static class GifBlocks
{
    private const int k_head = 13, k_place = 10;
    private const byte k_picture = 0x2C, k_note = 0x21, k_end = 0x3B;

    /// <summary>Whether nothing after its pictures is cut off.</summary>
    public static bool HasEnd(ReadOnlySpan<byte> file) => Pass(file, int.MaxValue) is { } end && end < file.Length && file[end] == k_end;

    /// <summary>Whether a GIF has more than so many pictures. False also for files of other kinds.</summary>
    internal static bool HasMorePictures(ReadOnlySpan<byte> file, int most) => file.StartsWith("GIF8"u8) && Pass(file, most) is null;

    /// <summary>Answers where its blocks end, or null when it has more pictures.</summary>
    private static int? Pass(ReadOnlySpan<byte> file, int most)
    {
        if (file.Length < k_head)
            return file.Length;
        int count = 0, at = k_head + SizeOfColours(file[10]);
        while (at < file.Length)
            switch (file[at])
            {
                case k_picture when at + k_place <= file.Length:
                    if (++count > most)
                        return null;
                    // After the colours comes the size of the first code.
                    at = PassPieces(file, at + k_place + SizeOfColours(file[at + k_place - 1]) + 1);
                    break;
                case k_note:
                    at = PassPieces(file, at + 2);
                    break;
                default:
                    return at;
            }
        return at;
    }

    private static int SizeOfColours(byte flags) => (flags & 0x80) == 0 ? 0 : 3 << (flags & 7) + 1;

    /// <summary>Passes pieces of data and answers where they end. Each begins with its length; the last is empty.</summary>
    private static int PassPieces(ReadOnlySpan<byte> file, int at)
    {
        while (at < file.Length && file[at] != 0)
            at += file[at] + 1;
        return at + 1;
    }
}
