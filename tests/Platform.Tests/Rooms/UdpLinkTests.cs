/*
 * Tests the client's side of a UDP connection below the room: Backlog, which holds messages until
 * they are taken, and UdpLink, when it is closed early. The backlog tests fill it past its limits,
 * check what is left, and then empty it to see that it takes messages again. The class is itself
 * the link's listener, and m_news records the callbacks it gets.
 */
using System.Net;
using System.Net.Sockets;
using Platform.Rooms;
using Platform.Rooms.Udp;
using Platform.Rooms.Wire;

namespace Platform.Tests.Rooms;

public sealed class UdpLinkTests : I_LinkListener
{
    private readonly List<string> m_news = [];

    void I_LinkListener.OnOpened() => m_news.Add("opened");
    void I_LinkListener.OnMessage(Lane lane, ReadOnlySpan<byte> message) => m_news.Add("message");
    void I_LinkListener.OnClosed(RoomFailure reason, string text) => m_news.Add(text);

    [Fact]
    public void Who_floods_the_room_loses_what_is_too_much_and_nobody_else_anything()
    {
        const int most = 100, flooder = 2, other = 3;
        var waiting = new Backlog(most);
        for (int i = 0; i < 10 * most; i++)
        {
            Add(new WireWriter().Begin(Message.Call).Number(flooder).Number(i));
            Add(new WireWriter().Begin(Message.Instantiate).Number(flooder * Protocol.ViewsPerPlayer + i).Number(flooder));
            Add(new WireWriter().Begin(Message.State).Number(flooder), Lane.State);
            // True in 10 of the 1000 rounds (0, 100, up to 900), each adding two messages that
            // concern the other player: 20 in all.
            if (i % most != 0)
                continue;
            Add(new WireWriter().Begin(Message.Call).Number(other).Number(i));
            Add(new WireWriter().Begin(Message.Owner).Number(i).Number(other));
        }
        // Of the flooder's 3000 messages 200 are left, and the other's 20 are all there.
        Assert.Equal(2 * most + 20, waiting.Count);
        int heard = 0;
        while (waiting.TryTake(out (Lane, byte[] Message) next))
            heard += next.Message[1] == other || next.Message[0] == (byte)Message.Owner ? 1 : 0;
        Assert.Equal(20, heard);
        // Once emptied, the backlog takes the flooder's messages again.
        Add(new WireWriter().Begin(Message.Call).Number(flooder).Number(0));
        Assert.Equal(1, waiting.Count);

        void Add(WireWriter message, Lane lane = Lane.Ordered) => waiting.Add(lane, message.Written);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(100_000)]
    public void A_relay_that_never_stops_is_left_before_memory_is_full(int length)
    {
        const int most = 1000;
        var waiting = new Backlog(most, bytesOfOne: 1 << 20);
        Assert.Throws<InvalidDataException>(() =>
        {
            for (int i = 1; i < 100 * most; i++)
            {
                // The number changes in each round, so no single sender is over the limit and the
                // total has to end it.
                waiting.Add(Lane.Ordered, new WireWriter().Begin(Message.Call).Number(i).Bytes(new byte[length]).Written);
                waiting.Add(Lane.Ordered, new WireWriter().Begin(Message.Owner).Number(i).Number(i).Written);
            }
        });
        // With long messages the bytes run out first: 10 * 1,048,576 / 100,000 gives at least 104
        // messages. With short ones the count does, at 12,000 or fewer.
        Assert.InRange(waiting.Count, 10 * (1 << 20) / 100_000, 12 * most);
        while (waiting.TryTake(out _))
        {
        }
        waiting.Add(Lane.Ordered, new WireWriter().Begin(Message.Owner).Number(1).Number(1).Written);
        Assert.Equal(1, waiting.Count);
    }

    [Fact]
    public void Who_leaves_before_the_address_is_found_calls_nobody()
    {
        // A bare socket plays the relay. Available stays 0 as long as no datagram has reached it.
        using var relay = new UdpClient(new IPEndPoint(IPAddress.Loopback, 0));
        var lookup = new TaskCompletionSource<IPEndPoint>();
        var link = new UdpLink(lookup.Task, "1", this, new RelayLimits());
        // Closed while the lookup is still open. The address is found afterwards, and the polls,
        // spread over some 100 milliseconds, give the link its chance to call; it must neither
        // send nor report.
        link.Dispose();
        lookup.SetResult((IPEndPoint)relay.Client.LocalEndPoint!);
        for (int i = 0; i < 20; i++)
        {
            link.Poll(0);
            Thread.Sleep(5);
        }
        Assert.Equal(0, relay.Available);
        Assert.Empty(m_news);
    }
}
