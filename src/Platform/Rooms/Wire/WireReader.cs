/*
 * Reads the fields of one message from front to back. Every read goes through Bytes, which checks
 * the count before it moves Rest on. Nothing in the data tells the fields apart, so they must be
 * read in the order in which they were written.
 */
using System.Buffers.Binary;
using System.Text;
using System.Text.Unicode;

namespace Platform.Rooms.Wire;

/// <summary>Reads what a <see cref="WireWriter"/> wrote. Whatever doesn't fit is an <see cref="InvalidDataException"/>.</summary>
internal ref struct WireReader(ReadOnlySpan<byte> bytes)
{
    public ReadOnlySpan<byte> Rest { get; private set; } = bytes;
    public readonly bool IsAtEnd => Rest.IsEmpty;

    public ReadOnlySpan<byte> Bytes(int count)
    {
        // As uint a negative count becomes huge, so one comparison refuses it as well.
        if ((uint)count > (uint)Rest.Length)
            throw new InvalidDataException("A message is cut off");
        ReadOnlySpan<byte> taken = Rest[..count];
        Rest = Rest[count..];
        return taken;
    }

    public byte Byte() => Bytes(1)[0];

    public int Number()
    {
        uint value = 0;
        // Seven bits a byte, lowest first, until a byte below 0x80: 0xAC 0x02 gives 44 + (2 << 7)
        // = 300. A fifth byte that still asks for more is refused.
        for (int shift = 0; shift < 35; shift += 7)
        {
            byte next = Byte();
            value |= (uint)(next & 0x7F) << shift;
            if (next < 0x80)
                return (int)value;
        }
        throw new InvalidDataException("A number has no end");
    }

    public int Int() => BinaryPrimitives.ReadInt32LittleEndian(Bytes(4));

    public float Float()
    {
        float value = BinaryPrimitives.ReadSingleLittleEndian(Bytes(4));
        return float.IsFinite(value) ? value : throw new InvalidDataException("Not a finite number");
    }

    public Vector3 Vector() => new(Float(), Float(), Float());

    public Quaternion Quaternion() => new(Float(), Float(), Float(), Float());

    /// <summary>Reads a text that is sound and short, so that it can be passed on.</summary>
    public string Text()
    {
        ReadOnlySpan<byte> bytes = Bytes(Number());
        // Validity comes first because GetString would quietly replace broken bytes. The limit
        // counts UTF-16 characters, not bytes: 200 letters of two bytes each still pass.
        if (!Utf8.IsValid(bytes) || Encoding.UTF8.GetCharCount(bytes) > Protocol.MaxText)
            throw new InvalidDataException("A text is broken or too long");
        return Encoding.UTF8.GetString(bytes);
    }

    /// <summary>The bytes behind a length of two bytes.</summary>
    public ReadOnlySpan<byte> Sized() => Bytes(BinaryPrimitives.ReadUInt16LittleEndian(Bytes(2)));
}
