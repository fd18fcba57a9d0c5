namespace Platform;

/// <summary>
/// Writes one line a message. A message that keeps coming is written the first time, then at 10, 100, 1000 ... times. Others
/// may say ever new things that are worth a line: so a log grows fast only for a while, and never fills a disk.
/// </summary>
public sealed class TextLog(TextWriter writer, LogLevel least = LogLevel.Info) : I_LogSink
{
    private const int k_remembered = 1000;

    /// <summary>Letters that may come at once. One more may follow each millisecond.</summary>
    private const long k_mostLetters = 1 << 20;

    private readonly Lock m_gate = new();
    private readonly Dictionary<string, int> m_counts = [];
    private long m_letters, m_time;

    public void Write(LogLevel level, string text)
    {
        if (level < least)
            return;
        lock (m_gate)
        {
            if (m_counts.Count >= k_remembered)
                m_counts.Clear();
            int count = m_counts[text] = m_counts.GetValueOrDefault(text) + 1;
            if (IsPowerOfTen(count) && HasRoomFor(text))
                TryWrite(writer, Format(level, count == 1 ? text : $"{text} ({count} times)"));
        }
    }

    private bool HasRoomFor(string text)
    {
        long now = Environment.TickCount64;
        m_letters = Math.Max(0, m_letters - (now - m_time)) + text.Length;
        m_time = now;
        if (m_letters <= k_mostLetters)
            return true;
        m_letters -= text.Length;
        return false;
    }

    /// <summary>Writes a line; false where that can't be done, as on a full disk or to a closed terminal.</summary>
    public static bool TryWrite(TextWriter writer, string line)
    {
        try
        {
            writer.WriteLine(line);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or ObjectDisposedException)
        {
            return false;
        }
    }

    internal static string Format(LogLevel level, string text) => level switch
    {
        LogLevel.Info => text,
        LogLevel.Warning => $"warning: {text}",
        _ => $"error: {text}",
    };

    private static bool IsPowerOfTen(int count)
    {
        while (count % 10 == 0)
            count /= 10;
        return count == 1;
    }
}
