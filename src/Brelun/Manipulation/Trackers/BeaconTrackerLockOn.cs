namespace Brelun.Manipulation;

/// <summary>Holds on to its target for a moment when the hand loses it, so that focus does not flicker.</summary>
public abstract class BeaconTrackerLockOn : BeaconTrackerBase
{
    /// <summary>Seconds by which each frame on another target shortens the time for which the old one is kept.</summary>
    private const float k_lossByOtherTarget = 0.34f;

    private float m_currentTimeToLoseLock = -1;

    /// <summary>The hand means what it points at now, and not what it has just left.</summary>
    protected virtual bool MeansWhatItPointsAt => false;

    public override void AquireTarget(Vector3 origin, Vector3 direction, Vector3 cursorPosition, Vector3 gazeOrigin, Vector3 gazeDirection)
    {
        if (m_isAquisitionPaused)
            return;
        if (MeansWhatItPointsAt)
            m_currentTimeToLoseLock = -1;
        if (AquireLockOnTarget(origin, direction, cursorPosition, gazeOrigin, gazeDirection, out float lockOnTime) is { } target)
            ProcessAquiredTarget(target, lockOnTime, ignoreLockonDelay: false);
        else
            HandleTrackingEndState();
    }

    /// <param name="lockOnTime">Seconds for which the target is kept without being seen.</param>
    protected abstract Beacon? AquireLockOnTarget(Vector3 origin, Vector3 direction, Vector3 cursorPosition, Vector3 gazeOrigin,
        Vector3 gazeDirection, out float lockOnTime);

    protected void ProcessAquiredTarget(Beacon target, float targetLockonTime, bool ignoreLockonDelay)
    {
        if (ignoreLockonDelay)
            m_currentTimeToLoseLock = -1;
        if (target == m_trackedBeacon)
        {
            m_currentTimeToLoseLock = targetLockonTime;
        }
        else if (m_trackedBeacon.IsHeld() && m_currentTimeToLoseLock > 0)
        {
            m_currentTimeToLoseLock -= k_lossByOtherTarget;
            if (m_currentTimeToLoseLock < 0)
                HandleTrackingEndState();
        }
        else if (!target.IsBeingHandled())
        {
            BeginTrackObject(target);
            m_currentTimeToLoseLock = targetLockonTime;
        }
        else if (target.GetHandlerId() is not BPNode.None and var handler)
        {
            SetIsTrackingSecondarily(handler);
        }
    }

    private void HandleTrackingEndState()
    {
        EndSecondaryTracking();
        if (m_currentTimeToLoseLock > 0)
            m_currentTimeToLoseLock -= World.Clock.Delta;
        else
            EndTrackObject();
    }
}
