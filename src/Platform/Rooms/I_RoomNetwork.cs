using Platform.Rooms.Wire;

namespace Platform.Rooms;

/// <summary>A way to reach relays.</summary>
public interface I_RoomNetwork
{
    /// <summary>Returns at once. Whether it worked is told to the listener while the link is polled.</summary>
    I_RoomLink Connect(string address, string version, I_LinkListener listener);
}

/// <summary>A client's connection to its relay. Once disposed it tells nothing more.</summary>
public interface I_RoomLink : IDisposable
{
    int QueuedPackets { get; }

    int Resends { get; }

    /// <summary>About how many seconds a message takes from one client to another.</summary>
    float Latency { get; }

    /// <summary>The relay has all that was sent, states aside.</summary>
    bool HasAllArrived { get; }

    /// <summary>A state packet is copied before this returns; any other message is kept as it is and never changes.</summary>
    void Send(Lane lane, ReadOnlyMemory<byte> message);

    /// <summary>Lets go what was sent: small messages share packets.</summary>
    void Flush();

    /// <summary>Hands over what has come since the last time.</summary>
    /// <param name="now">The client's time in seconds.</param>
    void Poll(double now);
}

public interface I_LinkListener
{
    void OnOpened();
    void OnMessage(Lane lane, ReadOnlySpan<byte> message);
    void OnClosed(RoomFailure reason, string text);
}
