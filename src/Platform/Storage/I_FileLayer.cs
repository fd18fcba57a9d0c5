namespace Platform.Storage;

/// <summary>
/// All access to a user's files. Another layer keeps them in memory, or fails or stops at a write to show what is left.
/// Failures are <see cref="IOException"/> or <see cref="UnauthorizedAccessException"/>.
/// </summary>
[AnyThread]
public interface I_FileLayer
{
    bool FileExists(string path);
    bool FolderExists(string path);

    /// <summary>The files right in a folder, by name.</summary>
    IReadOnlyList<FileEntry> Files(string folder);

    /// <summary>The folders right in a folder, by name.</summary>
    IReadOnlyList<FileEntry> Folders(string folder);

    byte[] Read(string path);

    /// <summary>Opens a large file of which perhaps only a part is wanted.</summary>
    Stream Open(string path) => new MemoryStream(Read(path), writable: false);

    /// <summary>Writes a file and returns when it is on the disk. A crash may leave a part of it.</summary>
    void Write(string path, ReadOnlySpan<byte> content, bool isPrivate);

    /// <summary>Begins a large file that comes piece by piece. It is there when the stream is closed.</summary>
    Stream Create(string path) => new Held(this, path);

    /// <summary>Moves in one step: a file over an existing one, or a folder to a free place.</summary>
    void Move(string from, string to);

    void CreateFolder(string path);
    void DeleteFile(string path);

    /// <summary>Deletes the folder with everything in it.</summary>
    void DeleteFolder(string path);

    void SetLastWrite(string path, DateTime utc);

    private sealed class Held(I_FileLayer files, string path) : MemoryStream
    {
        protected override void Dispose(bool disposing)
        {
            if (disposing && CanRead)
                files.Write(path, GetBuffer().AsSpan(0, (int)Length), isPrivate: false);
            base.Dispose(disposing);
        }
    }
}

/// <param name="Size">Bytes of a file, 0 for a folder.</param>
public readonly record struct FileEntry(string Path, long Size, DateTime LastWrite)
{
    public string Name => System.IO.Path.GetFileName(Path);
}
