using Platform.Rooms;
using Platform.Rooms.Relay;
using Platform.Rooms.Wire;

namespace Platform.Tests.Rooms;

/// <summary>Ten places, and more who want in. Peers are called by where they come from.</summary>
public sealed class FullRoomTests : I_RelayOutput
{
    private readonly LateClock m_clock = new();
    private readonly RoomHost m_host;
    private readonly List<int> m_putOut = [];
    private int m_lastPeer;

    public FullRoomTests() => m_host = new RoomHost(this, m_clock);

    [Fact]
    public void All_ten_may_come_from_one_address()
    {
        Assert.All(Arrive("home", 10), peer => Assert.True(m_host.IsInRoom(peer)));
        Assert.False(m_host.IsInRoom(Arrive("home")));
        Assert.Empty(m_putOut);
    }

    [Fact]
    public void One_address_with_many_connections_leaves_half_of_the_room_to_others()
    {
        int[] friends = Arrive("home", 2), crowd = Arrive("crowd", 8);
        m_host.Leave(friends[1]);
        Assert.False(m_host.IsInRoom(Arrive("crowd")));
        Assert.True(m_host.IsInRoom(Arrive("home")));
        Assert.Empty(m_putOut);
        foreach (string friend in new[] { "home", "elsewhere", "abroad" })
            Assert.True(m_host.IsInRoom(Arrive(friend)));
        Assert.Equal(crowd.Reverse().Take(3), m_putOut);
        Assert.False(m_host.IsInRoom(Arrive("crowd")));
        Assert.False(m_host.IsInRoom(Arrive("too late")));
    }

    [Fact]
    public void Who_has_just_left_a_full_room_finds_his_place()
    {
        int[] friends = [.. Enumerable.Range(0, 10).Select(i => Arrive($"home {i}"))];
        m_host.Leave(friends[5]);
        Assert.False(m_host.IsInRoom(Arrive("elsewhere")));
        int back = Arrive("home 5");
        Assert.True(m_host.IsInRoom(back));
        m_host.Leave(back);
        m_clock.Late += TimeSpan.FromMinutes(1.1);
        Assert.True(m_host.IsInRoom(Arrive("elsewhere")));
        Assert.False(m_host.IsInRoom(Arrive("home 5")));
    }

    private int[] Arrive(string origin, int count) => [.. Enumerable.Range(0, count).Select(_ => Arrive(origin))];

    private int Arrive(string origin)
    {
        int peer = ++m_lastPeer;
        m_host.Enter(peer, "1", origin);
        m_host.Receive(peer, Lane.Ordered, new WireWriter().Begin(peer == 1 ? Message.Create : Message.Join).Text("Den").Number(Protocol.MaxPlayers).ToArray());
        return peer;
    }

    void I_RelayOutput.Send(int peer, Lane lane, ReadOnlyMemory<byte> message, int receivers) { }
    void I_RelayOutput.Drop(int peer, RoomFailure reason, string text) => m_putOut.Add(peer);

    private sealed class LateClock : TimeProvider
    {
        internal TimeSpan Late { get; set; }
        public override long GetTimestamp() => (long)(Late.TotalSeconds * TimestampFrequency);
    }
}
