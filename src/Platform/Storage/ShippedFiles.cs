namespace Platform.Storage;

/// <summary>The files that come with the program. Paths are relative, with "/" between the parts.</summary>
public sealed class ShippedFiles(string root)
{
    public string Root { get; } = Path.GetFullPath(root);

    public bool HasFolder(string folder) => Directory.Exists(Path.Combine(Root, folder));

    /// <summary>All files below a folder, by path.</summary>
    public IReadOnlyList<string> List(string folder) =>
        [.. Directory.EnumerateFiles(Path.Combine(Root, folder), "*", SearchOption.AllDirectories)
            .Select(path => Path.GetRelativePath(Root, path).Replace('\\', '/'))
            .Order(StringComparer.Ordinal)];

    /// <summary>Where a file lies on the disk; null when there is none.</summary>
    public string? Find(string path) => Path.Combine(Root, path) is var full && File.Exists(full) ? full : null;

    public byte[] Read(string path) => File.ReadAllBytes(Path.Combine(Root, path));

    /// <summary>The content of the file with this path whatever its extension, or null when there is none.</summary>
    public byte[]? FindResource(string pathWithoutExtension)
    {
        string path = Path.Combine(Root, pathWithoutExtension);
        string folder = Path.GetDirectoryName(path)!;
        if (!Directory.Exists(folder))
            return null;
        string? file = Directory.EnumerateFiles(folder, Path.GetFileName(path) + ".*").Order(StringComparer.Ordinal).FirstOrDefault();
        return file is null ? null : File.ReadAllBytes(file);
    }
}
