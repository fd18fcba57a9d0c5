using System.Security.Cryptography;

namespace Platform.Storage;

/// <summary>
/// Files named by the SHA-256 of their content: "2C26....png". Such a name holds everywhere, and nobody can put anything else
/// under it.
/// </summary>
public static class ContentFiles
{
    /// <summary>What stands before a name in the address under which services hand the file out.</summary>
    public const string k_address = "/files/";

    private const int k_longestExtension = 5;

    public static string NameOf(ReadOnlySpan<byte> content, string extension) => NameFor(SHA256.HashData(content), extension);

    /// <param name="hash">The SHA-256 of the content.</param>
    public static string NameFor(ReadOnlySpan<byte> hash, string extension) => $"{Convert.ToHexString(hash)}.{extension}";

    /// <summary>Whether this can be a file's name: 64 hexadecimal digits and a short ending.</summary>
    public static bool IsName(string? name) =>
        name?.Split('.') is [{ Length: SHA256.HashSizeInBytes * 2 } hash, { Length: > 0 and <= k_longestExtension } extension]
        && hash.All(char.IsAsciiHexDigitUpper) && extension.All(char.IsAsciiLetterOrDigit);

    public static bool Fits(string name, ReadOnlySpan<byte> content) => NameOf(content, name[(name.IndexOf('.') + 1)..]) == name;

    /// <summary>The name in an address, or null when it speaks of something else.</summary>
    public static string? NameIn(string? address) =>
        address?.StartsWith(k_address, StringComparison.Ordinal) == true && IsName(address[k_address.Length..]) ? address[k_address.Length..] : null;

    /// <summary>Where it lies in a data folder. The program's own services find there what the program itself kept.</summary>
    public static string PlaceOf(string name) => $"cloud/files/{name[..2]}/{name}";
}
