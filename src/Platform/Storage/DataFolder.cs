namespace Platform.Storage;

/// <summary>
/// The one folder with all data of a user. Names are paths below it, with "/" between the parts; a name that would lead
/// elsewhere is refused as an <see cref="IOException"/>.
/// </summary>
[AnyThread]
public sealed class DataFolder : IDisposable
{
    private const string k_own = "system";

    /// <summary>What the system answers when somebody else has locked a file.</summary>
    private const int k_heldOnUnix = 11, k_heldOnWindows = unchecked((int)0x80070020);

    private readonly string m_incoming;
    private FileStream? m_lock;
    private int m_written;

    public DataFolder(string root, I_FileLayer files)
    {
        Root = Path.GetFullPath(root);
        Files = files;
        m_incoming = Path.Combine(Root, k_own, "incoming");
        if (files.FolderExists(m_incoming))
            files.DeleteFolder(m_incoming);
        files.CreateFolder(m_incoming);
        Preferences = new Preferences(this, $"{k_own}/preferences.json");
        Secrets = new Secrets(this, $"{k_own}/secrets", $"{k_own}/secrets.key");
    }

    public string Root { get; }
    public I_FileLayer Files { get; }
    public Preferences Preferences { get; }
    public Secrets Secrets { get; }

    /// <summary>Opens the folder on disk for this program alone, until it is disposed.</summary>
    /// <exception cref="DataFolderException">Another program holds it, or it can't be written to.</exception>
    public static DataFolder Open(string root)
    {
        FileStream? held = null;
        try
        {
            held = Hold(root);
            return new DataFolder(root, new DiskFiles()) { m_lock = held };
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            held?.Dispose();
            throw e as DataFolderException ?? new DataFolderException($"Can't use the data folder {root}: {e.Message}", e);
        }
    }

    /// <summary>A folder that ends with the program.</summary>
    public static DataFolder InMemory() => new("/data", new MemoryFiles());

    public string PathOf(string name) =>
        name.Split('/').All(IsPlainName) ? Path.Combine(Root, name) : throw new IOException($"Not a name below the data folder: {name}");

    /// <summary>Whether a text from outside may name a file or folder: one part of a path that stays where it is put.</summary>
    public static bool IsPlainName([NotNullWhen(true)] string? name) =>
        !string.IsNullOrWhiteSpace(name) && name is not ("." or "..") && !name.Any(c => c is '/' or '\\' or ':' || char.IsControl(c));

    /// <summary>The content of a file, or null when there is none.</summary>
    public byte[]? Read(string name)
    {
        string path = PathOf(name);
        try
        {
            return Files.Read(path);
        }
        catch (Exception e) when (e is FileNotFoundException or DirectoryNotFoundException || Files.FolderExists(path))
        {
            return null;
        }
    }

    /// <summary>Writes a file. Whatever happens meanwhile, it is the old one or the new one afterwards, whole.</summary>
    public void Write(string name, ReadOnlySpan<byte> content, bool isPrivate = false)
    {
        string target = PathOf(name), incoming = NameIncoming();
        Files.CreateFolder(Path.GetDirectoryName(target)!);
        try
        {
            Files.Write(incoming, content, isPrivate);
            Files.Move(incoming, target);
        }
        catch
        {
            Discard(incoming);
            throw;
        }
    }

    /// <summary>Begins a large file that comes piece by piece, and whose name may only be known at its end.</summary>
    public IncomingFile Receive()
    {
        string incoming = NameIncoming();
        return new IncomingFile(this, incoming, Files.Create(incoming));
    }

    public void Dispose()
    {
        Preferences.Save();
        m_lock?.Dispose();
    }

    private string NameIncoming()
    {
        // Somebody may have emptied the data folder since the start.
        if (!Files.FolderExists(m_incoming))
            Files.CreateFolder(m_incoming);
        return Path.Combine(m_incoming, $"{Interlocked.Increment(ref m_written)}");
    }

    internal void Discard(string incoming)
    {
        try
        {
            Files.DeleteFile(incoming);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // The next start empties the folder.
        }
    }

    private static FileStream Hold(string root)
    {
        string folder = Path.Combine(root, k_own), file = Path.Combine(folder, "lock");
        Directory.CreateDirectory(folder);
        // Somebody who copied files by hand may have left a folder there.
        for (int i = 1; Directory.Exists(file); i++)
            if (!Path.Exists($"{file}.{i}"))
                Directory.Move(file, $"{file}.{i}");
        try
        {
            return new FileStream(file, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (IOException e) when (e.HResult is k_heldOnUnix or k_heldOnWindows)
        {
            throw new DataFolderException($"Is Brelun XR open already? Another program uses the data folder {root}", e) { IsInUse = true };
        }
    }
}

/// <summary>The text is for the user.</summary>
public sealed class DataFolderException(string text, Exception inner) : IOException(text, inner)
{
    /// <summary>Another program holds the folder.</summary>
    public bool IsInUse { get; init; }
}
