using Platform.Rooms.Udp;

namespace Brelun.Sharing;

/// <summary>
/// Rooms and their master. There is always a room: an offline one from the start, and on request a named online one.
/// </summary>
public sealed partial class NetManager : RoomListener
{
    private const int k_overloadedAbove = 500;
    private const string k_serverKey = "RoomServer", k_roomKey = "LatestRoom", k_seatKey = "LatestSeat", k_ticketKey = "LatestTicket";

    internal const string k_thisComputer = "localhost";

    private static readonly RoomDetails s_offlineRoom = RoomDetails.Named("Offline_Room");

    private NetView m_myNetview = null!;
    private RoomClient m_client = null!;
    private RoomDetails m_currentRoom;
    private bool m_sendRPCPending;
    private readonly OnceAFrame m_switching = new();

    public static NetManager Instance => World.Current.Single<NetManager>()!;

    /// <summary>Where online rooms are kept, as HOST or HOST:PORT. Remembered for the next start.</summary>
    public string ServerAddress
    {
        get => World.Data.Preferences.Get(k_serverKey, k_thisComputer);
        set => World.Data.Preferences.Set(k_serverKey, value);
    }

    /// <summary>Where this player was last among others, also after a restart. Empty for nowhere.</summary>
    public string LatestRoom => World.Data.Preferences.Get(k_roomKey, "");

    /// <summary>The server that was chosen last, or null as long as nobody has chosen one.</summary>
    public string? RememberedServer => World.Data.Preferences.Has(k_serverKey) ? ServerAddress : null;

    /// <summary>Where others find the same server; null when no network leads there.</summary>
    public RelayAddress? FindServerForOthers()
    {
        var server = RelayAddress.Read(ServerAddress);
        if (ServerAddress == k_thisComputer && World.ServiceOrNull<I_OwnRooms>() is { } rooms)
            server = server with { Port = rooms.Port };
        return !server.IsHere ? server : OwnAddress.Find() is { } own ? server with { Host = own.ToString() } : null;
    }

    /// <summary>The online room to begin in, in place of the offline one. Empty for none.</summary>
    public string StartRoom { get; set; } = "";

    /// <summary>Where this player is, or is on the way to.</summary>
    public RoomDetails Room => m_currentRoom;

    /// <summary>Tells the room apart from those of other people, which may have the same name on another server.</summary>
    internal string RoomKey => IsOnline ? KeyOf(m_currentRoom.roomId) : m_currentRoom.roomId;

    internal string KeyOf(string onlineRoom) => $"{onlineRoom}@{ServerAddress}";

    /// <summary>Whether this player is in a room, in the offline one too.</summary>
    public bool IsConnected => m_client.IsConnected;

    /// <summary>The online room ends with this program.</summary>
    public bool IsHost => ServerAddress == k_thisComputer && World.ServiceOrNull<I_OwnRooms>() is { AreOpen: true };

    public bool IsOnline => m_client is { IsConnected: true, IsOffline: false };
    public bool IsMasterClient => m_client.IsMaster;

    /// <summary>Large uploads wait while this holds.</summary>
    public bool IsNetworkOutgoingDataOverloaded => m_client.QueuedCommands > k_overloadedAbove;

    protected override void OnCreated()
    {
        m_client = World.Room;
        if (World.Data.Preferences.Has(k_seatKey))
            m_client.LastSeat = (LatestRoom, World.Data.Preferences.Get(k_seatKey, 0),
                int.TryParse(World.Data.Secrets.Get(k_ticketKey), out int ticket) ? ticket : 0);
        m_myNetview = Get<NetView>()!;
        World.Sending.Add(FlushIfAsked, FrameOrder.NetworkFlush);
    }

    protected override void OnStart()
    {
        if (StartRoom.Length == 0)
        {
            JoinOfflineRoom();
            return;
        }
        // Also for the services of the room, when nobody has chosen a server.
        World.Data.Preferences.Set(k_serverKey, ServerAddress);
        State = NET_MANAGER_STATE.TRANSITION_ONLINE;
        m_currentRoom = RoomDetails.Named(StartRoom);
        GoOnlineAndJoinRoom();
    }

    protected override void OnDestroyed()
    {
        StopLooking();
        World.Sending.Remove(FlushIfAsked);
    }

    public NetView? FindNetviewById(int id) => m_client.FindView(id) as NetView;

    public RoomPlayer? FindPlayer(int playerId) => m_client.FindPlayer(playerId);

    /// <summary>Makes the object of a template here and on every peer.</summary>
    internal SceneObject? Instantiate(string path, Vector3 position, Quaternion rotation, SpawnData data) =>
        m_client.Instantiate(path, position, rotation, data);

    internal void SetNickname(string nickname) => m_client.SetNickname(nickname);

    public void RequestBecomeMaster()
    {
        if (IsMasterClient)
            Log.Error("why did we request to become master if we already were?");
        else
            SetMasterClient(PlayerManager.Instance.m_localPlayer!.GetID());
    }

    public bool SetMasterClient(int playerId)
    {
        if (FindPlayer(playerId) is not { } player)
        {
            Log.Error("Could not find player to switch master client");
            return false;
        }
        m_client.SetMaster(player);
        return true;
    }

    protected override void OnMasterSwitched(RoomPlayer master)
    {
        MakeMissingStage();
        // Anybody may become master and give it back, without end.
        m_switching.Do(() => World.NotifyAll("OnMasterClientChanged"), After);
    }

    protected override void OnPlayerLeft(RoomPlayer player) => PlayerManager.Instance.OrNull()?.OnNetworkPlayerDisconnected(player.Number);

    /// <summary>Tells everybody how the scene was worked on. The stage listens to its owner alone, and anybody may do so.</summary>
    internal void TellOfWork(int work) => m_myNetview.Call(nameof(OnWork), To.All, work);

    [RemoteCall]
    private void OnWork(int work) => GameManager.Instance.GetStage()?.OnSceneIsWorkedOn(work);

    internal void TellOfSpread(int[] steps) => m_myNetview.Call(nameof(OnSpread), To.All, steps);

    [RemoteCall]
    private void OnSpread(int[] steps) => GameManager.Instance.GetStage()?.OnSceneIsScaled(steps);

    /// <summary>Sends calls at once that must be on their way before what follows.</summary>
    public void SendRPCsNow()
    {
        if (IsConnected)
            m_client.SendNow();
    }

    /// <summary>Sends calls at the end of the frame, all together, however often it is asked for.</summary>
    public void SendRPCsOnLateUpdate() => m_sendRPCPending = true;

    private void FlushIfAsked()
    {
        if (!m_sendRPCPending)
            return;
        m_sendRPCPending = false;
        SendRPCsNow();
    }
}
