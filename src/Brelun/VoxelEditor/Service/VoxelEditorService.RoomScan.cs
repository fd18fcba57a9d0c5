/*
 * Runs a room scan into the edited volume. StartScanning clears the operators, records an undo
 * state and shows the panel; StopScanning ends the scan, hides the panel and reports the result.
 * Both ask IsScanning first, since the scan object holds the only running state.
 */
namespace Brelun.VoxelEditor;

public sealed partial class VoxelEditorService
{
    private RoomScan m_scan = null!;
    private RoomScanPanel m_scanPanel = null!;

    public bool IsScanning() => m_scan.IsRunning;

    public void StartScanning()
    {
        if (IsScanning())
        {
            Log.Error("how were we already scanning?");
            StopScanning();
            return;
        }
        if (EditedVolume is not { } volume)
            return;
        CancelAllOperators();
        volume.RecordUndoForCurrentFrame();
        // StopScanning is also the scan's callback. IsRunning must still be true when it is
        // called, or it logs an error and leaves the panel open.
        m_scan.Begin(volume, m_currentColor, StopScanning);
        m_localPlayer.OrNull()?.ShowModalUI(m_scanPanel.SceneObject, null, autoRotation: true, fastTracking: false, keepInView: false);
    }

    public void StopScanning()
    {
        if (!IsScanning())
        {
            Log.Error("why stop scanning if we are not scanning?");
            return;
        }
        m_scan.End();
        m_localPlayer.OrNull()?.StopShowingUI(m_scanPanel.SceneObject);
        m_scanPanel.SceneObject.SetActive(false);
        ModelChanged.Run();
        FloatingTextManager.Instance.OrNull()?.Display(m_scan.HasFound
            ? "Scan finished"
            : $"Scan finished<br>The box was empty: {Guide.ScanSomething.In(World)}");
    }
}
