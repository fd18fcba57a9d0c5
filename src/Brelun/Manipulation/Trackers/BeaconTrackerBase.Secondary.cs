namespace Brelun.Manipulation;

/// <summary>
/// A hand that points at what another hand is busy with follows that hand's tracker. From there it can take the thing
/// over, or hold it together with the other.
/// </summary>
public abstract partial class BeaconTrackerBase
{
    private BPNode? m_primaryTrackingSource;

    /// <summary>The shared beacon that the listeners were told of. By the time it ends, the other hand may have let go of it.</summary>
    private Beacon? m_sharedBeacon;

    public bool GetIsTrackingSecondarily() => m_primaryTrackingSource is not null;
    public BPNode? GetPrimaryTrackingSourceForSecondaryTrackingMode() => m_primaryTrackingSource;

    /// <summary>What the hand points at: its own beacon, or that of the hand that it follows.</summary>
    public Beacon? GetTargetBeacon() =>
        m_trackedBeacon.OrNull() ?? (m_primaryTrackingSource is { } source ? BeaconTrackerManager.Instance.OrNull()?.GetTrackedBeacon(source) : null);

    public void StopTargettingBeacon()
    {
        if (m_trackedBeacon.IsHeld())
            EndTrackObject();
        else
            EndSecondaryTracking();
    }

    protected void SetIsTrackingSecondarily(BPNode primaryTrackingPart)
    {
        if (primaryTrackingPart == m_primaryTrackingSource)
            return;
        EndSecondaryTracking();
        m_primaryTrackingSource = primaryTrackingPart;
        m_sharedBeacon = GetTargetBeacon();
        SendFocusStartToListeners(m_sharedBeacon);
    }

    protected void EndSecondaryTracking()
    {
        if (m_primaryTrackingSource is null)
            return;
        SendFocusEndToListeners(m_sharedBeacon);
        (m_primaryTrackingSource, m_sharedBeacon) = (null, null);
    }

    /// <summary>Asks the hand for what it tracks, as another one wants that. True when it was let go.</summary>
    public virtual bool RelinquishTrackedObjectRequest() => false;

    public virtual bool CanColaborateWithSecondaryTracker(BeaconTrackerBase secondary) => false;
    public virtual void BeginCollaborationWith(BeaconTrackerBase other) { }
    public virtual void EndCollaborationWith(BeaconTrackerBase other, bool endRequestorWasPrimary) { }

    /// <summary>To be called by the hand that moves the thing for both, when it begins or stops.</summary>
    public virtual void PrimaryCollaboratorIsTransforming(bool isTransforming) { }

    [Agreed]
    public virtual BeaconTrackerBase? GetCollaborator() => null;

    /// <summary>Where this hand holds the thing.</summary>
    public virtual Vector3 GetCollaborationContactPosition() => Vector3.Zero;

    public virtual BodyPart? GetBodypartComponent() => null;
}
