using Platform.Rooms.Wire;

namespace Platform.Rooms.Relay;

/// <summary>
/// All rooms by name, and the peers in and before them. Messages in, messages out: it has neither clock nor sockets, so
/// the same rules hold offline, in tests and on a server.
/// </summary>
internal sealed class RoomHost(I_RelayOutput output)
{
    private readonly Dictionary<int, Guest> m_guests = [];

    /// <summary>Who was told a name may write it large or small.</summary>
    private readonly Dictionary<string, RoomLogic> m_rooms = new(StringComparer.OrdinalIgnoreCase);

    private readonly WireWriter m_answer = new();

    public int RoomCount => m_rooms.Count;

    /// <param name="version">Text of the program; players of different versions never share a room.</param>
    public void Enter(int peer, string version) => m_guests.Add(peer, new Guest(peer, version));

    public bool IsInRoom(int peer) => m_guests.GetValueOrDefault(peer)?.Room is not null;

    /// <summary>The peer's connection has ended.</summary>
    public void Leave(int peer)
    {
        if (m_guests.Remove(peer, out Guest? guest))
            LeaveRoom(guest);
    }

    /// <summary>A peer whose message makes no sense is dropped; nobody else notices.</summary>
    public void Receive(int peer, Lane lane, ReadOnlySpan<byte> message)
    {
        if (!m_guests.TryGetValue(peer, out Guest? guest))
            return;
        try
        {
            Handle(guest, lane, new WireReader(message));
        }
        catch (InvalidDataException e)
        {
            Leave(peer);
            output.Drop(peer, e.Message);
        }
    }

    /// <summary>Sends the states that have gathered, merged for each receiver.</summary>
    public void SendStates()
    {
        foreach (RoomLogic room in m_rooms.Values)
            room.SendStates();
    }

    private void Handle(Guest guest, Lane lane, WireReader reader)
    {
        var kind = (Message)reader.Byte();
        if (lane == Lane.State && kind != Message.State || lane == Lane.Bulk && kind != Message.Call)
            throw new InvalidDataException($"{kind} came on the wrong lane");
        switch (kind)
        {
            case Message.Join:
                Join(guest, reader.Text(), ReadSeat(reader));
                break;
            case Message.Create:
                Create(guest, reader.Text(), reader.Number(), ReadSeat(reader));
                break;
            case Message.Leave:
                LeaveRoom(guest);
                break;
            case Message.Nickname:
                guest.Nickname = reader.Text();
                guest.Room?.AnnounceNickname(guest);
                break;
            default:
                // Without a room: sent before its sender knew that it had left.
                guest.Room?.Handle(guest, kind, lane, reader);
                break;
        }
    }

    private static int? ReadSeat(WireReader reader) => reader.IsAtEnd ? null : reader.Number();

    private void Join(Guest guest, string name, int? formerSeat)
    {
        RefuseSecondRoom(guest);
        if (!m_rooms.TryGetValue(name, out RoomLogic? room))
            Fail(guest, Message.JoinFailed, RoomFailure.RoomUnknown, $"There is no room {name}");
        else if (room.Version != guest.Version)
            Fail(guest, Message.JoinFailed, RoomFailure.VersionDiffers, $"The room runs version {room.Version}, this is {guest.Version}");
        else if (room.IsFull)
            Fail(guest, Message.JoinFailed, RoomFailure.RoomFull, "The room is full");
        else
            room.Enter(guest, formerSeat);
    }

    private void Create(Guest guest, string name, int maxPlayers, int? formerSeat)
    {
        RefuseSecondRoom(guest);
        if (m_rooms.ContainsKey(name))
        {
            Fail(guest, Message.CreateFailed, RoomFailure.RoomExists, $"There is a room {name} already");
            return;
        }
        var room = new RoomLogic(name, guest.Version, Math.Clamp(maxPlayers, 1, Protocol.MaxPlayers), output);
        m_rooms.Add(name, room);
        room.Enter(guest, formerSeat);
    }

    private static void RefuseSecondRoom(Guest guest)
    {
        if (guest.Room is not null)
            throw new InvalidDataException("In a room already");
    }

    private void LeaveRoom(Guest guest)
    {
        if (guest.Room is not { } room)
            return;
        room.Leave(guest);
        if (room.IsEmpty)
            m_rooms.Remove(room.Name);
    }

    private void Fail(Guest guest, Message kind, RoomFailure reason, string text) =>
        output.Send(guest.Peer, Lane.Ordered, m_answer.Begin(kind).Byte((byte)reason).Text(Protocol.Shorten(text)).ToArray());
}
