using Platform.Scene;

namespace Cloud;

/// <summary>Shares out something of which there is only so much for all, and for one machine at most half.</summary>
[AnyThread]
internal sealed class FairShares(long most)
{
    private readonly Lock m_gate = new();
    private readonly Dictionary<string, long> m_taken = [];
    private long m_total;

    /// <summary>Takes a part of what all share. False when it would be too much, for the machine or for all.</summary>
    internal bool TryTake(string machine, long amount = 1)
    {
        lock (m_gate)
        {
            long own = m_taken.GetValueOrDefault(machine) + amount;
            if (own > most / 2 || m_total + amount > most)
                return false;
            m_taken[machine] = own;
            m_total += amount;
            return true;
        }
    }

    internal void GiveBack(string machine, long amount = 1)
    {
        lock (m_gate)
        {
            m_total -= amount;
            if ((m_taken[machine] = m_taken.GetValueOrDefault(machine) - amount) <= 0)
                m_taken.Remove(machine);
        }
    }
}
