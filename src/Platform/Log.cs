namespace Platform;

/// <summary>
/// Where log lines go: the world that is being stepped, or whose background work this thread does, decides; else
/// standard error.
/// </summary>
public static class Log
{
    /// <summary>Letters of a line; others may give things names of megabytes, and logs remember what they have written.</summary>
    private const int k_longestLine = 10_000;

    [ThreadStatic]
    private static I_LogSink? s_sink;

    public static void Info(string text) => Write(LogLevel.Info, text);
    public static void Warning(string text) => Write(LogLevel.Warning, text);
    public static void Error(string text) => Write(LogLevel.Error, text);
    public static void Error(string text, Exception exception) => Write(LogLevel.Error, $"{text}: {exception}");

    /// <summary>Sends this thread's lines there until the answer is disposed.</summary>
    internal static Redirection Into(I_LogSink? sink) => new(sink);

    private static void Write(LogLevel level, string text)
    {
        if (text.Length > k_longestLine)
            text = $"{text.AsSpan(0, k_longestLine)}...";
        if ((s_sink ?? World.CurrentOrNull?.Options.Log) is { } sink)
            sink.Write(level, text);
        else
            TextLog.TryWrite(Console.Error, TextLog.Format(level, text));
        World.CurrentOrNull?.TellLogged(level, text);
    }

    internal readonly struct Redirection : IDisposable
    {
        private readonly I_LogSink? m_before;

        internal Redirection(I_LogSink? sink)
        {
            m_before = s_sink;
            s_sink = sink;
        }

        public void Dispose() => s_sink = m_before;
    }
}

public enum LogLevel { Info, Warning, Error }

public interface I_LogSink
{
    [AnyThread]
    void Write(LogLevel level, string text);
}
