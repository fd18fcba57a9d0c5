namespace Brelun.Xr;

/// <summary>
/// One action of a tracked hand. What happens is only noted; each update then goes on by one step, so that a beginning
/// and an end are seen for exactly one frame each.
/// </summary>
public sealed class HandGestureState(BPAction associatedAction)
{
    private bool m_rcvDown;
    private bool m_rcvUp;
    private bool m_rcvClick;
    private I_PendingGestureState? m_pendingUpEvent;

    public bool m_gestureDown { get; private set; }
    public bool m_gestureUp { get; private set; }
    public bool m_gestureActive { get; private set; }
    public float m_gestureStrength => m_gestureActive ? 1 : 0;

    [Agreed]
    public BPAction GetAssociatedBodyPartAction() => associatedAction;

    public void SetEventDown() => (m_rcvDown, m_pendingUpEvent) = (true, null);

    /// <summary>Notes the end. One before its beginning was seen makes a click of both: nothing stays held that nobody holds.</summary>
    public void SetEventUp()
    {
        m_pendingUpEvent = null;
        if (m_rcvDown && !m_gestureActive)
            m_rcvClick = true;
        else if (m_rcvDown || m_gestureActive)
            (m_rcvUp, m_rcvDown) = (true, false);
    }

    public void SetPendingEventUp(I_PendingGestureState pending) => m_pendingUpEvent = pending;

    public void SetEventClick() => m_rcvDown = m_rcvClick = true;

    /// <summary>Notes whether the action lasts, for a device that tells only that.</summary>
    public void SetEventActive(bool isActive)
    {
        if (isActive != m_gestureActive)
            (m_gestureDown, m_gestureUp) = (isActive, !isActive);
        m_gestureActive = isActive;
    }

    public void Update()
    {
        if (m_pendingUpEvent?.GetPendingGestureStateReadyToExecute() == true)
            SetEventUp();
        if (m_rcvUp)
            (m_rcvUp, m_gestureDown, m_gestureUp, m_gestureActive) = (false, false, true, false);
        else if (m_gestureUp)
            m_gestureDown = m_gestureUp = m_gestureActive = false;
        else if (m_rcvDown)
            (m_rcvDown, m_gestureDown, m_gestureActive) = (false, true, true);
        else if (m_gestureDown)
            m_gestureDown = false;
        else if (m_rcvClick)
            (m_rcvClick, m_gestureUp, m_gestureActive) = (false, true, false);
    }
}
