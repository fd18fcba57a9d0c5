using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

/// <summary>Fills a model with the surfaces of the room that lie in its box, a slice in each frame.</summary>
internal sealed class RoomScan : Component
{
    /// <summary>Seconds between two slices: the next one comes in the next frame.</summary>
    private const float k_betweenSlices = 0.0001f;

    /// <summary>Axes: of the rays, from slice to slice, and from ray to ray.</summary>
    private static readonly (int Along, int Across, int Up)[] s_passes = [(2, 0, 1), (0, 2, 1), (1, 2, 0)];

    private Routine? m_routine;

    internal bool IsRunning => m_routine is not null;

    /// <summary>Some surface lay in the box.</summary>
    internal bool HasFound { get; private set; }

    internal void Begin(VoxelVolume volume, Colour colour, Action onEnd)
    {
        HasFound = false;
        m_routine = StartRoutine(Scan(volume, Voxel.Solid(colour.ToVector().ToColour32()), onEnd));
    }

    internal void End()
    {
        m_routine?.Stop();
        m_routine = null;
    }

    private IEnumerator<float> Scan(VoxelVolume volume, Voxel voxel, Action onEnd)
    {
        foreach ((int along, int across, int up) in s_passes)
            for (int slice = 0; slice <= Count(volume, across); slice++)
            {
                for (int row = 0; row <= Count(volume, up); row++)
                    ScanRow(volume, along, (across, slice), (up, row), voxel);
                yield return k_betweenSlices;
            }
        onEnd();
    }

    /// <summary>
    /// Looks for surfaces along one row of the model, from both ends and from the middle to both sides: walls hide what
    /// lies behind them.
    /// </summary>
    private void ScanRow(VoxelVolume volume, int along, (int Axis, int Cell) slice, (int Axis, int Cell) row, Voxel voxel)
    {
        int count = Count(volume, along);
        Vector3 cell = Axes.Along(slice.Axis, slice.Cell) + Axes.Along(row.Axis, row.Cell);
        Vector3 start = PlaceOf(volume, cell), end = PlaceOf(volume, cell.With(along, count)), middle = (start + end) / 2, direction = Vector3.Normalize(end - start);
        float length = volume.VoxelSize * volume.Transform.WorldScale.X;
        float whole = length * (count - 1), half = length * (count * 0.5f - 1) * 0.5f;
        ScanRay(volume, start, direction, whole, voxel);
        ScanRay(volume, end, -direction, whole, voxel);
        ScanRay(volume, middle, direction, half, voxel);
        ScanRay(volume, middle, -direction, half, voxel);
    }

    private void ScanRay(VoxelVolume volume, Vector3 origin, Vector3 direction, float length, Voxel voxel)
    {
        if (length <= 0 || !World.Physics.Raycast(new Ray(origin, direction), length, out RayHit hit, 1 << Layers.SpatialMapping)
            || !volume.PointWithinVolume(hit.Point))
            return;
        VoxelPoint at = volume.GetVoxelArrayPosition(hit.Point);
        volume.SetVoxelAtArrayPosition(at.X, at.Y, at.Z, voxel);
        HasFound = true;
    }

    private static Vector3 PlaceOf(VoxelVolume volume, Vector3 cell) => volume.GetVoxelWorldPosition((int)cell.X, (int)cell.Y, (int)cell.Z);

    private static int Count(VoxelVolume volume, int axis) => axis == 0 ? volume.XSize : axis == 1 ? volume.YSize : volume.ZSize;
}
