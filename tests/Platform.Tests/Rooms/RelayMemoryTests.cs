/*
 * Holds RoomHost to its bounds on memory and outgoing bytes, and Arrivals to its bound on
 * remembered addresses. The host runs without sockets: peers get in through Arrive, their messages
 * go straight to Receive, and the answers end in Refusals, which counts them, or throws when a
 * peer is dropped. Fill and the byte totals are read from those counts, so a test sets Bytes to
 * zero before the step it measures. Peers with the same origin use up one common share.
 */
using Platform.Rooms.Relay;
using Platform.Rooms.Udp;
using Platform.Rooms.Wire;

namespace Platform.Tests.Rooms;

public sealed class RelayMemoryTests
{
    private const int k_size = 4_000_000;

    private readonly Refusals m_refusals = new();
    private readonly RoomHost m_host;
    private int m_lastPeer;

    public RelayMemoryTests() => m_host = new RoomHost(m_refusals);

    [Fact]
    public void However_many_rooms_an_address_opens_it_leaves_memory_to_others()
    {
        // Each stranger opens a room of its own, yet all have one origin. They try 64 things, and
        // at most 33 may stay: 134,217,728 / 4,000,000, rounded down.
        int[] strangers = [.. Enumerable.Range(0, 8).Select(_ => Enter("stranger"))];
        int kept = strangers.Sum(stranger => Fill(stranger));
        Assert.InRange(kept, 16, (128 << 20) / k_size);
        Assert.Equal(8, Fill(Enter("somebody")));

        // A room that ends gives back what it held.
        m_host.Leave(strangers[0]);
        Assert.Equal(8, Fill(Enter("stranger")));
    }

    /// <summary>But of those who still have to wait, or they would come in anew.</summary>
    [Fact]
    public void Addresses_that_came_long_ago_are_forgotten()
    {
        var arrivals = new Arrivals(new RelayLimits());
        for (int i = 0; i < 5000; i++)
            arrivals.Take($"visitor {i}", now: i);
        Assert.InRange(Holdings.Of(arrivals).Counts["Arrivals.m_allowances"], 1, 1000);

        // Who pushes is let in again as soon as anybody.
        int[] taken = [.. new[] { 9000, 9000, 9010 }.Select(now => Enumerable.Range(0, 1000).Count(_ => arrivals.Take("pusher", now)))];
        // The first thousand tries let 90 in and use the allowance up, the next at the same moment
        // none, and ten units later it has grown by ten.
        Assert.Equal([90, 0, 10], taken);
    }

    [Fact]
    public void Messages_that_never_end_count_too()
    {
        int[] strangers = [Enter("stranger"), Enter("stranger")];
        Assert.True(m_host.Hold(strangers[0], 100 << 20));
        // 100 and 30 MiB are too much for one origin, though the host still takes the same 30 from
        // another. The share counts by origin, not by peer.
        Assert.False(m_host.Hold(strangers[1], 30 << 20));
        Assert.True(m_host.Hold(Enter("somebody"), 30 << 20));
        m_host.Leave(strangers[0]);
        Assert.True(m_host.Hold(strangers[1], 30 << 20));
    }

    [Fact]
    public void Who_comes_back_has_the_share_that_was_left_and_friends_behind_one_router_have_one_each()
    {
        Enter("master");
        int[] friends = [Join("router"), Join("router")];
        // Peers are numbered from 1 and here all enter one room, so peer and player numbers agree:
        // the master is 1, the friends 2 and 3.
        Assert.All(friends, (friend, i) => Assert.Equal(1, Fill(friend, player: i + 2)));
        m_host.Leave(friends[0]);
        // What the first friend made still counts after he left, so coming back under a new number
        // wins no new share.
        for (int player = 4; player < 7; player++)
        {
            int back = Join("router");
            Assert.Equal(0, Fill(back, player));
            m_host.Leave(back);
        }
        Assert.Equal(1, Fill(Join("elsewhere"), player: 7));
        // Peer 8 only has to be present: with 3 and 9 there are then three from this origin, and
        // the two things that stand leave room for a third.
        Join("router");
        Assert.Equal(1, Fill(Join("router"), player: 9));
    }

    [Fact]
    public void However_much_states_and_refusals_come_to_nobody_gets_more_than_he_takes()
    {
        const int things = 70;
        int master = Enter("master"), other = Join("elsewhere");
        for (int i = 1; i <= things; i++)
        {
            int id = Protocol.ViewsPerPlayer + i;
            Send(master, new WireWriter().Begin(Message.Instantiate).Number(id).Byte((byte)(i == 1 ? ViewKind.Fixed : ViewKind.Free)).Number(1).Text("Thing"));
            WireWriter state = new WireWriter().Begin(Message.State).Number(id).Number(5).Number(0);
            int contents = state.BeginLength();
            state.Bytes(new byte[65_000]).EndLength(contents);
            Send(master, state);
        }
        Join("late");
        var removing = new WireWriter().Begin(Message.Destroy);
        // All aim at the one Fixed thing, which is the master's. The answers together may take no
        // more than one byte for each of the 100,000 requests.
        for (int i = 0; i < 100_000; i++)
            removing.Number(Protocol.ViewsPerPlayer + 1);
        m_refusals.Bytes = 0;
        Send(other, removing);
        Assert.InRange(m_refusals.Bytes, 1, 100_000);
        m_host.Leave(master);
        Assert.InRange(m_refusals.Longest, 1, Protocol.MaxMessage);
    }

    /// <summary>There are 65,535 numbers for parts of the scene, and few parts.</summary>
    [Fact]
    public void Whoever_takes_what_is_not_there_has_newcomers_hear_little_of_it()
    {
        Enter("master");
        int guest = Join("elsewhere");
        for (int id = 1; id < Protocol.ViewsPerPlayer; id++)
            Send(guest, new WireWriter().Begin(Message.Owner).Number(id).Number(0).Number(2));
        m_refusals.Bytes = 0;
        Join("late");
        Assert.InRange(m_refusals.Bytes, 1, 50_000);
    }

    /// <summary>With the name of its sender it would be larger than the others take.</summary>
    [Fact]
    public void The_largest_message_costs_only_its_sender_the_room()
    {
        int master = Enter("master"), guest = Join("elsewhere");
        WireWriter call = new WireWriter().Begin(Message.Call).Number(1).Byte((byte)CallTarget.Others);
        // The padding brings the message to exactly MaxMessage, so only what the host adds for the
        // others can make it too large.
        call.Bytes(new byte[Protocol.MaxMessage - call.Length]);
        Assert.Throws<InvalidDataException>(() => Send(guest, call));
        Assert.True(m_host.IsInRoom(master) && !m_host.IsInRoom(guest));
    }

    private void Send(int peer, WireWriter message) => m_host.Receive(peer, Lane.Ordered, message.ToArray());

    private int Enter(string origin) => Arrive(origin, peer => new WireWriter().Begin(Message.Create).Text($"Room {peer}").Number(Protocol.MaxPlayers));

    /// <summary>Into the first room.</summary>
    private int Join(string origin) => Arrive(origin, _ => new WireWriter().Begin(Message.Join).Text("Room 1"));

    private int Arrive(string origin, Func<int, WireWriter> order)
    {
        int peer = ++m_lastPeer;
        m_host.Enter(peer, "1", origin);
        Send(peer, order(peer));
        return peer;
    }

    /// <summary>Sends eight large things, and counts those that stay.</summary>
    private int Fill(int peer, int player = 1)
    {
        // A thing that does not fit is answered with a Destroy, so eight less the new ones is what
        // stayed.
        int before = m_refusals.Count;
        for (int i = 1; i <= 8; i++)
            m_host.Receive(peer, Lane.Ordered, new WireWriter().Begin(Message.Instantiate)
                .Number(player * Protocol.ViewsPerPlayer + i).Byte(0).Number(1).Text("Thing").Bytes(new byte[k_size]).ToArray());
        return 8 - (m_refusals.Count - before);
    }

    private sealed class Refusals : I_RelayOutput
    {
        public int Count { get; private set; }

        public long Bytes { get; set; }
        public int Longest { get; private set; }

        public void Send(int peer, Lane lane, ReadOnlyMemory<byte> message, int receivers)
        {
            Count += message.Span[0] == (byte)Message.Destroy ? 1 : 0;
            Bytes += message.Length;
            Longest = Math.Max(Longest, message.Length);
        }

        public void Drop(int peer, string reason) => throw new InvalidDataException(reason);
    }
}
