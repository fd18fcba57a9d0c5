using Platform.Scene;

namespace Cloud.Accounts;

/// <summary>Lets everybody do something only so often in a while.</summary>
[AnyThread]
internal sealed class Patience(TimeProvider clock, int most, TimeSpan period)
{
    private readonly Lock m_gate = new();
    private readonly Dictionary<string, int> m_counts = [];

    /// <summary>Those who are counted, and until when. The first to end comes first.</summary>
    private readonly Queue<(string Who, DateTimeOffset Ends)> m_ends = [];

    internal bool Allows(string who)
    {
        DateTimeOffset now = clock.GetUtcNow();
        lock (m_gate)
        {
            while (m_ends.TryPeek(out (string Who, DateTimeOffset Ends) first) && first.Ends <= now)
                m_counts.Remove(m_ends.Dequeue().Who);
            if (m_counts.TryAdd(who, 0))
                m_ends.Enqueue((who, now + period));
            return m_counts[who]++ < most;
        }
    }

    /// <summary>Forgets some of somebody's tries.</summary>
    internal void Forgive(string who, int times = int.MaxValue)
    {
        lock (m_gate)
            if (m_counts.TryGetValue(who, out int count))
                m_counts[who] = Math.Max(0, count - times);
    }
}
