/*
 * Holds the templates that the grouping service offers or installs: its icon, its tracker for
 * editing, the app that makes a group, and the service itself.
 */
namespace Brelun.Manipulation;

public sealed partial class GroupingService
{
    private static readonly Template s_icon = IconTemplate.Make("Edit Group", Icons.Group);
    private static readonly Template s_tracker = new("Grouping", scope => scope.Add<BeaconTrackerEdit>());

    [Authored] private Template m_createNewGroupAppPrefab = new("New group", scope => scope.Add<CreateNewGroupApp>());

    internal static readonly Template Template = new("Grouping service", scope => scope.Add<GroupingService>());
}
