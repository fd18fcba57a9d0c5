namespace Brelun.Manipulation;

[Pending]
public sealed class BeaconTrackerEditWithBeaconLock : BeaconTrackerEdit
{
    public readonly List<Beacon> m_beaconLocks = [];
}
