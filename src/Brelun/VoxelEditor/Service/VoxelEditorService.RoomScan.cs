using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

/// <summary>Fills the model with the surfaces of the room that lie in its box, a slice in each frame.</summary>
public sealed partial class VoxelEditorService
{
    /// <summary>In seconds: the next slice comes in the next frame.</summary>
    private const float k_betweenSlices = 0.0001f;

    /// <summary>Axes: of the rays, from slice to slice, and from ray to ray.</summary>
    private static readonly (int Along, int Across, int Up)[] s_passes = [(2, 0, 1), (0, 2, 1), (1, 2, 0)];

    private RoomScanPanel m_scanPanel = null!;
    private Routine? m_scanRoutine;

    public bool IsScanning() => m_scanRoutine is not null;

    public void StartScanning()
    {
        if (IsScanning())
        {
            Log.Error("how were we already scanning?");
            StopScanning();
            return;
        }
        if (m_myVolume.OrNull() is not { } volume)
            return;
        CancelAllOperators();
        volume.RecordUndoForCurrentFrame();
        m_scanRoutine = StartRoutine(ScanRoom(volume));
        m_localPlayer.OrNull()?.ShowModalUI(m_scanPanel.SceneObject, null, autoRotation: true, fastTracking: false, keepInView: false);
    }

    public void StopScanning()
    {
        if (m_scanRoutine is not { } routine)
        {
            Log.Error("why stop scanning if we are not scanning?");
            return;
        }
        routine.Stop();
        m_scanRoutine = null;
        if (m_localPlayer.OrNull() is { } player && player.IsShowingModalDialog())
            player.ModalDialogComplete();
        else
            Log.Error("player wasn't showing a modal dialog!, what happened?");
        m_scanPanel.SceneObject.SetActive(false);
        m_editWindow.ShowHistory();
        FloatingTextManager.Instance.OrNull()?.Display("Scan finished");
    }

    private IEnumerator<float> ScanRoom(VoxelVolume volume)
    {
        Voxel voxel = Voxel.Solid(m_currentColor.ToVector().ToColour32());
        foreach ((int along, int across, int up) in s_passes)
            for (int slice = 0; slice <= Count(volume, across); slice++)
            {
                for (int row = 0; row <= Count(volume, up); row++)
                    ScanRow(volume, along, (across, slice), (up, row), voxel);
                yield return k_betweenSlices;
            }
        StopScanning();
    }

    /// <summary>From both ends, and from the middle to both sides: walls hide what lies behind them.</summary>
    private void ScanRow(VoxelVolume volume, int along, (int Axis, int Cell) slice, (int Axis, int Cell) row, Voxel voxel)
    {
        int count = Count(volume, along);
        Vector3 cell = default;
        (cell[slice.Axis], cell[row.Axis]) = (slice.Cell, row.Cell);
        Vector3 start = PlaceOf(volume, cell);
        cell[along] = count;
        Vector3 end = PlaceOf(volume, cell), middle = (start + end) / 2, direction = Vector3.Normalize(end - start);
        float whole = VoxelLength * (count - 1), half = VoxelLength * (count * 0.5f - 1) * 0.5f;
        RayScan(volume, start, direction, whole, voxel);
        RayScan(volume, end, -direction, whole, voxel);
        RayScan(volume, middle, direction, half, voxel);
        RayScan(volume, middle, -direction, half, voxel);
    }

    private void RayScan(VoxelVolume volume, Vector3 origin, Vector3 direction, float length, Voxel voxel)
    {
        if (length <= 0 || !World.Physics.Raycast(new Ray(origin, direction), length, out RayHit hit, 1 << Layers.SpatialMapping) || !volume.PointWithinVolume(hit.Point))
            return;
        VoxelPoint at = volume.GetVoxelArrayPosition(hit.Point);
        volume.SetVoxelAtArrayPosition(at.X, at.Y, at.Z, voxel);
    }

    private static Vector3 PlaceOf(VoxelVolume volume, Vector3 cell) => volume.GetVoxelWorldPosition((int)cell.X, (int)cell.Y, (int)cell.Z);

    private static int Count(VoxelVolume volume, int axis) => axis == 0 ? volume.XSize : axis == 1 ? volume.YSize : volume.ZSize;
}
