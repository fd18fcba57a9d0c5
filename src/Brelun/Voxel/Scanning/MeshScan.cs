namespace Brelun.VoxelEngine;

/// <summary>
/// Finds the voxels of one mesh by rays along the three axes, half a voxel apart: first the surface, then, if wanted,
/// every place that has walls on all six sides. It works piece by piece, and takes other threads to help.
/// </summary>
[AnyThread]
internal sealed class MeshScan(MeshSurface surface, ScanGrid grid, bool fillInside, Colour fillColor, bool subSample)
{
    private const int k_linesInPiece = 16_000, k_planesInPiece = 32;

    /// <summary>A surface that lets more light through is not there.</summary>
    private const float k_leastAlpha = 0.75f;

    private const float k_sampleThreshold = 0.008f;

    /// <summary>How many threads may help with a scan: the scene goes on meanwhile.</summary>
    private static readonly ParallelOptions s_helpers = new() { MaxDegreeOfParallelism = Math.Max(1, Environment.ProcessorCount - 2) };

    private readonly ScanLines m_lines = new(surface.Box.Min - grid.Step, grid.Step / 2, CountPoints(surface.Box, grid.Step));
    private TriangleTree? m_outside;
    private InnerWalls? m_walls;
    private int m_linesDone, m_wallsDone, m_planesDone;

    /// <summary>Size of the box around the mesh.</summary>
    internal float Volume => surface.Box.Size.X * surface.Box.Size.Y * surface.Box.Size.Z;

    /// <summary>How much of the scan is done, from 0 to 1.</summary>
    internal float Progress => fillInside
        ? ((float)m_linesDone / m_lines.Count * 2 + (float)m_wallsDone / m_lines.Count + (float)m_planesDone / m_lines.Points.Z) / 4
        : (float)m_linesDone / m_lines.Count;

    internal bool IsDone => HasFailed || m_linesDone == m_lines.Count && (!fillInside || m_planesDone == m_lines.Points.Z);

    /// <summary>Whether only part of it was found.</summary>
    internal bool HasFailed { get; private set; }

    /// <summary>Does one piece of the work; what it finds goes into the queue.</summary>
    internal void Work(VoxelPendingOperationQueue queue)
    {
        try
        {
            WorkOnNext(queue);
        }
        catch (Exception e)
        {
            Log.Error("A mesh can't be made into voxels", e);
            HasFailed = true;
        }
    }

    private void WorkOnNext(VoxelPendingOperationQueue queue)
    {
        if (m_linesDone < m_lines.Count)
        {
            m_outside ??= surface.MakeOutside();
            WorkOn(ref m_linesDone, m_lines.Count, k_linesInPiece, FollowLine, queue);
        }
        else if (m_wallsDone < m_lines.Count)
        {
            m_walls ??= new InnerWalls(surface, m_lines);
            WorkOn(ref m_wallsDone, m_lines.Count, k_linesInPiece, (line, _) => m_walls.Find(line), queue);
        }
        else
        {
            WorkOn(ref m_planesDone, m_lines.Points.Z, k_planesInPiece, FillPlane, queue);
        }
    }

    /// <summary>
    /// Shares a part of the work among helpers. Each has a queue of its own; put together in their order, they don't
    /// depend on who was faster.
    /// </summary>
    private static void WorkOn(ref int done, int count, int inPiece, Action<int, VoxelPendingOperationQueue> work, VoxelPendingOperationQueue queue)
    {
        const int parts = 32;
        (int first, int length) = (done, Math.Min(inPiece, count - done));
        var found = new VoxelPendingOperationQueue[parts];
        Parallel.For(0, parts, s_helpers, part =>
        {
            found[part] = new VoxelPendingOperationQueue(0);
            for (int i = length * part / parts; i < length * (part + 1) / parts; i++)
                work(first + i, found[part]);
        });
        foreach (VoxelPendingOperationQueue part in found)
            queue.Take(part);
        done += length;
    }

    private static VoxelGrid CountPoints(Bounds box, Vector3 step) => new(Count(box.Size.X, step.X), Count(box.Size.Y, step.Y), Count(box.Size.Z, step.Z));

    /// <summary>How many rays it takes along a side, half a voxel apart. One voxel is added at each end.</summary>
    private static int Count(float size, float step) => Math.Max((int)MathF.Ceiling((size + 2 * step) / (step / 2)), 1);

    private void FollowLine(int line, VoxelPendingOperationQueue queue)
    {
        (Vector3 start, Vector3 direction, float step, float length) = m_lines[line];
        FollowLine(start, direction, step, length, queue);
        FollowLine(start + direction * length, -direction, step, length, queue);
    }

    /// <summary>All that rays from the points of the line would meet, with one ray for each surface.</summary>
    private void FollowLine(Vector3 start, Vector3 direction, float step, float length, VoxelPendingOperationQueue queue)
    {
        int point = 0;
        for (float at = 0; at < length && m_outside!.Raycast(start + direction * at, direction, length - at, out TriangleHit hit); at = point * step)
        {
            bool isSeen = at == 0;
            at += hit.Distance;
            AddSurface(start + direction * at, surface.ColourAt(hit, isInside: false), isSeen, queue);
            // Counted, for the next place can round to the same.
            point = Math.Max(point, (int)(at / step)) + 1;
        }
    }

    /// <param name="isSeen">From the line's end. What lies below must not shine through.</param>
    private void AddSurface(Vector3 place, Vector4 colour, bool isSeen, VoxelPendingOperationQueue queue)
    {
        if (colour.W <= k_leastAlpha)
            return;
        var solid = new Colour(colour.X, colour.Y, colour.Z);
        if (subSample)
            queue.SetColorWithSampling(solid, grid.Between(place), k_sampleThreshold, 1);
        else if (grid.VoxelAt(place) is not { } voxel)
            return;
        else if (isSeen)
            queue.SetVoxel(solid, voxel);
        else
            queue.SetVoxelNoOverwrite(solid, voxel);
    }

    /// <summary>Fills a plane: near a wall with the wall's colour, farther in with the one asked for.</summary>
    private void FillPlane(int z, VoxelPendingOperationQueue queue)
    {
        if (CellOf(2, z) is not { } cellZ)
            return;
        for (int y = 0; y < m_lines.Points.Y; y++)
        {
            if (CellOf(1, y) is not { } cellY)
                continue;
            int last = -1;
            for (int x = 0; x < m_lines.Points.X; x++)
            {
                if (CellOf(0, x) is not { } cellX || cellX == last || !m_walls!.Enclose(x, y, z, grid.VoxelSize, out TriangleHit nearest))
                    continue;
                last = cellX;
                Vector4 wall = surface.ColourAt(nearest, isInside: true);
                Colour colour = nearest.Distance > 2 * grid.VoxelSize ? fillColor with { A = 1 } : new Colour(wall.X, wall.Y, wall.Z);
                queue.SetVoxelNoOverwrite(colour, new VoxelPoint(cellX, cellY, cellZ));
            }
        }
    }

    private int? CellOf(int axis, int point) => grid.CellAt(axis, m_lines.Start[axis] + m_lines.Step[axis] * point);
}
