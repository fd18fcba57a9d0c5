namespace Brelun.Sharing;

/// <summary>
/// How many bytes each of the others may leave with this peer. No honest user comes near; one gone wild stops there, and
/// the rest of the room plays on.
/// </summary>
internal sealed class ByteShares
{
    /// <summary>How many shares all others have together: whoever leaves and comes back is somebody else here.</summary>
    private const int k_sharesForAll = 4;

    private readonly Dictionary<int, long> m_taken = [];
    private long m_all;

    private readonly HashSet<int> m_unreliable = [];

    /// <summary>Whether bytes that this player promises are worth waiting for.</summary>
    internal bool KeepsPromises(int player) => !m_unreliable.Contains(player);

    internal void NoteBrokenPromise(int player) => m_unreliable.Add(player);

    /// <summary>Forgets who broke promises: in another room the same numbers are other players.</summary>
    internal void ForgetPromises() => m_unreliable.Clear();

    internal long Limit { get; init; } = 16 << 20;

    internal bool TryTake(int player, long bytes)
    {
        long taken = m_taken.GetValueOrDefault(player) + bytes;
        if (taken > Limit || m_all + bytes > k_sharesForAll * Limit)
            return false;
        m_taken[player] = taken;
        m_all += bytes;
        return true;
    }

    internal void Return(int player, long bytes)
    {
        m_all -= bytes;
        long taken = m_taken.GetValueOrDefault(player) - bytes;
        if (taken > 0)
            m_taken[player] = taken;
        else
            m_taken.Remove(player);
    }
}
