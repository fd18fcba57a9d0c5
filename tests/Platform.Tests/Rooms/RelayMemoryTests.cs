using Platform.Rooms;
using Platform.Rooms.Relay;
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
        int[] strangers = [.. Enumerable.Range(0, 8).Select(_ => Enter("stranger"))];
        int kept = strangers.Sum(stranger => Fill(stranger));
        Assert.InRange(kept, 16, (128 << 20) / k_size);
        Assert.Equal(8, Fill(Enter("somebody")));

        // A room that ends gives back what it held.
        m_host.Leave(strangers[0]);
        Assert.Equal(8, Fill(Enter("stranger")));
    }

    [Fact]
    public void Messages_that_never_end_count_too()
    {
        int[] strangers = [Enter("stranger"), Enter("stranger")];
        Assert.True(m_host.Hold(strangers[0], 100 << 20));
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
        Assert.All(friends, (friend, i) => Assert.Equal(1, Fill(friend, player: i + 2)));
        m_host.Leave(friends[0]);
        for (int player = 4; player < 7; player++)
        {
            int back = Join("router");
            Assert.Equal(0, Fill(back, player));
            m_host.Leave(back);
        }
        Assert.Equal(1, Fill(Join("elsewhere"), player: 7));
        Join("router");
        Assert.Equal(1, Fill(Join("router"), player: 9));
    }

    /// <summary>Whoever gets a larger message hangs up.</summary>
    [Fact]
    public void However_much_a_guest_says_everybody_can_take_it()
    {
        int master = Enter("master");
        int[] guests = [Join("a guest"), Join("a guest")];
        var last = new WireWriter().Begin(Message.State);
        for (int player = 2; player <= 3; player++)
            for (int i = 1; i <= 60; i++)
            {
                int thing = player * Protocol.ViewsPerPlayer + i;
                Say(guests[player - 2], Make(thing, new byte[10]));
                Say(guests[player - 2], AddState(new WireWriter().Begin(Message.State), thing, size: 65_000));
                // One guest has all of it when he leaves.
                Say(guests[0], new WireWriter().Begin(Message.Owner).Number(thing).Number(player).Number(2));
            }
        Join("somebody");
        m_host.Leave(guests[0]);

        // With the name of its sender it would be too large.
        while (last.Length < Protocol.MaxMessage - 66_000)
            AddState(last, 3 * Protocol.ViewsPerPlayer + 1, size: 65_000);
        AddState(last, 3 * Protocol.ViewsPerPlayer + 1, size: Protocol.MaxMessage - last.Length - 9);
        Assert.Throws<InvalidDataException>(() => Say(guests[1], last));
        Assert.True(m_host.IsInRoom(master));
        Assert.InRange(m_refusals.Largest, 1, Protocol.MaxMessage);
    }

    [Fact]
    public void Who_asks_for_the_same_a_thousand_times_gets_it_once()
    {
        int master = Enter("master");
        const int thing = Protocol.ViewsPerPlayer + 1;
        Say(master, Make(thing, new byte[k_size], ViewKind.Lasting));
        WireWriter order = new WireWriter().Begin(Message.Destroy);
        for (int i = 0; i < 1000; i++)
            order.Number(thing);
        Say(master, order);
        Assert.InRange(m_refusals.Sum, k_size, 2 * k_size);
    }

    private void Say(int peer, WireWriter message) => m_host.Receive(peer, Lane.Ordered, message.ToArray());

    private static WireWriter Make(int thing, byte[] data, ViewKind kind = ViewKind.Free) =>
        new WireWriter().Begin(Message.Instantiate).Number(thing).Byte((byte)kind).Number(1).Text("Thing").Bytes(data);

    private static WireWriter AddState(WireWriter message, int thing, int size)
    {
        int contents = message.Number(thing).Number(1).Number(0).BeginLength();
        message.Bytes(new byte[size]).EndLength(contents);
        return message;
    }

    private int Enter(string origin) => Arrive(origin, peer => new WireWriter().Begin(Message.Create).Text($"Room {peer}").Number(Protocol.MaxPlayers));

    /// <summary>Into the first room.</summary>
    private int Join(string origin) => Arrive(origin, _ => new WireWriter().Begin(Message.Join).Text("Room 1"));

    private int Arrive(string origin, Func<int, WireWriter> order)
    {
        int peer = ++m_lastPeer;
        m_host.Enter(peer, "1", origin);
        m_host.Receive(peer, Lane.Ordered, order(peer).ToArray());
        return peer;
    }

    /// <summary>Sends eight large things, and counts those that stay.</summary>
    private int Fill(int peer, int player = 1)
    {
        int before = m_refusals.Count;
        for (int i = 1; i <= 8; i++)
            Say(peer, Make(player * Protocol.ViewsPerPlayer + i, new byte[k_size]));
        return 8 - (m_refusals.Count - before);
    }

    private sealed class Refusals : I_RelayOutput
    {
        public int Count { get; private set; }
        public long Sum { get; private set; }
        public int Largest { get; private set; }

        public void Send(int peer, Lane lane, ReadOnlyMemory<byte> message)
        {
            Count += message.Span[0] == (byte)Message.Destroy ? 1 : 0;
            Sum += message.Length;
            Largest = Math.Max(Largest, message.Length);
        }

        public void Drop(int peer, string reason) => throw new InvalidDataException(reason);
    }
}
