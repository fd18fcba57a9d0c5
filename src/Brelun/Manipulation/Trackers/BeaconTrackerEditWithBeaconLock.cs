namespace Brelun.Manipulation;

/// <summary>An edit tracker for tools: with a filter set, it takes only what is on its list.</summary>
public sealed class BeaconTrackerEditWithBeaconLock : BeaconTrackerEdit
{
    public static readonly Template Template = new("Listed things", scope =>
        scope.Add<BeaconTrackerEditWithBeaconLock>(tracker => tracker.m_filterBeaconBy = Beacon.SUPPORTED_OPERATIONS.EDIT_TRANSLATE));

    public readonly List<Beacon> m_beaconLocks = [];

    protected override bool PassesFilter(Beacon beacon) => m_beaconLocks.Contains(beacon);

    protected override bool TakesWhatRayPasses => true;
}
