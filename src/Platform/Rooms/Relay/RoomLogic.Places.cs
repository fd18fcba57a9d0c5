using Platform.Rooms.Wire;

namespace Platform.Rooms.Relay;

internal sealed partial class RoomLogic
{
    private const int k_placesForOthers = 2, k_half = Protocol.MaxPlayers / 2;

    /// <summary>The address that last had more than half of the places while somebody from elsewhere was there, too, and how many it had.</summary>
    private KeyValuePair<string, int> m_crowd;

    /// <summary>
    /// Whether somebody from there finds no place. Those of one address may fill a room that is theirs alone; else they leave the last places to others once
    /// they are half of all who fit in. Who leaves them for a moment comes back all the same.
    /// </summary>
    internal bool IsFullFor(string origin)
    {
        int free = Protocol.MaxPlayers - m_players.Count;
        int fromThere = m_players.Count(player => player.Origin == origin);
        bool isBack = origin == m_crowd.Key && fromThere < m_crowd.Value;
        return free <= 0 || (free <= k_placesForOthers && fromThere >= k_half && fromThere < m_players.Count && !isBack);
    }

    private void NoteCrowd()
    {
        KeyValuePair<string, int> crowd = m_players.CountBy(player => player.Origin).MaxBy(origin => origin.Value);
        if (crowd.Value > k_half && crowd.Value < m_players.Count && (crowd.Key != m_crowd.Key || crowd.Value > m_crowd.Value))
            m_crowd = crowd;
    }
}
