using Platform.Rooms.Wire;

namespace Platform.Rooms.Relay;

internal sealed partial class RoomLogic
{
    /// <summary>Bytes of states from which on the next ones go into another message: all of a room are more than a peer takes in one.</summary>
    private const int k_manyStates = 1 << 20;

    private readonly List<(Guest Sender, int Start, int Length)> m_records = [];
    private readonly WireWriter m_gathered = new();
    private readonly WireWriter m_packet = new();

    /// <summary>Takes in states of views, for which only the owner's word counts. What must arrive goes on at once, the rest with the next packet.</summary>
    private void TakeStates(Guest sender, Lane lane, WireReader reader)
    {
        if (lane == Lane.Ordered)
            m_answer.Begin(Message.State);
        while (!reader.IsAtEnd)
        {
            ReadOnlySpan<byte> from = reader.Rest;
            int id = reader.Number();
            int number = reader.Number();
            _ = reader.Number();
            ReadOnlySpan<byte> state = reader.Sized();
            ReadOnlySpan<byte> record = from[..^reader.Rest.Length];
            if (lane == Lane.State && record.Length > Protocol.MaxStateRecord)
                throw new InvalidDataException("A state is too long for its lane");
            if (!m_views.TryGetValue(id, out View? view) || view.Owner != sender.Number || number < view.StateNumber)
                continue;
            (view.StateNumber, view.IsStateUnsure) = (number, lane == Lane.State);
            Remember(view, state, sender);
            if (lane == Lane.State)
            {
                if (m_players.Count > 1)
                    Gather(sender, record);
                continue;
            }
            m_answer.Number(sender.Number).Bytes(record);
            if (m_answer.Length > k_manyStates)
                SendAnswer(except: sender);
        }
        if (lane == Lane.Ordered)
            SendAnswer(except: sender);
    }

    internal void SendStates()
    {
        if (m_records.Count == 0)
            return;
        foreach (Guest receiver in m_players)
            SendStatesTo(receiver);
        m_records.Clear();
        m_gathered.Clear();
    }

    private void SendStatesTo(Guest receiver)
    {
        m_packet.Begin(Message.State);
        ReadOnlySpan<byte> gathered = m_gathered.Written;
        foreach ((Guest sender, int start, int length) in m_records)
        {
            if (sender == receiver)
                continue;
            if (m_packet.Length > 1 && m_packet.Length + length > Protocol.MaxPacket)
            {
                output.Send(receiver.Peer, Lane.State, m_packet.WrittenMemory);
                m_packet.Begin(Message.State);
            }
            m_packet.Bytes(gathered.Slice(start, length));
        }
        if (m_packet.Length > 1)
            output.Send(receiver.Peer, Lane.State, m_packet.WrittenMemory);
    }

    private void Gather(Guest sender, ReadOnlySpan<byte> record)
    {
        int start = m_gathered.Length;
        m_gathered.Number(sender.Number).Bytes(record);
        m_records.Add((sender, start, m_gathered.Length - start));
    }

    private void Remember(View view, ReadOnlySpan<byte> state, Guest sender)
    {
        if (view.State.Length < state.Length)
        {
            if (!m_shares.TryTake(sender.Share, new Load(0, state.Length, 0), IsAlone))
                return;
            m_shares.Return(view.StateShare, new Load(0, view.State.Length, 0));
            (view.State, view.StateShare) = (new byte[state.Length], sender.Share);
        }
        state.CopyTo(view.State);
        view.StateLength = state.Length;
    }

    /// <summary>Repeats for everybody the last states whose owners have left: they can't do it themselves, and some may have missed them.</summary>
    private void SettleAbandonedStates()
    {
        View[] unsure = [.. m_views.Values.Where(view => view is { Owner: 0, IsStateUnsure: true, StateLength: > 0 })];
        ShowStates(unsure);
        foreach (View view in unsure)
            view.IsStateUnsure = false;
    }

    /// <summary>Sends the last known states of views.</summary>
    /// <param name="only">Or everybody.</param>
    private void ShowStates(IEnumerable<View> views, Guest? only = null)
    {
        m_answer.Begin(Message.State);
        foreach (View view in views.Where(view => view.StateLength > 0))
        {
            m_answer.Number(view.Owner).Number(view.Id).Number(Math.Max(view.StateNumber, Protocol.FirstState)).Number(0);
            int contents = m_answer.BeginLength();
            m_answer.Bytes(view.State.AsSpan(0, view.StateLength)).EndLength(contents);
            if (m_answer.Length > k_manyStates)
                SendAnswer(only);
        }
        SendAnswer(only);
    }

    /// <summary>Sends the message that is being written, unless it holds no state, and begins the next one.</summary>
    private void SendAnswer(Guest? only = null, Guest? except = null)
    {
        if (m_answer.Length > 1 && only is null)
            SendToAll(m_answer, except);
        else if (m_answer.Length > 1)
            output.Send(only!.Peer, Lane.Ordered, m_answer.ToArray());
        m_answer.Begin(Message.State);
    }
}
