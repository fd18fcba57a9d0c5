using System.Security.Cryptography;

namespace Brelun.Content;

/// <summary>Models that somebody brought as a file are known by its content, in every room alike.</summary>
internal static class DroppedModels
{
    internal static string IdOf(ReadOnlySpan<byte> file) => Convert.ToHexString(SHA256.HashData(file));

    internal static bool IsId(string uid) => uid.Length == 2 * SHA256.HashSizeInBytes && uid.All(char.IsAsciiHexDigitUpper);

    /// <summary>Where the services keep it.</summary>
    internal static string AddressOf(string uid) => $"/files/{uid}.glb";
}
