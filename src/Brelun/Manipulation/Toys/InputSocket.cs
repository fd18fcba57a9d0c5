using Platform.Xr;
using static Brelun.Xr.AbstractInputController;

namespace Brelun.Manipulation;

/// <summary>
/// What a player plugs into to drive a toy. The toy says which inputs it wants and reads them here on every peer: from
/// the driver's controller, or from what the driver's peer sends of it.
/// </summary>
public sealed class InputSocket : Component
{
    /// <summary>Under this key nobody else can take the toy.</summary>
    public const string k_lockKey = "InputSocket";

    /// <summary>Seconds after which it is clear who drives, also if several got in at the same moment.</summary>
    private const double k_timeToAgree = 3;

    private readonly Dictionary<InputCodeAxis, AxisInfo> m_registeredAxis = [];
    private readonly Dictionary<InputCodeKey, bool> m_registeredKeys = [];
    private InputPlug? m_plugConnection;
    private NetView? m_myView;
    private double m_connectedAt;

    public Beacon? m_myBeacon;

    public bool IsConnected() => m_plugConnection.IsAlive();

    /// <summary>Whoever has driven for a while stays in it.</summary>
    private bool HasSettledDriver => IsConnected() && World.Clock.Time > m_connectedAt + k_timeToAgree;

    internal bool IsKeptFrom(int player) => HasSettledDriver && m_plugConnection!.GetOwnerPlayer()?.GetID() != player;

    /// <summary>Declares an axis that the toy reads. The first use counts, if there are several.</summary>
    /// <param name="transmitToOthers">Other peers need it too, to move their copy of the toy.</param>
    public void RegisterAxisUse(InputCodeAxis anAxis, bool transmitToOthers, float deadZone)
    {
        if (m_registeredAxis.TryAdd(anAxis, new AxisInfo(transmitToOthers, deadZone)))
            m_plugConnection.OrNull()?.RegisterAxisUse(anAxis, deadZone);
    }

    public void RegisterKeyUse(InputCodeKey aKey, bool transmitToOthers)
    {
        if (m_registeredKeys.TryAdd(aKey, transmitToOthers))
            m_plugConnection.OrNull()?.RegisterKeyUse(aKey);
    }

    /// <summary>Declares all buttons that a toy's keys stand for. Every peer sees them held.</summary>
    internal void RegisterButtons(GamepadButtons buttons)
    {
        foreach (GamepadButtons button in Enum.GetValues<GamepadButtons>())
            if ((buttons & button) != 0)
                RegisterKeyUse(CodeOf(button), transmitToOthers: true);
    }

    public float GetAxis(InputCodeAxis anAxis) =>
        m_plugConnection.OrNull() is { } plug && m_registeredAxis.TryGetValue(anAxis, out AxisInfo axis) && MayRead(axis.TransmitToOthers) ? plug.GetAxis(anAxis) : 0;

    public bool GetKey(InputCodeKey aKey) => FindPlug(aKey)?.GetKey(aKey) ?? false;

    /// <summary>Whether the key was pressed: true once for each press.</summary>
    public bool GetKeyPress(InputCodeKey aKey) => FindPlug(aKey)?.GetKeyPress(aKey) ?? false;

    internal bool GetKey(GamepadButtons button) => GetKey(CodeOf(button));

    /// <summary>
    /// Whether the button was pressed: true once for each press, for the driver's peer alone, which tells the others
    /// what came of it.
    /// </summary>
    internal bool GetKeyPress(GamepadButtons button) => MayRead(transmitToOthers: false) && GetKeyPress(CodeOf(button));

    [Agreed]
    public void ClearKeyPress(InputCodeKey aKey) => FindPlug(aKey)?.ClearKeyPress(aKey);

    public bool Connect(InputPlug plug)
    {
        if (m_plugConnection.IsAlive() || plug.GetOwnerPlayer() is not { } player)
        {
            Log.Error("tried to connect without disconnecting first");
            return false;
        }
        if (!plug.OnConnect(this))
        {
            Log.Error("socket can't connect to plug");
            return false;
        }
        m_plugConnection = plug;
        m_connectedAt = World.Clock.Time;
        m_myBeacon.OrNull()?.Lock(player.GetID(), k_lockKey);
        foreach ((InputCodeAxis code, AxisInfo axis) in m_registeredAxis)
            plug.RegisterAxisUse(code, axis.DeadZone);
        foreach (InputCodeKey code in m_registeredKeys.Keys)
            plug.RegisterKeyUse(code);
        SceneObject.Notify("InputConnectedEvent");
        if (m_myView.OrNull() is { IsMine: true } view)
            view.Call(nameof(OnRemoteConnect), To.Others, player.GetName());
        return true;
    }

    public void Disconnect()
    {
        // The plug of who leaves the room is just being destroyed, and the toy must come to rest all the same.
        if (!m_plugConnection.IsHeld())
            return;
        InputPlug plug = m_plugConnection;
        SceneObject.Notify("InputDisconnectedEvent");
        // Also when somebody has taken the toy meanwhile: nobody else can say it.
        if (this.IsAlive() && m_myView.OrNull() is { } view && plug.GetOwnerPlayer() is { } driver && driver.IsLocal())
            view.Call(nameof(OnRemoteDisconnect), To.Others, driver.GetName());
        // When somebody got off whose line is dead only he knows.
        if (this.IsAlive() && plug.IsAlive())
            Get<Interactible>()?.NoteLetGo();
        m_plugConnection = null;
        plug.OnDisconnect();
        m_myBeacon.OrNull()?.Unlock(k_lockKey);
    }

    /// <summary>Gives the socket the toy's beacon, and locks that if somebody drives: a newcomer may hear of the driver before the toy has it.</summary>
    internal void SetBeacon(Beacon beacon)
    {
        m_myBeacon = beacon;
        if (m_plugConnection.OrNull()?.GetOwnerPlayer() is { } player)
            beacon.Lock(player.GetID(), k_lockKey);
    }

    protected override void OnCreated()
    {
        m_myView = Get<NetView>();
        m_myView.OrNull()?.KeepWhile(() => HasSettledDriver && m_plugConnection!.GetOwnerPlayer()?.IsLocal() == true);
    }

    protected override void OnStart() => SceneObject.Notify(IsConnected() ? "InputConnectedEvent" : "InputDisconnectedEvent");

    protected override void OnDestroyed() => Disconnect();

    /// <summary>Tells the driver why he suddenly stands in the room again.</summary>
    [Notice]
    private void OnBeingRemovedForAll()
    {
        if (m_plugConnection.OrNull()?.GetOwnerPlayer()?.IsLocal() == true && !World.Service<Handiwork>().HasRemoved(m_myView!.ViewId))
            FloatingTextManager.Instance.DisplayAnswer("Somebody else has removed<br>what you drove");
    }

    /// <summary>Plugs in the player who says so. Only who owns the toy drives it, so nobody can be plugged in by somebody else.</summary>
    [RemoteCall(OfCaller = true)]
    private void OnRemoteConnect(string playerName, Sender sender)
    {
        if (PlayerManager.Instance.GetPlayerByName(playerName) is not { } player)
            Log.Error($"remote connect can't find player {playerName}");
        else if (player.GetID() != sender.PlayerNumber)
            Log.Warning($"Player {sender.PlayerNumber} can't drive for {playerName}");
        else if (m_myView.OrNull() is { IsMine: true })
            // It was taken over while the word was on its way.
            Log.Warning($"player {playerName} attempted remote connect but this view is mine!!");
        else if (player.m_inputPlug.OrNull() is { } plug && plug != m_plugConnection && !IsKeptFrom(sender.PlayerNumber))
        {
            // Nobody drives two toys.
            if (plug.IsConnected())
                plug.Disconnect();
            UnplugDriver();
            Connect(plug);
        }
    }

    /// <summary>Unplugs who drives now. Two took the toy at the same time: the later one has it, and the first one must hear of it.</summary>
    private void UnplugDriver()
    {
        if (m_plugConnection.OrNull()?.GetOwnerPlayer() is { } driver && driver.IsLocal())
            driver.DisconnectFromBeacon();
        else
            Disconnect();
    }

    [RemoteCall]
    private void OnRemoteDisconnect(string playerName, Sender sender)
    {
        if (m_plugConnection.OrNull()?.GetOwnerPlayer()?.GetID() == sender.PlayerNumber)
            Disconnect();
    }

    [Notice]
    private void OnRemotePlayerSpawned(Player player)
    {
        if (m_myView.OrNull() is { IsMine: true } view && m_plugConnection.OrNull()?.GetOwnerPlayer() is { } driver)
            view.RPC_Player(nameof(OnRemoteConnect), player, driver.GetName());
    }

    private InputPlug? FindPlug(InputCodeKey aKey) =>
        m_registeredKeys.TryGetValue(aKey, out bool transmitToOthers) && MayRead(transmitToOthers) ? m_plugConnection : null;

    private bool MayRead(bool transmitToOthers) => transmitToOthers || m_myView.OrNull() is null or { IsMine: true };

    private readonly record struct AxisInfo(bool TransmitToOthers, float DeadZone);
}
