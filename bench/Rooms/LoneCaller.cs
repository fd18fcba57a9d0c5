/*
 * Plays a client whose calls to all return to itself, so that answers can be counted against
 * calls. The constructor connects, OnOpened asks for the room, and the Joined message sets
 * IsReady; after that Call may be used. The interface lets MessageFigures drive this client and
 * Echo with the same code.
 */
using Platform.Rooms;
using Platform.Rooms.Udp;
using Platform.Rooms.Wire;

namespace Bench.Rooms;

/// <summary>Sends small messages and counts what comes back.</summary>
internal interface I_Caller : IDisposable
{
    bool IsReady { get; }
    long Answers { get; }
    void Call(int times);
    void Poll();
}

/// <summary>A player alone in a room, whose calls go to all: each comes back from the relay.</summary>
internal sealed class LoneCaller : I_LinkListener, I_Caller
{
    private readonly I_RoomLink m_link;
    private readonly byte[] m_message;
    private readonly string m_room;

    internal LoneCaller(int port, string room, byte[] contents)
    {
        m_room = room;
        // Encoded once, so Call sends the same bytes each time and the measured loop pays nothing
        // for writing them.
        m_message = new WireWriter().Begin(Message.Call).Number(1).Byte((byte)CallTarget.All).Bytes(contents).ToArray();
        m_link = new UdpNetwork(limits: MessageFigures.Limits).Connect($"127.0.0.1:{port}", "bench", this);
    }

    public bool IsReady { get; private set; }
    public long Answers { get; private set; }

    public void Call(int times)
    {
        for (int i = 0; i < times; i++)
            m_link.Send(Lane.Ordered, m_message);
        m_link.Flush();
    }

    public void Poll() => m_link.Poll(0);

    public void Dispose() => m_link.Dispose();

    void I_LinkListener.OnOpened() => m_link.Send(Lane.Ordered, new WireWriter().Begin(Message.Create).Text(m_room).Number(1).ToArray());

    void I_LinkListener.OnMessage(Lane lane, ReadOnlySpan<byte> message)
    {
        // The first byte tells the kind of message; kinds other than these two are ignored.
        if (message[0] == (byte)Message.Call)
            Answers++;
        else if (message[0] == (byte)Message.Joined)
            IsReady = true;
    }

    void I_LinkListener.OnClosed(RoomFailure reason, string text) => throw new InvalidOperationException($"{reason}: {text}");
}
