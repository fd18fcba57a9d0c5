namespace Platform.Scene;

public sealed partial class World
{
    private Entity?[] m_singles = new Entity?[64];

    /// <summary>
    /// The scene's first active component of a type. It is remembered until it is destroyed, so that asking thousands
    /// of times a frame costs nothing.
    /// </summary>
    public T? Single<T>() where T : Component
    {
        int slot = SingleSlot<T>.s_index;
        if (slot < m_singles.Length && m_singles[slot] is { m_isDestroyed: false } known)
            return (T)known;
        T? found = Find<T>();
        if (slot >= m_singles.Length)
            Array.Resize(ref m_singles, Math.Max(slot + 1, m_singles.Length * 2));
        m_singles[slot] = found;
        return found;
    }

    /// <summary>The place of a type among the remembered ones, the same in every world.</summary>
    private static class SingleSlot<T>
    {
        internal static readonly int s_index = Interlocked.Increment(ref s_singleSlots) - 1;
    }

    private static int s_singleSlots;
}
