namespace Platform.Rooms.Relay;

/// <summary>
/// What a room keeps for those who come late, by the players who brought it. Each has a share of their own, which leaves
/// room for all the others. Whoever is alone has all of it.
/// </summary>
internal sealed class Shares
{
    private const int k_objectsPerPlayer = 5000;
    private const int k_bytesPerPlayer = 4 << 20;
    private const int k_bytes = 64 << 20;

    private readonly Dictionary<int, (int Objects, int Bytes)> m_taken = [];
    private int m_bytes;

    internal bool TryTakeObject(int player, int bytes, bool isAlone) => TryTake(player, 1, bytes, isAlone);

    internal bool TryTake(int player, int bytes, bool isAlone) => TryTake(player, 0, bytes, isAlone);

    internal void ReturnObject(int player, int bytes) => Return(player, 1, bytes);

    internal void Return(int player, int bytes) => Return(player, 0, bytes);

    private bool TryTake(int player, int objects, int bytes, bool isAlone)
    {
        (int Objects, int Bytes) taken = m_taken.GetValueOrDefault(player);
        taken = (taken.Objects + objects, taken.Bytes + bytes);
        if (m_bytes + bytes > k_bytes || (!isAlone && (taken.Objects > k_objectsPerPlayer || taken.Bytes > k_bytesPerPlayer)))
            return false;
        m_taken[player] = taken;
        m_bytes += bytes;
        return true;
    }

    private void Return(int player, int objects, int bytes)
    {
        m_bytes -= bytes;
        (int Objects, int Bytes) taken = m_taken.GetValueOrDefault(player);
        taken = (taken.Objects - objects, taken.Bytes - bytes);
        if (taken == default)
            m_taken.Remove(player);
        else
            m_taken[player] = taken;
    }
}
