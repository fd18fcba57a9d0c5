namespace Brelun.VoxelEngine;

/// <summary>
/// Finds the voxels of one mesh by rays along the three axes, half a voxel apart: first the surface, then, if wanted,
/// every place that has walls on all six sides. It works piece by piece, on whatever thread asks.
/// </summary>
internal sealed class MeshScan(MeshSurface surface, ScanGrid grid, bool fillInside, Colour fillColor, bool subSample)
{
    private const int k_linesInPiece = 4000;
    private const int k_pointsInPiece = 5000;

    /// <summary>A surface that lets more light through is not there.</summary>
    private const float k_leastAlpha = 0.75f;

    private const float k_sampleThreshold = 0.008f;

    private readonly Vector3 m_start = surface.Box.Min - grid.Step;
    private readonly Vector3 m_step = grid.Step / 2;
    private readonly VoxelGrid m_points = CountPoints(surface.Box, grid.Step);
    private readonly HashSet<int> m_filled = [];
    private TriangleTree? m_outside, m_inside;
    private long m_linesDone, m_pointsDone;

    private long Lines => (long)m_points.Y * m_points.Z + (long)m_points.X * m_points.Z + (long)m_points.X * m_points.Y;
    private long Points => fillInside ? (long)m_points.X * m_points.Y * m_points.Z : 0;

    /// <summary>Of the box around the mesh.</summary>
    internal float Volume => surface.Box.Size.X * surface.Box.Size.Y * surface.Box.Size.Z;

    /// <summary>0 to 1.</summary>
    internal float Progress => fillInside ? (float)m_linesDone / Lines / 2 + (float)m_pointsDone / Points / 2 : (float)m_linesDone / Lines;

    internal bool IsDone => m_linesDone >= Lines && m_pointsDone >= Points;

    /// <summary>One piece of the work; what it finds goes into the queue.</summary>
    internal void Work(VoxelPendingOperationQueue queue)
    {
        if (m_linesDone < Lines)
        {
            m_outside ??= surface.MakeOutside();
            for (long end = Math.Min(m_linesDone + k_linesInPiece, Lines); m_linesDone < end; m_linesDone++)
                FollowLine(m_linesDone, queue);
            return;
        }
        m_inside ??= surface.MakeInside();
        for (long end = Math.Min(m_pointsDone + k_pointsInPiece, Points); m_pointsDone < end; m_pointsDone++)
            FillAround(PointAt(m_pointsDone), queue);
    }

    private static VoxelGrid CountPoints(Bounds box, Vector3 step) => new(Count(box.Size.X, step.X), Count(box.Size.Y, step.Y), Count(box.Size.Z, step.Z));

    /// <summary>One voxel is added on each side.</summary>
    private static int Count(float size, float step) => Math.Max((int)MathF.Ceiling((size + 2 * step) / (step / 2)), 1);

    private void FollowLine(long line, VoxelPendingOperationQueue queue)
    {
        (int axis, int first, int second) = (0, m_points.Y, m_points.Z);
        if (line >= (long)first * second)
        {
            line -= (long)first * second;
            (axis, first, second) = (1, m_points.X, m_points.Z);
            if (line >= (long)first * second)
            {
                line -= (long)first * second;
                (axis, first, second) = (2, m_points.X, m_points.Y);
            }
        }
        (float a, float b) = (line % first, line / first);
        Vector3 offset = axis == 0 ? new Vector3(0, a, b) : axis == 1 ? new Vector3(a, 0, b) : new Vector3(a, b, 0);
        Vector3 direction = axis == 0 ? Vector3.UnitX : axis == 1 ? Vector3.UnitY : Vector3.UnitZ;
        float step = m_step[axis], length = (axis == 0 ? m_points.X : axis == 1 ? m_points.Y : m_points.Z) * step;
        Vector3 start = m_start + offset * m_step;
        FollowLine(start, direction, step, length, queue);
        FollowLine(start + direction * length, -direction, step, length, queue);
    }

    /// <summary>All that rays from the points of the line would meet, with one ray for each surface.</summary>
    private void FollowLine(Vector3 start, Vector3 direction, float step, float length, VoxelPendingOperationQueue queue)
    {
        float at = 0;
        while (at < length && m_outside!.Raycast(start + direction * at, direction, length - at, out TriangleHit hit))
        {
            at += hit.Distance;
            AddSurface(start + direction * at, surface.ColourAt(hit, isInside: false), queue);
            at = (MathF.Floor(at / step) + 1) * step;
        }
    }

    private void AddSurface(Vector3 place, Vector4 colour, VoxelPendingOperationQueue queue)
    {
        if (colour.W <= k_leastAlpha)
            return;
        var solid = new Colour(colour.X, colour.Y, colour.Z);
        if (subSample)
            queue.SetColorWithSampling(solid, grid.Between(place), k_sampleThreshold, 1);
        else if (grid.VoxelAt(place) is { } voxel)
            queue.SetVoxel(solid, voxel);
    }

    private Vector3 PointAt(long index) =>
        m_start + m_step * new Vector3(index % m_points.X, index / m_points.X % m_points.Y, index / ((long)m_points.X * m_points.Y));

    /// <summary>Near a wall the wall's colour, farther in the one asked for.</summary>
    private void FillAround(Vector3 point, VoxelPendingOperationQueue queue)
    {
        if (grid.VoxelAt(point) is not { } voxel || m_filled.Contains(grid.Size.IndexOf(voxel.X, voxel.Y, voxel.Z)))
            return;
        TriangleHit nearest = default;
        for (int i = 0; i < 6; i++)
        {
            Vector3 direction = default;
            direction[i / 2] = i % 2 == 0 ? 1 : -1;
            if (!m_inside!.Raycast(point, direction, float.MaxValue, out TriangleHit hit) || hit.Distance <= grid.VoxelSize)
                return;
            if (i == 0 || hit.Distance < nearest.Distance)
                nearest = hit;
        }
        m_filled.Add(grid.Size.IndexOf(voxel.X, voxel.Y, voxel.Z));
        Vector4 wall = surface.ColourAt(nearest, isInside: true);
        queue.SetVoxelNoOverwrite(nearest.Distance > 2 * grid.VoxelSize ? fillColor with { A = 1 } : new Colour(wall.X, wall.Y, wall.Z), voxel);
    }
}
