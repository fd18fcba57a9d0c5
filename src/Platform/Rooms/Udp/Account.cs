using Platform.Rooms.Wire;

namespace Platform.Rooms.Udp;

/// <summary>
/// What one client has said lately, beside what a relay takes from it. Both ends keep it: the client waits in time, and the relay
/// hangs up on whoever doesn't.
/// </summary>
internal sealed class Account(RelayLimits limits)
{
    /// <summary>How many messages a change of the master or of a name counts as: all programs do much then.</summary>
    private const int k_costOfNews = 500;

    /// <summary>
    /// Parts of what may come at once, by lane, after which a client waits: large data leaves some to small messages, and these
    /// to states. The rest is for what is on its way.
    /// </summary>
    private static readonly double[] s_parts = [0.5, 0.4, 0.6];

    private readonly Allowance m_bytes = new(limits.BytesPerSecond, limits.BytesAtOnce);
    private readonly Allowance m_messages = new(limits.MessagesPerSecond, limits.MessagesAtOnce);

    /// <summary>Counts bytes that are to be sent. False when they are too much for the relay.</summary>
    internal bool TakeBytes(int count, double now) => m_bytes.Take(count, now);

    internal bool TakeMessage(ReadOnlySpan<byte> message, double now) =>
        m_messages.Take(!message.IsEmpty && (Message)message[0] is Message.Master or Message.Nickname ? k_costOfNews : 1, now);

    /// <summary>Whether an honest client sends more now.</summary>
    internal bool HasRoom(Lane lane, double now)
    {
        double part = s_parts[(int)lane];
        return m_bytes.TakenAt(now) < part * limits.BytesAtOnce && m_messages.TakenAt(now) < part * limits.MessagesAtOnce;
    }
}
