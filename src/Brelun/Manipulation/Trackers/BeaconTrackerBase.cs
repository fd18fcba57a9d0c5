namespace Brelun.Manipulation;

/// <summary>
/// Follows what one body part of the local player points at: one beacon at a time, which then belongs to this hand. It
/// tells its listeners of everything that the hand does.
/// </summary>
[FrameOrder(FrameOrder.Trackers)]
public abstract partial class BeaconTrackerBase : Component
{
    private const float k_priorityTime = 1.5f;

    protected readonly Observers<I_BeaconTrackerListener> m_myListeners = new();
    private Beacon? m_myPriorityTarget;
    private float m_priorityTargetTTL;
    private SceneObject? m_beaconDecoration;

    /// <summary>Whether the hand's cursor shows while this tracker is installed.</summary>
    public bool m_gameCursorVisible = true;

    /// <summary>What a beacon has to allow to be taken.</summary>
    public Beacon.SUPPORTED_OPERATIONS m_filterBeaconBy;

    /// <summary>Where beacons are looked for.</summary>
    public int m_trackingLayerMask = Layers.Mask(Layers.Interactible);

    public BPNode m_bodyPart { get; private set; }
    public BPInputType m_bodypartInputType { get; private set; }
    public Beacon? m_trackedBeacon { get; private set; }
    protected bool m_isAquisitionPaused { get; private set; }
    protected bool m_useSelectGrabToggle { get; private set; }
    protected bool m_isPlayMode { get; private set; }

    [Agreed]
    public BPNode GetBodyPartNode() => m_bodyPart;
    public Beacon? GetTrackedBeacon() => m_trackedBeacon;

    public virtual void SetTrackingType(BPInputType inputType, BPNode bodyPart) => (m_bodypartInputType, m_bodyPart) = (inputType, bodyPart);

    public void SetConfig(bool useSelectAsGrabToggle, bool isPlayMode) =>
        (m_useSelectGrabToggle, m_isPlayMode) = (useSelectAsGrabToggle, isPlayMode);

    /// <summary>Looks for a target along a ray that ends at the cursor. Once in each frame.</summary>
    public virtual void AquireTarget(Vector3 origin, Vector3 direction, Vector3 cursorPosition, Vector3 gazeOrigin, Vector3 gazeDirection) { }

    public virtual void PauseAquisition(bool endCurrentTracking)
    {
        m_isAquisitionPaused = true;
        if (endCurrentTracking)
            EndTrackObject();
    }

    public virtual void ResumeAquisition() => m_isAquisitionPaused = false;

    /// <summary>Switches the tracker on or off. False when it is in that state already.</summary>
    public virtual bool SetActiveState(bool isActive)
    {
        if (SceneObject.IsActive == isActive)
            return false;
        m_myPriorityTarget = null;
        EndTrackObject();
        SceneObject.SetActive(isActive);
        TellEnabledState();
        return true;
    }

    /// <summary>Prefers a beacon on all hands for a while.</summary>
    public void SetMyPriorityTarget(Beacon? beacon) => (m_myPriorityTarget, m_priorityTargetTTL) = (beacon, k_priorityTime);

    public Beacon? GetMyPriorityTarget() => m_myPriorityTarget.OrNull();

    /// <summary>Shows something in place of what was shown on the beacon before. Null leaves it plain.</summary>
    public void DecorateBeaconWith(SceneObject? decoration)
    {
        if (decoration == m_beaconDecoration)
            return;
        m_beaconDecoration.OrNull()?.SetActive(false);
        decoration?.SetActive(true);
        m_beaconDecoration = decoration;
    }

    public void AddInterfaceListener(I_BeaconTrackerListener? listener)
    {
        if (listener is not null && !m_myListeners.Add(listener))
            Log.Error("already had that listener!!");
    }

    public void RemoveInterfaceListener(I_BeaconTrackerListener? listener)
    {
        if (listener is not null && !m_myListeners.Remove(listener))
            Log.Error("did not contain that listener");
    }

    protected override void OnStart() => TellEnabledState();

    protected override void OnFrame()
    {
        if (!m_myPriorityTarget.IsAlive())
            return;
        m_priorityTargetTTL -= World.Clock.Delta;
        if (m_priorityTargetTTL <= 0)
            m_myPriorityTarget = null;
    }

    protected override void OnDestroyed()
    {
        EndTrackObject();
        EndSecondaryTracking();
    }

    protected void BeginTrackObject(Beacon? beacon)
    {
        if (m_trackedBeacon.IsHeld() && m_trackedBeacon != beacon)
            EndTrackObject();
        EndSecondaryTracking();
        m_trackedBeacon = beacon;
        if (beacon is null)
            return;
        FocusStart();
        beacon.SetHandledBy(m_bodyPart);
    }

    protected virtual void EndTrackObject()
    {
        if (!m_trackedBeacon.IsHeld())
            return;
        Beacon beacon = m_trackedBeacon;
        FocusEnd();
        beacon.EndBeingHandled();
        m_trackedBeacon = null;
    }

    protected virtual void FocusStart() => SendFocusStartToListeners(m_trackedBeacon);
    protected virtual void FocusEnd() => SendFocusEndToListeners(m_trackedBeacon);

    private void TellEnabledState() =>
        m_myListeners.Tell(listener => listener.InterfaceEnabledStateChanged(m_bodyPart, SceneObject.IsActive));

    protected void SendFocusStartToListeners(Beacon? beacon)
    {
        if (beacon is not null)
            m_myListeners.Tell(listener => listener.InterfaceFocusStart(beacon, m_bodyPart));
    }

    protected void SendFocusEndToListeners(Beacon? beacon)
    {
        if (beacon is not null)
            m_myListeners.Tell(listener => listener.InterfaceFocusEnd(beacon, m_bodyPart));
    }
}
