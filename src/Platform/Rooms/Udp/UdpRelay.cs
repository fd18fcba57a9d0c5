using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using LiteNetLib;
using LiteNetLib.Utils;
using Platform.Rooms.Relay;
using Platform.Rooms.Wire;
using Platform.Web;

namespace Platform.Rooms.Udp;

/// <summary>A relay for programs on other machines, with any number of rooms.</summary>
public sealed class UdpRelay : I_RelayOutput, INetEventListener, IDisposable
{
    public const int DefaultPort = Protocol.DefaultPort;

    private const int k_statesPerSecond = 60;

    private const string k_tooSlow = "Too slow for this room";

    /// <summary>Milliseconds: usually, and while nobody has news.</summary>
    private const int k_longestWait = 5, k_longestWaitAtRest = 50;

    private readonly Dictionary<int, Client> m_clients = [];
    private readonly List<Client> m_leaving = [];
    private readonly RoomHost m_host;
    private readonly RelayLimits m_limits;
    private readonly NetManager m_net;
    private readonly Tokens m_tokens = new();
    private readonly Arrivals m_arrivals;
    private readonly ConcurrentQueue<Packet> m_arrived = new();
    private readonly AutoResetEvent m_isNeeded = new(false);
    private readonly TimeProvider m_clock;
    private readonly long m_start;
    private double m_now;
    private double m_nextStates;
    private double m_lastNews;
    private volatile bool m_isAtRest;

    /// <summary>A packet that has come. Its reader goes back to the library once it has been read.</summary>
    private readonly record struct Packet(NetPeer Sender, NetPacketReader Reader, byte Channel, DeliveryMethod Method);

    /// <param name="port">0 takes any free one: see <see cref="Port"/>.</param>
    /// <exception cref="IOException">The port is taken.</exception>
    public UdpRelay(int port = DefaultPort, RelayLimits? limits = null, TimeProvider? clock = null)
    {
        m_clock = clock ?? TimeProvider.System;
        m_start = m_clock.GetTimestamp();
        m_limits = limits ?? new RelayLimits();
        m_arrivals = new Arrivals(m_limits);
        m_host = new RoomHost(this);
        m_net = UdpPipe.MakeManager(this, m_limits.MaxSilence);
        m_net.UnsyncedReceiveEvent = true;
        m_net.AutoRecycle = false;
        if (!m_net.Start(port))
            throw new IOException($"Port {port} is taken");
    }

    public int Port => m_net.LocalPort;
    public int ClientCount => m_clients.Count;

    public void Run(CancellationToken until)
    {
        using CancellationTokenRegistration end = until.Register(() => m_isNeeded.Set());
        while (!until.IsCancellationRequested)
        {
            m_isNeeded.WaitOne(m_isAtRest ? k_longestWaitAtRest : k_longestWait);
            Step();
        }
    }

    /// <summary>Handles what has come and sends what waits.</summary>
    public void Step()
    {
        m_now = m_clock.GetElapsedTime(m_start).TotalSeconds;
        m_net.PollEvents();
        // Asked before the packets are read, so that the last words of those who left are heard. The library doesn't report
        // the end of every connection.
        foreach (Client client in m_clients.Values)
            client.IsGone = client.Pipe.Peer.ConnectionState != ConnectionState.Connected;
        bool hasHeard = ReadPackets();
        foreach (Client client in m_clients.Values)
            if (client.Brake.HeldBytes > 0)
                LetGoOn(client);
        if (m_now >= m_nextStates)
        {
            m_nextStates = m_now + 1.0 / k_statesPerSecond;
            m_host.SendStates();
        }
        bool hasNews = hasHeard;
        foreach (Client client in m_clients.Values)
        {
            client.Pipe.Pump();
            hasNews |= client.Pipe.QueuedPackets > 0;
            if (client.IsGone || IsTooSlow(client) || HasNoRoom(client))
                m_leaving.Add(client);
        }
        foreach (Client client in m_leaving)
            HangUp(client, IsTooSlow(client) ? k_tooSlow : "Only rooms are served here");
        m_leaving.Clear();
        if (hasHeard)
            m_net.TriggerUpdate();
        if (hasNews)
            m_lastNews = m_now;
        m_isAtRest = m_now > m_lastNews + UdpPipe.k_timeToRest / 1000.0;
        m_net.UpdateTime = m_isAtRest ? UdpPipe.k_paceAtRest : UdpPipe.k_pace;
    }

    private bool ReadPackets()
    {
        // Those that come meanwhile are for the next time: first the answers leave.
        int count = m_arrived.Count;
        for (int i = 0; i < count && m_arrived.TryDequeue(out Packet packet); i++)
        {
            Receive(packet);
            packet.Reader.Recycle();
        }
        return count > 0;
    }

    /// <summary>Tells everybody that the host goes. A lost farewell is said again for a moment.</summary>
    public void SayGoodbye()
    {
        const int moment = 300;
        byte[] goodbye = Greeting.Goodbye(RoomFailure.HostLeft, "The host has left");
        m_net.DisconnectAll(goodbye, 0, goodbye.Length);
        Thread.Sleep(moment);
    }

    public void Dispose()
    {
        m_net.Stop();
        m_isNeeded.Dispose();
    }

    void I_RelayOutput.Send(int peer, Lane lane, ReadOnlyMemory<byte> message, int receivers)
    {
        if (m_clients.TryGetValue(peer, out Client? client))
            client.Pipe.Send(lane, message, receivers);
    }

    void I_RelayOutput.Drop(int peer, string reason)
    {
        if (m_clients.TryGetValue(peer, out Client? client))
            HangUp(client, reason);
    }

    /// <summary>
    /// Whether a client has to go because what it doesn't read fills memory. Of an origin that has too much of it waiting, whoever has most goes.
    /// </summary>
    private bool IsTooSlow(Client client)
    {
        long memory = client.Pipe.QueuedMemory;
        if (client.Pipe.QueuedBytes > m_limits.MaxQueuedBytes)
            return true;
        // As long as nobody has more than his part, all together keep within the limit.
        if (memory <= m_limits.MaxQueuedMemoryOfOrigin / m_limits.MaxClientsOfOrigin)
            return false;
        Client[] neighbours = [.. m_clients.Values.Where(other => other.Origin == client.Origin)];
        return neighbours.Sum(neighbour => neighbour.Pipe.QueuedMemory) > m_limits.MaxQueuedMemoryOfOrigin
            && neighbours.All(neighbour => neighbour.Pipe.QueuedMemory <= memory);
    }

    private bool HasNoRoom(Client client)
    {
        if (m_host.IsInRoom(client.Pipe.Peer.Id))
            client.LastInRoom = m_now;
        return m_now > client.LastInRoom + m_limits.MaxTimeOutside;
    }

    private bool HasPlaceFor(string origin)
    {
        Client[] neighbours = [.. m_clients.Values.Where(client => client.Origin == origin)];
        return (neighbours.Length < m_limits.MaxClientsOfOrigin || MakePlace(neighbours))
            && (m_clients.Count < m_limits.MaxClients || MakePlace(m_clients.Values));
    }

    /// <summary>Makes place for somebody new, if anybody can go: who plays stays, who has been idle for longest goes.</summary>
    private bool MakePlace(IEnumerable<Client> clients)
    {
        Client? idle = clients.Where(client => !m_host.IsInRoom(client.Pipe.Peer.Id)).MinBy(client => client.LastInRoom);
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

    private void Receive(in Packet packet)
    {
        if (!m_clients.TryGetValue(packet.Sender.Id, out Client? client) || client.Pipe.Peer != packet.Sender)
            return;
        ReadOnlySpan<byte> bytes = packet.Reader.GetRemainingBytesSpan();
        try
        {
            if (!client.Account.TakeBytes(bytes.Length, m_now))
                throw new InvalidDataException("Too much data");
            if (packet.Method != DeliveryMethod.ReliableOrdered || packet.Channel > (byte)Lane.Bulk
                || !client.Brake.TryHold((Lane)packet.Channel, bytes, client.IsSomebodyBehind, m_now))
                client.Pipe.Receive(bytes, packet.Channel, packet.Method);
            CountMemory(client);
        }
        catch (InvalidDataException e)
        {
            HangUp(client, e.Message);
        }
    }

    /// <summary>Hears what a client has said that had to wait for others.</summary>
    private void LetGoOn(Client client)
    {
        try
        {
            foreach (Lane lane in (ReadOnlySpan<Lane>)[Lane.Ordered, Lane.Bulk])
                while (client.Brake.Release(lane, client.IsSomebodyBehind, m_now) is { } packet)
                    client.Pipe.Receive(packet, (byte)lane, DeliveryMethod.ReliableOrdered);
            CountMemory(client);
        }
        catch (InvalidDataException e)
        {
            HangUp(client, e.Message);
        }
    }

    private void CountMemory(Client client)
    {
        if (client.Brake.HeldBytes > Brake.k_mostHeld)
            throw new InvalidDataException("More than the others can hear");
        if (!m_host.Hold(client.Pipe.Peer.Id, client.Pipe.BytesBegun + client.Brake.HeldBytes))
            throw new InvalidDataException("The server is full");
    }

    private bool IsSomebodyBehind(Client speaker, Lane lane)
    {
        foreach (Client other in m_clients.Values)
            if (other != speaker && Brake.IsBehind(other.Pipe, lane) && m_host.AreTogether(speaker.Pipe.Peer.Id, other.Pipe.Peer.Id))
                return true;
        return false;
    }

    private void Receive(Client client, Lane lane, ReadOnlySpan<byte> message)
    {
        Message kind = message.IsEmpty ? default : (Message)message[0];
        if (!client.Account.TakeMessage(message, m_now))
            throw new InvalidDataException("Too many messages");
        if (kind == Message.Join && !m_arrivals.Take(client.Origin, m_now))
            throw new InvalidDataException("Too many come and go");
        m_host.Receive(client.Pipe.Peer.Id, lane, message);
        // A short message can ask for a whole room, again and again.
        if (IsTooSlow(client))
            throw new InvalidDataException(k_tooSlow);
    }

    void INetEventListener.OnConnectionRequest(ConnectionRequest request)
    {
        // Whoever is refused leaves nothing here: the sender may be forged.
        string origin = Origin.Of(request.RemoteEndPoint.Address);
        RoomFailure? failure = Greeting.Check(request.Data.GetRemainingBytesSpan(), out string version, out ReadOnlySpan<byte> token);
        if (failure is { } reason)
            request.RejectForce(Greeting.Goodbye(reason, reason == RoomFailure.VersionDiffers ? "The server speaks another version" : "Not for this server"));
        else if (!m_tokens.IsSound(token, request.RemoteEndPoint, m_now))
            request.RejectForce(Greeting.ComeAgainWith(m_tokens.Make(request.RemoteEndPoint, m_now)));
        else if (!HasPlaceFor(origin))
            request.RejectForce(Greeting.Goodbye(RoomFailure.Refused, "The server is full"));
        else
        {
            // The newcomer may get the number of somebody who has just left.
            ReadPackets();
            NetPeer peer = request.Accept();
            Forget(peer);
            m_clients[peer.Id] = new Client(this, peer, origin) { LastInRoom = m_now };
            m_host.Enter(peer.Id, version, origin);
        }
    }

    [AnyThread]
    void INetEventListener.OnNetworkReceive(NetPeer peer, NetPacketReader reader, byte channel, DeliveryMethod method)
    {
        m_arrived.Enqueue(new Packet(peer, reader, channel, method));
        // States leave together, at times of their own.
        if (method != DeliveryMethod.Unreliable || m_isAtRest)
            m_isNeeded.Set();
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
        internal Client(UdpRelay relay, NetPeer peer, string origin)
        {
            Origin = origin;
            Pipe = new UdpPipe(peer, (lane, message) => relay.Receive(this, lane, message));
            Account = new Account(relay.m_limits);
            IsSomebodyBehind = lane => relay.IsSomebodyBehind(this, lane);
        }

        internal string Origin { get; }
        internal UdpPipe Pipe { get; }
        internal bool IsGone { get; set; }
        internal double LastInRoom { get; set; }
        internal Account Account { get; }
        internal Brake Brake { get; } = new();

        /// <summary>Whether others in its room haven't taken in all that was said.</summary>
        internal Func<Lane, bool> IsSomebodyBehind { get; }
    }
}
