using Platform.Rooms.Wire;

namespace Platform.Rooms;

/// <summary>Gives back what a <see cref="StateWriter"/> took in, in the same order and kinds.</summary>
public sealed class StateReader
{
    private byte[] m_bytes = new byte[256];
    private RoomView m_view = null!;
    private int m_stream;
    private int m_number;
    private int m_position;
    private int m_end;
    private int m_partEnd;

    /// <summary>About how many seconds ago the owner wrote it.</summary>
    public float Age { get; private set; }

    /// <summary>
    /// Goes into a part. False when this peer has read something newer already: then there is nothing to read, only
    /// <see cref="EndPart"/> to call.
    /// </summary>
    public bool BeginPart(int slot)
    {
        WireReader reader = Reader();
        if (reader.Byte() != slot)
            throw new InvalidDataException($"The state has no part {slot} here");
        int length = reader.Sized().Length;
        m_partEnd = m_position + 3 + length;
        m_position += 3;
        return m_view.IsNews(m_stream, slot, m_number);
    }

    /// <summary>Leaves the part, whether all of it was read or not.</summary>
    public void EndPart()
    {
        m_position = m_partEnd;
        m_partEnd = m_end;
    }

    public bool ReadBool() => ReadByte() != 0;

    public byte ReadByte()
    {
        byte value = Reader().Byte();
        m_position++;
        return value;
    }

    public int ReadInt()
    {
        int value = Reader().Int();
        m_position += 4;
        return value;
    }

    public float ReadFloat()
    {
        float value = Reader().Float();
        m_position += 4;
        return value;
    }

    public Vector3 ReadVector3()
    {
        Vector3 value = Reader().Vector();
        m_position += 12;
        return value;
    }

    public Quaternion ReadQuaternion()
    {
        Quaternion value = Reader().Quaternion();
        m_position += 16;
        return value;
    }

    internal void Begin(RoomView view, int stream, int number, ReadOnlySpan<byte> bytes, float age)
    {
        if (bytes.Length > m_bytes.Length)
            m_bytes = new byte[bytes.Length];
        bytes.CopyTo(m_bytes);
        (m_view, m_stream, m_number) = (view, stream, number);
        Age = age;
        (m_position, m_end, m_partEnd) = (0, bytes.Length, bytes.Length);
    }

    private WireReader Reader() => new(m_bytes.AsSpan(m_position, m_partEnd - m_position));
}
