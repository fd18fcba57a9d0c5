namespace Platform.Rooms.Relay;

/// <summary>What a room holds for a player.</summary>
/// <param name="Bytes">Kept for those who come late.</param>
/// <param name="Parts">Components that every peer has to run.</param>
internal readonly record struct Load(int Objects, int Bytes, int Parts)
{
    public static Load operator +(Load a, Load b) => new(a.Objects + b.Objects, a.Bytes + b.Bytes, a.Parts + b.Parts);
    public static Load operator -(Load a, Load b) => new(a.Objects - b.Objects, a.Bytes - b.Bytes, a.Parts - b.Parts);
}

/// <summary>Each player has a share of the room, which leaves enough to all the others. Whoever is alone has all of it.</summary>
internal sealed class Shares(RelayMemory memory)
{
    private const int k_bytes = 64 << 20;

    private static readonly Load s_share = new(5000, 4 << 20, 15_000);

    private readonly Dictionary<int, (Load Load, string Origin)> m_taken = [];
    private int m_bytes;

    internal bool TryTake(Guest player, Load load, bool isAlone)
    {
        Load taken = m_taken.GetValueOrDefault(player.Number).Load + load;
        bool fits = taken.Objects <= s_share.Objects && taken.Bytes <= s_share.Bytes && taken.Parts <= s_share.Parts;
        if (m_bytes + load.Bytes > k_bytes || !(fits || isAlone) || !memory.TryTake(player.Origin, load.Bytes))
            return false;
        m_taken[player.Number] = (taken, player.Origin);
        m_bytes += load.Bytes;
        return true;
    }

    internal void Return(int player, Load load)
    {
        if (!m_taken.TryGetValue(player, out (Load Load, string Origin) taken))
            return;
        m_bytes -= load.Bytes;
        memory.Return(taken.Origin, load.Bytes);
        taken.Load -= load;
        if (taken.Load == default)
            m_taken.Remove(player);
        else
            m_taken[player] = taken;
    }

    /// <summary>The room is gone, and all that it held.</summary>
    internal void ReturnAll()
    {
        foreach ((Load load, string origin) in m_taken.Values)
            memory.Return(origin, load.Bytes);
        m_taken.Clear();
    }
}
