using Platform.Storage;

namespace Brelun.Sharing;

/// <summary>
/// Files of the save store and files that came with the program. Paths are relative to the data folder. What is still
/// being saved is finished first.
/// </summary>
public sealed class FileStorageManager : Singleton<FileStorageManager>
{
    /// <summary>The files right in a folder, by name; none when there is no such folder.</summary>
    public IReadOnlyList<FileEntry> GetFiles(string folder) => List(folder, static (files, path) => files.Files(path));

    /// <summary>The folders right in a folder, by name; none when there is no such folder. An empty name is the data folder.</summary>
    public IReadOnlyList<FileEntry> GetDirectories(string folder) => List(folder, static (files, path) => files.Folders(path));

    [Agreed]
    public bool DirectoryHasSubdirectories(string folder) => GetDirectories(folder).Count > 0;

    [Agreed]
    public string? GetFirstElementFromDirectory(string folder) => GetDirectories(folder) is [var first, ..] ? first.Name : null;

    /// <summary>Deletes the file or the whole folder of that path, if there is one.</summary>
    public void Delete(string path) => Attempt($"couldn't delete {path}", [path], files =>
    {
        string full = World.Data.PathOf(path);
        if (files.FileExists(full))
            files.DeleteFile(full);
        else if (files.FolderExists(full))
            files.DeleteFolder(full);
    });

    /// <summary>Copies a file or a whole folder.</summary>
    [Agreed]
    public void Copy(string from, string to) => Attempt($"couldn't copy from {from} to {to} reason", [from, to], files =>
    {
        string source = World.Data.PathOf(from);
        if (!files.FolderExists(source))
        {
            World.Data.Write(to, files.Read(source));
            return;
        }
        foreach (FileEntry file in files.FilesBelow(source).ToList())
            World.Data.Write(to + file.Path[source.Length..].Replace('\\', '/'), files.Read(file.Path));
    });

    /// <summary>Moves a folder. False when there is no such folder or the place is taken.</summary>
    public bool MoveDirectory(string from, string to)
    {
        bool isMoved = false;
        Attempt($"couldn't move {from} to {to}", [from, to], files =>
        {
            string source = World.Data.PathOf(from), target = World.Data.PathOf(to);
            if (!files.FolderExists(source) || files.FolderExists(target))
                return;
            files.CreateFolder(Path.GetDirectoryName(target)!);
            files.Move(source, target);
            isMoved = true;
        });
        return isMoved;
    }

    /// <summary>Bytes of all files in the folder and below it.</summary>
    [Agreed]
    public long GetDirectorySize(FileEntry folder) => World.Data.Files.FilesBelow(folder.Path).Sum(file => file.Size);

    /// <summary>
    /// Copies every shipped file below a path into the save store, over those that are there.
    /// </summary>
    public void CopyFromStreamingAssets(string streamingPath, string destinationPath)
    {
        if (!World.Shipped.HasFolder(streamingPath))
        {
            Log.Error($"couldn't get files from {streamingPath}");
            return;
        }
        foreach (string file in World.Shipped.List(streamingPath))
            Attempt($"couldn't write file {file} e", [destinationPath], _ =>
            {
                byte[] content = World.Shipped.Read(file);
                if (content.Length > 0)
                    World.Data.Write(destinationPath.TrimEnd('/') + file[streamingPath.TrimEnd('/').Length..], content);
            });
    }

    /// <summary>A record in the format of saved files.</summary>
    [AnyThread]
    public static byte[] SerializeObject(object record) => SaveFormat.Write(record);

    /// <summary>Reads a record in the save format. Null when the bytes hold no such record.</summary>
    public static T? Deserialize<T>(byte[] bytes) where T : class
    {
        try
        {
            return SaveFormat.Read<T>(bytes);
        }
        catch (InvalidDataException e)
        {
            Log.Warning($"Not a {typeof(T).Name}: {e.Message}");
            return null;
        }
    }

    /// <summary>A record that came with the program. The path has no extension.</summary>
    public T? LoadFromResources<T>(string path, bool isOptional = false) where T : class
    {
        if (World.Shipped.FindResource(path) is { } bytes)
            return Deserialize<T>(bytes);
        if (!isOptional)
            Log.Error($"Can't find file {path}");
        return null;
    }

    private IReadOnlyList<FileEntry> List(string folder, Func<I_FileLayer, string, IReadOnlyList<FileEntry>> list)
    {
        IReadOnlyList<FileEntry> found = [];
        Attempt($"couldn't list {folder}", [folder], files =>
        {
            string path = folder.Length == 0 ? World.Data.Root : World.Data.PathOf(folder);
            if (files.FolderExists(path))
                found = list(files, path);
        });
        return found;
    }

    private void Attempt(string failure, string[] places, Action<I_FileLayer> action)
    {
        foreach (string place in places)
            PersistenceManager.Instance.OrNull()?.FinishWrites(place);
        try
        {
            action(World.Data.Files);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"{failure} {e.Message}");
        }
    }
}
