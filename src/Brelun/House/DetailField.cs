namespace Brelun.House;

/// <summary>
/// The small things on the ground around a place that moves on. Only what comes near is worked out, and takes the room of what went out of sight behind;
/// everything else just grows or shrinks.
/// </summary>
internal sealed class DetailField
{
    /// <summary>Squares to each side, a power of two: more than are ever seen.</summary>
    private const int k_side = 32;

    /// <summary>Corners of both sides of a bowed blade, clockwise, and those of a leaf.</summary>
    private static readonly int[] s_blade = [0, 1, 2, 0, 2, 3, 3, 2, 1, 3, 1, 0], s_leaf = [0, 1, 2, 0, 2, 3, 3, 4, 5, 3, 5, 0];

    private readonly (int X, int Z)?[] m_squares = new (int, int)?[k_side * k_side];
    private readonly Meadow.Detail[] m_details = new Meadow.Detail[k_side * k_side * Meadow.k_inCell];
    private Vector3[] m_vertices = new Vector3[1024];
    private Colour32[] m_colours = new Colour32[1024];

    /// <summary>Nothing lights them. Without any, they would be worked out for each picture.</summary>
    private Vector3[] m_normals = new Vector3[1024];
    private int[] m_corners = new int[4096];
    private int m_vertexCount, m_cornerCount;

    /// <summary>All that is seen, as one mesh that changes.</summary>
    internal Mesh Mesh { get; } = new("Details of the ground");

    /// <summary>Shows what lies around a place: ever less farther away, so that no edge is seen.</summary>
    internal void Show(Vector3 middle, float reach)
    {
        middle.Y = 0;
        (m_vertexCount, m_cornerCount) = (0, 0);
        int squares = (int)MathF.Ceiling(reach / Meadow.k_cell), column = (int)MathF.Floor(middle.X / Meadow.k_cell), row = (int)MathF.Floor(middle.Z / Meadow.k_cell);
        for (int x = column - squares; x <= column + squares; x++)
            for (int z = row - squares; z <= row + squares; z++)
                if (Vector3.Distance(new Vector3(x + 0.5f, 0, z + 0.5f) * Meadow.k_cell, middle) <= reach + Meadow.k_cell)
                    foreach (ref readonly Meadow.Detail detail in DetailsIn(x, z))
                        Add(detail, middle, reach);
        // What is left of the last time must neither be seen nor count for the mesh's box.
        m_vertices.AsSpan(m_vertexCount).Fill(m_vertexCount > 0 ? m_vertices[0] : middle);
        m_corners.AsSpan(m_cornerCount).Clear();
        (Mesh.Normals, Mesh.Colours, Mesh.SubMeshes[0], Mesh.Vertices) = (m_normals, m_colours, m_corners, m_vertices);
    }

    private ReadOnlySpan<Meadow.Detail> DetailsIn(int x, int z)
    {
        int square = (x & k_side - 1) * k_side + (z & k_side - 1);
        Span<Meadow.Detail> details = m_details.AsSpan(square * Meadow.k_inCell, Meadow.k_inCell);
        if (m_squares[square] != (x, z))
        {
            m_squares[square] = (x, z);
            Meadow.FindDetails(x, z, details);
        }
        return details;
    }

    private void Add(in Meadow.Detail detail, Vector3 middle, float reach)
    {
        float near = MathF.Max(1 - Vector3.Distance(detail.Foot with { Y = 0 }, middle) / reach, 0);
        float size = detail.Size * Scalar.Clamp01(near * near * detail.Gain - detail.Delay);
        if (size <= 0)
            return;
        Vector3 foot = detail.Foot, aside = detail.Aside, across = new(aside.Z, 0, -aside.X);
        if (!detail.IsTuft)
        {
            Vector3 length = aside * (0.011f * size), width = across * (0.008f * size);
            Add([foot - length, foot - length / 2 + width, foot + length / 2 + width, foot + length, foot + length / 2 - width, foot - length / 2 - width],
                s_leaf, detail.Colour);
            return;
        }
        for (int i = -1; i <= 1; i++)
        {
            Vector3 way = 0.3f * aside + 0.5f * i * across + Vector3.UnitY * (1 - 0.3f * MathF.Abs(i)), half = 0.0025f * size * across;
            Vector3 start = foot + 0.0025f * size * i * across, tip = foot + 0.026f * size * way;
            Add([start - half, Vector3.Lerp(start, tip, 0.5f) - half, tip, start + half], s_blade, detail.Root);
            m_colours[m_vertexCount - 2] = detail.Colour;
        }
    }

    private void Add(ReadOnlySpan<Vector3> vertices, ReadOnlySpan<int> corners, Colour32 colour)
    {
        if (m_vertexCount + vertices.Length > m_vertices.Length)
        {
            Array.Resize(ref m_vertices, m_vertices.Length + m_vertices.Length / 4);
            Array.Resize(ref m_colours, m_vertices.Length);
            m_normals = new Vector3[m_vertices.Length];
        }
        if (m_cornerCount + corners.Length > m_corners.Length)
            Array.Resize(ref m_corners, m_corners.Length + m_corners.Length / 4);
        foreach (int corner in corners)
            m_corners[m_cornerCount++] = m_vertexCount + corner;
        vertices.CopyTo(m_vertices.AsSpan(m_vertexCount));
        m_colours.AsSpan(m_vertexCount, vertices.Length).Fill(colour);
        m_vertexCount += vertices.Length;
    }
}
