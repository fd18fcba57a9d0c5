using Platform.Rooms.Wire;

namespace Platform.Rooms.Relay;

internal sealed partial class RoomLogic
{
    private const int k_placesForOthers = 2;

    /// <summary>
    /// Whether somebody from there finds no place. Those of one address may fill a room that is theirs alone; else they leave the last places to others once
    /// they are half of all who fit in.
    /// </summary>
    internal bool IsFullFor(string origin)
    {
        int free = Protocol.MaxPlayers - m_players.Count;
        int fromThere = m_players.Count(player => player.Origin == origin);
        return free <= 0 || (free <= k_placesForOthers && fromThere >= Protocol.MaxPlayers / 2 && fromThere < m_players.Count);
    }
}
