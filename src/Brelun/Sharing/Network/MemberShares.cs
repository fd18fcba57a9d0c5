namespace Brelun.Sharing;

/// <summary>
/// How many bytes each of the others may leave with this peer. No honest user comes near; one gone wild stops there, and
/// the rest of the room plays on.
/// </summary>
internal sealed class MemberShares
{
    private readonly Dictionary<int, long> m_taken = [];

    private readonly HashSet<int> m_unreliable = [];

    /// <summary>Whether bytes that this player promises are worth waiting for.</summary>
    internal bool KeepsPromises(int player) => !m_unreliable.Contains(player);

    internal void NoteBrokenPromise(int player) => m_unreliable.Add(player);

    /// <summary>In another room the same numbers are other players.</summary>
    internal void ForgetPromises() => m_unreliable.Clear();

    internal long Limit { get; init; } = 16 << 20;

    internal bool TryTake(int player, long bytes)
    {
        long taken = m_taken.GetValueOrDefault(player) + bytes;
        if (taken > Limit)
            return false;
        m_taken[player] = taken;
        return true;
    }

    internal void Return(int player, long bytes)
    {
        long taken = m_taken.GetValueOrDefault(player) - bytes;
        if (taken > 0)
            m_taken[player] = taken;
        else
            m_taken.Remove(player);
    }
}
