using Platform;

namespace Tests.Shared;

/// <summary>Keeps all lines and remembers which errors the test expects.</summary>
public sealed class TestLog : I_LogSink
{
    private readonly Lock m_gate = new();
    private readonly List<(LogLevel Level, string Text)> m_lines = [];
    private readonly List<string> m_expected = [];
    private readonly List<string> m_allowed = [];

    public string[] Lines => Matching(_ => true);

    /// <summary>But those that may come.</summary>
    public string[] Errors => [.. Matching(level => level == LogLevel.Error).Where(error => !m_allowed.Exists(error.Contains))];

    public void Write(LogLevel level, string text)
    {
        lock (m_gate)
            m_lines.Add((level, text));
    }

    public bool Has(string part) => Count(part) > 0;

    public int Count(string part) => Lines.Count(line => line.Contains(part, StringComparison.Ordinal));

    /// <summary>A line with this text must come until the test ends, at whatever level.</summary>
    public void Expect(string part) => m_expected.Add(part);

    /// <summary>An error with this text says nothing here.</summary>
    public void Allow(string part) => m_allowed.Add(part);

    public void AssertAsExpected()
    {
        Assert.All(m_expected, part => Assert.True(Has(part), $"Nothing was logged with \"{part}\""));
        string[] unexpected = [.. Errors.Where(error => !m_expected.Exists(error.Contains))];
        Assert.True(unexpected.Length == 0, string.Join("\n", unexpected));
    }

    private string[] Matching(Predicate<LogLevel> wanted)
    {
        lock (m_gate)
            return [.. m_lines.Where(line => wanted(line.Level)).Select(line => line.Text)];
    }
}
