namespace Brelun.Manipulation;

[Pending]
public sealed class BeaconTrackerManager : Singleton<BeaconTrackerManager>
{
    public void OnGameSettingsChanged() { }
    public BeaconTrackerBase? GetBeaconTracker(BPNode node) => null;
    public BPNode[] GetDefaultBodyParts() => [];
    public void SetToCustomTrackerMode(Template? customTracker, BPNode[]? bodyParts) { }
    public void SetToEditMode() { }
    public void SetToNull_Mode() { }
    public void CancelTrackingBeacon(Beacon beacon) { }
}
