/*
 * Checks who gets one of the ten places in a room when many peers come from the same address. The
 * test itself is the output of the RoomHost: Send picks the ticket out of the Joined messages and
 * Drop notes who was put out. Arrive lets a peer enter and ask for the room and gives back its
 * number whether or not it got in, so the tests ask IsInRoom afterwards. Peer numbers start at 1
 * for each test, and the first peer creates the room.
 */
using Platform.Rooms.Relay;
using Platform.Rooms.Wire;

namespace Platform.Tests.Rooms;

/// <summary>Ten places, and more who want in. Peers are called by where they come from.</summary>
public sealed class FullRoomTests : I_RelayOutput
{
    private readonly RoomHost m_host;
    private readonly List<int> m_putOut = [];
    private int m_lastPeer, m_lastTicket;

    public FullRoomTests() => m_host = new RoomHost(this);

    [Fact]
    public void All_ten_may_come_from_one_address_and_stay_whoever_wants_in()
    {
        int[] friends = Arrive("home", 10);
        Assert.False(m_host.IsInRoom(Arrive("home")));
        Assert.False(m_host.IsInRoom(Arrive("elsewhere")));
        Assert.All(friends, friend => Assert.True(m_host.IsInRoom(friend)));
        m_host.Leave(friends[5]);
        // The place given up by one of the ten is free again, also for the address that already
        // holds the other nine.
        Assert.True(m_host.IsInRoom(Arrive("home")));
    }

    [Fact]
    public void One_address_with_many_connections_leaves_two_places_to_others()
    {
        int[] friends = Arrive("home", 2);
        // Two from home and six from the crowd make eight, and the crowd gets no further although
        // two places are empty.
        Assert.Equal(6, Arrive("crowd", 9).Count(m_host.IsInRoom));
        m_host.Leave(friends[1]);
        // With one friend gone there are seven, so the crowd gets one more and stops at eight
        // again. The last two places then go to home and elsewhere, and the room is full.
        Assert.Equal(1, Arrive("crowd", 9).Count(m_host.IsInRoom));
        Assert.True(m_host.IsInRoom(Arrive("home")));
        Assert.True(m_host.IsInRoom(Arrive("elsewhere")));
        Assert.False(m_host.IsInRoom(Arrive("too late")));
        Assert.Empty(m_putOut);
    }

    [Fact]
    public void Who_leaves_friends_of_his_address_and_somebody_else_finds_his_place_again()
    {
        int[] friends = Arrive("home", 9);
        Arrive("elsewhere");
        foreach (int friend in friends[..3])
            m_host.Leave(friend);
        // Seven are left, and all three get in up to the full ten. The crowd in the test above was
        // stopped at eight; here home gets back the places it had before.
        Assert.All(Arrive("home", 3), peer => Assert.True(m_host.IsInRoom(peer)));
    }

    [Fact]
    public void Who_comes_back_by_another_line_has_his_place()
    {
        int friend = Arrive("home", 9)[^1];
        // Has to be kept before anybody else arrives, because the next Joined message overwrites
        // m_lastTicket.
        int ticket = m_lastTicket;
        Arrive("elsewhere");
        // The room is full, so only the ticket can let this peer in. It takes over the place of
        // the old connection, which is then the one put out.
        Assert.True(m_host.IsInRoom(Arrive("home", ticket: ticket)));
        Assert.Equal([friend], m_putOut);
    }

    private int[] Arrive(string origin, int count) => [.. Enumerable.Range(0, count).Select(_ => Arrive(origin))];

    private int Arrive(string origin, int? ticket = null)
    {
        int peer = ++m_lastPeer;
        m_host.Enter(peer, "1", origin);
        // Peer 1 finds no room yet and creates it, later ones join it. A ticket is added as one
        // more number at the end, and without one the message simply ends earlier.
        WireWriter wish = new WireWriter().Begin(peer == 1 ? Message.Create : Message.Join).Text("Den").Number(Protocol.MaxPlayers);
        m_host.Receive(peer, Lane.Ordered, (ticket is { } shown ? wish.Number(shown) : wish).ToArray());
        return peer;
    }

    void I_RelayOutput.Send(int peer, Lane lane, ReadOnlyMemory<byte> message, int receivers)
    {
        // Fields can only be read in order, so everything before the ticket is read and thrown
        // away: a text, two numbers, the player count, a number and a text for each player, then
        // one more number for each. If the Joined message changes its layout, this has to follow.
        var reader = new WireReader(message.Span);
        if ((Message)reader.Byte() != Message.Joined)
            return;
        reader.Text();
        reader.Number();
        reader.Number();
        int players = reader.Number();
        for (int i = 0; i < players; i++)
        {
            reader.Number();
            reader.Text();
        }
        for (int i = 0; i < players; i++)
            reader.Number();
        m_lastTicket = reader.Number();
    }

    void I_RelayOutput.Drop(int peer, string reason) => m_putOut.Add(peer);
}
