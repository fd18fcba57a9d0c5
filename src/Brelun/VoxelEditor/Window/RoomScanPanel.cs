/*
 * Shows a notice during a room scan; the Stop button and the window's LeadsOn action share
 * StopPressed, which needs the service, so SetService must be called before either is used.
 */
namespace Brelun.VoxelEditor;

/// <summary>Stands before the user while the room is scanned into a model.</summary>
public sealed class RoomScanPanel : UIWindow3D
{
    private VoxelEditorService m_service = null!;

    internal static readonly Template Template = Ui.Window<RoomScanPanel>("Room scan", theme: 1, (panel, ui) =>
    {
        ui.Frame("Scanning the room", 0.16f);
        ui.Text("Surfaces within the grid become voxels.");
        ui.MainButton("Stop", Icons.Close, panel.StopPressed);
        ui.LeadsOn(panel.StopPressed);
    });

    internal void SetService(VoxelEditorService service) => m_service = service;

    private void StopPressed() => m_service.StopScanning();
}
