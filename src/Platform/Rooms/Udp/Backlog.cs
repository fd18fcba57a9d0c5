using Platform.Rooms.Wire;

namespace Platform.Rooms.Udp;

/// <summary>
/// Messages that wait for the next frames. Who floods the room loses what is too much, and nobody else loses anything: what is made
/// and said has a sender, and only that is left out.
/// </summary>
/// <param name="mostOfOne">Messages of one sender. Whoever brings the largest scene at once stays below.</param>
/// <param name="bytesOfOne">One message may be longer.</param>
internal sealed class Backlog(int mostOfOne = 100_000, long bytesOfOne = 64 << 20)
{
    /// <summary>Stands for all who send states: they may get lost.</summary>
    private const int k_states = -1;

    /// <summary>All players, their states and the relay itself.</summary>
    private const int k_mostSenders = Protocol.MaxPlayers + 2;

    private readonly Queue<(Lane Lane, byte[] Message)> m_messages = new();
    private readonly Dictionary<int, (int Count, long Bytes)> m_loads = [];
    private long m_bytes;

    internal int Count => m_messages.Count;

    /// <exception cref="InvalidDataException">A relay that keeps order never sends so much.</exception>
    internal void Add(Lane lane, ReadOnlySpan<byte> message)
    {
        if (Count >= k_mostSenders * mostOfOne || m_bytes >= k_mostSenders * bytesOfOne)
            throw new InvalidDataException("Messages without end");
        if (SenderOf(lane, message) is { } sender)
        {
            (int count, long bytes) = m_loads.GetValueOrDefault(sender);
            if (count >= mostOfOne || bytes >= bytesOfOne)
                return;
            m_loads[sender] = (count + 1, bytes + message.Length);
        }
        m_bytes += message.Length;
        m_messages.Enqueue((lane, message.ToArray()));
    }

    internal bool TryTake(out (Lane Lane, byte[] Message) next)
    {
        if (!m_messages.TryDequeue(out next))
            return false;
        m_bytes -= next.Message.Length;
        if (SenderOf(next.Lane, next.Message) is { } sender && m_loads.Remove(sender, out (int Count, long Bytes) load) && load.Count > 1)
            m_loads[sender] = (load.Count - 1, load.Bytes - next.Message.Length);
        return true;
    }

    private static int? SenderOf(Lane lane, ReadOnlySpan<byte> message)
    {
        if (lane == Lane.State)
            return k_states;
        var reader = new WireReader(message);
        return (Message)reader.Byte() switch
        {
            Message.Call => reader.Number(),
            Message.Instantiate => RoomView.MakerOf(reader.Number()),
            _ => null,
        };
    }
}
