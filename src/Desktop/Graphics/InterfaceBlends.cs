namespace Desktop.Graphics;

/// <summary>Lets interface parts change their look softly. Logic knows nothing of it.</summary>
internal sealed class InterfaceBlends
{
    private const double k_keptSeconds = 5;

    /// <summary>Seconds: pictures farther apart than this show no motion.</summary>
    private const double k_longestStep = 0.1;

    private readonly Dictionary<Renderer, InterfaceBlend> m_blends = [];
    private double m_time;
    private double m_lastTime;
    private double m_lastSweep;

    /// <summary>Begins a picture. Call once for each.</summary>
    internal void Begin(double time)
    {
        (m_lastTime, m_time) = (m_time, time);
        if (Math.Abs(time - m_lastSweep) < k_keptSeconds)
            return;
        m_lastSweep = time;
        foreach ((Renderer renderer, InterfaceBlend blend) in m_blends)
            if (blend.LastSeen < time - k_keptSeconds || blend.LastSeen > time)
                m_blends.Remove(renderer);
    }

    internal InterfaceBlend Of(Renderer renderer, Material material)
    {
        var look = new InterfaceLook(material);
        if (!m_blends.TryGetValue(renderer, out InterfaceBlend? blend))
            m_blends[renderer] = blend = new InterfaceBlend(look);
        blend.Follow(look, m_time, wasSeen: blend.LastSeen == m_lastTime && m_time - m_lastTime < k_longestStep);
        return blend;
    }
}
