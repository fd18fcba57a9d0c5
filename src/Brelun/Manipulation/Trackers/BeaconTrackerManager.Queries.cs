namespace Brelun.Manipulation;

/// <summary>Which hand has what, and how hands pass things on.</summary>
public sealed partial class BeaconTrackerManager
{
    public BeaconTrackerBase? GetBeaconTracker(BPNode node)
    {
        BeaconTrackerBase? tracker = FindTracker(node);
        if (tracker is null)
            Log.Warning($"Warning, could not find tracker for part {node}");
        return tracker;
    }

    [Agreed]
    public bool BeaconTrackerExists(BPNode node) => FindTracker(node) is not null;

    [Agreed]
    public BeaconTrackerBase? GetFirstAvailableBeaconTracker()
    {
        BeaconTrackerBase? tracker = m_activeTrackers.Find(tracker => tracker.SceneObject.IsActive);
        if (tracker is null)
            Log.Warning("Warning, could not find any available tracker");
        return tracker;
    }

    [Agreed]
    public List<BeaconTrackerBase> GetAllBeaconTrackers() => [.. m_activeTrackers];

    [Agreed]
    public Template GetEditTrackerPrefab() => m_editTrackerPrefab;

    /// <summary>The things that some hand prefers at present.</summary>
    [Agreed]
    public List<SceneObject> GetPriorityTargetList() => [.. m_priorityTargets.Select(beacon => beacon.SceneObject)];

    /// <summary>What the hand points at, also when another hand holds it.</summary>
    public Beacon? GetTargetBeacon(BPNode node) => GetBeaconTracker(node)?.GetTargetBeacon();

    public Beacon? GetTrackedBeacon(BPNode node) => GetBeaconTracker(node)?.GetTrackedBeacon();

    [Agreed]
    public Beacon? GetTrackedBeaconWithOperationSupport(Beacon.SUPPORTED_OPERATIONS operation, BPNode node) =>
        GetTrackedBeacon(node).OrNull() is { } beacon && beacon.SupportsOperation(operation) ? beacon : null;

    [Agreed]
    public void CancelTrackingBeacon(Beacon beacon) => StopTargettingBeaconForAll(beacon);

    /// <summary>Lets every hand go of a beacon.</summary>
    public void StopTargettingBeaconForAll(Beacon beacon)
    {
        foreach (BeaconTrackerBase tracker in m_activeTrackers)
            if (tracker.GetTargetBeacon() == beacon)
                tracker.StopTargettingBeacon();
    }

    /// <summary>Asks one hand for what it has, for another one. If it lets go, the other is aimed at once.</summary>
    public bool SecondaryTrackerInteractionRequest(BPNode primaryTracker, BeaconTrackerBase secondaryTracker)
    {
        if (FindTracker(primaryTracker)?.RelinquishTrackedObjectRequest() != true || m_localPlayer.OrNull() is not { } player)
            return false;
        player.GetGaze(out Vector3 gazeOrigin, out Vector3 gazeDirection);
        Aim(secondaryTracker, player, gazeOrigin, gazeDirection);
        return true;
    }

    public BeaconTrackerBase? FindTracker(BPNode node)
    {
        foreach (BeaconTrackerBase tracker in m_activeTrackers)
            if (tracker.m_bodyPart == node)
                return tracker;
        return null;
    }
}
