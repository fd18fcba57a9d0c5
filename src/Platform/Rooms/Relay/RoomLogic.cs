using System.Security.Cryptography;
using Platform.Rooms.Wire;

namespace Platform.Rooms.Relay;

/// <summary>
/// One room: who is in it, who is master, which objects stand there and whose they are. It stamps senders, decides about
/// ownership, and tells those who come late what has happened.
/// </summary>
internal sealed partial class RoomLogic(string name, string version, RelayMemory memory, I_RelayOutput output)
{
    private const int k_mostFormerSelves = 100;

    private readonly List<Guest> m_players = [];
    private readonly WireWriter m_answer = new();

    /// <summary>Numbers of those who left last, by their tickets: who comes back is the same person.</summary>
    private readonly OrderedDictionary<int, int> m_formerSelves = [];

    private Guest? m_master;
    private int m_lastNumber;
    private int m_lastSeat = -1;

    internal string Version { get; } = version;
    internal bool IsEmpty => m_players.Count == 0;
    private bool IsAlone => m_players.Count < 2;

    /// <summary>Whether the room has this name. Who was told it may write it large or small.</summary>
    internal bool IsCalled(string other) => name.Equals(other, StringComparison.OrdinalIgnoreCase);

    internal Guest? FindByTicket(int ticket) => m_players.Find(player => player.Ticket == ticket);

    /// <param name="formerSeat">Of somebody who comes back.</param>
    /// <param name="ticket">That he had then.</param>
    internal void Enter(Guest guest, int? formerSeat, int? ticket = null)
    {
        m_formerSelves.Remove(ticket ?? 0, out int formerNumber);
        guest.Room = this;
        guest.Number = NextNumber();
        guest.Seat = FindSeat(formerSeat);
        guest.Ticket = RandomNumberGenerator.GetInt32(1, int.MaxValue);
        guest.Share = m_shares.Give(guest);
        SendToAll(m_answer.Begin(Message.PlayerEntered).Number(guest.Number).Text(guest.Nickname).Number(guest.Seat).Number(formerNumber));
        m_players.Add(guest);
        NoteCrowd();
        m_master ??= guest;
        m_answer.Begin(Message.Joined).Text(name).Number(guest.Number).Number(m_master.Number).Number(m_players.Count);
        foreach (Guest player in m_players)
            m_answer.Number(player.Number).Text(player.Nickname);
        foreach (Guest player in m_players)
            m_answer.Number(player.Seat);
        m_answer.Number(guest.Ticket).Number(m_views.Values.Count(view => !view.IsOfScene));
        output.Send(guest.Peer, Lane.Ordered, m_answer.ToArray());
        Replay(guest);
    }

    internal void Leave(Guest guest)
    {
        guest.Room = null;
        m_players.Remove(guest);
        if (m_formerSelves.Count == k_mostFormerSelves)
            m_formerSelves.RemoveAt(0);
        m_formerSelves[guest.Ticket] = guest.Number;
        AbandonViews(guest);
        // First the new master, who may have to tidy up behind the leaver.
        if (m_master == guest && !IsEmpty)
            SetMaster(m_players[0]);
        SendToAll(m_answer.Begin(Message.PlayerLeft).Number(guest.Number));
        RemovePeople();
        SettleAbandonedStates();
        m_shares.Leave(guest.Share);
        if (IsEmpty)
            m_shares.ReturnAll();
    }

    internal void AnnounceNickname(Guest guest) =>
        SendToAll(m_answer.Begin(Message.Nickname).Number(guest.Number).Text(guest.Nickname), except: guest);

    internal void Handle(Guest sender, Message kind, Lane lane, WireReader reader)
    {
        switch (kind)
        {
            case Message.Master: HandOverMastership(sender, reader.Number()); break;
            case Message.Instantiate: Instantiate(sender, reader); break;
            case Message.Destroy: Destroy(sender, reader); break;
            case Message.DestroyAll: DestroyAll(sender); break;
            case Message.Owner: ChangeOwner(sender, reader.Number(), reader.Number(), reader.Number()); break;
            case Message.Call: Call(sender, lane, reader); break;
            case Message.State: TakeStates(sender, lane, reader); break;
            default: throw new InvalidDataException($"Unknown message {kind}");
        }
    }

    private void HandOverMastership(Guest sender, int number)
    {
        // Anyone may ask for it; only the master gives it to somebody else.
        if (FindPlayer(number) is { } player && player != m_master && (player == sender || sender == m_master))
            SetMaster(player);
    }

    private void SetMaster(Guest player)
    {
        m_master = player;
        SendToAll(m_answer.Begin(Message.Master).Number(player.Number));
    }

    private void Call(Guest sender, Lane lane, WireReader reader)
    {
        int viewId = reader.Number();
        var target = (CallTarget)reader.Byte();
        Guest? only = target == CallTarget.One ? FindPlayer(reader.Number()) : null;
        if (target > CallTarget.One)
            throw new InvalidDataException("A call to nobody");
        m_answer.Begin(only is { KnowsWhispers: true } ? Message.Whisper : Message.Call).Number(sender.Number).Number(viewId).Bytes(reader.Rest);
        if (target != CallTarget.One)
            SendToAll(m_answer, except: target == CallTarget.Others ? sender : null, lane);
        else if (only is not null)
            output.Send(only.Peer, lane, m_answer.ToArray());
    }

    /// <summary>The number of the next player. After very many players numbers come again, but never one that somebody or something still bears.</summary>
    private int NextNumber()
    {
        do
            m_lastNumber = m_lastNumber % Protocol.MaxPlayerNumber + 1;
        while (FindPlayer(m_lastNumber) is not null || m_views.Keys.Any(id => id / Protocol.ViewsPerPlayer == m_lastNumber));
        return m_lastNumber;
    }

    /// <summary>The former seat if it is free, else another one. Those that were left last are taken last: their people may come back.</summary>
    private int FindSeat(int? former)
    {
        if (former is >= 0 and < Protocol.MaxPlayers and int seat && IsFree(seat))
            return seat;
        do
            m_lastSeat = (m_lastSeat + 1) % Protocol.MaxPlayers;
        while (!IsFree(m_lastSeat));
        return m_lastSeat;

        bool IsFree(int seat) => !m_players.Exists(player => player.Seat == seat);
    }

    private Guest? FindPlayer(int number) => m_players.Find(player => player.Number == number);

    private void SendToAll(WireWriter message, Guest? except = null, Lane lane = Lane.Ordered)
    {
        int receivers = m_players.Count - (except is not null && m_players.Contains(except) ? 1 : 0);
        if (receivers == 0)
            return;
        byte[] bytes = message.ToArray();
        foreach (Guest player in m_players)
            if (player != except)
                output.Send(player.Peer, lane, bytes, receivers);
    }
}
