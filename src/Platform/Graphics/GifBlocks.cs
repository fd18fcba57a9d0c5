namespace Platform.Graphics;

/// <summary>
/// How a GIF is put together. The codec compares each picture with all before it, so a file of a megabyte could hold it for
/// half a minute: whoever opens one counts them first.
/// </summary>
internal static class GifBlocks
{
    private const int k_head = 13, k_place = 10;
    private const byte k_picture = 0x2C, k_note = 0x21;

    /// <summary>False also for files of other kinds.</summary>
    internal static bool HasMorePictures(ReadOnlySpan<byte> file, int most)
    {
        if (!file.StartsWith("GIF8"u8) || file.Length < k_head)
            return false;
        int count = 0;
        for (int at = k_head + SizeOfColours(file[10]); at < file.Length;)
            switch (file[at])
            {
                case k_picture when at + k_place <= file.Length:
                    if (++count > most)
                        return true;
                    // After the colours comes the size of the first code.
                    at = PassPieces(file, at + k_place + SizeOfColours(file[at + k_place - 1]) + 1);
                    break;
                case k_note:
                    at = PassPieces(file, at + 2);
                    break;
                default:
                    return false;
            }
        return false;
    }

    private static int SizeOfColours(byte flags) => (flags & 0x80) == 0 ? 0 : 3 << (flags & 7) + 1;

    /// <summary>Each begins with its length; the last is empty.</summary>
    private static int PassPieces(ReadOnlySpan<byte> file, int at)
    {
        while (at < file.Length && file[at] != 0)
            at += file[at] + 1;
        return at + 1;
    }
}
