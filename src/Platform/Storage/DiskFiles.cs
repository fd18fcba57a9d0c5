/*
 * Passes the layer's calls on to System.IO and keeps no state of its own. Listings go through one
 * helper that turns what the file system finds into sorted entries. Write returns only after a
 * flush to the disk, so that DataFolder can write under a temporary name first and then put the
 * whole file in place with Move.
 */
namespace Platform.Storage;

public sealed class DiskFiles : I_FileLayer
{
    public bool FileExists(string path) => File.Exists(path);
    public bool FolderExists(string path) => Directory.Exists(path);

    public IReadOnlyList<FileEntry> Files(string folder) =>
        List(new DirectoryInfo(folder).EnumerateFiles(), static file => file.Length);

    public IReadOnlyList<FileEntry> Folders(string folder) =>
        List(new DirectoryInfo(folder).EnumerateDirectories(), static _ => 0);

    public byte[] Read(string path) => File.ReadAllBytes(path);
    public Stream Open(string path) => File.OpenRead(path);

    /// <summary>
    /// The FileStream lets IncomingFile.Keep flush the content to the disk before it moves the
    /// file.
    /// </summary>
    public Stream Create(string path) => File.Create(path);

    public void Write(string path, ReadOnlySpan<byte> content, bool isPrivate)
    {
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write, BufferSize = 0 };
        // Setting this mode throws on Windows. Elsewhere it only counts when the file is created;
        // an existing one keeps its rights.
        if (isPrivate && !OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using var stream = new FileStream(path, options);
        stream.Write(content);
        stream.Flush(flushToDisk: true);
    }

    public void Move(string from, string to)
    {
        // File.Move takes no folders, and Directory.Move fails when the target exists.
        if (Directory.Exists(from))
            Directory.Move(from, to);
        else
            File.Move(from, to, overwrite: true);
    }

    public void CreateFolder(string path) => Directory.CreateDirectory(path);
    public void DeleteFile(string path) => File.Delete(path);
    public void DeleteFolder(string path) => Directory.Delete(path, recursive: true);

    public void SetLastWrite(string path, DateTime utc)
    {
        if (Directory.Exists(path))
            Directory.SetLastWriteTimeUtc(path, utc);
        else
            File.SetLastWriteTimeUtc(path, utc);
    }

    private static List<FileEntry> List<T>(IEnumerable<T> found, Func<T, long> size) where T : FileSystemInfo
    {
        List<FileEntry> entries = [.. found.Select(info => new FileEntry(info.FullName, size(info), info.LastWriteTimeUtc))];
        // The file system promises no order.
        entries.Sort(static (a, b) => string.CompareOrdinal(a.Name, b.Name));
        return entries;
    }
}
