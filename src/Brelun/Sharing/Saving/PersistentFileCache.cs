using System.IO.Enumeration;
using Platform.Storage;

namespace Brelun.Sharing;

/// <summary>
/// A folder of downloaded content with one sub-folder an entry. The write time of an entry is the time of its last use;
/// at the start the entries used longest ago make room. Paths are read with <see cref="DataFolder.Files"/>.
/// </summary>
public sealed class PersistentFileCache
{
    private const long k_mebibyte = 1024 * 1024;

    private readonly World m_world;
    private readonly I_FileLayer m_files;
    private readonly string m_cacheId;
    private readonly string m_storagePath;

    public PersistentFileCache(World world, string cacheId, int maxSizeMB)
    {
        m_world = world;
        m_files = world.Data.Files;
        m_cacheId = cacheId;
        m_storagePath = world.Data.PathOf(cacheId);
        if (!Attempt($"error creating PersistentFileCache dir {m_storagePath}", () => m_files.CreateFolder(m_storagePath)))
            return;
        Attempt("Error when deleting temp folder", () => DeleteIfThere(GetTemporaryStoragePath()));
        Attempt("exeption InitializePersistentFileCache", () => Trim(maxSizeMB * k_mebibyte));
        SeedWithSamples();
    }

    public string GetPersistentStoragePath() => m_storagePath;

    /// <summary>Where downloads are unpacked before they move into a cache. Emptied at the start.</summary>
    public string GetTemporaryStoragePath() => m_world.Data.PathOf("tmp");

    /// <summary>A new place for one download. The folder is not made.</summary>
    public string GetUniqueTemporaryStoragePath() =>
        Path.Combine(GetTemporaryStoragePath(), $"{Random.Shared.Next()}");

    /// <summary>Finds a file of an entry, and marks the entry as used.</summary>
    /// <param name="modelId">The entry.</param>
    /// <param name="fileName">Looked for right in the entry.</param>
    /// <param name="alternateWildcardSearch">If that is missing, the first file below that matches will do.</param>
    /// <param name="foundPath">The file, or null.</param>
    public bool IsInPersistentModels(string? modelId, string fileName, string? alternateWildcardSearch, [NotNullWhen(true)] out string? foundPath)
    {
        string? found = null;
        if (IsEntryId(modelId) && DataFolder.IsPlainName(fileName))
            Attempt("exception thrown", () => found = Find(EntryPath(modelId), fileName, alternateWildcardSearch));
        foundPath = found;
        if (foundPath is null)
            return false;
        Attempt("couldn't update timestamp", () => m_files.SetLastWrite(EntryPath(modelId!), DateTime.UtcNow));
        return true;
    }

    /// <summary>Stores one file as an entry, in place of an older one.</summary>
    public bool SaveByteArrayToPersistentModels(byte[]? bytes, string? modelId, string fileName)
    {
        if (!IsEntryId(modelId))
            return false;
        if (bytes is not { Length: > 0 } || !DataFolder.IsPlainName(fileName))
        {
            Log.Error($"invalid data {modelId}");
            return false;
        }
        // Written elsewhere first: a crash must not leave an entry with half a file.
        string folder = GetUniqueTemporaryStoragePath();
        bool isWritten = Attempt($"error writing data {EntryPath(modelId)}", () =>
        {
            m_files.CreateFolder(folder);
            m_files.Write(Path.Combine(folder, fileName), bytes, isPrivate: false);
        });
        if (isWritten && MoveToPersistentModels(folder, modelId))
            return true;
        Attempt("couldn't delete already existing directory when we failed to write data", () => DeleteIfThere(folder));
        return false;
    }

    /// <summary>Makes a finished folder an entry, in place of an older one.</summary>
    public bool MoveToPersistentModels(string? tempFolder, string? modelId)
    {
        if (tempFolder is null || !m_files.FolderExists(tempFolder))
        {
            Log.Error($"can't move non existing folder: {tempFolder}");
            return false;
        }
        if (!IsEntryId(modelId))
            return false;
        string entry = EntryPath(modelId);
        if (m_files.FolderExists(entry))
        {
            Log.Warning($"Warning: persistent files for model already existed, you should have checked. deleting{modelId}");
            if (!Attempt($"couldn't delete already existing directory {entry}", () => m_files.DeleteFolder(entry)))
                return false;
        }
        return Attempt($"can't move to persistent models: {tempFolder}\n {entry} e", () =>
        {
            m_files.Move(tempFolder, entry);
            m_files.SetLastWrite(entry, DateTime.UtcNow);
        });
    }

    private string EntryPath(string modelId) => Path.Combine(m_storagePath, modelId);

    /// <summary>Whether an id may become a folder. Ids come from other users' scenes: only a plain name may.</summary>
    private static bool IsEntryId([NotNullWhen(true)] string? modelId)
    {
        if (DataFolder.IsPlainName(modelId))
            return true;
        Log.Error($"invalid model id {modelId}");
        return false;
    }

    private string? Find(string entry, string fileName, string? wildcard)
    {
        if (!m_files.FolderExists(entry))
            return null;
        string expected = Path.Combine(entry, fileName);
        if (m_files.FileExists(expected))
            return expected;
        if (wildcard is null)
            return null;
        Log.Info("did not find the file where i expected, searching with wildcard");
        return m_files.FilesBelow(entry).FirstOrDefault(file => FileSystemName.MatchesSimpleExpression(wildcard, file.Name)).Path;
    }

    /// <summary>Keeps the entries used last up to the one that reaches the limit.</summary>
    private void Trim(long limit)
    {
        long total = 0;
        foreach (FileEntry entry in m_files.Folders(m_storagePath).OrderByDescending(entry => entry.LastWrite))
        {
            if (total < limit)
                total += m_files.FilesBelow(entry.Path).Sum(file => file.Size);
            else
                Attempt($"exeption when deleting {entry.Name} e", () => m_files.DeleteFolder(entry.Path));
        }
    }

    /// <summary>Copies the samples that come with the program into the cache, once a program version.</summary>
    private void SeedWithSamples()
    {
        string versionFile = $"{m_cacheId}/samplesVersion";
        if (m_world.Data.Read(versionFile) is { } bytes && FileStorageManager.Deserialize<string>(bytes) == AppVersion.Text)
            return;
        string samples = $"samples_cache/{m_cacheId}";
        if (m_world.Shipped.HasFolder(samples))
            FileStorageManager.Instance.CopyFromStreamingAssets(samples, m_cacheId);
        Attempt($"couldn't write {versionFile}", () => m_world.Data.Write(versionFile, FileStorageManager.SerializeObject(AppVersion.Text)));
    }

    private void DeleteIfThere(string folder)
    {
        if (m_files.FolderExists(folder))
            m_files.DeleteFolder(folder);
    }

    private static bool Attempt(string failure, Action action)
    {
        try
        {
            action();
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"{failure} {e.Message}");
            return false;
        }
    }
}
