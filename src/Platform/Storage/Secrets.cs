using System.Security.Cryptography;
using System.Text.Json;

namespace Platform.Storage;

/// <summary>
/// Texts that nobody may read in a copied file, such as sign-in tokens. They are encrypted with a random key that lies
/// in a file of its own; both files are open to their owner only. For the main thread.
/// </summary>
public sealed class Secrets
{
    private const int k_keySize = 32;
    private const int k_nonceSize = 12;
    private const int k_tagSize = 16;

    private readonly DataFolder m_folder;
    private readonly string m_file;
    private readonly string m_keyFile;
    private readonly Dictionary<string, string> m_values;

    internal Secrets(DataFolder folder, string file, string keyFile)
    {
        m_folder = folder;
        m_file = file;
        m_keyFile = keyFile;
        m_values = Load();
    }

    public string? Get(string name) => m_values.GetValueOrDefault(name);

    /// <summary>Stores the text at once; null forgets it.</summary>
    public void Set(string name, string? value)
    {
        if (Get(name) == value)
            return;
        if (value is null)
            m_values.Remove(name);
        else
            m_values[name] = value;
        try
        {
            Save();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error("Couldn't save the secrets", e);
        }
    }

    private void Save()
    {
        byte[] plain = JsonSerializer.SerializeToUtf8Bytes(m_values);
        byte[] content = new byte[k_nonceSize + k_tagSize + plain.Length];
        RandomNumberGenerator.Fill(content.AsSpan(0, k_nonceSize));
        using var cipher = new AesGcm(FindKey() ?? MakeKey(), k_tagSize);
        cipher.Encrypt(content.AsSpan(0, k_nonceSize), plain, content.AsSpan(k_nonceSize + k_tagSize), content.AsSpan(k_nonceSize, k_tagSize));
        m_folder.Write(m_file, content, isPrivate: true);
    }

    private Dictionary<string, string> Load()
    {
        if (m_folder.Read(m_file) is not { } content)
            return [];
        if (FindKey() is { } key && content.Length >= k_nonceSize + k_tagSize)
        {
            try
            {
                byte[] plain = new byte[content.Length - k_nonceSize - k_tagSize];
                using var cipher = new AesGcm(key, k_tagSize);
                cipher.Decrypt(content.AsSpan(0, k_nonceSize), content.AsSpan(k_nonceSize + k_tagSize), content.AsSpan(k_nonceSize, k_tagSize), plain);
                return JsonSerializer.Deserialize<Dictionary<string, string>>(plain)!;
            }
            catch (CryptographicException)
            {
                // Another key, or a damaged file: told below.
            }
        }
        Log.Warning("The stored secrets can't be read and are forgotten");
        return [];
    }

    private byte[]? FindKey() => m_folder.Read(m_keyFile) is { Length: k_keySize } key ? key : null;

    private byte[] MakeKey()
    {
        byte[] key = RandomNumberGenerator.GetBytes(k_keySize);
        m_folder.Write(m_keyFile, key, isPrivate: true);
        return key;
    }
}
