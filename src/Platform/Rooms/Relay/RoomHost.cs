using Platform.Rooms.Wire;

namespace Platform.Rooms.Relay;

/// <summary>
/// All rooms by name, and the peers in and before them. Messages in, messages out: it has neither clock nor sockets, so
/// the same rules hold offline, in tests and on a server.
/// </summary>
internal sealed class RoomHost(I_RelayOutput output)
{
    private readonly Dictionary<int, Guest> m_guests = [];

    /// <summary>All rooms that are open. Those with the same name have different versions.</summary>
    private readonly List<RoomLogic> m_rooms = [];

    private readonly RelayMemory m_memory = new();

    private readonly WireWriter m_answer = new();

    /// <param name="version">Text of the program; players of different versions never share a room.</param>
    /// <param name="origin">Where the peer comes from. What those of one origin make others keep has a limit.</param>
    public void Enter(int peer, string version, string origin = "") => m_guests.Add(peer, new Guest(peer, version, origin));

    public bool IsInRoom(int peer) => m_guests.GetValueOrDefault(peer)?.Room is not null;

    public bool AreTogether(int peer, int other) =>
        m_guests.GetValueOrDefault(peer)?.Room is { } room && m_guests.GetValueOrDefault(other)?.Room == room;

    /// <summary>The peer's connection has ended.</summary>
    public void Leave(int peer)
    {
        Hold(peer, 0);
        if (m_guests.Remove(peer, out Guest? guest))
            LeaveRoom(guest);
    }

    /// <summary>Counts what a peer has begun to send, which fills memory, too. False when there is no more for it.</summary>
    public bool Hold(int peer, int bytes)
    {
        if (!m_guests.TryGetValue(peer, out Guest? guest) || bytes == guest.BytesBegun)
            return true;
        if (bytes < guest.BytesBegun)
            m_memory.Return(guest.Origin, guest.BytesBegun - bytes);
        else if (!m_memory.TryTake(guest.Origin, bytes - guest.BytesBegun))
            return false;
        guest.BytesBegun = bytes;
        return true;
    }

    /// <summary>A peer whose message makes no sense is dropped; nobody else notices.</summary>
    public void Receive(int peer, Lane lane, ReadOnlySpan<byte> message)
    {
        if (!m_guests.TryGetValue(peer, out Guest? guest))
            return;
        try
        {
            if (message.Length > Protocol.LongestFromClient(lane))
                throw new InvalidDataException("A message is too long to go on");
            Handle(guest, lane, new WireReader(message));
        }
        catch (InvalidDataException e)
        {
            Dismiss(peer, e.Message);
        }
    }

    /// <summary>Sends the states that have gathered, merged for each receiver.</summary>
    public void SendStates()
    {
        foreach (RoomLogic room in m_rooms)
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
                string wanted = reader.Text();
                (int? seat, int? ticket) = ReadFormerSelf(guest, ref reader);
                Join(guest, wanted, seat, ticket);
                break;
            case Message.Create:
                string name = reader.Text();
                // Of places: all rooms have the same, or their makers could keep others out.
                _ = reader.Number();
                // In a new room there is nobody to whom a ticket belongs.
                (int? formerSeat, _) = ReadFormerSelf(guest, ref reader);
                Create(guest, name, formerSeat);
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

    private void Dismiss(int peer, string reason)
    {
        Leave(peer);
        output.Drop(peer, reason);
    }

    /// <summary>Reads which seat and ticket somebody had who wants to enter a room, and notes which messages their program knows.</summary>
    private static (int? Seat, int? Ticket) ReadFormerSelf(Guest guest, ref WireReader reader)
    {
        int? seat = ReadLast(ref reader), ticket = ReadLast(ref reader);
        guest.KnowsWhispers = ReadLast(ref reader) == Protocol.KnowsWhispers;
        return (seat, ticket);
    }

    /// <summary>
    /// Reads a number that may be missing at a message's end. Programs of earlier versions say less.
    /// </summary>
    private static int? ReadLast(ref WireReader reader) => reader.IsAtEnd ? null : reader.Number();

    private void Join(Guest guest, string name, int? formerSeat, int? ticket)
    {
        RefuseSecondRoom(guest);
        // Whoever comes back before the end of their old line was noticed would meet themselves.
        Guest? formerSelf = ticket is { } shown ? Find(guest, name)?.FindByTicket(shown) : null;
        if (formerSelf is not null)
            Dismiss(formerSelf.Peer, "You came back by another line");
        if (Find(guest, name) is { } room)
        {
            if (formerSelf is null && room.IsFullFor(guest.Origin))
                Fail(guest, Message.JoinFailed, RoomFailure.RoomFull, "The room is full");
            else
                room.Enter(guest, formerSeat, ticket);
        }
        else if (m_rooms.Exists(room => room.IsCalled(name)))
            Fail(guest, Message.JoinFailed, RoomFailure.VersionDiffers, $"Those in {name} use another version");
        else
            Fail(guest, Message.JoinFailed, RoomFailure.RoomUnknown, $"There is no room {name}");
    }

    private void Create(Guest guest, string name, int? formerSeat)
    {
        RefuseSecondRoom(guest);
        if (Find(guest, name) is not null)
        {
            Fail(guest, Message.CreateFailed, RoomFailure.RoomExists, $"There is a room {name} already");
            return;
        }
        var room = new RoomLogic(name, guest.Version, m_memory, output);
        m_rooms.Add(room);
        room.Enter(guest, formerSeat);
    }

    /// <summary>The room of this name for the guest's version: whoever has another one can't keep others out of a name.</summary>
    private RoomLogic? Find(Guest guest, string name) => m_rooms.Find(room => room.IsCalled(name) && room.Version == guest.Version);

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
            m_rooms.Remove(room);
    }

    private void Fail(Guest guest, Message kind, RoomFailure reason, string text) =>
        output.Send(guest.Peer, Lane.Ordered, m_answer.Begin(kind).Byte((byte)reason).Text(Protocol.Shorten(text)).ToArray());
}
