using System.Runtime.InteropServices;

namespace Desktop.Graphics;

/// <summary>Which squares of the shadow map are no longer true. One bit for each, from the left.</summary>
internal sealed class ShadowTiles
{
    private const int k_tile = ShadowMap.k_width / 32;

    /// <summary>Soft edges reach so many points farther than what throws them.</summary>
    private const int k_margin = 34;

    private readonly uint[] m_rows = new uint[ShadowMap.k_height / k_tile];
    private readonly List<Rectangle> m_rectangles = [];

    /// <summary>The rectangles of the map that were marked, in its points, found by <see cref="Gather"/>.</summary>
    internal ReadOnlySpan<Rectangle> Rectangles => CollectionsMarshal.AsSpan(m_rectangles);

    internal void Clear() => Array.Clear(m_rows);

    /// <param name="inPart">From -1 to 1 in that part.</param>
    internal void Add(ShadowMap.Part part, Bounds inPart)
    {
        (int left, int right) = Span(inPart.Min.X, inPart.Max.X);
        (int bottom, int top) = Span(inPart.Min.Y, inPart.Max.Y);
        if (left > right || bottom > top)
            return;
        uint columns = uint.MaxValue >> 31 - (right - left) << left;
        for (int row = bottom; row <= top; row++)
            m_rows[part.Bottom / k_tile + row] |= columns;

        (int, int) Span(float from, float to)
        {
            float half = part.Side / 2f, first = (from + 1) * half - k_margin, end = (to + 1) * half + k_margin;
            return ((int)(Math.Clamp(first, 0, part.Side) / k_tile), (int)Math.Ceiling(Math.Clamp(end, 0, part.Side) / k_tile) - 1);
        }
    }

    internal void Gather()
    {
        m_rectangles.Clear();
        for (int row = 0, end; row < m_rows.Length; row = end)
        {
            for (end = row + 1; end < m_rows.Length && m_rows[end] == m_rows[row]; end++) { }
            for (uint left = m_rows[row]; left != 0;)
            {
                int first = BitOperations.TrailingZeroCount(left), count = BitOperations.TrailingZeroCount(~(left >> first));
                m_rectangles.Add(new Rectangle(first * k_tile, row * k_tile, count * k_tile, (end - row) * k_tile));
                left &= ~(uint.MaxValue >> 32 - count << first);
            }
        }
    }

    internal readonly record struct Rectangle(int Left, int Bottom, int Width, int Height);
}
