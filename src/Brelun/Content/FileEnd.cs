using Platform.Graphics;

namespace Brelun.Content;

/// <summary>Tells files that somebody is still writing, or that came only in part, from damaged ones.</summary>
internal static class FileEnd
{
    internal const string k_missing = "Its end is missing";

    /// <summary>Whether the end of a file hasn't come. False for kinds of file that don't say where they end.</summary>
    internal static bool IsMissing(ReadOnlySpan<byte> file) => DroppedPicture.ExtensionOf(file) switch
    {
        "png" => file.LastIndexOf("IEND"u8) < 0,
        "jpg" => file.LastIndexOf((ReadOnlySpan<byte>)[0xFF, 0xD9]) < 0,
        "gif" => !GifBlocks.HasEnd(file),
        _ => file.StartsWith("PK\u0003\u0004"u8) && file.LastIndexOf("PK\u0005\u0006"u8) < 0,
    };
}
