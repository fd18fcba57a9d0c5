using System.Security.Cryptography;

namespace Brelun.Core;

/// <summary>The large byte arrays of one saved file, each kept once under the digest of its content.</summary>
public sealed class BinarySaveDataRepository
{
    public Dictionary<string, byte[]> binaryDataHashmap = [];

    /// <summary>SHA-256 as 64 upper-case hexadecimal digits.</summary>
    [return: NotNullIfNotNull(nameof(binaryData))]
    public static string? CalculateSHA256(byte[]? binaryData) =>
        binaryData is null ? null : Convert.ToHexString(SHA256.HashData(binaryData));

    /// <summary>Keeps the bytes, which must not change afterwards, and returns their key.</summary>
    public string? AddDataToRepository(byte[]? binaryData)
    {
        if (binaryData is null)
        {
            Log.Error("Why are you storing null data on the repository!");
            return null;
        }
        string key = CalculateSHA256(binaryData);
        binaryDataHashmap.TryAdd(key, binaryData);
        return key;
    }

    public byte[]? RetrieveDataFromRepository(string? sha256Key) =>
        sha256Key is null ? null : binaryDataHashmap.GetValueOrDefault(sha256Key);
}
