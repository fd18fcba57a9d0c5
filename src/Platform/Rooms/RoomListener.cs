namespace Platform.Rooms;

/// <summary>
/// Hears what happens to the room, between the frames and never inside the call that caused it. Override what you need.
/// </summary>
public abstract class RoomListener : Component
{
    protected virtual void OnConnected() { }
    protected virtual void OnJoinFailed(RoomFailure reason, string text) { }
    protected virtual void OnCreateFailed(RoomFailure reason, string text) { }
    protected virtual void OnJoined() { }
    protected virtual void OnPlayerEntered(RoomPlayer player) { }

    /// <summary>The player's objects stand where they were and have no owner now.</summary>
    protected virtual void OnPlayerLeft(RoomPlayer player) { }

    /// <summary>The line has broken. What is made now still belongs to the room, though nobody there hears of it.</summary>
    protected virtual void OnLineBroken() { }

    protected virtual void OnDisconnected(RoomFailure reason, string text) { }
    protected virtual void OnMasterSwitched(RoomPlayer master) { }

    /// <summary>
    /// Called when a view has another owner: inside <see cref="RoomView.TakeOver"/> for the local player, otherwise
    /// when the relay announces it.
    /// </summary>
    protected virtual void OnOwnershipTransferred(RoomView view, RoomPlayer? before) { }

    internal static Action<RoomListener> Connected() => x => x.OnConnected();
    internal static Action<RoomListener> JoinFailed(RoomFailure reason, string text) => x => x.OnJoinFailed(reason, text);
    internal static Action<RoomListener> CreateFailed(RoomFailure reason, string text) => x => x.OnCreateFailed(reason, text);
    internal static Action<RoomListener> Joined() => x => x.OnJoined();
    internal static Action<RoomListener> PlayerEntered(RoomPlayer player) => x => x.OnPlayerEntered(player);
    internal static Action<RoomListener> PlayerLeft(RoomPlayer player) => x => x.OnPlayerLeft(player);
    internal static Action<RoomListener> LineBroken() => x => x.OnLineBroken();
    internal static Action<RoomListener> Disconnected(RoomFailure reason, string text) => x => x.OnDisconnected(reason, text);
    internal static Action<RoomListener> MasterSwitched(RoomPlayer master) => x => x.OnMasterSwitched(master);
    internal static Action<RoomListener> OwnershipTransferred(RoomView view, RoomPlayer? before) => x => x.OnOwnershipTransferred(view, before);
}
