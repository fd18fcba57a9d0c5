/*
 * Builds one message at a time in an array that grows as needed. Begin starts it with its kind,
 * the writing methods append and return the writer for chaining, and Written shows the result.
 * Written and WrittenMemory are views of the array itself, so the next Begin may overwrite what
 * they show; ToArray gives a copy that lasts. Through IBufferWriter others can write too: they
 * take a span or memory, fill it and report the count with Advance.
 */
using System.Buffers;
using System.Buffers.Binary;
using System.Text;

namespace Platform.Rooms.Wire;

/// <summary>A growing message. Cleared and used again, it allocates nothing.</summary>
internal sealed class WireWriter : IBufferWriter<byte>
{
    private const int k_keptSize = 1 << 20;

    private byte[] m_bytes = new byte[256];

    public int Length { get; private set; }
    public ReadOnlySpan<byte> Written => m_bytes.AsSpan(0, Length);
    public ReadOnlyMemory<byte> WrittenMemory => m_bytes.AsMemory(0, Length);

    public WireWriter Begin(Message message)
    {
        // One huge message must not hold its memory for good.
        if (m_bytes.Length > k_keptSize)
            m_bytes = new byte[256];
        Length = 0;
        return Byte((byte)message);
    }

    public void Clear() => Length = 0;

    /// <summary>
    /// Takes back whatever was written behind this length; the bytes stay in the array until they
    /// are overwritten.
    /// </summary>
    public void CutTo(int length) => Length = length;

    public byte[] ToArray() => Written.ToArray();

    public WireWriter Byte(byte value)
    {
        GetSpan(1)[0] = value;
        Length++;
        return this;
    }

    /// <summary>Writes a number. Small ones take few bytes.</summary>
    public WireWriter Number(int value)
    {
        // 32 bits in groups of seven need at most five bytes. A negative number takes all five,
        // since its top bit is set.
        Span<byte> to = GetSpan(5);
        uint rest = (uint)value;
        int i = 0;
        // The high bit says that more follows: 300 becomes 0xAC, then 2.
        for (; rest >= 0x80; rest >>= 7)
            to[i++] = (byte)(rest | 0x80);
        to[i++] = (byte)rest;
        Length += i;
        return this;
    }

    public WireWriter Int(int value)
    {
        BinaryPrimitives.WriteInt32LittleEndian(GetSpan(4), value);
        Length += 4;
        return this;
    }

    public WireWriter Float(float value)
    {
        BinaryPrimitives.WriteSingleLittleEndian(GetSpan(4), value);
        Length += 4;
        return this;
    }

    public WireWriter Vector(Vector3 value) => Float(value.X).Float(value.Y).Float(value.Z);

    public WireWriter Quaternion(Quaternion value) => Float(value.X).Float(value.Y).Float(value.Z).Float(value.W);

    public WireWriter Text(string value)
    {
        // The length counts UTF-8 bytes, not characters, as the reader takes that many bytes
        // before it decodes them.
        int size = Encoding.UTF8.GetByteCount(value);
        Number(size);
        Encoding.UTF8.GetBytes(value, GetSpan(size));
        Length += size;
        return this;
    }

    public WireWriter Bytes(ReadOnlySpan<byte> bytes)
    {
        bytes.CopyTo(GetSpan(bytes.Length));
        Length += bytes.Length;
        return this;
    }

    /// <summary>Leaves room for a length of two bytes; <see cref="EndLength"/> fills it in.</summary>
    public int BeginLength()
    {
        // The result is the place behind the two bytes. It is an index and not a span, because the
        // array may be replaced before EndLength gets it back.
        GetSpan(2);
        Length += 2;
        return Length;
    }

    public void EndLength(int start)
    {
        if (Length - start > ushort.MaxValue)
            throw new InvalidOperationException("More than 64 KB of state");
        BinaryPrimitives.WriteUInt16LittleEndian(m_bytes.AsSpan(start - 2), (ushort)(Length - start));
    }

    /// <summary>Sets bits of a byte already written.</summary>
    public void Mark(int at, byte bits) => m_bytes[at] |= bits;

    public void Advance(int count) => Length += count;

    public Memory<byte> GetMemory(int sizeHint = 0)
    {
        Reserve(sizeHint);
        return m_bytes.AsMemory(Length);
    }

    public Span<byte> GetSpan(int sizeHint = 0)
    {
        Reserve(sizeHint);
        return m_bytes.AsSpan(Length);
    }

    private void Reserve(int size)
    {
        // At least one byte is reserved, since a buffer writer may not return an empty span even
        // for a hint of 0. With 250 of 256 bytes used, 10 more need 260, so the array doubles to
        // 512. Spans taken earlier then still point to the old one.
        int needed = Length + Math.Max(size, 1);
        if (needed > m_bytes.Length)
            Array.Resize(ref m_bytes, Math.Max(needed, m_bytes.Length * 2));
    }
}
