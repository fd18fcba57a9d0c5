using LiteNetLib;
using Platform.Rooms.Wire;

namespace Platform.Rooms.Udp;

/// <summary>One end of a connection: the lanes of the room over the channels of the library.</summary>
internal sealed class UdpPipe
{
    /// <summary>Packets handed to the library at a time. What waits behind them stays whole and shared.</summary>
    private const int k_window = 128;

    /// <summary>Milliseconds between the library's looks at what is to be sent, and sent again: usually, and while nobody has news.</summary>
    internal const int k_pace = 5, k_paceAtRest = 250;

    /// <summary>Milliseconds without news after which a connection is at rest.</summary>
    internal const int k_timeToRest = 1000;

    private static readonly Lane[] s_streams = [Lane.Ordered, Lane.Bulk];

    private readonly OutgoingStream[] m_outgoing = [new(), new()];
    private readonly IncomingStream[] m_incoming = [new(Protocol.MaxMessage), new(Protocol.MaxBulkMessage)];
    private readonly byte[] m_packet = new byte[Protocol.MaxPacket];
    private readonly Action<Lane, ReadOnlySpan<byte>> m_handle;
    private readonly MessageHandler[] m_handleStream;
    private readonly Func<ReadOnlyMemory<byte>, bool>[] m_mayLeave;
    private readonly Account? m_account;
    private int m_unconfirmed;

    /// <param name="account">Of a client that waits when it has said as much as its relay takes.</param>
    internal UdpPipe(NetPeer peer, Action<Lane, ReadOnlySpan<byte>> handle, Account? account = null)
    {
        Peer = peer;
        m_handle = handle;
        m_account = account;
        m_mayLeave = Array.ConvertAll<Lane, Func<ReadOnlyMemory<byte>, bool>>(s_streams, lane => message => MayLeave(lane, message.Span));
        m_handleStream = Array.ConvertAll<Lane, MessageHandler>(s_streams, lane => message => handle(lane, message));
    }

    internal NetPeer Peer { get; }
    internal long QueuedBytes => m_outgoing[0].QueuedBytes + m_outgoing[1].QueuedBytes;

    internal long QueuedBytesOf(Lane lane) => m_outgoing[(int)lane].QueuedBytes;

    internal long QueuedMemory => m_outgoing[0].Memory + m_outgoing[1].Memory;

    /// <summary>Bytes of messages that are still coming.</summary>
    internal int BytesBegun => m_incoming[0].Memory + m_incoming[1].Memory;

    internal int QueuedPackets =>
        (int)(QueuedBytes / Protocol.MaxPacket) + Waiting(Lane.Ordered) + Waiting(Lane.Bulk);

    /// <summary>Packets that haven't arrived yet, for a listener that calls <see cref="Confirm"/>.</summary>
    internal int UnconfirmedPackets => (int)(QueuedBytes / Protocol.MaxPacket) + Volatile.Read(ref m_unconfirmed);

    internal bool HasAllArrived => QueuedBytes == 0 && Volatile.Read(ref m_unconfirmed) == 0;

    // The library has one log for the whole process, and strangers could fill it with broken packets.
    static UdpPipe() => NetDebug.Logger = new Silence();

    /// <summary>Makes the library's part of a connection, with the settings that both ends share.</summary>
    internal static NetManager MakeManager(INetEventListener listener, int maxSilence = Protocol.MaxSilence) => new(listener)
    {
        AutoRecycle = true,
        ChannelsCount = (byte)s_streams.Length,
        // Messages are taken apart here, where their size has limits.
        MaxFragmentsCount = 1,
        EnableStatistics = true,
        UnsyncedDeliveryEvent = true,
        UpdateTime = k_pace,
        ReceivePollingTime = k_paceAtRest * 1000,
        // Nobody there: known after about six seconds.
        ReconnectDelay = 400,
        MaxConnectAttempts = 15,
        DisconnectTimeout = maxSilence,
    };

    internal void Send(Lane lane, ReadOnlyMemory<byte> message, int receivers = 1)
    {
        if (lane != Lane.State)
        {
            m_outgoing[(int)lane].Add(message, receivers);
            return;
        }
        // States may get lost.
        if (!MayLeave(lane, message.Span))
            return;
        m_account?.TakeBytes(message.Length, Now);
        Peer.Send(message.Span, 0, DeliveryMethod.Unreliable);
    }

    /// <summary>Packs what waits and hands it to the library, as far as it takes it.</summary>
    internal void Pump()
    {
        foreach (Lane lane in s_streams)
            Pump(lane);
    }

    /// <exception cref="InvalidDataException">The other end doesn't speak this protocol.</exception>
    internal void Receive(ReadOnlySpan<byte> packet, byte channel, DeliveryMethod method)
    {
        if (method == DeliveryMethod.Unreliable)
            m_handle(Lane.State, packet);
        else if (method == DeliveryMethod.ReliableOrdered && channel < m_incoming.Length)
            m_incoming[channel].Add(packet, m_handleStream[channel]);
        else
            throw new InvalidDataException($"A packet came {method}");
    }

    private void Pump(Lane lane)
    {
        OutgoingStream stream = m_outgoing[(int)lane];
        for (int free = k_window - Waiting(lane); free > 0 && HasRoom(lane); free--)
        {
            int length = stream.Fill(m_packet, m_mayLeave[(int)lane]);
            if (length == 0)
                break;
            m_account?.TakeBytes(length, Now);
            Interlocked.Increment(ref m_unconfirmed);
            Peer.SendWithDeliveryEvent(m_packet.AsSpan(0, length), (byte)lane, DeliveryMethod.ReliableOrdered, this);
        }
    }

    private static double Now => Environment.TickCount64 / 1000.0;

    private bool HasRoom(Lane lane) => m_account?.HasRoom(lane, Now) != false;

    private bool MayLeave(Lane lane, ReadOnlySpan<byte> message)
    {
        if (!HasRoom(lane))
            return false;
        m_account?.TakeMessage(message, Now);
        return true;
    }

    /// <summary>Notes that one more packet has arrived at the other end.</summary>
    [AnyThread]
    internal void Confirm() => Interlocked.Decrement(ref m_unconfirmed);

    private int Waiting(Lane lane) => Peer.GetPacketsCountInReliableQueue((byte)lane, true);

    private sealed class Silence : INetLogger
    {
        public void WriteNet(NetLogLevel level, string text, params object[] arguments) { }
    }
}
