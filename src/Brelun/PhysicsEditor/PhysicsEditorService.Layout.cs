/*
 * Holds the templates from which the service's own object, its menu icon and its tracker interface
 * are made.
 */
namespace Brelun.PhysicsEditor;

public sealed partial class PhysicsEditorService
{
    [Authored] private Template m_serviceIcon = IconTemplate.Make("Edit Physics", Icons.Physics);
    [Authored] private Template m_trackerInterfacePrefab = new("Physics editing", scope => scope.Add<BeaconTrackerEdit>());

    internal static readonly Template Template = new("Physics service", scope => scope.Add<PhysicsEditorService>());
}
