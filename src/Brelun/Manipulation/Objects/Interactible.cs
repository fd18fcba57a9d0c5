namespace Brelun.Manipulation;

/// <summary>
/// Lets users hold, move, turn, scale and lock an object. It is the one door for all such changes, and every peer sees
/// them.
/// </summary>
public partial class Interactible : Component, I_SaveHook, I_LoadHook
{
    /// <summary>Seconds by which a timer may be early.</summary>
    private const double k_hair = 0.001;

    private readonly Observers<I_InteractibleExtension> m_extensions = new();
    private readonly ListenerList m_onScaleChangedListeners = new();

    private Transform? m_modelTransform;
    private I_InteractiblePlacementOverride? m_placementOverride;
    private NetView? m_networkView;
    private bool m_ownsSlot;
    private float m_scaleToSetOnStart = 1;

    /// <summary>Somebody has told where it is, how large, and whether it is pinned.</summary>
    internal bool m_remoteSyncValuesRCV { get; private set; }

    public Beacon? m_myBeacon;

    /// <summary>Factor of the child "Model", which carries everything that grows and shrinks.</summary>
    public float m_currentScale = 1;

    public bool m_isNetworked = true;

    /// <summary>A held object without physics of its own pushes what is in its way.</summary>
    public bool m_transformWithRigidbody = true;

    public bool m_translationSupport = true;
    public bool m_rotationSupport = true;
    public bool m_scaleSupport = true;
    public bool m_snappingSupport = true;

    /// <summary>Off for what can't be removed or saved, such as the bar of a window.</summary>
    public bool m_hasMenu = true;

    /// <summary>Any of them: it is scaled along its axes and not as a whole.</summary>
    public bool m_scaleX, m_scaleY, m_scaleZ;

    public bool m_rotationX = true, m_rotationY = true, m_rotationZ = true;
    public BoundsType m_BoundsType;
    public Bounds m_CustomBounds;

    /// <summary>Users may not move it.</summary>
    public bool m_isLockedToTransform;

    public enum BoundsType { Auto, Custom }

    /// <summary>It can be put down on something, also while it isn't solid.</summary>
    internal virtual bool CanStand => true;

    public Beacon? GetBeacon() => m_myBeacon.OrNull();

    /// <summary>
    /// The point of its box that is nearest to another, for the beam of a window that works on it: one to the middle of
    /// a word would strike it out.
    /// </summary>
    internal Vector3 GetNearestPoint(Vector3 from) => GetBeacon()?.GetCollider().ClosestPoint(from) ?? Transform.Position;

    public virtual Transform GetBeaconParentTransform() => Transform;
    public virtual Persistence? GetPersistence() => Get<Persistence>();
    public virtual bool IsLockedForTransform() => m_isLockedToTransform;
    public virtual bool IsNetworked => m_isNetworked;

    public void SetModelTransform(Transform? model) => m_modelTransform = model;

    /// <summary>Lets another component move the object from now on, or nobody else again.</summary>
    public void SetPlacementOverride(I_InteractiblePlacementOverride? placementOverride) => m_placementOverride = placementOverride;

    public void AddOnScaleChangedListener(Action listener) => m_onScaleChangedListeners.Add(listener);
    public void RemoveOnScaleChangedListener(Action listener) => m_onScaleChangedListeners.Remove(listener);

    /// <param name="first">It is told before all others.</param>
    public void RegisterExtension(I_InteractibleExtension anExtension, bool first = false)
    {
        if (!m_extensions.Add(anExtension, first))
            Log.Error($"Attempted to add extension twice: {anExtension}");
    }

    public void UnRegisterExtension(I_InteractibleExtension anExtension)
    {
        if (!m_extensions.Remove(anExtension))
            Log.Error("Attempted to UnRegisterExtension but it's not registered");
    }

    protected override void OnCreated()
    {
        m_scaleToSetOnStart = m_currentScale;
        if (!IsNetworked)
            return;
        m_networkView = Get<NetView>();
        if (!m_networkView.IsAlive())
            Log.Error($"interactible supposed to be networked but doesn't have a netview, is everything ok? {SceneObject.Name}");
        else
        {
            TakeDataStreamSlot();
            m_networkView.KeepWhile(() => IsInOwnHand);
        }
    }

    protected override void OnStart()
    {
        m_myBeacon = Beacon.GetOrCreateBeacon(SceneObject, nameof(Layers.Interactible), GetBeaconParentTransform(), m_BoundsType == BoundsType.Custom, m_CustomBounds);
        AdvertiseOperations(m_myBeacon);
        if (m_networkView.OrNull() is { IsMine: true } && !m_remoteSyncValuesRCV)
            ShareLoadedValues();
        m_myBeacon.SetEnabledState(IsActiveAndEnabled);
        // Newcomers may have heard of it before.
        if (IsHeldBySomebodyElse)
            m_myBeacon.Lock(m_holderId, null);
        TransfLock(m_isLockedToTransform);
    }

    protected override void OnEnabled() => m_myBeacon.OrNull()?.SetEnabledState(true);
    protected override void OnDisabled() => m_myBeacon.OrNull()?.SetEnabledState(false);

    protected override void OnDestroyed()
    {
        if (m_ownsSlot)
            m_networkView!.RemoveDataStreamObserver(this, NetView.ReservedDataStreams.SOCKET_0_INTERACTIBLE);
        if (m_myBeacon is null)
            return;
        if (m_myBeacon.IsBeingHandled())
            BeaconTrackerManager.Instance.OrNull()?.StopTargettingBeaconForAll(m_myBeacon);
        m_myBeacon.SceneObject.Destroy();
    }

    /// <summary>Ends the object on every peer. False when its owner does not give it away.</summary>
    public bool DespawnRequest()
    {
        if (m_networkView.OrNull()?.TryTakeOver() != true)
        {
            Log.Warning("the view is not mine yet, cant' despawn");
            return false;
        }
        World.Service<Handiwork>().Note(Handiwork.DEED.REMOVED, m_networkView);
        NetManager.Instance.DestroyNetworkObject(SceneObject);
        return true;
    }

    /// <summary>Tells the others what was loaded: only the owner has read it from the file.</summary>
    private void ShareLoadedValues()
    {
        if (m_scaleSupport)
        {
            m_scaleOrder.Send(m_networkView!, nameof(RestoreScale), m_scaleToSetOnStart);
            RestoreScale(m_scaleToSetOnStart);
        }
        if (m_isLockedToTransform)
            SetIsLockedLocal(true);
    }

    private Transform? FindModel() => SceneObject.FindChild("Model")?.Transform;

    private void AdvertiseOperations(Beacon beacon)
    {
        if (m_translationSupport)
            beacon.AddOperationSupport(Beacon.SUPPORTED_OPERATIONS.EDIT_TRANSLATE);
        if (m_rotationSupport)
            beacon.AddOperationSupport(Beacon.SUPPORTED_OPERATIONS.EDIT_ROTATE);
        if (m_scaleX || m_scaleY || m_scaleZ)
            beacon.AddOperationSupport(Beacon.SUPPORTED_OPERATIONS.EDIT_SCALE_XYZ);
        else if (m_scaleSupport)
            beacon.AddOperationSupport(Beacon.SUPPORTED_OPERATIONS.EDIT_SCALE);
        if (!m_hasMenu)
            beacon.AddOperationSupport(Beacon.SUPPORTED_OPERATIONS.CONTEXT_DISABLED);
        if (GetPersistence() is not null)
            beacon.AddOperationSupport(Beacon.SUPPORTED_OPERATIONS.PERSIST_DATA);
        if (m_networkView.OrNull()?.GetSpawnData() is { itemType: (int)ItemType.Toys })
            beacon.AddOperationSupport(Beacon.SUPPORTED_OPERATIONS.SCANNABLE_OBJECT);
        if (Get<InputSocket>() is not { } socket)
            return;
        beacon.AddOperationSupport(Beacon.SUPPORTED_OPERATIONS.EDIT_PLUGGABLE);
        socket.SetBeacon(beacon);
    }
}
