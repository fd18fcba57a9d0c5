using System.Runtime.InteropServices;

namespace Platform.Scene;

/// <summary>A world's components of one concrete type in order of creation.</summary>
internal sealed class TypeList(ComponentType type)
{
    private readonly List<Component?> m_items = [];
    private int m_holes;

    internal ComponentType Type { get; } = type;
    internal ReadOnlySpan<Component?> Items => CollectionsMarshal.AsSpan(m_items);

    internal void Add(Component component)
    {
        component.IndexInType = m_items.Count;
        m_items.Add(component);
    }

    internal void Remove(Component component)
    {
        if (component.IndexInType < 0)
            return;
        m_items[component.IndexInType] = null;
        component.IndexInType = -1;
        // Holes go in one sweep once they are the larger part: cheap, and the order stays.
        if (++m_holes * 2 > m_items.Count)
            Compact();
    }

    private void Compact()
    {
        m_holes = 0;
        m_items.RemoveAll(component => component is null);
        for (int i = 0; i < m_items.Count; i++)
            m_items[i]!.IndexInType = i;
    }
}
