using System.Security.Cryptography;
using Cloud.Accounts;
using Platform.Storage;

namespace Cloud.Files;

/// <summary>
/// Files by the SHA-256 of their content: "2C26....png". A name says what must be in it, so that everybody may bring a
/// file and nobody can change one.
/// </summary>
internal sealed class FileStore(DataFolder folder, string? shelves, Database data, TimeProvider clock)
{
    internal const long k_largest = 256 * 1024 * 1024;

    private const string k_folder = "cloud/files";
    private const long k_mostFromOneInADay = 4L * 1024 * 1024 * 1024;
    private const int k_longestExtension = 5;

    /// <summary>64 hexadecimal digits and a short ending.</summary>
    internal static bool IsName(string? name) =>
        name?.Split('.') is [{ Length: SHA256.HashSizeInBytes * 2 } hash, { Length: > 0 and <= k_longestExtension } extension]
        && hash.All(char.IsAsciiHexDigitUpper) && extension.All(char.IsAsciiLetterOrDigit);

    internal static string NameOf(ReadOnlySpan<byte> content, string extension) => $"{Convert.ToHexString(SHA256.HashData(content))}.{extension}";

    internal bool Has(string name) => IsName(name) && (folder.Files.FileExists(OwnPath(name)) || File.Exists(ShippedPath(name)));

    /// <summary>Null when there is none.</summary>
    internal Stream? Open(string name)
    {
        if (!Has(name))
            return null;
        string own = OwnPath(name);
        return folder.Files.FileExists(own) ? folder.Files.Open(own) : File.OpenRead(ShippedPath(name)!);
    }

    /// <summary>False when the sender has brought too much today.</summary>
    internal bool Add(string name, byte[] content, string sender)
    {
        if (Has(name))
            return true;
        long now = clock.GetUtcNow().ToUnixTimeSeconds(), yesterday = now - (long)TimeSpan.FromDays(1).TotalSeconds;
        long today = data.Read($"select total(size) from files where sender = {sender} and came > {yesterday}", row => row.GetInt64(0)).Single();
        if (today + content.Length > k_mostFromOneInADay)
            return false;
        folder.Write($"{k_folder}/{name[..2]}/{name}", content);
        data.Execute($"replace into files values ({name}, {sender}, {content.LongLength}, {now})");
        return true;
    }

    private string OwnPath(string name) => folder.PathOf($"{k_folder}/{name[..2]}/{name}");
    private string? ShippedPath(string name) => shelves is null ? null : Path.Combine(shelves, name);
}
