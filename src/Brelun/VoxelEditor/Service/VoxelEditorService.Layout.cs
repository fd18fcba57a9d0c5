/*
 * Holds the templates from which the voxel editor gets its parts, such as trackers, cursors,
 * previews and windows. Most fields start with the template that the part's own class offers; the
 * cursor line has no such class and is put together here. Template describes the editor itself and
 * adds the service as its component.
 */
namespace Brelun.VoxelEditor;

public sealed partial class VoxelEditorService
{
    private static readonly Template s_icon = IconTemplate.Make("Edit Model", Icons.Cube);

    private static readonly Template s_cursorLine = new("Cursor line", scope =>
    {
        scope.Add<LineRenderer>(line =>
        {
            // Unlit, so that the room's lamps do not change the line's colour; for the same reason
            // it casts no shadow into the room.
            line.Material = new Material(Shading.Unlit, Colour.White) { IsTransparent = true, IsForemost = true };
            line.CastsShadows = false;
        });
        scope.Add<LaserLine>();
    });

    [Authored] private Template m_createNewVoxelAppPrefab = VoxelCreatorController.Template;
    [Authored] private Template m_trackerPrefab = BeaconTrackerEditWithBeaconLock.Template;
    [Authored] private Template m_printEnclosurePrefab = VoxelPrintEnclosure.Template;
    [Authored] private Template m_cursorPrefab = VoxelEditCursor.Template;
    [Authored] private Template m_cursorLinePrefab = s_cursorLine;
    [Authored] private Template m_previewBoxPrefab = VoxelPreviewBox.Template;
    [Authored] private Template m_previewSpherePrefab = VoxelPreviewSphere.Template;
    [Authored] private Template m_emptyBrushPrefab = VoxelBrushController.Template;
    [Authored] private Template m_handMenuPrefab = EditModeHandUIWindow.Template;
    [Authored] private Template m_scanPanelPrefab = RoomScanPanel.Template;
    [Authored] private Template m_editWindowPrefab = VoxelEditWindow.Template;

    internal static readonly Template Template = new("Voxel editor", scope => scope.Add<VoxelEditorService>());
}
