namespace Brelun.Manipulation;

[Pending]
public class BeaconTrackerEdit : BeaconTrackerBase
{
    public bool IsInteractingWithBeacon() => false;
    public bool BeginManualGrab(Beacon? beacon, bool isGrabToggle, float minimumDistance) => false;
    public void StopManualGrabToggle(Beacon beacon) { }
}
