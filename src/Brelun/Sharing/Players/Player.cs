namespace Brelun.Sharing;

/// <summary>
/// One user in the room. The copy on the user's own peer owns the body parts, puts windows before the user and drives
/// toys; the copies elsewhere are there to be found.
/// </summary>
[FrameOrder(FrameOrder.Players)]
public sealed partial class Player : NetworkObject
{
    /// <summary>Seconds after one's arrival in which one hears of everything.</summary>
    private const double k_timeToHearAll = 60;

    private const float k_settlingTime = 0.25f;

    private RoomPlayer? m_rpcPlayer;
    private bool m_isLocal;
    private double m_start;

    /// <summary>The owner's number in the room.</summary>
    public int m_playerId { get; private set; }

    /// <summary>Name of the player, by which the room knows the owner, too.</summary>
    public string m_playerName { get; private set; } = "";

    public InputPlug? m_inputPlug { get; private set; }

    /// <summary>Whether this is the peer's own player.</summary>
    public bool IsLocal() => m_isLocal;

    public override bool IsPartOfPerson => true;

    /// <summary>Seconds that the player is in this room.</summary>
    internal double Age => World.Clock.Time - m_start;

    /// <summary>Still hears from others how things stood before.</summary>
    internal bool IsNew => Age <= k_timeToHearAll;

    public int GetID() => m_playerId;
    public void SetID(int id) => m_playerId = id;
    public string GetName() => m_playerName;
    public void SetName(string name) => m_playerName = name;
    public RoomPlayer? GetRPCPlayer() => m_rpcPlayer;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_inputPlug = Get<InputPlug>();
        m_rpcPlayer = m_networkView.OrNull()?.Owner;
        m_isLocal = IsNetworkViewMine;
        if (m_isLocal)
            MakeBodyParts();
    }

    protected override void OnStart()
    {
        base.OnStart();
        m_start = World.Clock.Time;
        PlayerManager.Instance.PlayerSpawned(this);
        if (!m_isLocal)
        {
            m_sightPart.SceneObject.SetActive(false);
            return;
        }
        // Its assistant goes by the player's name and hangs where the player does.
        m_uiPlacementModule = new PlayerUIPlacementModule(this);
        BindBodyParts();
        BeaconTrackerManager.Instance.OrNull()?.SetToEditMode();
        After(k_settlingTime, LocalAfterStart);
    }

    protected override void OnFrame()
    {
        if (!m_isLocal)
            return;
        Pose head = GameCamera.Head;
        Transform.SetPose(head.Position, Rotation.LookRotation(head.Forward));
        SceneObject? toy = GameManager.Instance.m_localConnectedToy;
        if (toy.IsHeld() && !toy.IsAlive())
            DisconnectFromBeacon();
        ChooseActiveBodyParts();
        m_uiPlacementModule!.Update();
    }

    protected override void OnDestroyed()
    {
        m_uiPlacementModule?.PlayerIsBeingDestroyed();
        m_uiPlacementModule = null;
        if (m_isLocal)
        {
            BeaconTrackerManager.Instance.OrNull()?.SetToNull_Mode();
            ReleaseBodyParts();
        }
        // Nobody was told of somebody who came and went within a frame.
        if (m_playerName.Length > 0)
            PlayerManager.Instance.OrNull()?.PlayerDespawned(this);
        base.OnDestroyed();
    }

    private void LocalAfterStart()
    {
        if (GameManager.Instance.GetStage() is { } stage)
            stage.LocalPlayerReady();
        else
            Log.Error("couldn't find stage after player finished loading!!");
    }
}
