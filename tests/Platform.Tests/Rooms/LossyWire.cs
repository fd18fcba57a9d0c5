using System.Net;
using System.Net.Sockets;

namespace Platform.Tests.Rooms;

/// <summary>Passes UDP packets on to a server and back, loses some of them, and adds broken ones.</summary>
internal sealed class LossyWire : IDisposable
{
    private readonly UdpClient m_front = new(new IPEndPoint(IPAddress.Loopback, 0));
    private readonly Dictionary<IPEndPoint, UdpClient> m_backs = [];
    private readonly IPEndPoint m_server;
    private readonly Random m_random = new(3);
    private int m_returned;

    public LossyWire(int serverPort, double loss)
    {
        m_server = new IPEndPoint(IPAddress.Loopback, serverPort);
        Loss = loss;
        _ = Forward();
    }

    /// <summary>Share of the packets that get lost, 0 to 1.</summary>
    public double Loss { get; set; }

    /// <summary>Until then, by the machine's clock in milliseconds, packets to the server wait, and then come all at once.</summary>
    public long HeldUntil { get; set; }

    /// <summary>Carries a few megabytes a second from the server, and loses the rest.</summary>
    public bool IsSlow { get; set; }

    /// <summary>So many changed copies follow every packet to the server.</summary>
    public int Copies { get; set; }

    public int CopiesSent { get; private set; }

    public int Port => ((IPEndPoint)m_front.Client.LocalEndPoint!).Port;

    public void Dispose()
    {
        m_front.Dispose();
        lock (m_backs)
        {
            foreach (UdpClient back in m_backs.Values)
                back.Dispose();
            m_backs.Clear();
        }
    }

    private async Task Forward()
    {
        try
        {
            while (true)
            {
                UdpReceiveResult packet = await m_front.ReceiveAsync().ConfigureAwait(false);
                while (Environment.TickCount64 < HeldUntil)
                    await Task.Delay(5).ConfigureAwait(false);
                UdpClient back = BackOf(packet.RemoteEndPoint);
                if (!IsLost())
                    await back.SendAsync(packet.Buffer, m_server).ConfigureAwait(false);
                for (int i = 0; i < Copies; i++, CopiesSent++)
                    await back.SendAsync(Change(packet.Buffer), m_server).ConfigureAwait(false);
            }
        }
        catch (Exception e) when (e is ObjectDisposedException or SocketException)
        {
        }
    }

    private async Task Return(UdpClient back, IPEndPoint client)
    {
        try
        {
            while (true)
            {
                UdpReceiveResult packet = await back.ReceiveAsync().ConfigureAwait(false);
                if (IsSlow && ++m_returned % 4 == 0)
                    await Task.Delay(1).ConfigureAwait(false);
                if (!IsLost())
                    await m_front.SendAsync(packet.Buffer, client).ConfigureAwait(false);
            }
        }
        catch (Exception e) when (e is ObjectDisposedException or SocketException)
        {
        }
    }

    private UdpClient BackOf(IPEndPoint client)
    {
        lock (m_backs)
        {
            if (m_backs.TryGetValue(client, out UdpClient? back))
                return back;
            back = m_backs[client] = new UdpClient(new IPEndPoint(IPAddress.Loopback, 0));
            _ = Return(back, client);
            return back;
        }
    }

    private byte[] Change(byte[] packet)
    {
        byte[] changed = [.. packet];
        lock (m_random)
            for (int changes = m_random.Next(1, 4); changes > 0; changes--)
                changed[m_random.Next(changed.Length)] = (byte)m_random.Next(256);
        return changed;
    }

    private bool IsLost()
    {
        lock (m_random)
            return m_random.NextDouble() < Loss;
    }
}
