/*
 * Supplies what the scanning service builds its session from, namely the templates of its icon,
 * trackers, window and grid and the id of an empty volume, and a template that creates the service
 * itself.
 */
namespace Brelun.VoxelEditor;

public sealed partial class ModelScanningService
{
    [Authored] private Template m_serviceIcon = IconTemplate.Make("Voxelize", Icons.Voxelize);
    [Authored] private Template m_editModeInterfacePrefab = BeaconTrackerEditWithBeaconLock.Template;
    [Authored] private Template m_editPanelPrefab = ModelScannerControlPanel.Template;
    [Authored] private Template m_gridPrefab = VoxelPrintEnclosure.Template;
    [Authored] private int m_emptyVoxelItemId = (int)InternalItems.VoxelVolume;

    internal static readonly Template Template = new("Voxelizer", scope => scope.Add<ModelScanningService>());
}
