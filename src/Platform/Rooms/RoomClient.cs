namespace Platform.Rooms;

/// <summary>A world's door to its room. Every world begins outside of any.</summary>
public sealed partial class RoomClient
{
    /// <summary>In the offline room or connected to a relay.</summary>
    public bool IsConnected { get; private set; }

    public bool IsOffline { get; private set; }
    public bool IsInRoom { get; private set; }
    public string RoomName { get; private set; } = "";
    public RoomPlayer? LocalPlayer { get; private set; }
    public RoomPlayer? Master { get; private set; }
    public bool IsMaster => Master is { IsLocal: true };
    public IReadOnlyList<RoomPlayer> Players { get; private set; } = [];

    /// <summary>Messages of about 1 KB that wait to leave.</summary>
    public int QueuedCommands => 0;

    /// <summary>Same calls and answers, no one else there.</summary>
    public void GoOffline() { }

    public void Connect(string address, string version) { }
    public void Disconnect() { }
    public void Join(string roomName) { }
    public void Create(string roomName, int maxPlayers = 10) { }
    public void Leave() { }
    public void SetMaster(RoomPlayer player) { }
    public void SetNickname(string nickname) { }
    public RoomView? FindView(int viewId) => null;

    /// <summary>Makes the object here and on every peer, now and for all who come later.</summary>
    public SceneObject Instantiate(string templatePath, Vector3 position, Quaternion rotation, params object?[] data) =>
        throw new InvalidOperationException("Not in a room");

    /// <summary>Only its owner or the master may.</summary>
    public void Destroy(RoomView view) { }

    public void DestroyAll() { }

    /// <summary>Sends queued calls now instead of with the next of 30 ticks a second.</summary>
    public void SendNow() { }
}

/// <summary>Hears what happens to the room. Override what you need.</summary>
public abstract class RoomListener : Component
{
    protected virtual void OnConnected() { }
    protected virtual void OnJoinFailed(RoomFailure reason, string text) { }
    protected virtual void OnCreateFailed(RoomFailure reason, string text) { }
    protected virtual void OnJoined() { }
    protected virtual void OnPlayerEntered(RoomPlayer player) { }
    protected virtual void OnPlayerLeft(RoomPlayer player) { }
    protected virtual void OnDisconnected(RoomFailure reason, string text) { }
    protected virtual void OnMasterSwitched(RoomPlayer master) { }
    protected virtual void OnOwnershipTransferred(RoomView view, RoomPlayer? before) { }
}

public enum RoomFailure { None, ServerUnreachable, ConnectionLost, RoomFull, RoomUnknown, RoomExists, VersionDiffers, Refused }
