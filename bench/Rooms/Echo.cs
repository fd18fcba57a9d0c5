/*
 * Sends packets back and forth between two LiteNetLib ends, with one class playing both. The
 * message decides the role: Serve passes an empty one and never gets a pipe, while Connect passes
 * the contents to send and gets a pipe once the peer is connected. A caller has to Poll until
 * IsReady, then may Call; the pipe's callback counts the answers.
 */
using System.Net;
using System.Net.Sockets;
using LiteNetLib;
using LiteNetLib.Utils;
using Platform.Rooms.Udp;
using Platform.Rooms.Wire;

namespace Bench.Rooms;

/// <summary>The network library alone, at either end: the server returns each packet unread.</summary>
internal sealed class Echo : INetEventListener, I_Caller
{
    private readonly NetManager m_net;
    private readonly byte[] m_message;
    private UdpPipe? m_pipe;

    private Echo(byte[] message)
    {
        m_net = UdpPipe.MakeManager(this);
        m_message = message;
    }

    public bool IsReady => m_pipe is not null;
    public long Answers { get; private set; }

    internal static void Serve(int port)
    {
        var echo = new Echo([]);
        // The fastest that it can: answers leave the thread that receives.
        echo.m_net.UnsyncedEvents = true;
        echo.m_net.Start(port);
        // The library receives on its own threads, so this one only keeps the process alive. It
        // never returns; whoever started the process has to kill it.
        Thread.Sleep(Timeout.Infinite);
    }

    internal static Echo Connect(int port, byte[] message)
    {
        var echo = new Echo(message);
        echo.m_net.Start();
        echo.m_net.Connect("127.0.0.1", port, "");
        return echo;
    }

    public void Call(int times)
    {
        // Hands over the whole batch before one pump, then wakes the library's thread, so that
        // nothing waits for its next regular update. Before IsReady the pipe is null and this
        // throws.
        for (int i = 0; i < times; i++)
            m_pipe!.Send(Lane.Ordered, m_message);
        m_pipe!.Pump();
        m_net.TriggerUpdate();
    }

    public void Poll()
    {
        m_net.PollEvents();
        m_pipe?.Pump();
    }

    public void Dispose() => m_net.Stop();

    void INetEventListener.OnConnectionRequest(ConnectionRequest request) => request.Accept();

    void INetEventListener.OnPeerConnected(NetPeer peer)
    {
        // Only an end with something to send gets a pipe, so a caller made with an empty message
        // would never become ready.
        if (m_message.Length > 0)
            m_pipe = new UdpPipe(peer, (_, _) => Answers++);
    }

    void INetEventListener.OnNetworkReceive(NetPeer peer, NetPacketReader reader, byte channel, DeliveryMethod method)
    {
        if (m_pipe is not null)
            m_pipe.Receive(reader.GetRemainingBytesSpan(), channel, method);
        else
        {
            // Goes back on the same channel with the same delivery method, so an ordered packet
            // stays ordered. The update is triggered at once to keep the timer's wait out of the
            // measured time.
            peer.Send(reader.GetRemainingBytesSpan(), channel, method);
            m_net.TriggerUpdate();
        }
    }

    void INetEventListener.OnPeerDisconnected(NetPeer peer, DisconnectInfo info) { }
    void INetEventListener.OnMessageDelivered(NetPeer peer, object userData) { }
    void INetEventListener.OnNetworkError(IPEndPoint endPoint, SocketError error) { }
    void INetEventListener.OnNetworkReceiveUnconnected(IPEndPoint from, NetPacketReader reader, UnconnectedMessageType type) { }
    void INetEventListener.OnNetworkLatencyUpdate(NetPeer peer, int latency) { }
    void INetEventListener.OnNtpResponse(NtpPacket packet) { }
    void INetEventListener.OnPeerAddressChanged(NetPeer peer, IPEndPoint before) { }
}
