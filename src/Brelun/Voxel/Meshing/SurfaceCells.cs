namespace Brelun.VoxelEngine;

/// <summary>Its corners are those empty ones of the cell on whose centres the surface passes.</summary>
/// <param name="Way">The one of <see cref="SurfaceCells.Ways"/> that it looks.</param>
internal readonly record struct CellTriangle(byte A, byte B, byte C, byte Way);

/// <summary>
/// The triangles that part the solid from the empty corners of a cell, for all 256 cases. Corner i lies at x = bit 0,
/// z = bit 1, y = bit 2. They follow from one rule: on each side of the cell a line cuts off every run of solid
/// corners, and the lines join into loops.
/// </summary>
internal static class SurfaceCells
{
    // The corners of each side in one turning direction, seen from outside.
    private static readonly int[][] s_sides =
    [
        [0, 2, 6, 4], [1, 5, 7, 3],
        [0, 1, 3, 2], [4, 6, 7, 5],
        [0, 4, 5, 1], [2, 3, 7, 6],
    ];

    /// <summary>Where each corner lies in the cell.</summary>
    private static readonly Vector3[] s_offsets = [.. Enumerable.Range(0, 8).Select(i => new Vector3(i & 1, i >> 2, i >> 1 & 1))];

    /// <summary>Where triangles may look: each axis down, not at all or up.</summary>
    internal static readonly Vector3[] Ways = [.. Enumerable.Range(0, 27).Select(i => new Vector3(i % 3 - 1, i / 3 % 3 - 1, i / 9 - 1))];

    internal static readonly CellTriangle[][] Triangles = [.. Enumerable.Range(0, 256).Select(Build)];

    /// <summary>
    /// At [corner * 8 + voxel], how much a solid voxel colours a vertex. It is seen from 0.3 of the cell along an axis when
    /// the vertex lies at the low side, else from 0.9.
    /// </summary>
    internal static readonly float[] Weights = [.. Enumerable.Range(0, 64).Select(i => Weight(s_offsets[i / 8], s_offsets[i % 8]))];

    private static float Weight(Vector3 corner, Vector3 voxel)
    {
        Vector3 at = new Vector3(0.3f) + corner * 0.6f;
        Vector3 near = Vector3.One - at + voxel * (2 * at - Vector3.One);
        return near.X * near.Y * near.Z;
    }

    private static CellTriangle[] Build(int code)
    {
        // From each cut edge (solid corner, empty corner) to the next one of its loop.
        var next = new Dictionary<(int Solid, int Empty), (int, int)>();
        foreach (int[] side in s_sides)
            for (int i = 0; i < 4; i++)
            {
                if (!IsSolid(side[i]) || IsSolid(side[(i + 3) % 4]))
                    continue;
                int last = i;
                while (IsSolid(side[(last + 1) % 4]))
                    last++;
                next[(side[i], side[(i + 3) % 4])] = (side[last % 4], side[(last + 1) % 4]);
            }

        var triangles = new List<CellTriangle>();
        while (next.Count > 0)
        {
            var loop = new List<int>();
            for ((int Solid, int Empty) edge = next.Keys.First(); next.Remove(edge, out (int, int) following); edge = following)
                loop.Add(edge.Empty);
            // Several cuts may pass through the same empty corner: nothing is left of such a triangle.
            for (int i = 1; i + 1 < loop.Count; i++)
                if (loop[0] != loop[i] && loop[i] != loop[i + 1] && loop[0] != loop[i + 1])
                    triangles.Add(new CellTriangle((byte)loop[0], (byte)loop[i], (byte)loop[i + 1], WayOf(loop[0], loop[i], loop[i + 1])));
        }
        return [.. triangles];

        bool IsSolid(int corner) => (code >> corner & 1) != 0;
    }

    private static byte WayOf(int a, int b, int c) =>
        (byte)Array.IndexOf(Ways, Vector3.Cross(s_offsets[b] - s_offsets[a], s_offsets[c] - s_offsets[a]));
}
