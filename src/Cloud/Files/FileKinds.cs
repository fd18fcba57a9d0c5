namespace Cloud.Files;

/// <summary>Files are told by their content, whatever they are called.</summary>
internal static class FileKinds
{
    internal const string k_unknown = "application/octet-stream";

    /// <summary>The ending under which the program looks for models, packed or not.</summary>
    internal const string k_model = "glb";

    /// <summary>The ending for what can be brought into the program, or null.</summary>
    internal static string? ImportAs(ReadOnlySpan<byte> content) => TypeOf(content) switch
    {
        "image/png" => "png",
        "image/jpeg" => "jpg",
        "image/gif" => "gif",
        _ => content.StartsWith("glTF"u8) || content.StartsWith("PK\x03\x04"u8) ? k_model : null,
    };

    /// <summary>The media type of what a browser may show in a page; all else is <see cref="k_unknown"/> and saved.</summary>
    internal static string TypeOf(ReadOnlySpan<byte> head) => head switch
    {
        [0x89, (byte)'P', (byte)'N', (byte)'G', ..] => "image/png",
        [0xFF, 0xD8, 0xFF, ..] => "image/jpeg",
        [(byte)'G', (byte)'I', (byte)'F', (byte)'8', ..] => "image/gif",
        [_, _, _, _, (byte)'f', (byte)'t', (byte)'y', (byte)'p', ..] => "video/mp4",
        _ => k_unknown,
    };
}
