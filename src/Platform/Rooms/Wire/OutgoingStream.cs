using System.Buffers.Binary;

namespace Platform.Rooms.Wire;

/// <summary>
/// Messages on their way into packets: small ones share a packet, large ones take many. The messages themselves are
/// never copied as a whole, so that a large one to many peers exists once.
/// </summary>
internal sealed class OutgoingStream
{
    internal const int k_header = 4;

    private readonly Queue<(ReadOnlyMemory<byte> Bytes, int Memory)> m_messages = new();
    private int m_sent;

    internal long QueuedBytes { get; private set; }

    /// <summary>Bytes that the queue takes. Of a message to many it has a part.</summary>
    internal long Memory { get; private set; }

    internal void Add(ReadOnlyMemory<byte> message, int receivers)
    {
        int memory = message.Length / receivers;
        m_messages.Enqueue((message, memory));
        QueuedBytes += message.Length + k_header;
        Memory += memory;
    }

    /// <summary>Fills the next packet and returns its length, 0 when nothing waits or may leave.</summary>
    /// <param name="mayLeave">Asked once before each message.</param>
    internal int Fill(Span<byte> packet, Func<ReadOnlyMemory<byte>, bool> mayLeave)
    {
        int length = 0;
        while (m_messages.TryPeek(out (ReadOnlyMemory<byte> Bytes, int Memory) next))
        {
            ReadOnlyMemory<byte> message = next.Bytes;
            if (m_sent == 0)
            {
                if (packet.Length - length <= k_header || !mayLeave(message))
                    break;
                BinaryPrimitives.WriteInt32LittleEndian(packet[length..], message.Length);
                length += k_header;
            }
            int part = Math.Min(message.Length - m_sent, packet.Length - length);
            message.Span.Slice(m_sent, part).CopyTo(packet[length..]);
            length += part;
            m_sent += part;
            if (m_sent < message.Length)
                break;
            m_sent = 0;
            m_messages.Dequeue();
            Memory -= next.Memory;
        }
        QueuedBytes -= length;
        return length;
    }
}
