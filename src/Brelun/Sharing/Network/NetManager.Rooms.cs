using Platform.Text;

namespace Brelun.Sharing;

public sealed partial class NetManager
{
    /// <summary>Seconds after which a newcomer reads where they are: they are put at a place of their own first and get the menu.</summary>
    private const float k_timeToArrive = 2;

    /// <summary>Seconds in a room after which a stage would have come, if its master had made one.</summary>
    private const float k_longestWithoutStage = 8;

    /// <summary>
    /// Seconds between two rooms after a failure, when there is something to read. Who goes home by choice finds the
    /// own things there at once.
    /// </summary>
    private const float k_pauseBetweenRooms = 2;

    private const float k_timeBetweenWords = 3;

    /// <summary>The old room is left and the server was called, on the way to an online room.</summary>
    private bool m_hasCalledServer;

    /// <summary>The line broke once between the server's answer and the room, and the server was called again.</summary>
    private bool m_hasCalledAgain;

    private SCENE_OF m_sceneOf;

    public enum NET_MANAGER_STATE { NONE, DISCONNECTED, IN_ROOM, TRANSITION_OFFLINE, TRANSITION_ONLINE }

    /// <summary>Whose scene one leaves by changing rooms: one's own, at home or in an online room, or that of others who stay there.</summary>
    public enum SCENE_OF { OFFLINE_ROOM, ONLINE_ROOM, OTHERS }

    public NET_MANAGER_STATE State { get; private set; }

    /// <summary>The online room where this player didn't reach the others, until the next try.</summary>
    internal (RoomDetails Room, RoomFailure Reason)? Missed { get; set; }

    /// <summary>Whether it is in an online room without a connection, until the user says what to do.</summary>
    internal bool HasLostLine => State == NET_MANAGER_STATE.IN_ROOM && !m_client.IsConnected;

    /// <summary>Leaves the offline room for a named one, which is made if nobody is there.</summary>
    public void ConnectToOnlineRoom(RoomDetails aRoom)
    {
        if (IsOnline)
        {
            Tell("Joining a different room<br>is not coded yet. Go offline first");
            Log.Error("Joining a different room<br>is not coded yet. Go offline first");
            return;
        }
        Leave(NET_MANAGER_STATE.TRANSITION_ONLINE, aRoom);
    }

    public void GoOffline()
    {
        if (!IsOnline && !HasLostLine)
        {
            Log.Error("you were already offline!");
            return;
        }
        Missed = null;
        if (m_client.Players.Count > 1)
            m_sceneOf = SCENE_OF.OTHERS;
        Leave(NET_MANAGER_STATE.TRANSITION_OFFLINE, s_offlineRoom);
    }

    protected override void OnConnected() => m_client.Join(m_currentRoom.roomId);

    protected override void OnJoinFailed(RoomFailure reason, string text)
    {
        // A room of the same name for those of this version.
        if (reason == RoomFailure.VersionDiffers)
            Missed = (m_currentRoom, reason);
        if (reason is RoomFailure.RoomUnknown or RoomFailure.VersionDiffers)
            m_client.Create(m_currentRoom.roomId);
        else
            GiveUp(text, reason);
    }

    protected override void OnCreateFailed(RoomFailure reason, string text)
    {
        // Somebody made it since we asked for it.
        if (reason == RoomFailure.RoomExists)
            m_client.Join(m_currentRoom.roomId);
        else
            GiveUp(text, reason);
    }

    protected override void OnJoined()
    {
        Log.Info($"Joined Room {m_currentRoom.title} - {m_client.RoomName}");
        State = NET_MANAGER_STATE.IN_ROOM;
        m_hasCalledAgain = false;
        m_sceneOf = IsOnline ? SCENE_OF.ONLINE_ROOM : SCENE_OF.OFFLINE_ROOM;
        World.NotifyAll("OnRoomIsEntered");
        BinaryBlobExchange.Instance.OrNull()?.JoinedRoom(m_currentRoom.roomId);
        MakeMissingStage();
        if (!IsOnline)
            return;
        RememberRoom();
        After(k_timeToArrive, TellRoom);
        Cancel(ReplaceIdleMaster);
        After(k_longestWithoutStage, ReplaceIdleMaster);
    }

    private void RememberRoom()
    {
        World.Data.Preferences.Set(k_roomKey, m_currentRoom.roomId);
        if (m_client.LastSeat is not var (_, seat, ticket))
            return;
        World.Data.Preferences.Set(k_seatKey, seat);
        World.Data.Secrets.Set(k_ticketKey, $"{ticket}");
    }

    private void TellRoom() =>
        Tell($"Joined Room:<br>{m_currentRoom.title.AsLetters()}{(Missed is var (_, reason) ? $"<br>{Explain(reason)}" : "")}");

    /// <summary>Makes the stage if there is none: the first in a room does, and so does who becomes master because the first was gone too soon.</summary>
    private void MakeMissingStage()
    {
        if (IsMasterClient && !GameManager.Instance.m_stage.IsAlive())
            ItemManager.Instance.Spawn(GameManager.m_stageItemId, ItemType.Internal, Vector3.Zero, Quaternion.Identity, 0);
    }

    /// <summary>Becomes master where the master makes no stage: without one there is neither a scene nor a menu.</summary>
    private void ReplaceIdleMaster()
    {
        if (State == NET_MANAGER_STATE.IN_ROOM && IsOnline && !IsMasterClient && !GameManager.Instance.m_stage.IsAlive())
            SetMasterClient(m_client.LocalPlayer.Number);
    }

    protected override void OnLineBroken() => World.NotifyAll("OnRoomIsBeingLeft");

    protected override void OnDisconnected(RoomFailure reason, string text)
    {
        Log.Info($"Disconnected: {reason} {text}");
        switch (State)
        {
            case NET_MANAGER_STATE.TRANSITION_OFFLINE:
                DisconnectedAndGoOffline(pause: 0);
                break;
            case NET_MANAGER_STATE.TRANSITION_ONLINE when !m_hasCalledServer:
                DisconnectedAndReconnect();
                break;
            // A busy server may take somebody in, and a moment later not know him yet.
            case NET_MANAGER_STATE.TRANSITION_ONLINE when reason == RoomFailure.ConnectionLost && !m_hasCalledAgain:
                m_hasCalledAgain = true;
                Schedule(GoOnlineAndJoinRoom, k_pauseBetweenRooms);
                break;
            case NET_MANAGER_STATE.TRANSITION_ONLINE:
                GoOfflineWithoutInternet(reason);
                break;
            case var _ when reason == RoomFailure.HostLeft:
                GiveUp(Explain(reason), reason);
                break;
            default:
                if (PlayerManager.Instance.OrNull()?.m_localPlayer is { } player && player.IsAlive())
                    AskWhatToDo(player, reason);
                else
                    GoOfflineWithoutInternet(reason);
                break;
        }
    }

    /// <summary>Lets the user choose between trying again and the offline room, by two words: no icon tells them apart.</summary>
    private void AskWhatToDo(Player player, RoomFailure reason) =>
        player.ShowTwoButtonModalDialog("Disconnected", $"{Explain(reason)}<br>What you made is kept.", "Reconnect", "Offline", null, null,
            DisconnectedAndReconnect, DisconnectedAndGoOffline, needsAnswer: true);

    internal static string Explain(RoomFailure reason) => reason switch
    {
        RoomFailure.ServerUnreachable => "The server can't be reached.",
        RoomFailure.ConnectionLost => "The connection was lost.",
        RoomFailure.RoomFull => "The room is full.",
        RoomFailure.RoomUnknown => "There is no such room.",
        RoomFailure.RoomExists => "There is such a room already.",
        RoomFailure.VersionDiffers => "The others use another version.",
        RoomFailure.HostLeft => "The host has closed the room.",
        _ => "The server refused it.",
    };

    private void GoOfflineWithoutInternet(RoomFailure reason)
    {
        Log.Warning("Disconnected and no player to show it. Going offline, (no internet almost certainly)");
        GiveUp("Offline, no internet?", reason);
    }

    private void GiveUp(string why, RoomFailure reason)
    {
        Tell(why);
        Missed = (m_currentRoom, reason);
        DisconnectedAndGoOffline();
    }

    /// <summary>Says again and again that the program is connecting: it may take long, in an empty room.</summary>
    private void TellConnecting()
    {
        if (State != NET_MANAGER_STATE.TRANSITION_ONLINE)
            return;
        Tell("Connecting...");
        After(k_timeBetweenWords, TellConnecting);
    }

    private void DisconnectedAndReconnect()
    {
        State = NET_MANAGER_STATE.TRANSITION_ONLINE;
        ClearEverything();
        Schedule(GoOnlineAndJoinRoom, k_pauseBetweenRooms);
        TellConnecting();
    }

    private void DisconnectedAndGoOffline() => DisconnectedAndGoOffline(k_pauseBetweenRooms);

    private void DisconnectedAndGoOffline(float pause)
    {
        State = NET_MANAGER_STATE.TRANSITION_OFFLINE;
        ClearEverything();
        Schedule(JoinOfflineRoom, pause);
    }

    /// <summary>Begins a change of room after a pause. There is one at a time: the last one asked for counts.</summary>
    private void Schedule(Action next, float pause)
    {
        Cancel(GoOnlineAndJoinRoom);
        Cancel(JoinOfflineRoom);
        After(pause, next);
    }

    private void GoOnlineAndJoinRoom()
    {
        m_hasCalledServer = true;
        Missed = null;
        m_client.Connect(ServerAddress, AppVersion.Text);
    }

    private void JoinOfflineRoom()
    {
        m_currentRoom = s_offlineRoom;
        m_client.GoOffline();
    }

    private void Leave(NET_MANAGER_STATE towards, RoomDetails nextRoom)
    {
        StopLooking();
        World.NotifyAll("OnRoomIsBeingLeft");
        State = towards;
        m_currentRoom = nextRoom;
        m_hasCalledServer = m_hasCalledAgain = false;
        m_client.Disconnect();
    }

    /// <summary>Removes the whole scene, on this peer only: it belongs to the room that was left.</summary>
    private void ClearEverything()
    {
        Cancel(TellRoom);
        World.NotifyAll("OnSceneIsBeingLeft", m_sceneOf);
        // The menus on the user's hands stay: only now, because an editor that closes puts them on again.
        BeaconTrackerManager.Instance.OrNull()?.SetToNull_Mode();
        m_client.Leave();
        if (GameManager.Instance.m_stage.OrNull() is { } stage)
        {
            World.Service<RemovedThings>().Leave();
            DestroyNetworkObject(stage.SceneObject);
        }
        m_client.DestroyAll();
        GameManager.Instance.m_stage = null;
    }

    private static void Tell(string text) => FloatingTextManager.Instance.OrNull()?.Display(text);
}
