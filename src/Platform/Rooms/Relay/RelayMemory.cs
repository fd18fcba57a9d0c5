/*
 * Counts bytes by origin and in total without holding any memory itself, so the counts stay true
 * only if callers return what TryTake granted, under the same origin.
 */
namespace Platform.Rooms.Relay;

/// <summary>What all rooms keep together. One address can't fill it, however many rooms it opens.</summary>
internal sealed class RelayMemory
{
    /// <summary>
    /// 512 MiB in all and 128 MiB for one origin: four origins at their limit fill it.
    /// </summary>
    private const long k_bytes = 512 << 20, k_bytesOfOne = 128 << 20;

    private readonly Dictionary<string, long> m_taken = [];
    private long m_bytes;

    internal bool TryTake(string origin, int bytes)
    {
        long taken = m_taken.GetValueOrDefault(origin) + bytes;
        // Both limits are checked before either count changes, so a refusal leaves nothing to
        // undo.
        if (taken > k_bytesOfOne || m_bytes + bytes > k_bytes)
            return false;
        m_taken[origin] = taken;
        m_bytes += bytes;
        return true;
    }

    internal void Return(string origin, int bytes)
    {
        m_bytes -= bytes;
        long taken = m_taken.GetValueOrDefault(origin) - bytes;
        // Dropping origins at zero keeps the dictionary from growing with each one that has gone.
        if (taken == 0)
            m_taken.Remove(origin);
        else
            m_taken[origin] = taken;
    }
}
