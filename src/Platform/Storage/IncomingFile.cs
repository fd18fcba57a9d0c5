namespace Platform.Storage;

/// <summary>A file on its way into a data folder. What isn't kept is gone when this is disposed.</summary>
public sealed class IncomingFile : IDisposable
{
    private readonly DataFolder m_folder;
    private readonly string m_path;
    private bool m_isKept;

    internal IncomingFile(DataFolder folder, string path, Stream content) => (m_folder, m_path, Content) = (folder, path, content);

    /// <summary>Where the content is written to.</summary>
    public Stream Content { get; }

    /// <summary>Gives the file its name, over an older one.</summary>
    public void Keep(string name)
    {
        string target = m_folder.PathOf(name);
        if (Content is FileStream file)
            file.Flush(flushToDisk: true);
        Content.Dispose();
        m_folder.Files.CreateFolder(Path.GetDirectoryName(target)!);
        m_folder.Files.Move(m_path, target);
        m_isKept = true;
    }

    public void Dispose()
    {
        Content.Dispose();
        if (!m_isKept)
            m_folder.Discard(m_path);
    }
}
