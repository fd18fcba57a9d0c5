/*
 * Takes in what the link brings and turns it into the state of the room and news for its
 * listeners. Receive hands out the news kept by Tell and then polls the link. A message goes from
 * OnMessage to Handle, which reads its kind and passes the rest to the method for it. What breaks
 * the rules is thrown as InvalidDataException and ends in OnMessage as a warning, so that the
 * messages after it are still handled. Players, views and master are changed before listeners hear
 * of it, so that they find the new state.
 */
using Platform.Rooms.Wire;

namespace Platform.Rooms;

public sealed partial class RoomClient
{
    private const int k_complaintsPerSecond = 10;

    /// <summary>
    /// End of the present second of complaints, in unscaled time; m_complaints counts those made
    /// within it.
    /// </summary>
    private double m_complaintsUntil;
    private int m_complaints;
    private double m_lastReceived;

    void I_LinkListener.OnOpened()
    {
        IsConnected = true;
        // The name leaves before the listeners are told, so that a Join sent from OnConnected
        // comes after it.
        if (LocalPlayer.Nickname.Length > 0)
            SendAtOnce(m_message.Begin(Message.Nickname).Text(LocalPlayer.Nickname));
        TellNow(RoomListener.Connected());
    }

    void I_LinkListener.OnClosed(RoomFailure reason, string text)
    {
        // Told before EndSession, while IsInRoom, the players and the owners still stand;
        // OnDisconnected then finds them cleared.
        if (IsInRoom)
            TellNow(RoomListener.LineBroken());
        EndSession();
        TellNow(RoomListener.Disconnected(reason, text));
    }

    void I_LinkListener.OnMessage(Lane lane, ReadOnlySpan<byte> message)
    {
        Traffic.CountIn(message.Length);
        try
        {
            Handle(lane, new WireReader(message));
        }
        catch (InvalidDataException e)
        {
            Complain($"Dropped a message from the room: {e.Message}");
        }
        catch (Exception e)
        {
            Log.Error("Failed in a message from the room", e);
        }
    }

    private void Receive()
    {
        // The count is taken once: news that a listener adds meanwhile waits for the next frame
        // and can't keep this loop going.
        for (int waiting = m_news.Count; waiting > 0; waiting--)
            m_news.Dequeue()();
        m_link?.Poll(m_world.Clock.UnscaledTime);
        // What was done since the last frame may leave only with the end of this one.
        if (m_outbox.Count == 0 && m_link is { HasAllArrived: true })
            HeardUntil = m_lastReceived;
        // Set after its use above, so that HeardUntil gets the time of the frame before. With
        // frames at 10.00 and 10.02, the second sets it to 10.00 at the latest.
        m_lastReceived = m_world.Clock.UnscaledTime;
        Traffic.Resends = m_link?.Resends ?? 0;
    }

    private void Handle(Lane lane, WireReader reader)
    {
        var kind = (Message)reader.Byte();
        // The reverse is allowed: states also travel on the ordered lane, where WriteState queues
        // the repeats and those too large for a packet.
        if (lane == Lane.State && kind != Message.State)
            throw new InvalidDataException($"{kind} came on the wrong lane");
        // All that stands here would go, and nobody had left it.
        if (IsInRoom && kind is (Message.Joined or Message.JoinFailed or Message.CreateFailed))
            throw new InvalidDataException("In a room already");
        switch (kind)
        {
            case Message.Joined:
                EnterRoom(reader);
                return;
            case Message.JoinFailed:
                TellNow(RoomListener.JoinFailed((RoomFailure)reader.Byte(), reader.Text()));
                return;
            case Message.CreateFailed:
                TellNow(RoomListener.CreateFailed((RoomFailure)reader.Byte(), reader.Text()));
                return;
        }
        // Late news of a room that was left meanwhile.
        if (!IsInRoom)
            return;
        switch (kind)
        {
            // Arguments are evaluated from left to right, so the order of the reads is the order
            // in the message, and the reader handed on stands behind the nickname.
            case Message.PlayerEntered: AddPlayer(reader.Number(), reader.Text(), reader); break;
            case Message.PlayerLeft: RemovePlayer(reader.Number()); break;
            case Message.Nickname: Rename(reader.Number(), reader.Text()); break;
            case Message.Master: SwitchMaster(reader.Number()); break;
            case Message.Instantiate: InstantiateFor(reader); break;
            case Message.Destroy: DestroyHere(reader); break;
            case Message.Owner: ReceiveOwner(reader.Number(), reader.Number()); break;
            case Message.Call: ReceiveCall(reader, isWhisper: false); break;
            case Message.Whisper: ReceiveCall(reader, isWhisper: true); break;
            case Message.State: ReceiveStates(reader); break;
            default: throw new InvalidDataException($"Unknown message {kind}");
        }
    }

    private void EnterRoom(WireReader reader)
    {
        // What still stands from an earlier room is known to nobody in this one.
        RemoveAllObjects();
        // LeaveRoom lets the local player keep his views, so those that still stand are freed
        // here. Setting Owner directly raises OwnerChanged but sends no OnOwnershipTransferred.
        foreach (RoomView view in m_views.Values)
            view.Owner = null;
        m_players.Clear();
        m_nextNumbers.Clear();
        RoomName = reader.Text();
        // Needed before the loop below, which puts the LocalPlayer object itself into the list
        // under this number. A second object for him would break IsLocal and the comparisons of
        // owners.
        LocalPlayer.Number = reader.Number();
        int master = reader.Number();
        for (int left = reader.Number(); left > 0; left--)
        {
            int number = reader.Number();
            string nickname = reader.Text();
            m_players.Add(number == LocalPlayer.Number ? LocalPlayer : new RoomPlayer { Number = number, Nickname = nickname });
        }
        // The seats follow after all the names, in the same order. The reader goes by ref, so that
        // each call moves it on to the next seat. Without seats, player 2 gets seat 1.
        foreach (RoomPlayer player in m_players)
            player.Seat = ReadSeat(ref reader, player.Number);
        int ticket = reader.IsAtEnd ? 0 : reader.Number();
        // The offline room doesn't overwrite the seat, so that the player can still ask for it
        // when he returns to the relay's room.
        if (!IsOffline)
            LastSeat = (RoomName, LocalPlayer.Seat, ticket);
        m_objectsFromBefore = reader.IsAtEnd ? int.MaxValue : reader.Number();
        IsInRoom = true;
        m_entered = m_world.Clock.UnscaledTime;
        // Needs the filled list of players. It tells nobody, so entering a room brings OnJoined
        // but no OnMasterSwitched.
        SetMasterHere(master);
        TellNow(RoomListener.Joined());
    }

    /// <summary>The seat that a message gives a player. Servers of earlier versions hand out none: then it follows from the number.</summary>
    private static int ReadSeat(ref WireReader reader, int number) =>
        (int)((uint)(reader.IsAtEnd ? number - 1 : reader.Number()) % Protocol.MaxPlayers);

    private void AddPlayer(int number, string nickname, WireReader rest)
    {
        if (m_players.Count >= Protocol.MaxPlayers || FindPlayer(number) is not null)
            throw new InvalidDataException("A player too many");
        var player = new RoomPlayer { Number = number, Nickname = nickname, Seat = ReadSeat(ref rest, number) };
        m_players.Add(player);
        // Numbers may come again after very many players.
        m_nextNumbers.Remove(number);
        // Links the number a returning player had to his new one. If 3 comes back as 7 and later
        // as 9, FindPerson(3) goes from 3 to 7 to 9. A number linked to itself would keep that
        // search going forever.
        if (!rest.IsAtEnd && rest.Number() is var former and > 0 && former != number)
            m_nextNumbers[former] = number;
        TellNow(RoomListener.PlayerEntered(player));
    }

    private void RemovePlayer(int number)
    {
        // Unknown numbers and the local player are passed over: he leaves only through LeaveRoom.
        if (FindPlayer(number) is not { IsLocal: false } player)
            return;
        m_players.Remove(player);
        foreach (RoomView view in m_views.Values)
            if (view.Owner == player)
                view.Owner = null;
        TellNow(RoomListener.PlayerLeft(player));
    }

    private void Rename(int number, string nickname)
    {
        if (FindPlayer(number) is { } player)
            player.Nickname = nickname;
    }

    private void SwitchMaster(int number)
    {
        // An unknown number leaves the master as he is and tells nobody.
        if (SetMasterHere(number) is { } master)
            TellNow(RoomListener.MasterSwitched(master));
    }

    private RoomPlayer? SetMasterHere(int number) => FindPlayer(number) is { } master ? Master = master : null;

    /// <summary>Logs a mistake of somebody else. They can make as many as they like: the log stays small.</summary>
    private void Complain(string text)
    {
        double now = m_world.Clock.UnscaledTime;
        if (now >= m_complaintsUntil)
        {
            // The second begins with the first complaint after the last one ended. If that comes
            // at 5.0, ten are logged until 6.0 and the others are dropped without a trace.
            m_complaintsUntil = now + 1;
            m_complaints = 0;
        }
        if (m_complaints++ < k_complaintsPerSecond)
            Log.Warning(text);
    }
}
