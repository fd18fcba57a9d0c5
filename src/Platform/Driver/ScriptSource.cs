using System.Collections.Concurrent;

namespace Platform.Driver;

/// <summary>The lines of a script, which may still be being written.</summary>
public sealed class ScriptSource
{
    private readonly BlockingCollection<string> m_lines = [];

    /// <summary>Reads ahead on a thread of its own, so that a window stays alive while nobody types.</summary>
    public ScriptSource(TextReader reader)
    {
        var thread = new Thread(() =>
        {
            while (reader.ReadLine() is { } line)
                m_lines.Add(line);
            m_lines.CompleteAdding();
        })
        { IsBackground = true, Name = "Script" };
        thread.Start();
    }

    public ScriptSource(IEnumerable<string> lines)
    {
        foreach (string line in lines)
            m_lines.Add(line);
        m_lines.CompleteAdding();
    }

    public bool IsAtEnd => m_lines.IsCompleted;

    /// <summary>Reads the next line; null at the end, or when it is not there yet and waiting is not wanted.</summary>
    internal string? Next(bool wait) => m_lines.TryTake(out string? line, wait ? Timeout.Infinite : 0) ? line : null;
}
