using System.Net;
using System.Net.Sockets;
using LiteNetLib;
using LiteNetLib.Utils;
using Platform.Rooms.Relay;
using Platform.Rooms.Wire;

namespace Platform.Rooms.Udp;

/// <summary>A relay for programs on other machines, with any number of rooms.</summary>
public sealed class UdpRelay : I_RelayOutput, INetEventListener, IDisposable
{
    public const int DefaultPort = Protocol.DefaultPort;

    private const int k_statesPerSecond = 60;

    private readonly Dictionary<int, Client> m_clients = [];
    private readonly List<Client> m_leaving = [];
    private readonly RoomHost m_host;
    private readonly RelayLimits m_limits;
    private readonly NetManager m_net;
    private readonly Tokens m_tokens = new();
    private readonly TimeProvider m_clock;
    private readonly long m_start;
    private double m_nextStates;

    /// <param name="port">0 takes any free one: see <see cref="Port"/>.</param>
    /// <exception cref="IOException">The port is taken.</exception>
    public UdpRelay(int port = DefaultPort, RelayLimits? limits = null, TimeProvider? clock = null)
    {
        m_clock = clock ?? TimeProvider.System;
        m_start = m_clock.GetTimestamp();
        m_limits = limits ?? new RelayLimits();
        m_host = new RoomHost(this);
        m_net = UdpPipe.MakeManager(this, m_limits.MaxSilence);
        if (!m_net.Start(port))
            throw new IOException($"Port {port} is taken");
    }

    public int Port => m_net.LocalPort;
    public int ClientCount => m_clients.Count;
    public int RoomCount => m_host.RoomCount;
    private double Now => m_clock.GetElapsedTime(m_start).TotalSeconds;

    /// <summary>Serves until it is cancelled.</summary>
    public void Run(CancellationToken until)
    {
        while (!until.WaitHandle.WaitOne(5))
            Step();
    }

    /// <summary>Handles what has come and sends what waits.</summary>
    public void Step()
    {
        m_net.PollEvents();
        double now = Now;
        if (now >= m_nextStates)
        {
            m_nextStates = now + 1.0 / k_statesPerSecond;
            m_host.SendStates();
        }
        foreach (Client client in m_clients.Values)
        {
            client.Pipe.Pump();
            // Asked here because the library doesn't report the end of every connection.
            if (client.IsGone || client.Pipe.QueuedBytes > m_limits.MaxQueuedBytes || HasNoRoom(client, now))
                m_leaving.Add(client);
        }
        foreach (Client client in m_leaving)
            HangUp(client, client.Pipe.QueuedBytes > m_limits.MaxQueuedBytes ? "Too slow for this room" : "Only rooms are served here");
        m_leaving.Clear();
    }

    public void Dispose() => m_net.Stop();

    void I_RelayOutput.Send(int peer, Lane lane, ReadOnlyMemory<byte> message)
    {
        if (m_clients.TryGetValue(peer, out Client? client))
            client.Pipe.Send(lane, message);
    }

    void I_RelayOutput.Drop(int peer, string reason)
    {
        if (m_clients.TryGetValue(peer, out Client? client))
            HangUp(client, reason);
    }

    private bool HasNoRoom(Client client, double now)
    {
        if (m_host.IsInRoom(client.Pipe.Peer.Id))
            client.LastInRoom = now;
        return now > client.LastInRoom + m_limits.MaxTimeOutside;
    }

    /// <summary>Who plays stays; who has been idle for longest goes.</summary>
    private bool MakePlace()
    {
        Client? idle = m_clients.Values.Where(client => !m_host.IsInRoom(client.Pipe.Peer.Id)).MinBy(client => client.LastInRoom);
        if (idle is not null)
            HangUp(idle, "The server is full");
        return idle is not null;
    }

    private void HangUp(Client client, string reason)
    {
        Forget(client.Pipe.Peer);
        m_net.DisconnectPeer(client.Pipe.Peer, Greeting.Goodbye(RoomFailure.Refused, reason));
    }

    private void Forget(NetPeer peer)
    {
        if (m_clients.Remove(peer.Id))
            m_host.Leave(peer.Id);
    }

    private void Receive(Client client, Lane lane, ReadOnlySpan<byte> message)
    {
        if (!client.Messages.Take(1, Now))
            throw new InvalidDataException("Too many messages");
        m_host.Receive(client.Pipe.Peer.Id, lane, message);
    }

    void INetEventListener.OnConnectionRequest(ConnectionRequest request)
    {
        // Whoever is refused leaves nothing here: the sender may be forged.
        double now = Now;
        RoomFailure? failure = Greeting.Check(request.Data.GetRemainingBytesSpan(), out string version, out ReadOnlySpan<byte> token);
        if (failure is { } reason)
            request.RejectForce(Greeting.Goodbye(reason, reason == RoomFailure.VersionDiffers ? "The server speaks another version" : "Not for this server"));
        else if (!m_tokens.IsSound(token, request.RemoteEndPoint, now))
            request.RejectForce(Greeting.ComeAgainWith(m_tokens.Make(request.RemoteEndPoint, now)));
        else if (m_clients.Count >= m_limits.MaxClients && !MakePlace())
            request.RejectForce(Greeting.Goodbye(RoomFailure.Refused, "The server is full"));
        else
        {
            NetPeer peer = request.Accept();
            Forget(peer);
            m_clients[peer.Id] = new Client(this, peer) { LastInRoom = now };
            m_host.Enter(peer.Id, version);
        }
    }

    void INetEventListener.OnNetworkReceive(NetPeer peer, NetPacketReader reader, byte channel, DeliveryMethod method)
    {
        if (!m_clients.TryGetValue(peer.Id, out Client? client) || client.Pipe.Peer != peer)
            return;
        ReadOnlySpan<byte> packet = reader.GetRemainingBytesSpan();
        try
        {
            if (!client.Bytes.Take(packet.Length, Now))
                throw new InvalidDataException("Too much data");
            client.Pipe.Receive(packet, channel, method);
        }
        catch (InvalidDataException e)
        {
            HangUp(client, e.Message);
        }
    }

    void INetEventListener.OnPeerConnected(NetPeer peer) { }
    void INetEventListener.OnPeerDisconnected(NetPeer peer, DisconnectInfo info) { }
    void INetEventListener.OnNetworkError(IPEndPoint endPoint, SocketError error) { }
    void INetEventListener.OnNetworkReceiveUnconnected(IPEndPoint from, NetPacketReader reader, UnconnectedMessageType type) { }
    void INetEventListener.OnNetworkLatencyUpdate(NetPeer peer, int latency) { }
    void INetEventListener.OnMessageDelivered(NetPeer peer, object userData) { }
    void INetEventListener.OnNtpResponse(NtpPacket packet) { }
    void INetEventListener.OnPeerAddressChanged(NetPeer peer, IPEndPoint before) { }

    private sealed class Client
    {
        internal Client(UdpRelay relay, NetPeer peer)
        {
            Pipe = new UdpPipe(peer, (lane, message) => relay.Receive(this, lane, message));
            Bytes = new Allowance(relay.m_limits.BytesPerSecond, relay.m_limits.BytesAtOnce);
            Messages = new Allowance(relay.m_limits.MessagesPerSecond, relay.m_limits.MessagesAtOnce);
        }

        internal UdpPipe Pipe { get; }
        internal bool IsGone => Pipe.Peer.ConnectionState != ConnectionState.Connected;
        internal double LastInRoom { get; set; }
        internal Allowance Bytes { get; }
        internal Allowance Messages { get; }
    }
}
