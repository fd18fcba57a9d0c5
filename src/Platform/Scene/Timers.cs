namespace Platform.Scene;

/// <summary>One-shot calls in game time, in order of their due time, equals in order of scheduling.</summary>
internal sealed class Timers(World world)
{
    private readonly record struct Entry(Component Owner, Action Action, int Frame);

    private readonly PriorityQueue<Entry, (double Due, long Serial)> m_queue = new();
    private readonly List<Entry> m_due = [];
    private long m_serial;

    internal void Add(Component owner, float seconds, Action action)
    {
        double delay = float.IsFinite(seconds) ? Math.Max(seconds, 0) : 0;
        m_queue.Enqueue(new Entry(owner, action, world.Clock.Frame), (world.Clock.FrameTime + delay, m_serial++));
    }

    /// <summary>Ends a timer of a component; without an action all of them. Its routines go on.</summary>
    internal void Cancel(Component owner, Action? action)
    {
        for (int i = 0; i < m_due.Count; i++)
            if (Matches(m_due[i]))
                m_due[i] = default;
        if (!m_queue.UnorderedItems.Any(item => Matches(item.Element)))
            return;
        (Entry Element, (double, long) Priority)[] kept = [.. m_queue.UnorderedItems.Where(item => !Matches(item.Element))];
        m_queue.Clear();
        m_queue.EnqueueRange(kept);

        bool Matches(Entry entry) => entry.Owner == owner && (action is null ? entry.Action.Target is not Routine : entry.Action == action);
    }

    internal bool IsPending(Component owner, Action action) =>
        m_queue.UnorderedItems.Any(item => item.Element.Owner == owner && item.Element.Action == action);

    internal void Run()
    {
        while (m_queue.TryPeek(out Entry entry, out (double Due, long) at) && at.Due <= world.Clock.FrameTime)
        {
            // Scheduled in this very frame: everything due behind it waits with it, to keep the order.
            if (entry.Frame == world.Clock.Frame)
                break;
            m_due.Add(m_queue.Dequeue());
        }
        for (int i = 0; i < m_due.Count; i++)
        {
            Entry entry = m_due[i];
            try
            {
                if (entry.Owner.IsAlive())
                    entry.Action();
                else
                    (entry.Action?.Target as Routine)?.Stop();
            }
            catch (Exception e)
            {
                Log.Error($"{entry.Owner} failed in a timer", e);
            }
        }
        m_due.Clear();
    }

    /// <summary>Lets go of everything that routines hold.</summary>
    internal void StopRoutines()
    {
        while (m_queue.TryDequeue(out Entry entry, out _))
            (entry.Action.Target as Routine)?.Stop();
    }
}
