/*
 * Holds the components for one repeated hook in an array sorted by frame order, then serial. Add
 * and NoteRetired only record changes; Run applies them through Tidy before its walk, so a hook
 * that adds or retires components doesn't shift the array under it. A component's ListedIn bit
 * tells whether this list holds it, in m_new or m_items.
 */
namespace Platform.Scene;

/// <summary>
/// The components that one repeated hook is called on, in frame order. Those that begin to act during a pass join
/// before the next one.
/// </summary>
internal sealed class HookList(Hooks hook)
{
    private readonly List<Component> m_new = [];
    private Component[] m_items = new Component[64];
    private int m_count;
    private bool m_hasRetired;

    internal void Add(Component component)
    {
        // A component that goes idle and wakes before the next pass still has its bit, so it keeps
        // its place and isn't listed twice.
        if ((component.Type.Hooks & hook) == 0 || (component.ListedIn & hook) != 0)
            return;
        component.ListedIn |= hook;
        m_new.Add(component);
    }

    internal void NoteRetired(Component component) => m_hasRetired |= (component.ListedIn & hook) != 0;

    internal void Run()
    {
        Tidy();
        int i = 0;
        while (i < m_count)
        {
            try
            {
                // The index is shared by reference, so after an exception the walk resumes behind
                // the failing component: if item 3 throws, item 4 is next and items 0 to 2 don't
                // run again.
                RunFrom(ref i);
            }
            catch (Exception e)
            {
                Log.Error($"{m_items[i]} failed in {hook}", e);
                i++;
            }
        }
    }

    private void RunFrom(ref int i)
    {
        Component[] items = m_items;
        int count = m_count;
        switch (hook)
        {
            case Hooks.Frame:
                // Each item is asked just before its call, since an earlier hook in this pass may
                // have disabled or destroyed it.
                for (; i < count; i++)
                    if (items[i].TakesRepeatedHooks)
                        items[i].RunFrame();
                break;
            case Hooks.LateFrame:
                for (; i < count; i++)
                    if (items[i].TakesRepeatedHooks)
                        items[i].RunLateFrame();
                break;
            case Hooks.PhysicsStep:
                for (; i < count; i++)
                    if (items[i].TakesRepeatedHooks)
                        items[i].RunPhysicsStep();
                break;
        }
    }

    private void Tidy()
    {
        if (m_hasRetired)
            DropRetired();
        if (m_new.Count == 0)
            return;
        m_new.Sort(Compare);
        int total = m_count + m_new.Count;
        if (total > m_items.Length)
            Array.Resize(ref m_items, Math.Max(total, m_items.Length * 2));
        // Merges from the back, so no unread item is overwritten. With orders 1, 3 and a new 2,
        // slot 2 gets 3, slot 1 gets 2, and 1 stays put.
        int old = m_count - 1;
        for (int added = m_new.Count - 1, to = total - 1; added >= 0; to--)
            m_items[to] = old >= 0 && Compare(m_items[old], m_new[added]) > 0 ? m_items[old--] : m_new[added--];
        m_count = total;
        m_new.Clear();
    }

    private void DropRetired()
    {
        m_hasRetired = false;
        m_new.RemoveAll(Retire);
        int kept = 0;
        for (int i = 0; i < m_count; i++)
            if (!Retire(m_items[i]))
                m_items[kept++] = m_items[i];
        Array.Clear(m_items, kept, m_count - kept);
        m_count = kept;

        bool Retire(Component component)
        {
            if (component.TakesRepeatedHooks)
                return false;
            // With the bit left set, Add would refuse the component when it acts again.
            component.ListedIn &= ~hook;
            return true;
        }
    }

    private static int Compare(Component a, Component b) =>
        a.Type.Order != b.Type.Order ? a.Type.Order.CompareTo(b.Type.Order) : a.Serial.CompareTo(b.Serial);
}
