namespace Desktop.Graphics;

/// <summary>What changes about an interface part when it is pointed at, pressed or chosen.</summary>
internal readonly record struct InterfaceLook(Vector4 Colour, Vector4 Accent, float Sink)
{
    internal InterfaceLook(Material material) : this(material.Colour.ToVector(), material.Accent.ToVector(), material.Sink) { }

    internal static InterfaceLook Lerp(in InterfaceLook a, in InterfaceLook b, float t) =>
        new(Vector4.Lerp(a.Colour, b.Colour, t), Vector4.Lerp(a.Accent, b.Accent, t), Scalar.Lerp(a.Sink, b.Sink, t));
}

/// <summary>The way of one renderer from its last look to its present one.</summary>
internal sealed class InterfaceBlend(InterfaceLook look)
{
    private const double k_seconds = 0.08;

    private InterfaceLook m_from = look;
    private InterfaceLook m_to = look;
    private double m_start;

    internal InterfaceLook Now { get; private set; } = look;
    internal double LastSeen { get; private set; }

    /// <param name="wasSeen">Whether the last picture showed it: only then is there a change to see.</param>
    internal void Follow(in InterfaceLook look, double time, bool wasSeen)
    {
        LastSeen = time;
        if (look != m_to)
            (m_from, m_to, m_start) = (wasSeen ? Now : look, look, time);
        float left = 1 - (float)Math.Clamp((time - m_start) / k_seconds, 0, 1);
        Now = left > 0 ? InterfaceLook.Lerp(m_to, m_from, left * left * left) : m_to;
    }
}
