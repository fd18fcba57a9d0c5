using Platform.Rooms.Wire;

namespace Platform.Rooms.Udp;

/// <summary>What a relay takes from one client before it hangs up. An honest client stays far below.</summary>
public sealed record RelayLimits
{
    public int MaxClients { get; init; } = 100;

    /// <summary>A class or a family behind one address gets in, and leaves places to others.</summary>
    public int MaxClientsOfOrigin { get; init; } = 30;

    public double BytesPerSecond { get; init; } = 4 << 20;

    /// <summary>May come at once, after a quiet time.</summary>
    public double BytesAtOnce { get; init; } = 64 << 20;

    public double MessagesPerSecond { get; init; } = 10_000;
    public double MessagesAtOnce { get; init; } = 100_000;

    /// <summary>
    /// Tries of all clients of one origin to join others in their room. Who enters is told everything by everybody there.
    /// </summary>
    public double ArrivalsPerSecond { get; init; } = 1;

    /// <summary>A class may come, lose its line and come back, and once more.</summary>
    public double ArrivalsAtOnce { get; init; } = 90;

    /// <summary>Milliseconds without a sign of life.</summary>
    public int MaxSilence { get; init; } = Protocol.MaxSilence;

    /// <summary>Seconds that a client may stay without a room.</summary>
    public double MaxTimeOutside { get; init; } = 20;

    /// <summary>Bytes that may wait for a client that reads too slowly.</summary>
    public long MaxQueuedBytes { get; init; } = 256 << 20;

    /// <summary>Bytes of memory that may wait for all clients of one origin.</summary>
    public long MaxQueuedMemoryOfOrigin { get; init; } = 256 << 20;
}
