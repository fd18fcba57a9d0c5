namespace Desktop.Graphics;

/// <summary>The items of one pass in drawing order. Its arrays are kept from frame to frame.</summary>
internal sealed class DrawList
{
    /// <summary>The highest drawing order of what doesn't hang before the camera.</summary>
    internal const int k_lastInRoom = 0x7FFF;

    private const int k_sortedByDepthFrom = 2500;
    private const ulong k_beforeCamera = 1UL << 63;

    private DrawItem[] m_items = new DrawItem[256];
    private ulong[] m_keys = new ulong[256];
    private int[] m_order = new int[256];

    internal int Count { get; private set; }

    /// <summary>An item by its place in the drawing order; see <see cref="Sort"/>.</summary>
    internal ref readonly DrawItem this[int place] => ref m_items[m_order[place]];

    /// <summary>All items in the order in which they were added, as are their keys.</summary>
    internal ReadOnlySpan<DrawItem> Unsorted => m_items.AsSpan(0, Count);

    /// <summary>What decides on the drawing order.</summary>
    internal ReadOnlySpan<ulong> Keys => m_keys.AsSpan(0, Count);

    internal void Clear()
    {
        Array.Clear(m_items, 0, Count);
        Count = 0;
    }

    /// <param name="order">In place of the material's own order.</param>
    internal void Add(in DrawItem item, float depth, int? order = null)
    {
        if (Count == m_items.Length)
        {
            Array.Resize(ref m_items, Count * 2);
            Array.Resize(ref m_keys, Count * 2);
            Array.Resize(ref m_order, Count * 2);
        }
        m_items[Count] = item;
        m_keys[Count] = KeyOf(item, depth, order ?? OrderOf(item.Material)) | (item.IsBeforeCamera ? k_beforeCamera : 0);
        m_order[Count] = Count;
        Count++;
    }

    /// <summary>
    /// Puts the items into their drawing order. Equals keep the order in which they came: soft edges that blend would differ from picture to picture.
    /// </summary>
    internal void Sort()
    {
        Array.Sort(m_keys, m_order, 0, Count);
        for (int start = 0, end; start < Count; start = end)
        {
            end = start + 1;
            while (end < Count && m_keys[end] == m_keys[start])
                end++;
            if (end - start > 1)
                Array.Sort(m_order, start, end - start);
        }
    }

    /// <summary>How many items of a sorted list come first, up to a drawing order.</summary>
    internal int CountUpTo(int order)
    {
        int count = 0;
        while (count < Count && (int)(m_keys[count] >> 48) <= order)
            count++;
        return count;
    }

    /// <summary>What an item is sorted by: its order, then depth for what blends or lies in layers, else what saves changes of state.</summary>
    private static ulong KeyOf(in DrawItem item, float depth, int order)
    {
        ulong key = (ulong)Math.Clamp(order, 0, k_lastInRoom) << 48;
        if (order >= k_sortedByDepthFrom)
            return key | (ulong)(~Sortable(depth)) << 16 | (uint)item.PipelineKey & 0xFFFF;
        // Roughly from near to far, so that what is hidden is seldom shaded; then by what saves changes of state.
        uint zone = (uint)Math.Clamp(MathF.Log2(MathF.Max(depth + item.Reach, 0.01f)) * 4 + 8, 0, 31);
        uint texture = (uint)(item.Material.Texture?.Id ?? 0) & 0xF;
        uint mesh = (uint)((item.Mesh?.Id ?? 0) * 4 + item.Part) & 0xFFFF;
        return key | (ulong)zone << 43 | (ulong)(uint)item.PipelineKey << 43 - Pipeline.k_bits | (ulong)texture << 16 | mesh;
    }

    internal static int OrderOf(Material material) =>
        material.DrawOrder ?? (material.Shading == Shading.DepthOnly ? 1000 : material.IsTransparent || material.Shading == Shading.Hologram ? 3000 : 2000);

    /// <summary>The bits of a number in an order that grows with it.</summary>
    private static uint Sortable(float x)
    {
        uint bits = BitConverter.SingleToUInt32Bits(x);
        return (bits & 0x80000000) != 0 ? ~bits : bits | 0x80000000;
    }
}
