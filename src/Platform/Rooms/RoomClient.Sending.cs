using Platform.Rooms.Wire;

namespace Platform.Rooms;

public sealed partial class RoomClient
{
    private readonly WireWriter m_message = new();
    private readonly List<(Lane Lane, byte[] Message)> m_outbox = [];
    private double m_nextTick;

    /// <summary>Messages of about 1 KB that wait to leave.</summary>
    public int QueuedCommands
    {
        get
        {
            int count = m_link?.QueuedPackets ?? 0;
            foreach ((Lane _, byte[] message) in m_outbox)
                count += 1 + message.Length / Protocol.MaxPacket;
            return count;
        }
    }

    /// <summary>What has gone over the connection since it was made.</summary>
    public RoomTraffic Traffic { get; } = new();

    /// <summary>Sends queued calls now instead of with the next of 30 ticks a second.</summary>
    public void SendNow()
    {
        if (m_link is null)
            return;
        foreach ((Lane lane, byte[] message) in m_outbox)
            Send(lane, message);
        m_outbox.Clear();
        m_link.Flush();
    }

    private void SendOnTick()
    {
        double now = m_world.Clock.UnscaledTime;
        if (now < m_nextTick)
            return;
        const double tick = 1.0 / Protocol.TicksPerSecond;
        m_nextTick = Math.Max(m_nextTick + tick, now - tick);
        // States of new objects follow the orders to make them.
        SendNow();
        WriteStates();
        SendNow();
    }

    private void Send(Lane lane, ReadOnlyMemory<byte> message)
    {
        Traffic.CountOut(message.Length);
        m_link!.Send(lane, message);
    }

    private void Queue(WireWriter message, Lane lane = Lane.Ordered)
    {
        if (message.Length > Protocol.LongestFromClient(lane))
            Log.Error($"A message of {message.Length} bytes is too large for the room");
        else
            m_outbox.Add((lane, message.ToArray()));
    }

    private void SendAtOnce(WireWriter message)
    {
        if (m_link is null)
            return;
        Queue(message);
        SendNow();
    }
}
