namespace Brelun.House;

/// <summary>Many small shapes in one mesh that is made anew again and again: it keeps its memory.</summary>
internal sealed class DetailMesh(string name)
{
    private Vector3[] m_vertices = new Vector3[1024];
    private Colour32[] m_colours = new Colour32[1024];

    /// <summary>Nothing lights them. Without any, they would be worked out for each picture.</summary>
    private Vector3[] m_normals = new Vector3[1024];
    private int[] m_corners = new int[4096];
    private int m_vertexCount, m_cornerCount;

    internal Mesh Mesh { get; } = new(name);

    /// <param name="corners">Those of triangles, counted from the first vertex.</param>
    internal void Add(ReadOnlySpan<Vector3> vertices, ReadOnlySpan<int> corners, ReadOnlySpan<Colour32> colours)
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
        colours.CopyTo(m_colours.AsSpan(m_vertexCount));
        m_vertexCount += vertices.Length;
    }

    /// <summary>Shows what was added since the last time, and nothing else.</summary>
    /// <param name="middle">Where the mesh is if it is empty.</param>
    internal void Finish(Vector3 middle)
    {
        // What is left of the last time must neither be seen nor count for the mesh's box.
        m_vertices.AsSpan(m_vertexCount).Fill(m_vertexCount > 0 ? m_vertices[0] : middle);
        m_corners.AsSpan(m_cornerCount).Clear();
        (Mesh.Normals, Mesh.Colours, Mesh.SubMeshes[0], Mesh.Vertices) = (m_normals, m_colours, m_corners, m_vertices);
        (m_vertexCount, m_cornerCount) = (0, 0);
    }
}
