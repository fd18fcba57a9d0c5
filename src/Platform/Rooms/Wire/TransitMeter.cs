namespace Platform.Rooms.Wire;

/// <summary>
/// Tells how much longer than the fastest of the last seconds a message took. The clocks of both ends may show different
/// times, and drift.
/// </summary>
internal struct TransitMeter()
{
    private const double k_window = 2;

    private double m_fastest = double.PositiveInfinity;
    private double m_fastestBefore = double.PositiveInfinity;
    private double m_windowEnd;

    /// <param name="due">When it should have come, by the sender's clock.</param>
    internal float Delay(double due, double now)
    {
        if (now >= m_windowEnd)
        {
            (m_fastestBefore, m_fastest) = (m_fastest, double.PositiveInfinity);
            m_windowEnd = now + k_window;
        }
        m_fastest = Math.Min(m_fastest, now - due);
        return (float)(now - due - Math.Min(m_fastest, m_fastestBefore));
    }
}
