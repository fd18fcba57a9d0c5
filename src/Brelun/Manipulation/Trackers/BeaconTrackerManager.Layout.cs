/*
 * Holds the templates from which AddBeaconTracker makes edit and pointer trackers; the public
 * fields start with these defaults and can be replaced.
 */
namespace Brelun.Manipulation;

public sealed partial class BeaconTrackerManager
{
    private static readonly Template s_editTracker = new("Edit", scope => scope.Add<BeaconTrackerEdit>());
    private static readonly Template s_uiCursorTracker = new("Pointer", scope => scope.Add<BeaconTrackerPointer>());

    [Authored] public Template m_editTrackerPrefab = s_editTracker;
    [Authored] public Template m_uiCursorTrackerPrefab = s_uiCursorTracker;
}
