using Platform.Rooms.Wire;

namespace Platform.Rooms.Udp;

/// <summary>
/// Holds back what one client says, as long as somebody in the room hasn't taken in all of it. Who floods the room would keep everything else from
/// those who have a slow line, until they were put out.
/// </summary>
internal sealed class Brake
{
    /// <summary>Most bytes that may wait here before their sender has to go.</summary>
    internal const int k_mostHeld = 64 << 20;

    /// <summary>By lane: bytes after which a client has said much, how many of them count no more after a second, and how many may wait for a slow line.</summary>
    private static readonly (int Much, int PerSecond, int Waiting)[] s_limits = [(8 << 20, 256 << 10, 2 << 20), (64 << 20, 1 << 20, 64 << 20)];

    private readonly Allowance[] m_said = Array.ConvertAll(s_limits, static limit => new Allowance(limit.PerSecond, limit.Much));
    private readonly Queue<byte[]>[] m_held = [new(), new()];

    internal int HeldBytes { get; private set; }

    /// <summary>Whether so much waits for a client that who floods the room has to wait, too.</summary>
    internal static bool IsBehind(UdpPipe pipe, Lane lane) => pipe.QueuedBytesOf(lane) > s_limits[(int)lane].Waiting;

    /// <summary>Takes in a packet if it has to wait. False when it counts now.</summary>
    /// <param name="isSomebodyBehind">Asked only of who has said much.</param>
    internal bool TryHold(Lane lane, ReadOnlySpan<byte> packet, Func<Lane, bool> isSomebodyBehind, double now)
    {
        if (m_held[(int)lane].Count == 0 && MaySay(lane, packet.Length, isSomebodyBehind, now))
            return false;
        m_held[(int)lane].Enqueue(packet.ToArray());
        HeldBytes += packet.Length;
        return true;
    }

    /// <summary>Gives back the next packet that needn't wait any more.</summary>
    internal byte[]? Release(Lane lane, Func<Lane, bool> isSomebodyBehind, double now)
    {
        if (!m_held[(int)lane].TryPeek(out byte[]? packet) || !MaySay(lane, packet.Length, isSomebodyBehind, now))
            return null;
        HeldBytes -= packet.Length;
        return m_held[(int)lane].Dequeue();
    }

    private bool MaySay(Lane lane, int length, Func<Lane, bool> isSomebodyBehind, double now)
    {
        Allowance said = m_said[(int)lane];
        // What goes beyond doesn't count: nobody has to wait for what he said while all could hear it.
        return said.TakenAt(now) + length <= s_limits[(int)lane].Much ? said.Take(length, now) : !isSomebodyBehind(lane);
    }
}
