using Platform.Rooms.Wire;

namespace Platform.Rooms;

/// <summary>Takes in the state of one view.</summary>
public sealed class StateWriter
{
    internal const byte k_hasParts = 0x80;

    private readonly WireWriter m_bytes = new();
    private int m_partStart;
    private bool m_hasParts;

    /// <summary>Values written so far. Nothing is sent when nothing was written.</summary>
    public int Count { get; private set; }

    internal ReadOnlySpan<byte> Written => m_bytes.Written;

    /// <summary>
    /// What follows up to <see cref="EndPart"/> is read on its own, or skipped by those who can't use it. Slots run from 0
    /// to 14.
    /// </summary>
    public void BeginPart(int slot)
    {
        ArgumentOutOfRangeException.ThrowIfGreaterThan((uint)slot, 14u);
        m_bytes.Byte((byte)slot);
        m_partStart = m_bytes.BeginLength();
        m_hasParts = true;
    }

    public void EndPart() => m_bytes.EndLength(m_partStart);

    public void Write(bool value) => Counted().Byte(value ? (byte)1 : (byte)0);
    public void Write(byte value) => Counted().Byte(value);
    public void Write(int value) => Counted().Int(value);
    public void Write(float value) => Counted().Float(value);
    public void Write(Vector3 value) => Counted().Vector(value);
    public void Write(Quaternion value) => Counted().Quaternion(value);

    internal void Begin()
    {
        m_bytes.Clear();
        Count = 0;
    }

    internal void Add(I_StateStream stream, int place)
    {
        int start = m_bytes.Length;
        int count = Count;
        m_hasParts = false;
        int contents = m_bytes.Byte((byte)place).BeginLength();
        try
        {
            stream.Write(this);
        }
        catch
        {
            m_bytes.CutTo(start);
            throw;
        }
        if (Count == count)
        {
            m_bytes.CutTo(start);
            return;
        }
        m_bytes.EndLength(contents);
        if (m_hasParts)
            m_bytes.Mark(start, k_hasParts);
    }

    private WireWriter Counted()
    {
        Count++;
        return m_bytes;
    }
}
