/*
 * Collects vertices and triangles in arrays that may be longer than their contents: only what lies
 * below VertexCount and IndexCount counts. Clear resets the counts but keeps the arrays for reuse.
 * Growing replaces arrays, so spans and references taken before an add may be stale.
 */
namespace Brelun.VoxelEngine;

/// <summary>Growing arrays that a mesh is written into. Jobs borrow them, so that re-meshing allocates only the result.</summary>
internal sealed class MeshBuffer
{
    private Vector3[] m_vertices = new Vector3[4096];
    private Vector3[] m_normals = new Vector3[4096];
    private Colour32[] m_colours = new Colour32[4096];
    private int[] m_indices = new int[8192];

    internal Vector3[] Vertices => m_vertices;
    internal Vector3[] Normals => m_normals;
    internal Colour32[] Colours => m_colours;
    internal int[] Indices => m_indices;

    internal int VertexCount { get; set; }
    internal int IndexCount { get; set; }

    internal void Clear() => (VertexCount, IndexCount) = (0, 0);

    internal Span<Vector3> AddVertices(int count, out Span<Vector3> normals, out Span<Colour32> colours)
    {
        int first = VertexCount;
        VertexCount += count;
        if (VertexCount > m_vertices.Length)
        {
            // The three arrays keep one length, so one check serves them. From 4096, a need of
            // 4100 makes 8192, and one of 9000 makes 9000.
            int size = Math.Max(VertexCount, m_vertices.Length * 2);
            Array.Resize(ref m_vertices, size);
            Array.Resize(ref m_normals, size);
            Array.Resize(ref m_colours, size);
        }
        // The spans may hold remnants of an earlier mesh, so the caller has to fill them.
        normals = m_normals.AsSpan(first, count);
        colours = m_colours.AsSpan(first, count);
        return m_vertices.AsSpan(first, count);
    }

    internal void AddTriangle(int a, int b, int c)
    {
        // Doubling always makes room for three more, as the array starts at 8192.
        if (IndexCount + 3 > m_indices.Length)
            Array.Resize(ref m_indices, m_indices.Length * 2);
        m_indices[IndexCount] = a;
        m_indices[IndexCount + 1] = b;
        m_indices[IndexCount + 2] = c;
        IndexCount += 3;
    }
}
