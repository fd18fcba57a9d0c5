/*
 * Adds a list of beacons, empty at first, to the base tracker.
 */
namespace Brelun.Manipulation;

[Pending]
public sealed class BeaconTrackerEditWithBeaconLock : BeaconTrackerBase
{
    public readonly List<Beacon> m_beaconLocks = [];
}
