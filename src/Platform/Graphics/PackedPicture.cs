using System.Runtime.InteropServices;

namespace Platform.Graphics;

/// <summary>Keeps a picture of up to 256 colours in a quarter of its size, as most pictures of a GIF are.</summary>
internal sealed class PackedPicture
{
    private const int k_mostColours = 256;

    private readonly uint[] m_colours;

    /// <summary>A colour's place for each point; null when there are more colours, which are then those of the points.</summary>
    private readonly byte[]? m_places;

    internal PackedPicture(ReadOnlySpan<byte> pixels)
    {
        ReadOnlySpan<uint> points = MemoryMarshal.Cast<byte, uint>(pixels);
        var known = new Dictionary<uint, byte>(k_mostColours);
        m_places = new byte[points.Length];
        (uint last, byte place) = (~points[0], 0);
        for (int i = 0; i < points.Length; i++)
        {
            if (points[i] != last && !known.TryGetValue(last = points[i], out place))
            {
                if (known.Count == k_mostColours)
                {
                    (m_colours, m_places) = (points.ToArray(), null);
                    return;
                }
                known[last] = place = (byte)known.Count;
            }
            m_places[i] = place;
        }
        m_colours = [.. known.Keys];
    }

    internal long MemoryUse => 4L * m_colours.Length + (m_places?.Length ?? 0);

    internal void Draw(Span<byte> pixels)
    {
        Span<uint> points = MemoryMarshal.Cast<byte, uint>(pixels);
        if (m_places is null)
        {
            m_colours.CopyTo(points);
            return;
        }
        for (int i = 0; i < m_places.Length; i++)
            points[i] = m_colours[m_places[i]];
    }
}
