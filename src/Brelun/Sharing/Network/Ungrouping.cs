namespace Brelun.Sharing;

/// <summary>
/// Keeps a thing out of groups for a while after somebody has taken it out of one that another player had put it in: ten times as long each time. Friends who
/// change a group together are slower than that; who hangs all things into his group again and again soon has none.
/// </summary>
internal struct Ungrouping
{
    private const double k_growth = 10;

    /// <summary>Seconds after a pause in which the next one is longer.</summary>
    private const double k_timeToForget = 600;

    private int m_groupedBy;
    private int m_freedBy;
    private int m_times;
    private double m_end;

    internal readonly bool IsBy(int player) => player == m_freedBy;

    /// <summary>Notes that a player hangs the thing into a group, or out of it. False if it stays out.</summary>
    /// <param name="now">The world's time.</param>
    internal bool Takes(int player, bool isIntoGroup, double now)
    {
        if (isIntoGroup && now < m_end && player != m_freedBy)
            return false;
        if (!isIntoGroup && m_groupedBy != 0 && m_groupedBy != player)
        {
            m_times = now < m_end + k_timeToForget ? m_times + 1 : 1;
            (m_freedBy, m_end) = (player, now + Math.Pow(k_growth, m_times - 1));
        }
        m_groupedBy = isIntoGroup ? player : 0;
        return true;
    }
}
