using Platform.Rooms.Relay;
using Platform.Rooms.Udp;
using Platform.Rooms.Wire;

namespace Platform.Rooms;

/// <summary>
/// A relay inside the program, as bad as the network it plays. Nothing runs on its own: messages move when the worlds at
/// its ends are stepped.
/// </summary>
public sealed class MemoryRelay : I_RoomNetwork, I_RelayOutput
{
    private const double k_lateness = 0.05;

    private readonly Dictionary<int, Link> m_links = [];
    private readonly HashSet<I_LinkListener> m_deadLines = [];
    private readonly RoomHost m_host;
    private readonly Random m_random = new(1);
    private int m_lastPeer;

    public MemoryRelay() => m_host = new RoomHost(this);

    /// <summary>Seconds that every message takes.</summary>
    public double Delay { get; set; }

    /// <summary>Seconds more for what goes on the lane of large data.</summary>
    public double BulkDelay { get; set; }

    /// <summary>Share of the state packets that get lost, 0 to 1.</summary>
    public double Loss { get; set; }

    /// <summary>Share of the state packets that arrive behind later ones.</summary>
    public double Reordering { get; set; }

    /// <summary>It hangs up on whoever says more, as relays for other machines do. Here nobody waits in time, so who stays has little to say.</summary>
    public RelayLimits? Limits { get; set; }

    /// <summary>The relay is down: nobody can connect to it.</summary>
    public bool IsDown { get; private set; }

    public I_RoomLink Connect(string address, string version, I_LinkListener listener)
    {
        var link = new Link(this, ++m_lastPeer, listener);
        if (IsDown || m_deadLines.Contains(listener))
        {
            link.Close(RoomFailure.ServerUnreachable, "Nobody answers");
            return link;
        }
        m_links.Add(link.Peer, link);
        m_host.Enter(link.Peer, version);
        return link;
    }

    /// <summary>Breaks the connection of one client, as a pulled plug does.</summary>
    public void Cut(RoomClient client)
    {
        if (m_links.Values.FirstOrDefault(link => link.Listener == client) is { } link)
            End(link, RoomFailure.ConnectionLost, "The connection broke");
    }

    /// <summary>
    /// Lets nothing through any more, which both ends notice late. What they said meanwhile arrives if the line lives
    /// again before.
    /// </summary>
    public void Deaden(RoomClient client) => m_deadLines.Add(client);

    public void Revive(RoomClient client) => m_deadLines.Remove(client);

    /// <summary>The relay is gone, for those on it and all who come.</summary>
    public void ShutDown(RoomFailure reason = RoomFailure.ConnectionLost)
    {
        IsDown = true;
        foreach (Link link in m_links.Values.ToArray())
            End(link, reason, "The server is gone");
    }

    void I_RelayOutput.Send(int peer, Lane lane, ReadOnlyMemory<byte> message, int receivers)
    {
        if (m_links.TryGetValue(peer, out Link? link) && !IsLost(lane))
            link.Take(lane, lane == Lane.State ? message.ToArray() : message, Delay + Lateness(lane));
    }

    void I_RelayOutput.Drop(int peer, string reason)
    {
        if (m_links.Remove(peer, out Link? link))
            link.Close(RoomFailure.Refused, reason);
    }

    private bool IsLost(Lane lane) => lane == Lane.State && m_random.NextDouble() < Loss;

    private double Lateness(Lane lane) => lane switch
    {
        Lane.Bulk => BulkDelay,
        Lane.State when m_random.NextDouble() < Reordering => k_lateness,
        _ => 0,
    };

    private void End(Link link, RoomFailure reason, string text)
    {
        if (!m_links.Remove(link.Peer))
            return;
        m_host.Leave(link.Peer);
        link.Close(reason, text);
    }

    private void Receive(Link from, Lane lane, ReadOnlyMemory<byte> message)
    {
        if (!m_links.ContainsKey(from.Peer) || IsLost(lane))
            return;
        if (!from.MaySay(message.Span))
        {
            End(from, RoomFailure.Refused, "Too much");
            return;
        }
        m_host.Receive(from.Peer, lane, message.Span);
        m_host.SendStates();
    }

    private sealed class Link(MemoryRelay relay, int peer, I_LinkListener listener) : I_RoomLink
    {
        private readonly PriorityQueue<(Lane Lane, ReadOnlyMemory<byte> Message), (double Due, long Serial)> m_inbox = new();
        private (RoomFailure Reason, string Text)? m_end;
        private double m_now;
        private readonly double[] m_lastDue = new double[3];
        private long m_serial;
        private bool m_isOpen;
        private bool m_isDisposed;
        private readonly List<(Lane Lane, ReadOnlyMemory<byte> Message)> m_held = [];
        private double m_lastHeard;

        private readonly Account? m_account = relay.Limits is { } limits ? new Account(limits) : null;

        internal int Peer { get; } = peer;
        internal I_LinkListener Listener { get; } = listener;
        public int QueuedPackets => 0;
        public float Latency => (float)relay.Delay;
        public int Resends => 0;
        public bool HasAllArrived => m_held.Count == 0;

        private bool IsDead => relay.m_deadLines.Contains(Listener);

        public void Send(Lane lane, ReadOnlyMemory<byte> message)
        {
            if (!IsDead)
                relay.Receive(this, lane, message);
            else if (lane != Lane.State)
                m_held.Add((lane, message));
        }

        public void Flush() { }

        public void Poll(double now)
        {
            m_now = now;
            if (m_end is null && IsDead)
            {
                if ((now - m_lastHeard) * 1000 <= Protocol.MaxSilence)
                    return;
                // What waits on a dead line never arrives.
                m_inbox.Clear();
                relay.End(this, RoomFailure.ConnectionLost, "The server answers no more");
                return;
            }
            if (m_end is null)
                SendHeld(now);
            if (!m_isOpen && m_end is null)
            {
                m_isOpen = true;
                Listener.OnOpened();
            }
            while (!m_isDisposed && m_inbox.TryPeek(out (Lane Lane, ReadOnlyMemory<byte> Message) next, out (double Due, long) at) && at.Due <= now)
            {
                m_inbox.Dequeue();
                Listener.OnMessage(next.Lane, next.Message.Span);
            }
            if (!m_isDisposed && m_end is var (reason, text))
            {
                m_isDisposed = true;
                Listener.OnClosed(reason, text);
            }
        }

        internal bool MaySay(ReadOnlySpan<byte> message) => m_account is null || m_account.TakeMessage(message, m_now) && m_account.TakeBytes(message.Length, m_now);

        private void SendHeld(double now)
        {
            m_lastHeard = now;
            foreach ((Lane lane, ReadOnlyMemory<byte> message) in m_held)
                relay.Receive(this, lane, message);
            m_held.Clear();
        }

        public void Dispose()
        {
            m_isDisposed = true;
            relay.End(this, RoomFailure.None, "");
        }

        internal void Take(Lane lane, ReadOnlyMemory<byte> message, double delay)
        {
            double due = m_now + delay;
            if (lane != Lane.State)
                due = m_lastDue[(int)lane] = Math.Max(due, m_lastDue[(int)lane]);
            m_inbox.Enqueue((lane, message), (due, m_serial++));
        }

        internal void Close(RoomFailure reason, string text) => m_end ??= (reason, text);
    }
}
