/*
 * Wraps a network so that tests can look at, or send again, the raw messages of a client. Connect
 * puts an Ear between the relay and the client's listener and a Link between the client and the
 * real link; both write to the lists of the one Tap and then pass the call on. The lists run on
 * over several connections, while Last changes with each.
 */
using Platform.Rooms;
using Platform.Rooms.Wire;

namespace Platform.Tests.Rooms;

/// <summary>Writes down all messages that pass between a client and its relay.</summary>
internal sealed class Tap(I_RoomNetwork network) : I_RoomNetwork
{
    public List<(Lane Lane, byte[] Bytes)> ToRelay { get; } = [];
    public List<(Lane Lane, byte[] Bytes)> ToClient { get; } = [];

    /// <summary>The connection that was made last.</summary>
    public I_RoomLink? Last { get; private set; }

    public I_RoomLink Connect(string address, string version, I_LinkListener listener)
    {
        var ear = new Ear(this, listener);
        return Last = new Link(this, network.Connect(address, version, ear));
    }

    private sealed class Ear(Tap tap, I_LinkListener listener) : I_LinkListener
    {
        public void OnOpened() => listener.OnOpened();
        public void OnClosed(RoomFailure reason, string text) => listener.OnClosed(reason, text);

        public void OnMessage(Lane lane, ReadOnlySpan<byte> message)
        {
            // A span is valid only during the call, so the bytes are copied to be kept.
            tap.ToClient.Add((lane, message.ToArray()));
            listener.OnMessage(lane, message);
        }
    }

    private sealed class Link(Tap tap, I_RoomLink link) : I_RoomLink
    {
        public int QueuedPackets => link.QueuedPackets;
        public int Resends => link.Resends;
        public float Latency => link.Latency;
        public bool HasAllArrived => link.HasAllArrived;
        public void Poll(double now) => link.Poll(now);
        public void Flush() => link.Flush();
        public void Dispose() => link.Dispose();

        public void Send(Lane lane, ReadOnlyMemory<byte> message)
        {
            // Recorded before sending, so a message that gets lost on the way is in the list as
            // well.
            tap.ToRelay.Add((lane, message.ToArray()));
            link.Send(lane, message);
        }
    }
}
