using System.Diagnostics;

namespace Brelun.Manipulation;

/// <summary>The newest lines that the scene has written into the log since its start, for whoever looks later.</summary>
internal sealed class LogHistory
{
    internal const int k_mostKept = 2000;

    private readonly Queue<Line> m_lines = new();

    internal IReadOnlyCollection<Line> Lines => m_lines;

    internal event Action<Line>? Added;

    internal static void Begin(World world) => world.LineLogged += world.Service<LogHistory>().Keep;

    private void Keep(LogLevel level, string text)
    {
        if (m_lines.Count == k_mostKept)
            m_lines.Dequeue();
        var line = new Line(level, text, FindWriter());
        m_lines.Enqueue(line);
        Added?.Invoke(line);
    }

    private static string FindWriter()
    {
        foreach (StackFrame frame in new StackTrace().GetFrames())
            if (frame.GetMethod() is { DeclaringType: { } type } method && type != typeof(LogHistory) && type != typeof(Log) && type != typeof(World))
                return $"{type.Name}.{method.Name}";
        return "";
    }

    internal sealed record Line(LogLevel Level, string Text, string Writer);
}
