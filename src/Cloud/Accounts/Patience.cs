namespace Cloud.Accounts;

/// <summary>Lets everybody do something only so often in a while. For any thread.</summary>
internal sealed class Patience(TimeProvider clock, int most, TimeSpan period)
{
    private readonly Lock m_gate = new();
    private readonly Dictionary<string, (int Count, DateTimeOffset Ends)> m_counts = [];

    internal bool Allows(string who)
    {
        DateTimeOffset now = clock.GetUtcNow();
        lock (m_gate)
        {
            foreach (string other in m_counts.Where(entry => entry.Value.Ends <= now).Select(entry => entry.Key).ToList())
                m_counts.Remove(other);
            (int count, DateTimeOffset ends) = m_counts.GetValueOrDefault(who, (0, now + period));
            m_counts[who] = (count + 1, ends);
            return count < most;
        }
    }

    /// <summary>Begins to count anew.</summary>
    internal void Forget(string who)
    {
        lock (m_gate)
            m_counts.Remove(who);
    }
}
