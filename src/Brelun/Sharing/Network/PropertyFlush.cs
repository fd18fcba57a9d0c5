namespace Brelun.Sharing;

/// <summary>The property sets of a world that changed in this frame. Idle ones cost nothing.</summary>
internal sealed class PropertyFlush
{
    private List<PropertyClass> m_changed = [];
    private List<PropertyClass> m_inHand = [];

    public PropertyFlush() => World.Current.Flushing.Add(Run);

    public void Add(PropertyClass set) => m_changed.Add(set);

    private void Run()
    {
        (m_inHand, m_changed) = (m_changed, m_inHand);
        foreach (PropertyClass set in m_inHand)
            set.Flush();
        m_inHand.Clear();
    }
}
