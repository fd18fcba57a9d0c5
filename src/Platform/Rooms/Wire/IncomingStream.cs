/*
 * Turns the packets of an ordered stream back into messages, each led by its length in four bytes.
 * Add hands a message that lies whole within one packet straight to the handler, without a copy,
 * while Collect gathers one that spans several. The fields keep its progress between calls, so
 * each stream needs its own instance and its packets in the order in which they were filled.
 */
using System.Buffers.Binary;

namespace Platform.Rooms.Wire;

internal delegate void MessageHandler(ReadOnlySpan<byte> message);

/// <summary>Puts together again what an <see cref="OutgoingStream"/> took apart.</summary>
internal sealed class IncomingStream(int maxMessage)
{
    private byte[] m_begun = [];
    private int m_filled;
    private int m_length;

    /// <summary>Bytes taken by a message that is still coming.</summary>
    internal int Memory => m_begun.Length;

    /// <exception cref="InvalidDataException">The packet is not from such a stream.</exception>
    internal void Add(ReadOnlySpan<byte> packet, MessageHandler handle)
    {
        while (!packet.IsEmpty)
        {
            if (m_length == 0)
            {
                m_length = ReadLength(ref packet);
                if (m_length <= packet.Length)
                {
                    int length = m_length;
                    m_length = 0;
                    handle(packet[..length]);
                    packet = packet[length..];
                    continue;
                }
            }
            Collect(ref packet);
            if (m_filled < m_length)
                continue;
            // The buffer is let go before the handler runs, so Memory is already 0 while the
            // message is handled.
            byte[] whole = m_begun;
            int size = m_filled;
            (m_begun, m_filled, m_length) = ([], 0, 0);
            handle(whole.AsSpan(0, size));
        }
    }

    private int ReadLength(ref ReadOnlySpan<byte> packet)
    {
        // A header with nothing behind it is refused too: Fill starts a message only where at
        // least one byte of it fits.
        if (packet.Length <= OutgoingStream.k_header)
            throw new InvalidDataException("A packet is cut off");
        int length = BinaryPrimitives.ReadInt32LittleEndian(packet);
        packet = packet[OutgoingStream.k_header..];
        return length > 0 && length <= maxMessage ? length : throw new InvalidDataException($"A message of {length} bytes");
    }

    private void Collect(ref ReadOnlySpan<byte> packet)
    {
        // With packets of 1000 bytes, a message of 2500 comes as 996, 1000 and 504, and the buffer
        // grows to 996, 1996 and 2500.
        int part = Math.Min(m_length - m_filled, packet.Length);
        // Memory grows with what has come, not with what was promised.
        if (m_filled + part > m_begun.Length)
            Array.Resize(ref m_begun, Math.Min(m_length, Math.Max(m_filled + part, m_begun.Length * 2)));
        packet[..part].CopyTo(m_begun.AsSpan(m_filled));
        m_filled += part;
        packet = packet[part..];
    }
}
