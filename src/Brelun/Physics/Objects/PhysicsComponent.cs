/*
 * Ties an object's rigid body to its network view, its Interactible and the shared physics
 * settings. OnCreated makes the body first, because the pending operations and the copied motion
 * are built on it, then looks up the network parts, joins the others and sets the kinematic state.
 * ReadyStateChanged later applies motion that was loaded too early, and OnDestroyed undoes the
 * registrations. The ready flag and m_ownsSlot carry what these stages must know of each other.
 */
namespace Brelun.Physics;

/// <summary>
/// Gives a placed object rigid-body physics on every peer: its shared settings, its own gravity, how it is held and
/// thrown, and its motion on the other peers.
/// </summary>
public sealed partial class PhysicsComponent : Component, I_InteractibleExtension, I_InteractiblePlacementOverride,
    I_PropertyClassComponent, I_NetworkComponent, I_DataStreamComponent, NetworkObject.I_ReadyStateObserver, I_SaveHook, I_LoadHook, I_StandsFree
{
    private RigidBody? m_myBody;
    private PendingRigidbodyFixedUpdateOps m_pendingFixedUpdateOps = null!;
    private Interactible? m_myInteractible;
    private NetView? m_myNetview;
    private NetworkObject? m_myNetworkObject;
    private I_ForceField? m_gravitationalField;
    /// <summary>
    /// True only if this component took the data stream slot itself, so that OnDestroyed doesn't
    /// remove another one's observer.
    /// </summary>
    private bool m_ownsSlot;

    private float CurrentScale => m_myInteractible.OrNull()?.m_currentScale ?? 1;

    /// <summary>
    /// Goes by the body, not by this component, so it is also true before the first GetRigidBody
    /// call.
    /// </summary>
    public bool IsDestroyed() => !m_myBody.IsAlive();

    /// <summary>The object's rigid body, found or added on first use.</summary>
    public RigidBody GetRigidBody()
    {
        if (m_myBody.IsAlive())
            return m_myBody;
        // A body that was already there is set up the same way: if it came with the engine's
        // gravity switched on, it loses it here.
        m_myBody = Get<RigidBody>() ?? SceneObject.Add<RigidBody>();
        m_myBody.UsesGravity = false;
        m_myBody.IsInterpolated = true;
        IsIdle = false;
        return m_myBody;
    }

    bool I_NetworkComponent.RequiresViewSync() => false;
    void I_NetworkComponent.OnComponentAttached() { }

    void I_NetworkComponent.OnBeforeCompomentDestroy()
    {
        PhysicsManager.Instance.OrNull()?.UnRegisterPhysicsComponent(this);
        m_myBody.OrNull()?.DestroyNow();
    }

    protected override void OnCreated()
    {
        // Fills m_myBody, on which the two constructors below rely.
        GetRigidBody();
        m_pendingFixedUpdateOps = new PendingRigidbodyFixedUpdateOps(m_myBody!);
        m_copiedMotion = new CopiedMotion(m_myBody!);
        m_myNetview = Get<NetView>();
        if (m_myNetview.IsAlive())
            m_myNetview.OwnerChanged += NoteOwnerChanged;
        m_myNetworkObject = Get<NetworkObject>();
        m_myNetworkObject.OrNull()?.AddReadyStateObserver(this);
        // Without a NetworkObject no ready notice would come, so the object counts as ready from
        // the start and LoadDataEvent applies saved motion at once.
        m_networkObjectIsReady = m_myNetworkObject.OrNull()?.IsReady ?? true;
        m_myNetworkObject.OrNull()?.SetCollisionLayer(Layers.DynamicObj);
        JoinInteractible();
        TakeDataStreamSlot();
        JoinProperties();
        SetIsKinematicState(force: true);
        GroupChanged();
    }

    protected override void OnStart()
    {
        m_shared.ShareFirst();
        ApplyScale(CurrentScale);
    }

    protected override void OnDisabled()
    {
        // The pull is cleared here so that it doesn't outlast the time this component is enabled.
        if (m_myBody.IsAlive())
            m_myBody.SteadyPull = default;
        if (m_bodyConstraints != BodyConstraints.None && m_myBody.IsAlive())
            ResetInertiaTensor();
    }

    protected override void OnDestroyed()
    {
        m_gravitationalField?.DestroyComponent();
        m_myNetview?.OwnerChanged -= NoteOwnerChanged;
        if (m_ownsSlot)
            m_myNetview!.RemoveDataStreamObserver(this, NetView.ReservedDataStreams.SOCKET_3_PHYSICSCOMPONENT);
        m_myNetworkObject?.SetCollisionLayer(Layers.StaticObj);
        m_myNetworkObject?.RemoveReadyStateObserver(this);
        m_shared.Leave();
        m_myInteractible?.UnRegisterExtension(this);
        m_myInteractible?.SetPlacementOverride(null);
    }

    private void NoteOwnerChanged() => IsIdle = false;

    /// <summary>Listens to the object's handling, first of all, so that the body is still by the time others act.</summary>
    private void JoinInteractible()
    {
        m_myInteractible = Get<Interactible>();
        m_myInteractible.OrNull()?.RegisterExtension(this, first: true);
        m_myInteractible.OrNull()?.SetPlacementOverride(this);
    }

    private void TakeDataStreamSlot()
    {
        const int slot = NetView.ReservedDataStreams.SOCKET_3_PHYSICSCOMPONENT;
        // If the slot is taken, this component streams nothing through it and m_ownsSlot stays
        // false.
        if (!m_myNetview.IsAlive() || m_myNetview.IsDataStreamInUse(slot))
            return;
        m_myNetview.AddDataStreamComponent(this, slot);
        m_ownsSlot = true;
    }

    private void JoinProperties()
    {
        if (m_shared.Join())
            PhysicsManager.Instance.OrNull()?.RegisterPhysicsComponent(this);
        else
            Log.Error("ERROR: physicsComponent missing propertyclass");
    }

    /// <summary>
    /// LoadDataEvent only stores the motion while the flag is false. Loaded first and ready later,
    /// it is applied here; ready first, LoadDataEvent applies it itself. ApplySavedState clears
    /// what it takes, so a second notice changes nothing.
    /// </summary>
    void NetworkObject.I_ReadyStateObserver.ReadyStateChanged(bool isReady)
    {
        m_networkObjectIsReady = isReady;
        if (isReady && m_needsRoom)
            FindRoom();
        NoteAhead();
        SetIsKinematicState(force: false);
        m_gravitationalField.OrNull()?.ObjectReadyStateChanged(isReady);
        if (isReady)
            ApplySavedState();
    }
}
