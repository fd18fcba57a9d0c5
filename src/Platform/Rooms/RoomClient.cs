using Platform.Rooms.Udp;
using Platform.Rooms.Wire;
using Platform.Storage;

namespace Platform.Rooms;

/// <summary>A world's door to its room. Every world begins outside of any.</summary>
public sealed partial class RoomClient : I_LinkListener
{
    private readonly World m_world;
    private readonly List<RoomPlayer> m_players = [];

    /// <summary>The next number of each player who left and has come back, by the one before.</summary>
    private readonly Dictionary<int, int> m_nextNumbers = [];
    private readonly Queue<Action> m_news = new();
    private I_RoomLink? m_link;

    internal RoomClient(World world)
    {
        m_world = world;
        world.Delivering.Add(Receive);
        world.Sending.Add(SendOnTick);
        world.Closing.Add(CloseLink);
    }

    /// <summary>How relays are reached; tests put a <see cref="MemoryRelay"/> here.</summary>
    public I_RoomNetwork Network { get; set; } = new UdpNetwork();

    /// <summary>The kinds of values that calls and instantiation data may carry.</summary>
    public ValueCodec Values { get; } = new() { MaxValues = 100_000 };

    /// <summary>It is in the offline room, or connected to a relay.</summary>
    public bool IsConnected { get; private set; }

    public bool IsOffline { get; private set; }
    public bool IsInRoom { get; private set; }

    /// <summary>
    /// The seat that the player had last among others. In the same room it is asked for again; the ticket tells the relay that it was this player's.
    /// </summary>
    public (string Room, int Seat, int Ticket)? LastSeat { get; set; }

    public string RoomName { get; private set; } = "";

    /// <summary>Its number is 0 outside of a room.</summary>
    public RoomPlayer LocalPlayer { get; } = new() { IsLocal = true };

    public RoomPlayer? Master { get; private set; }

    /// <summary>Whether the local player decides in the room. True outside of a room: nobody else decides there.</summary>
    public bool IsMaster => Master is null or { IsLocal: true };

    public IReadOnlyList<RoomPlayer> Players => m_players;

    /// <summary>Goes to the offline room: same calls and answers, no one else there.</summary>
    public void GoOffline()
    {
        EndSession();
        IsConnected = IsOffline = true;
        m_link = new MemoryRelay().Connect("", "", this);
    }

    /// <param name="address">HOST or HOST:PORT.</param>
    /// <param name="version">Players of different versions never share a room.</param>
    public void Connect(string address, string version)
    {
        EndSession();
        Traffic.Reset();
        m_link = Network.Connect(address, version, this);
    }

    /// <summary>Leaves the room and its relay, also where the line was lost before: whoever leaves hears that it is done.</summary>
    public void Disconnect()
    {
        I_RoomLink? link = m_link;
        EndSession();
        if (link?.HasAllArrived == true)
            HeardUntil = Math.BitIncrement(m_world.Clock.UnscaledTime);
        Tell(RoomListener.Disconnected(RoomFailure.None, "Left"));
    }

    /// <summary>Enters a room. Offline it need not exist.</summary>
    public void Join(string roomName)
    {
        if (IsOffline)
            Create(roomName);
        else
            SendAtOnce(AddFormerSelf(m_message.Begin(Message.Join).Text(roomName), roomName));
    }

    public void Create(string roomName) =>
        SendAtOnce(AddFormerSelf(m_message.Begin(Message.Create).Text(roomName).Number(Protocol.MaxPlayers), roomName));

    private WireWriter AddFormerSelf(WireWriter message, string roomName)
    {
        bool isBack = !IsOffline && LastSeat?.Room.Equals(roomName, StringComparison.OrdinalIgnoreCase) == true;
        // No seat has the number of all, and no ticket is 0.
        (int seat, int ticket) = isBack ? (LastSeat!.Value.Seat, LastSeat.Value.Ticket) : (Protocol.MaxPlayers, 0);
        return message.Number(seat).Number(ticket).Number(Protocol.KnowsWhispers);
    }

    public void Leave()
    {
        if (!IsInRoom)
            return;
        SendAtOnce(m_message.Begin(Message.Leave));
        LeaveRoom();
    }

    /// <summary>Makes somebody the master. Anyone may ask for it, and the master may hand it to anyone.</summary>
    public void SetMaster(RoomPlayer player) => Queue(m_message.Begin(Message.Master).Number(player.Number));

    public void SetNickname(string nickname)
    {
        LocalPlayer.Nickname = Protocol.Shorten(nickname);
        if (IsConnected)
            Queue(m_message.Begin(Message.Nickname).Text(LocalPlayer.Nickname));
    }

    /// <summary>When the relay last heard all, in the world's unscaled time: what was done here from then on may never have reached it.</summary>
    public double HeardUntil { get; private set; }

    public RoomPlayer? FindPlayer(int number) => m_players.Find(player => player.Number == number);

    /// <summary>Finds somebody by any number that he has had in this room, as the maker of a thing: who comes back gets another one.</summary>
    public RoomPlayer? FindPerson(int number)
    {
        while (m_nextNumbers.TryGetValue(number, out int next))
            number = next;
        return FindPlayer(number);
    }

    private void EndSession()
    {
        CloseLink();
        IsConnected = IsOffline = false;
        m_outbox.Clear();
        LeaveRoom();
    }

    private void CloseLink()
    {
        if (m_link is not null)
            SendNow();
        m_link?.Dispose();
        m_link = null;
    }

    private void LeaveRoom()
    {
        IsInRoom = false;
        RoomName = "";
        Master = null;
        LocalPlayer.Number = 0;
        m_players.Clear();
        foreach (RoomView view in m_views.Values)
            if (!view.IsMine)
                view.Owner = null;
    }

    /// <summary>Keeps news for the next frame.</summary>
    private void Tell(Action<RoomListener> news) => m_news.Enqueue(() => TellNow(news));

    private void TellNow(Action<RoomListener> news)
    {
        foreach (RoomListener listener in m_world.FindAll<RoomListener>())
        {
            if (!listener.IsAlive())
                continue;
            try
            {
                news(listener);
            }
            catch (Exception e)
            {
                Log.Error($"{listener} failed in news of the room", e);
            }
        }
    }
}
