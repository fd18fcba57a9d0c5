using System.Security.Cryptography;

namespace Brelun.Sharing;

/// <summary>The large byte arrays of one saved file, each kept once under the digest of its content.</summary>
public sealed class BinarySaveDataRepository
{
    public Dictionary<string, byte[]> binaryDataHashmap = [];

    /// <summary>Keys of byte arrays that were worked out before.</summary>
    private readonly Dictionary<byte[], string> m_known = new(ReferenceEqualityComparer.Instance);

    public BinarySaveDataRepository() { }

    /// <param name="before">Probably it holds most of what is to come.</param>
    internal BinarySaveDataRepository(BinarySaveDataRepository? before)
    {
        foreach ((string key, byte[] bytes) in before?.binaryDataHashmap ?? [])
            m_known[bytes] = key;
    }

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
        string key = m_known.GetValueOrDefault(binaryData) ?? CalculateSHA256(binaryData);
        binaryDataHashmap.TryAdd(key, binaryData);
        return key;
    }

    public byte[]? RetrieveDataFromRepository(string? sha256Key) =>
        sha256Key is null ? null : binaryDataHashmap.GetValueOrDefault(sha256Key);
}
