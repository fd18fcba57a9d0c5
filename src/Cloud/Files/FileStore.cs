using Cloud.Accounts;
using Microsoft.AspNetCore.Http;
using Platform.Storage;

namespace Cloud.Files;

/// <summary>Files by their content: everybody may bring one, and nobody can change one.</summary>
internal sealed class FileStore(DataFolder folder, string? shelves, Database data, TimeProvider clock)
{
    /// <summary>Of one file.</summary>
    internal const long k_largest = 256 * 1024 * 1024;

    /// <summary>What all who send at the same time may fill of the memory.</summary>
    private const long k_mostOnTheWay = 2 * k_largest;

    private const long k_mostFromOneInADay = 4L * 1024 * 1024 * 1024;

    private long m_onTheWay;

    /// <summary>Takes an upload in. Null when it is too large, or when too much comes at once.</summary>
    internal async Task<byte[]?> Receive(HttpContext context)
    {
        long taken = 0;
        try
        {
            return await context.ReadBody(k_largest, size =>
            {
                taken += size;
                return Interlocked.Add(ref m_onTheWay, size) <= k_mostOnTheWay;
            });
        }
        finally
        {
            Interlocked.Add(ref m_onTheWay, -taken);
        }
    }

    internal bool Has(string name) => ContentFiles.IsName(name) && (folder.Files.FileExists(OwnPath(name)) || File.Exists(ShippedPath(name)));

    /// <summary>Null when there is none.</summary>
    internal Stream? Open(string name)
    {
        if (!Has(name))
            return null;
        string own = OwnPath(name);
        return folder.Files.FileExists(own) ? folder.Files.Open(own) : File.OpenRead(ShippedPath(name)!);
    }

    internal byte[]? Read(string name)
    {
        using Stream? file = Open(name);
        if (file is null)
            return null;
        byte[] content = new byte[file.Length];
        file.ReadExactly(content);
        return content;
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
        folder.Write(ContentFiles.PlaceOf(name), content);
        data.Execute($"replace into files values ({name}, {sender}, {content.LongLength}, {now})");
        return true;
    }

    private string OwnPath(string name) => folder.PathOf(ContentFiles.PlaceOf(name));
    private string? ShippedPath(string name) => shelves is null ? null : Path.Combine(shelves, name);
}
