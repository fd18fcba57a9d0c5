/*
 * Writes the states of the local player's views and reads those of the others. WriteStates runs on
 * each tick and compares every view's bytes with those sent last. A changed state goes in a shared
 * packet that may get lost; if the next tick finds it unchanged, it goes once more on the ordered
 * lane, and then the view is silent. Incoming records are matched to a view and its owner, then
 * split among the view's streams, where IsNews drops what was read before.
 */
using Platform.Rooms.Wire;

namespace Platform.Rooms;

public sealed partial class RoomClient
{
    /// <summary>States say in milliseconds when they were written.</summary>
    private const double k_ticksOfTime = 1000;

    private readonly StateWriter m_stateWriter = new();
    private readonly StateReader m_stateReader = new();
    /// <summary>
    /// Records gather here during the whole walk over the views. It can't be m_message, which
    /// WriteState uses for ordered states in between.
    /// </summary>
    private readonly WireWriter m_packet = new();
    private readonly WireWriter m_record = new();

    /// <summary>Sends changed states: they go once and may get lost; what then stays as it is goes once more, safely, and rests.</summary>
    internal void WriteStates()
    {
        // Also when nobody else is there: the relay shows the last states to whoever comes.
        if (!IsInRoom || IsOffline)
            return;
        m_packet.Begin(Message.State);
        foreach (RoomView view in m_views.Values)
            if (view.IsMine && view.Observed.Count > 0 && view.IsAlive())
                WriteState(view);
        SendPacket();
    }

    private void WriteState(RoomView view)
    {
        m_stateWriter.Begin();
        List<I_StateStream> observed = view.Observed;
        // Places count from the end. Of three streams the first has place 2 and the last 0; a new
        // one in front gets 3 and moves none of the others.
        for (int i = 0; i < observed.Count; i++)
            WriteStream(view, observed[i], observed.Count - 1 - i);

        ReadOnlySpan<byte> state = m_stateWriter.Written;
        // Nothing written counts as unchanged, so a view whose streams are all gone falls silent.
        bool isSame = state.IsEmpty || state.SequenceEqual(view.LastState.AsSpan(0, view.LastStateLength));
        if (isSame && !view.MustRepeat)
            return;
        if (!isSame)
        {
            Remember(view, state);
            // Only a changed state gets a new number. The repeat keeps it, so that whoever has
            // read the first one drops the second.
            view.StateNumber++;
        }
        m_record.Clear();
        m_record.Number(view.ViewId).Number(view.StateNumber).Number((int)(m_world.Clock.Time * k_ticksOfTime));
        int contents = m_record.BeginLength();
        m_record.Bytes(view.LastState.AsSpan(0, view.LastStateLength)).EndLength(contents);

        // True after a change that fits a packet: the next tick then repeats it. It is false for
        // the repeat itself and for a record too large, which both go on the ordered lane at once.
        view.MustRepeat = !isSame && m_record.Length <= Protocol.MaxStateRecord;
        if (!view.MustRepeat)
        {
            Queue(m_message.Begin(Message.State).Bytes(m_record.Written));
            return;
        }
        if (m_packet.Length + m_record.Length > Protocol.MaxPacket)
            SendPacket();
        m_packet.Bytes(m_record.Written);
    }

    private void WriteStream(RoomView view, I_StateStream stream, int place)
    {
        // A stream that is gone leaves its place empty, and the others keep theirs.
        if (!stream.IsAlive())
            return;
        try
        {
            m_stateWriter.Add(stream, place);
        }
        catch (Exception e)
        {
            Log.Error($"{view} failed to write its state", e);
        }
    }

    private static void Remember(RoomView view, ReadOnlySpan<byte> state)
    {
        if (view.LastState.Length < state.Length)
            view.LastState = new byte[state.Length];
        // Copied because m_stateWriter is used again for the next view. The array only grows, so
        // LastStateLength tells how much of it counts.
        state.CopyTo(view.LastState);
        view.LastStateLength = state.Length;
    }

    private void SendPacket()
    {
        // A length of 1 is the kind of message alone, with no record behind it.
        if (m_packet.Length > 1)
            Send(Lane.State, m_packet.WrittenMemory);
        m_packet.Begin(Message.State);
    }

    private void ReceiveStates(WireReader reader)
    {
        while (!reader.IsAtEnd)
        {
            int owner = reader.Number();
            int viewId = reader.Number();
            int number = reader.Number();
            int time = reader.Number();
            // Read before the check, so that a record nobody wants is still passed over and the
            // next one starts in the right place.
            ReadOnlySpan<byte> state = reader.Sized();
            // On its way the object may have gone, or changed hands.
            if (FindView(viewId) is { } view && owner == (view.Owner?.Number ?? 0))
                ReadState(view, number, state, AgeOf(view, time));
        }
    }

    /// <summary>About how many seconds ago a state was written. What the relay has kept since some time comes without a time.</summary>
    private float AgeOf(RoomView view, int time)
    {
        // A state without a time, or of a view without an owner, is taken to be as old as the
        // latency alone.
        float latency = m_link?.Latency ?? 0;
        return view.Owner is { } owner && time > 0 ? latency + owner.Transit.Delay(time / k_ticksOfTime + latency, m_world.Clock.Time) : latency;
    }

    private void ReadState(RoomView view, int number, ReadOnlySpan<byte> state, float age)
    {
        var reader = new WireReader(state);
        while (!reader.IsAtEnd)
        {
            byte head = reader.Byte();
            int place = head & ~StateWriter.k_hasParts;
            ReadOnlySpan<byte> contents = reader.Sized();
            // Turns the place back into an index. It is negative if the sender has more streams
            // than this view; the number isn't marked as read then, so a repeat can still be
            // taken.
            int index = view.Observed.Count - 1 - place;
            if (index < 0 || !view.Observed[index].IsAlive())
                continue;
            bool hasParts = head != place;
            // A stream without parts is checked as a whole, under part -1. IsNews marks the number
            // at once, so a state whose Read fails isn't tried again.
            if (!hasParts && !view.IsNews(place, -1, number))
                continue;
            m_stateReader.Begin(view, place, number, contents, age);
            try
            {
                view.Observed[index].Read(m_stateReader);
            }
            catch (Exception e)
            {
                Complain($"{view} failed to read its state: {e.Message}");
            }
        }
    }
}
