/*
 * Keeps a whole file tree in one sorted dictionary from full path to node, in which folders are
 * entries of their own. Nothing links a folder to its content: listing, moving and deleting find
 * it by comparing paths. Every access happens under one lock; RequireFolder, Remove and Below
 * count on their caller to hold it. A folder must exist before a file is written or moved into it.
 */
namespace Platform.Storage;

/// <summary>Files that end with the program: for worlds that are given no data folder.</summary>
public sealed class MemoryFiles : I_FileLayer
{
    /// <summary>
    /// Null content marks a folder; an empty file has an empty array.
    /// </summary>
    private sealed record Node(byte[]? Content, DateTime LastWrite);

    private readonly Lock m_gate = new();
    /// <summary>
    /// The ordinal order of the keys is what gives listings by name.
    /// </summary>
    private readonly SortedDictionary<string, Node> m_nodes = new(StringComparer.Ordinal);

    public bool FileExists(string path) => Find(path)?.Content is not null;
    public bool FolderExists(string path) => Find(path) is { Content: null };
    public IReadOnlyList<FileEntry> Files(string folder) => List(folder, static node => node.Content is not null);
    public IReadOnlyList<FileEntry> Folders(string folder) => List(folder, static node => node.Content is null);
    public byte[] Read(string path) => Find(path)?.Content ?? throw new FileNotFoundException("No such file", path);

    public void Write(string path, ReadOnlySpan<byte> content, bool isPrivate)
    {
        lock (m_gate)
        {
            RequireFolder(Path.GetDirectoryName(path)!);
            m_nodes[path] = new Node(content.ToArray(), DateTime.UtcNow);
        }
    }

    public void Move(string from, string to)
    {
        lock (m_gate)
        {
            RequireFolder(Path.GetDirectoryName(to)!);
            if (!m_nodes.TryGetValue(from, out Node? node))
                throw new FileNotFoundException("No such file", from);
            // Only a file may replace a file; a folder on either side needs a free place.
            if (m_nodes.TryGetValue(to, out Node? old) && (old.Content is null || node.Content is null))
                throw new IOException($"{to} exists");
            // Moving "/a" to "/b" takes "/a/x" to "/b/x", as the rest after the old path is "/x";
            // for "/a" itself the rest is empty.
            foreach (string path in Below(from))
                m_nodes[to + path[from.Length..]] = m_nodes[path];
            Remove(from);
        }
    }

    public void CreateFolder(string path)
    {
        // Climbs to the root, so "/data/system" also adds "/data" and "/". TryAdd leaves what is
        // there already, with its time.
        lock (m_gate)
            for (string? folder = path; !string.IsNullOrEmpty(folder); folder = Path.GetDirectoryName(folder))
                m_nodes.TryAdd(folder, new Node(null, DateTime.UtcNow));
    }

    public void DeleteFile(string path)
    {
        lock (m_gate)
            m_nodes.Remove(path);
    }

    public void DeleteFolder(string path)
    {
        lock (m_gate)
        {
            RequireFolder(path);
            Remove(path);
        }
    }

    public void SetLastWrite(string path, DateTime utc)
    {
        lock (m_gate)
            if (m_nodes.TryGetValue(path, out Node? node))
                m_nodes[path] = node with { LastWrite = utc };
    }

    private Node? Find(string path)
    {
        lock (m_gate)
            return m_nodes.GetValueOrDefault(path);
    }

    private List<FileEntry> List(string folder, Predicate<Node> wanted)
    {
        lock (m_gate)
        {
            RequireFolder(folder);
            return [.. m_nodes
                .Where(pair => wanted(pair.Value) && Path.GetDirectoryName(pair.Key) == folder)
                .Select(pair => new FileEntry(pair.Key, pair.Value.Content?.Length ?? 0, pair.Value.LastWrite))];
        }
    }

    private void RequireFolder(string path)
    {
        if (m_nodes.GetValueOrDefault(path) is not { Content: null })
            throw new DirectoryNotFoundException($"No such folder: {path}");
    }

    private void Remove(string path)
    {
        foreach (string gone in Below(path))
            m_nodes.Remove(gone);
    }

    /// <summary>
    /// The slash keeps "/ab" out of what lies below "/a". The result is a list of its own because
    /// callers change the dictionary while they go through it.
    /// </summary>
    private List<string> Below(string path) =>
        [.. m_nodes.Keys.Where(key => key == path || key.StartsWith(path + '/', StringComparison.Ordinal))];
}
