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
    public void Who_leaves_before_the_address_is_found_calls_nobody()
    {
        using var relay = new UdpClient(new IPEndPoint(IPAddress.Loopback, 0));
        var lookup = new TaskCompletionSource<IPEndPoint>();
        var link = new UdpLink(lookup.Task, "1", this);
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
