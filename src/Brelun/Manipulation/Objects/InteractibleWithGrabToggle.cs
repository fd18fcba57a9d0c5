namespace Brelun.Manipulation;

/// <summary>Can put itself into a hand, when a widget is pressed for example.</summary>
public class InteractibleWithGrabToggle : Interactible
{
    private BeaconTrackerEdit? m_editTrackerForceGrabbingMe;

    /// <summary>A hand was made to take it and still has it.</summary>
    public bool m_isForceGrabbed;

    [Agreed]
    public bool IsBeingGrabbed() => m_isForceGrabbed;

    /// <param name="isGrabToggle">It stays in the hand until the next press, not only while the button is down.</param>
    /// <param name="minimumDistance">Moves it out along the hand's ray if it is nearer.</param>
    public bool BeginManualGrabWith(BPNode bodypartNode, bool isGrabToggle, float minimumDistance)
    {
        BPNode hand = BodyPartManager.Instance.GetPrimaryBodypart(bodypartNode);
        if (BeaconTrackerManager.Instance.GetBeaconTracker(hand) is not BeaconTrackerEdit tracker)
        {
            Log.Error("returned beacontracker was not of type edit");
            return false;
        }
        if (tracker.IsInteractingWithBeacon() || !tracker.BeginManualGrab(GetBeacon(), isGrabToggle, minimumDistance))
            return false;
        m_isForceGrabbed = true;
        m_editTrackerForceGrabbingMe = tracker;
        return true;
    }

    public void ForceEndManualGrab()
    {
        if (m_isForceGrabbed && m_myBeacon.IsAlive())
            m_editTrackerForceGrabbingMe.OrNull()?.StopManualGrabToggle(m_myBeacon);
    }

    public override void LocalInteractionEnd(BPNode bodyPart)
    {
        base.LocalInteractionEnd(bodyPart);
        m_isForceGrabbed = false;
    }

    protected override void OnDestroyed()
    {
        ForceEndManualGrab();
        base.OnDestroyed();
    }
}
