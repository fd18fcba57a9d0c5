/*
 * Sets a tracker up for one body part and drives it frame by frame, telling m_myListeners what
 * happens. SetTrackingType has to come first, as it fills in the body part, cursor and player that
 * the rest relies on; until the player is there, OnFrame does no more than its base. After that
 * each frame drops a dead target, reports the cursor and takes either the gamepad or the motion
 * controller path.
 */
namespace Brelun.Manipulation;

/// <summary>
/// Lets one body part pick an object, hold it, move, turn and scale it. The parts of this class follow the road of a
/// grab: targeting, editing, signals of the hand, grabbing, two hands.
/// </summary>
public partial class BeaconTrackerEdit : BeaconTrackerLockOn
{
    private BodyPart m_bodypartComponent = null!;
    private BodyPartCursor m_myBodyPartCursor = null!;
    private Player? m_localPlayer;
    private bool m_isTransformingBeacon;

    public bool m_performHighlight = true;

    /// <summary>Whether targets are marked, from now on and also the present one.</summary>
    public void SetPerformHighlight(bool isShown)
    {
        m_performHighlight = isShown;
        if (isShown)
            m_trackedBeacon.OrNull()?.Highlight();
        else
            m_trackedBeacon.OrNull()?.StopHighlight();
    }

    public override BodyPart? GetBodypartComponent() => m_bodypartComponent;

    public override void SetTrackingType(BPInputType inputType, BPNode bodyPart)
    {
        base.SetTrackingType(inputType, bodyPart);
        m_editTimeout = inputType is BPInputType.Hand or BPInputType.MotionControl or BPInputType.PhoneScreen ? 0 : k_editTimeout;
        m_localPlayer = PlayerManager.Instance.GetLocalPlayer()!;
        m_bodypartComponent = m_localPlayer.GetBodyPart(bodyPart)!;
        m_myBodyPartCursor = m_bodypartComponent.GetCursor();
        SetCursorToDefaultMaxDistance();
    }

    public override bool SetActiveState(bool isActive)
    {
        // Comes before the base call, so listeners hear that a movement has stopped even if the
        // base returns false.
        if (!isActive)
            SetBeingTransformedState(false);
        if (!base.SetActiveState(isActive))
            return false;
        // The partner must not go on sharing with a hand that is switched off. If this one was
        // primary, the object passes to the partner; else the partner keeps it.
        if (!isActive && m_collaboratingWith.OrNull() is { } other)
            EndCollaborationWith(other, m_isPrimaryCollaborator);
        return true;
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        if (!m_localPlayer.IsAlive())
            return;
        // The reference can outlast the beacon itself, so it is dropped before the handlers below
        // work with it.
        if (m_trackedBeacon.IsHeld() && !m_trackedBeacon.IsAlive())
            EndTrackObject();
        m_myListeners.Tell(this, static (listener, tracker) =>
            listener.InterfaceCursorReport(tracker.m_myBodyPartCursor, tracker.m_bodyPart, tracker.m_bodypartInputType));
        if (m_bodypartInputType == BPInputType.Gamepad)
            HandleXboxControllerManipulation();
        else
            HandleMotionControllerManipulation();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        SetBeingTransformedState(false);
        LetSleeperFallAfter(0);
    }

    /// <summary>Tells the listeners when the object begins to move and when it stops.</summary>
    protected void SetBeingTransformedState(bool isBeingTransformed)
    {
        // Callers may repeat the same state in each frame, as the two-handed hold does; only a
        // change is passed on.
        if (isBeingTransformed == m_isTransformingBeacon)
            return;
        m_isTransformingBeacon = isBeingTransformed;
        m_myListeners.Tell(this, static (listener, tracker) =>
            listener.InterfaceTransformingBeacon(tracker.m_isTransformingBeacon, tracker.m_bodyPart));
    }

    private void PerformCustomActionDown() => m_myListeners.Tell(listener => listener.InterfaceActionButtonDown(m_bodyPart));

    /// <summary>
    /// SendCustomActions also calls this once with 0 after a release: strengths of 0, 0.6, 0.3, 0,
    /// 0 in successive frames are told as 0.6, 0.3, 0.
    /// </summary>
    private void PerformCustomActionActive(float strength) =>
        m_myListeners.Tell((m_bodyPart, strength), static (listener, news) => listener.InterfaceActionActive(news.m_bodyPart, news.strength));

    private void PerformCustomActionUp() => m_myListeners.Tell(listener => listener.InterfaceActionButtonUp(m_bodyPart));
}
