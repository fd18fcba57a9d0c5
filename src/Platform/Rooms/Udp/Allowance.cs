namespace Platform.Rooms.Udp;

/// <summary>A store that is taken from and refills over time.</summary>
internal sealed class Allowance(double perSecond, double atOnce)
{
    private double m_taken;
    private double m_time;

    internal bool IsWhole(double now) => TakenAt(now) == 0;

    /// <summary>What hasn't come back yet.</summary>
    internal double TakenAt(double now) => Math.Max(0, m_taken - (now - m_time) * perSecond);

    /// <summary>Takes so much. False once more is taken than has come back.</summary>
    internal bool Take(double amount, double now)
    {
        m_taken = TakenAt(now) + amount;
        m_time = now;
        return m_taken <= atOnce;
    }
}
