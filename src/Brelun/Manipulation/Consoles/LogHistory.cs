using System.Diagnostics;

namespace Brelun.Manipulation;

/// <summary>The newest lines that the scene has written into the log since its start, for whoever looks later.</summary>
internal sealed class LogHistory
{
    internal const int k_mostKept = 2000;
    private const int k_mostCallers = 6;

    /// <summary>Lines a second of which it is found out who wrote them. That takes far longer than the line, and others can make a scene write many.</summary>
    private const int k_mostTraced = 10;

    private readonly Queue<Line> m_lines = new();
    private long m_second;
    private int m_traced;

    internal IReadOnlyCollection<Line> Lines => m_lines;

    internal event Action<Line>? Added;

    internal static void Begin(World world) => world.LineLogged += world.Service<LogHistory>().Keep;

    private void Keep(LogLevel level, string text)
    {
        if (m_lines.Count == k_mostKept)
            m_lines.Dequeue();
        var line = new Line(level, text, MayTrace() ? Trace() : "");
        m_lines.Enqueue(line);
        Added?.Invoke(line);
    }

    private bool MayTrace()
    {
        long second = Environment.TickCount64 / 1000;
        if (second != m_second)
            (m_second, m_traced) = (second, 0);
        return ++m_traced <= k_mostTraced;
    }

    private static string Trace() => string.Join(" < ", new StackTrace().GetFrames()
        .Select(static frame => frame.GetMethod())
        .Where(static method => method is { DeclaringType: { } type } && type != typeof(LogHistory) && type != typeof(Log) && type != typeof(World)
            && type.Namespace?.StartsWith(nameof(System), StringComparison.Ordinal) != true)
        .Select(static method => $"{method!.DeclaringType!.Name}.{method.Name}")
        // What the compiler has made up says nothing.
        .Where(static name => !name.Contains('<'))
        .Take(k_mostCallers));

    /// <param name="Trace">What wrote it, what had called that, and so on.</param>
    internal sealed record Line(LogLevel Level, string Text, string Trace);
}
