namespace Platform.Rooms.Relay;

/// <summary>What a room holds for a player.</summary>
/// <param name="Bytes">Kept for those who come late.</param>
/// <param name="Parts">Components that every peer has to run.</param>
internal readonly record struct Load(int Objects, int Bytes, int Parts)
{
    public static Load operator +(Load a, Load b) => new(a.Objects + b.Objects, a.Bytes + b.Bytes, a.Parts + b.Parts);
    public static Load operator -(Load a, Load b) => new(a.Objects - b.Objects, a.Bytes - b.Bytes, a.Parts - b.Parts);
}

/// <summary>One player's part of a room, and then that of whoever comes next from the same place.</summary>
internal sealed class Share(string origin)
{
    internal string Origin { get; } = origin;
    internal Load Load { get; set; }
    internal bool IsInUse { get; set; }
}

/// <summary>Each player has a share of the room, which leaves enough to all the others. Whoever is alone has all of it.</summary>
internal sealed class Shares(RelayMemory memory)
{
    private const int k_bytes = 64 << 20;

    private static readonly Load s_share = new(5000, 4 << 20, 15_000);

    private readonly List<Share> m_all = [];
    private int m_bytes;

    /// <summary>
    /// The share of a newcomer. What leavers left counts for who comes next from where they were: nobody gets more by coming back, and friends behind one
    /// router have a share each.
    /// </summary>
    internal Share Give(Guest newcomer)
    {
        Share? share = m_all.Where(share => !share.IsInUse && share.Origin == newcomer.Origin).MinBy(share => share.Load.Parts);
        if (share is null)
            m_all.Add(share = new Share(newcomer.Origin));
        share.IsInUse = true;
        return share;
    }

    internal void Leave(Share share)
    {
        share.IsInUse = false;
        ForgetEmpty(share);
    }

    internal bool TryTake(Share share, Load load, bool isAlone)
    {
        Load taken = share.Load + load;
        bool fits = taken.Objects <= s_share.Objects && taken.Bytes <= s_share.Bytes && taken.Parts <= s_share.Parts;
        if (m_bytes + load.Bytes > k_bytes || !(fits || isAlone) || !memory.TryTake(share.Origin, load.Bytes))
            return false;
        share.Load = taken;
        m_bytes += load.Bytes;
        return true;
    }

    internal void Return(Share? share, Load load)
    {
        if (share is null)
            return;
        m_bytes -= load.Bytes;
        memory.Return(share.Origin, load.Bytes);
        share.Load -= load;
        ForgetEmpty(share);
    }

    /// <summary>Gives back all that the room held, which is gone.</summary>
    internal void ReturnAll()
    {
        foreach (Share share in m_all)
            memory.Return(share.Origin, share.Load.Bytes);
        m_all.Clear();
    }

    private void ForgetEmpty(Share share)
    {
        if (!share.IsInUse && share.Load == default)
            m_all.Remove(share);
    }
}
