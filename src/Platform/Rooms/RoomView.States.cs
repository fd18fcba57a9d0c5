using Platform.Rooms.Wire;

namespace Platform.Rooms;

public abstract partial class RoomView
{
    private const int k_partsPerStream = 16;

    private int[] m_lastRead = [];

    /// <summary>
    /// Parts of the state message, read in the order in which they were written. New ones go to the front: the place from
    /// the end is what peers know them by.
    /// </summary>
    public List<I_StateStream> Observed { get; } = [];

    internal int StateNumber { get; set; } = Protocol.FirstState;

    /// <summary>The state sent last: its first <see cref="LastStateLength"/> bytes count.</summary>
    internal byte[] LastState { get; set; } = [];

    internal int LastStateLength { get; set; }
    internal bool MustRepeat { get; set; }

    /// <summary>The owner sends the present state once more: whoever has read it lacked the component that it is for.</summary>
    public void RepeatState()
    {
        StateNumber++;
        MustRepeat = true;
    }

    /// <summary>Forgets which states have come, because a new owner counts from the start.</summary>
    internal void ForgetStates()
    {
        Array.Clear(m_lastRead);
        LastStateLength = 0;
        MustRepeat = false;
    }

    /// <summary>Whether a state is new here: true once for each part and number, and never for an older one.</summary>
    internal bool IsNews(int stream, int part, int number)
    {
        int index = stream * k_partsPerStream + part + 1;
        if (index >= m_lastRead.Length)
            Array.Resize(ref m_lastRead, index + 1);
        if (number <= m_lastRead[index])
            return false;
        m_lastRead[index] = number;
        return true;
    }
}

/// <summary>Continuous state of a view: its owner writes it up to 30 times a second, the others read it.</summary>
public interface I_StateStream
{
    void Write(StateWriter writer);
    void Read(StateReader reader);
}
