using Platform.Rooms.Wire;

namespace Platform.Rooms.Relay;

/// <summary>A room has few places, and one address with many connections must not keep others out.</summary>
internal sealed partial class RoomLogic
{
    /// <summary>So many people from one address keep their places, whoever else wants in: half of the room.</summary>
    private const int k_sureFromOneOrigin = Protocol.MaxPlayers / 2;

    /// <summary>For so long a place waits for who has left it. Anybody from the same address may take it.</summary>
    private static readonly TimeSpan s_timeToComeBack = TimeSpan.FromMinutes(1);

    private readonly List<(string Origin, long Since)> m_kept = [];

    internal bool IsFullFor(Guest newcomer)
    {
        m_kept.RemoveAll(place => clock.GetElapsedTime(place.Since) > s_timeToComeBack);
        return m_players.Count + m_kept.Count(place => place.Origin != newcomer.Origin) >= Protocol.MaxPlayers;
    }

    /// <summary>The latest of those who are more than half of the room and all from one address, unless the newcomer is from there, too.</summary>
    internal Guest? FindWhoGoesFor(Guest newcomer) =>
        m_players.FindLast(player => player.Origin != newcomer.Origin && CountFrom(player.Origin) > k_sureFromOneOrigin);

    private void TakePlace(Guest guest)
    {
        int own = m_kept.FindIndex(place => place.Origin == guest.Origin);
        if (own >= 0)
            m_kept.RemoveAt(own);
        m_players.Add(guest);
    }

    private void LeavePlace(Guest guest)
    {
        m_players.Remove(guest);
        if (CountFrom(guest.Origin) < k_sureFromOneOrigin)
            m_kept.Add((guest.Origin, clock.GetTimestamp()));
    }

    private int CountFrom(string origin) => m_players.Count(player => player.Origin == origin) + m_kept.Count(place => place.Origin == origin);
}
