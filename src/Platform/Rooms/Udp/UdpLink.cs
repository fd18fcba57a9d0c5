/*
 * Carries a client's messages to and from a relay, driven by Poll on the caller's side and by the
 * library's callbacks. Once the address lookup is done, Poll greets the relay without a token; a
 * refusal that brings a token leads to a second greeting with it. Acceptance creates the pipe,
 * through which messages then go out and come in. What arrives goes straight to the listener while
 * the turn has time, and otherwise waits in the backlog for the next Poll. After Dispose the
 * listener hears nothing more.
 */
using System.Net;
using System.Net.Sockets;
using LiteNetLib;
using LiteNetLib.Utils;
using Platform.Rooms.Wire;

namespace Platform.Rooms.Udp;

/// <summary>A client's connection. The library keeps it alive on threads of its own, however long a frame takes.</summary>
internal sealed class UdpLink : I_RoomLink, INetEventListener
{
    /// <summary>Milliseconds that a leaving client goes on sending: in all, and without anything arriving.</summary>
    private const int k_longestRest = 5000, k_longestHalt = 2000;

    /// <summary>Milliseconds of a frame for what has come. Who floods the room holds up its news, but nobody's picture.</summary>
    private const int k_longestTurn = 30;

    private readonly I_LinkListener m_listener;
    private readonly NetManager m_net;
    private readonly string m_version;
    private readonly RelayLimits m_limits;
    private Task<IPEndPoint>? m_lookup;
    private IPEndPoint? m_relay;
    /// <summary>
    /// Set when a token is used, so a relay that answers with tokens again and again can't keep the
    /// client greeting it.
    /// </summary>
    private bool m_hasToken;
    /// <summary>
    /// Null until the relay accepts, and Send drops messages until then. It stays after a
    /// disconnect, which tells a lost connection from one that never came about.
    /// </summary>
    private UdpPipe? m_pipe;
    private bool m_isDisposed;

    private readonly Backlog m_waiting = new();

    private long m_endOfTurn;
    private long m_lastNews = Environment.TickCount64;

    internal UdpLink(Task<IPEndPoint> lookup, string version, I_LinkListener listener, RelayLimits limits)
    {
        m_listener = listener;
        m_version = version;
        m_limits = limits;
        m_net = UdpPipe.MakeManager(this);
        m_net.Start();
        m_lookup = lookup;
    }

    public int QueuedPackets => m_pipe?.QueuedPackets ?? 0;

    /// <summary>About how many seconds a message takes to others, who are taken to be as far from the relay as this client.</summary>
    public float Latency { get; private set; }

    public bool HasAllArrived => m_pipe is not { HasAllArrived: false };

    public int Resends => (int)m_net.Statistics.PacketLoss;

    public void Send(Lane lane, ReadOnlyMemory<byte> message)
    {
        NoteNews();
        m_pipe?.Send(lane, message);
    }

    public void Flush()
    {
        if (m_pipe is null || IsQuiet)
            return;
        m_pipe.Pump();
        m_net.TriggerUpdate();
    }

    public void Poll(double now)
    {
        if (!m_isDisposed && m_lookup is { IsCompleted: true })
            Call(m_lookup);
        m_endOfTurn = Environment.TickCount64 + k_longestTurn;
        // What waited goes first, or newer messages would overtake it. The listener may dispose
        // the link in any call, so that is checked again before each step.
        while (!m_isDisposed && HasTime && m_waiting.TryTake(out (Lane Lane, byte[] Message) next))
            m_listener.OnMessage(next.Lane, next.Message);
        if (!m_isDisposed)
            m_net.PollEvents();
        if (!m_isDisposed)
            m_pipe?.Pump();
        m_net.UpdateTime = IsQuiet ? UdpPipe.k_paceAtRest : UdpPipe.k_pace;
    }

    public void Dispose()
    {
        if (m_isDisposed)
            return;
        m_isDisposed = true;
        // Has to come before DisconnectAll, as it can only send while the peer is connected. It
        // blocks the caller, for about five seconds at most.
        SendRest();
        m_net.DisconnectAll();
        _ = StopSoon();
    }

    /// <summary>Sends what waits before the connection ends, also when the program ends with it: others wait for bytes that were announced.</summary>
    private void SendRest()
    {
        // Each drop in unconfirmed packets moves the halt, but not the end. With progress last at
        // 1200 ms it stops at 3200; progress at 3100 would move the halt to 5100, so the end at
        // 5000 decides. Confirmations come on the library's thread, so the count falls without
        // PollEvents.
        long end = Environment.TickCount64 + k_longestRest, halt = Environment.TickCount64 + k_longestHalt;
        int left = int.MaxValue;
        while (m_pipe is { UnconfirmedPackets: > 0, Peer.ConnectionState: ConnectionState.Connected } pipe && Environment.TickCount64 < Math.Min(end, halt))
        {
            if (pipe.UnconfirmedPackets < left)
                (left, halt) = (pipe.UnconfirmedPackets, Environment.TickCount64 + k_longestHalt);
            pipe.Pump();
            Thread.Sleep(1);
        }
    }

    /// <summary>Ends the connection after a moment, in which a lost farewell is said again, or the others would see a ghost until the relay gives up.</summary>
    private async Task StopSoon()
    {
        await Task.Delay(500).ConfigureAwait(false);
        m_net.Stop();
    }

    private void Call(Task<IPEndPoint> lookup)
    {
        m_lookup = null;
        // The constructor ignores whether the start succeeded; a failure is reported here, from
        // Poll, like other failures.
        if (!m_net.IsRunning)
            Close(RoomFailure.ServerUnreachable, "There is no network");
        else if (lookup.IsCompletedSuccessfully)
            m_net.Connect(m_relay = lookup.Result, Greeting.Hello(m_version, []));
        else
            Close(RoomFailure.ServerUnreachable, lookup.Exception?.InnerException?.Message ?? "No such address");
    }

    private void Close(RoomFailure reason, string text)
    {
        if (!m_isDisposed)
            m_listener.OnClosed(reason, text);
    }

    /// <summary>Whether neither end has had anything to say for a while.</summary>
    private bool IsQuiet => m_pipe is { HasAllArrived: true } && Environment.TickCount64 > m_lastNews + UdpPipe.k_timeToRest;

    private void NoteNews()
    {
        m_lastNews = Environment.TickCount64;
        if (m_net.UpdateTime == UdpPipe.k_pace)
            return;
        // At rest the library looks only every 250 ms, so it is woken at once, or the first
        // message after a pause could wait that long.
        m_net.UpdateTime = UdpPipe.k_pace;
        m_net.TriggerUpdate();
    }

    private bool HasTime => Environment.TickCount64 < m_endOfTurn;

    private void Deliver(Lane lane, ReadOnlySpan<byte> message)
    {
        if (m_isDisposed)
            return;
        // In a turn that ends at tick 10030, a message at 10031 goes to the backlog, and so do
        // those behind it, because the backlog is no longer empty. The span is copied there.
        if (m_waiting.Count == 0 && HasTime)
            m_listener.OnMessage(lane, message);
        else
            m_waiting.Add(lane, message);
    }

    void INetEventListener.OnPeerConnected(NetPeer peer)
    {
        if (m_isDisposed)
            return;
        m_pipe = new UdpPipe(peer, Deliver, new Account(m_limits));
        m_listener.OnOpened();
    }

    void INetEventListener.OnPeerDisconnected(NetPeer peer, DisconnectInfo info)
    {
        ReadOnlySpan<byte> words = info.AdditionalData is { IsNull: false } data ? data.GetRemainingBytesSpan() : default;
        // Tokens are looked for first, since a goodbye would take their leading byte for its
        // reason.
        if (!m_hasToken && !m_isDisposed && Greeting.TryReadToken(words, out byte[] token))
        {
            m_hasToken = true;
            m_net.Connect(m_relay!, Greeting.Hello(m_version, token));
        }
        else if (Greeting.ReadGoodbye(words) is var (reason, text))
            Close(reason, text);
        else if (m_pipe is null)
            Close(RoomFailure.ServerUnreachable, "Nobody answers");
        else
            Close(RoomFailure.ConnectionLost, info.Reason == DisconnectReason.Timeout ? "The server answers no more" : "The server has closed");
    }

    void INetEventListener.OnMessageDelivered(NetPeer peer, object userData) => (userData as UdpPipe)?.Confirm();

    void INetEventListener.OnNetworkReceive(NetPeer peer, NetPacketReader reader, byte channel, DeliveryMethod method)
    {
        NoteNews();
        // Also catches a backlog that has grown past its bounds, as Deliver runs inside Receive.
        try
        {
            m_pipe?.Receive(reader.GetRemainingBytesSpan(), channel, method);
        }
        catch (InvalidDataException e)
        {
            Close(RoomFailure.ConnectionLost, $"The server makes no sense: {e.Message}");
        }
    }

    void INetEventListener.OnConnectionRequest(ConnectionRequest request) => request.RejectForce();
    void INetEventListener.OnNetworkError(IPEndPoint endPoint, SocketError error) { }
    void INetEventListener.OnNetworkReceiveUnconnected(IPEndPoint from, NetPacketReader reader, UnconnectedMessageType type) { }
    /// <summary>
    /// The library gives half a round trip in milliseconds: 40 becomes 0.08 seconds, there and on
    /// to the others.
    /// </summary>
    void INetEventListener.OnNetworkLatencyUpdate(NetPeer peer, int latency) => Latency = 2 * latency / 1000f;
    void INetEventListener.OnNtpResponse(NtpPacket packet) { }
    void INetEventListener.OnPeerAddressChanged(NetPeer peer, IPEndPoint before) { }
}
