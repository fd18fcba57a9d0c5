using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Platform.Scene;

/// <summary>One-shot calls in game time, in order of their due time, equals in order of scheduling.</summary>
internal sealed class Timers(World world)
{
    private readonly record struct Call(Component Owner, Action Action);
    private readonly record struct Entry(Call Call, int Frame, long Serial);

    /// <summary>How many timers there are for one call, and how many of them still count: those from a serial on.</summary>
    private record struct Pending(int All, int Valid, long FirstValid);

    private readonly PriorityQueue<Entry, (double Due, long Serial)> m_queue = new();
    private readonly Dictionary<Call, Pending> m_pending = [];
    private readonly List<Entry> m_due = [];
    private long m_serial;
    private int m_takenBack;

    internal void Add(Component owner, float seconds, Action action)
    {
        double delay = float.IsFinite(seconds) ? Math.Max(seconds, 0) : 0;
        var call = new Call(owner, action);
        m_queue.Enqueue(new Entry(call, world.Clock.Frame, m_serial), (world.Clock.FrameTime + delay, m_serial));
        m_serial++;
        ref Pending pending = ref CollectionsMarshal.GetValueRefOrAddDefault(m_pending, call, out _);
        pending.All++;
        pending.Valid++;
    }

    /// <summary>Ends a timer of a component; without an action all of them. Its routines go on.</summary>
    internal void Cancel(Component owner, Action? action)
    {
        if (action is not null)
            Cancel(new Call(owner, action));
        else
            foreach (Call call in m_pending.Keys)
                if (call.Owner == owner && call.Action.Target is not Routine)
                    Cancel(call);
        // Not each time: somebody may set thousands, and take one back again and again.
        if (m_takenBack * 4 > m_queue.Count)
            Sweep();
    }

    internal bool IsPending(Component owner, Action action) => m_pending.GetValueOrDefault(new Call(owner, action)).Valid > 0;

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
            (Component owner, Action action) = m_due[i].Call;
            if (!Take(m_due[i]))
                continue;
            try
            {
                if (owner.IsAlive())
                    action();
                else
                    (action.Target as Routine)?.Stop();
            }
            catch (Exception e)
            {
                Log.Error($"{owner} failed in a timer", e);
            }
        }
        m_due.Clear();
    }

    /// <summary>Lets go of everything that routines hold.</summary>
    internal void StopRoutines()
    {
        while (m_queue.TryDequeue(out Entry entry, out _))
            (entry.Call.Action.Target as Routine)?.Stop();
    }

    private void Cancel(Call call)
    {
        ref Pending pending = ref CollectionsMarshal.GetValueRefOrNullRef(m_pending, call);
        if (Unsafe.IsNullRef(ref pending))
            return;
        m_takenBack += pending.Valid;
        (pending.Valid, pending.FirstValid) = (0, m_serial);
    }

    private bool IsValid(Entry entry) => entry.Serial >= m_pending[entry.Call].FirstValid;

    /// <summary>Takes an entry out of the account. False if it was taken back.</summary>
    private bool Take(Entry entry)
    {
        Pending pending = m_pending[entry.Call];
        int valid = IsValid(entry) ? 1 : 0;
        m_takenBack -= 1 - valid;
        if (pending.All == 1)
            m_pending.Remove(entry.Call);
        else
            m_pending[entry.Call] = pending with { All = pending.All - 1, Valid = pending.Valid - valid };
        return valid == 1;
    }

    private void Sweep()
    {
        (Entry Element, (double, long) Priority)[] all = [.. m_queue.UnorderedItems];
        m_queue.Clear();
        m_queue.EnqueueRange(all.Where(item => IsValid(item.Element)));
        foreach ((Entry entry, _) in all)
            if (!IsValid(entry))
                Take(entry);
    }
}
