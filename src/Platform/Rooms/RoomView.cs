using Platform.Rooms.Wire;

namespace Platform.Rooms;

/// <summary>Makes an object the same one on every peer: its id, its owner, its remote calls and its periodic state.</summary>
public abstract partial class RoomView : Component
{
    private bool m_allowsTakeover = true;

    /// <summary>
    /// Equal on every peer. Views that are part of the scene have fixed ids and no owner; 0 is known to nobody else.
    /// </summary>
    public int ViewId { get; internal set; }

    public RoomPlayer? Owner
    {
        get;
        internal set
        {
            if (field == value)
                return;
            field = value;
            OwnerChanged?.Invoke();
        }
    }

    public event Action? OwnerChanged;

    /// <summary>Number of the player who made it, who may have left; 0 for a part of the scene.</summary>
    public int Maker => MakerOf(ViewId);

    /// <summary>Number of the player who made a view, also of one that is gone.</summary>
    public static int MakerOf(int viewId) => viewId / Protocol.ViewsPerPlayer;

    /// <summary>Whether the local player owns it. False for a view without owner.</summary>
    public bool IsMine => Owner is { IsLocal: true };

    /// <summary>Whether any player may take it over. Without an owner everyone may.</summary>
    public bool AllowsTakeover { get => m_allowsTakeover && !IsLasting; set => m_allowsTakeover = value; }

    /// <summary>Stands as long as its room: nobody can remove it there, and a room has one of each kind, made by its master.</summary>
    public bool IsLasting { get; set; }

    /// <summary>What came along with the order to make the object; set before any hook runs.</summary>
    public object?[] InstantiationData { get; internal set; } = [];

    /// <summary>Whether it was made while the local player was in the room, who has heard all that was said of it to everybody.</summary>
    internal bool IsKnownFromStart { get; set; }

    internal ViewKind Kind => IsLasting ? ViewKind.Lasting : AllowsTakeover ? ViewKind.Free : ViewKind.Fixed;

    internal bool IsOfScene => ViewId < Protocol.ViewsPerPlayer;

    /// <summary>Gives a view that belongs to the scene its fixed id from 1 to 65535, before its hooks run.</summary>
    public void SetSceneViewId(int id)
    {
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(id);
        ArgumentOutOfRangeException.ThrowIfGreaterThanOrEqual(id, Protocol.ViewsPerPlayer);
        ViewId = id;
        World.Room.Register(this);
    }

    /// <summary>
    /// Runs the method of that name marked <see cref="RemoteCallAttribute"/> on any component of this object. The calls of
    /// one player arrive in their order, also between objects made and destroyed; bulk calls keep an order of their own.
    /// </summary>
    public void Call(string method, To to, params object?[] arguments) => World.Room.Call(this, method, to, arguments);

    public void Call(string method, RoomPlayer player, params object?[] arguments) => World.Room.Call(this, method, player, arguments);

    /// <summary>Counts at once here, and is undone if somebody else was faster.</summary>
    public void TakeOver() => World.Room.TakeOver(this);

    /// <summary>Counts when the relay announces it.</summary>
    public void GiveTo(RoomPlayer player) => World.Room.GiveTo(this, player);

    /// <summary>Called when somebody else removes it. All of it still stands.</summary>
    protected internal virtual void OnBeingRemoved() { }

    /// <summary>What this hangs below is about to end, and this isn't.</summary>
    protected internal virtual void OnParentRemoved() { }
}
