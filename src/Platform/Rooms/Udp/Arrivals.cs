namespace Platform.Rooms.Udp;

/// <summary>How often those of one origin have come lately. Nobody gets more by a new connection.</summary>
internal sealed class Arrivals(RelayLimits limits)
{
    private const int k_many = 1000;

    private readonly Dictionary<string, Allowance> m_allowances = [];

    /// <summary>Whether one more may come. Who is refused owes nothing for having tried: others may share his address.</summary>
    internal bool Take(string origin, double now)
    {
        if (m_allowances.Count >= k_many)
            foreach (string quiet in m_allowances.Keys.Where(other => m_allowances[other].IsWhole(now)).ToArray())
                m_allowances.Remove(quiet);
        if (!m_allowances.TryGetValue(origin, out Allowance? allowance))
            m_allowances.Add(origin, allowance = new Allowance(limits.ArrivalsPerSecond, limits.ArrivalsAtOnce));
        return allowance.TakenAt(now) + 1 <= limits.ArrivalsAtOnce && allowance.Take(1, now);
    }
}
