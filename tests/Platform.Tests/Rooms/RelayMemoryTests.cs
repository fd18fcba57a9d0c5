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
        int kept = strangers.Sum(Fill);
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

    private int Enter(string origin)
    {
        int peer = ++m_lastPeer;
        m_host.Enter(peer, "1", origin);
        m_host.Receive(peer, Lane.Ordered, new WireWriter().Begin(Message.Create).Text($"Room {peer}").Number(Protocol.MaxPlayers).ToArray());
        return peer;
    }

    /// <summary>Sends eight large things, and counts those that stay.</summary>
    private int Fill(int peer)
    {
        int before = m_refusals.Count;
        for (int i = 1; i <= 8; i++)
            m_host.Receive(peer, Lane.Ordered, new WireWriter().Begin(Message.Instantiate)
                .Number(Protocol.ViewsPerPlayer + i).Byte(0).Number(1).Text("Thing").Bytes(new byte[k_size]).ToArray());
        return 8 - (m_refusals.Count - before);
    }

    private sealed class Refusals : I_RelayOutput
    {
        public int Count { get; private set; }

        public void Send(int peer, Lane lane, ReadOnlyMemory<byte> message) => Count += message.Span[0] == (byte)Message.Destroy ? 1 : 0;
        public void Drop(int peer, string reason) => throw new InvalidDataException(reason);
    }
}
