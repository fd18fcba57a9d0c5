namespace Brelun.VoxelEngine;

/// <summary>
/// Finds vertices again that were made before. Every vertex lies on the centre of a voxel, so each of those begins a
/// short chain. Flat surfaces share a vertex only with the same normal and colour; smooth ones average both.
/// </summary>
internal sealed class SurfaceVertices
{
    private const int k_side = SolidBits.k_side;
    private const int k_none = 0;

    // Vertex number + 1 at each centre, and the next one of its chain.
    private readonly int[] m_first = new int[k_side * k_side * k_side];
    private readonly List<int> m_usedPlaces = [];
    private int[] m_next = new int[4096];
    private Vector4[] m_colourSums = new Vector4[4096];
    private int[] m_counts = new int[4096];
    private MeshBuffer m_buffer = null!;
    private bool m_isSmooth;
    private int m_firstVertex;

    internal static SurfaceVertices Rent(MeshBuffer buffer, bool isSmooth)
    {
        SurfaceVertices vertices = Pool<SurfaceVertices>.Rent();
        (vertices.m_buffer, vertices.m_isSmooth, vertices.m_firstVertex) = (buffer, isSmooth, buffer.VertexCount);
        return vertices;
    }

    internal void Return()
    {
        foreach (int place in m_usedPlaces)
            m_first[place] = k_none;
        m_usedPlaces.Clear();
        m_buffer = null!;
        Pool<SurfaceVertices>.Return(this);
    }

    /// <summary>Corners name the cell's voxels. A triangle that is not the piece's own only counts for the averages.</summary>
    internal void AddTriangle(
        (int X, int Y, int Z) cell, int a, int b, int c, Vector3 normal, Vector4 colourA, Vector4 colourB, Vector4 colourC, bool isOwn)
    {
        int vertexA = Vertex(cell, a, normal, colourA), vertexB = Vertex(cell, b, normal, colourB), vertexC = Vertex(cell, c, normal, colourC);
        if (isOwn)
            m_buffer.AddTriangle(vertexA, vertexB, vertexC);
    }

    private int Vertex((int X, int Y, int Z) cell, int corner, Vector3 normal, Vector4 colour)
    {
        (int x, int y, int z) = (cell.X + (corner & 1), cell.Y + (corner >> 2), cell.Z + (corner >> 1 & 1));
        int place = x + 1 + k_side * (y + 1 + k_side * (z + 1));
        return m_isSmooth ? Average(place, x, y, z, normal, colour) : Share(place, x, y, z, normal, colour.ToColour32());
    }

    private int Share(int place, int x, int y, int z, Vector3 normal, Colour32 colour)
    {
        for (int known = m_first[place]; known != k_none; known = m_next[known - 1 - m_firstVertex])
            if (m_buffer.Normals[known - 1] == normal && m_buffer.Colours[known - 1] == colour)
                return known - 1;
        return Make(place, x, y, z, normal, colour);
    }

    private int Average(int place, int x, int y, int z, Vector3 normal, Vector4 colour)
    {
        int vertex = m_first[place] - 1;
        if (vertex < 0)
        {
            vertex = Make(place, x, y, z, default, default);
            m_colourSums[vertex - m_firstVertex] = default;
            m_counts[vertex - m_firstVertex] = 0;
        }
        m_buffer.Normals[vertex] += normal;
        m_colourSums[vertex - m_firstVertex] += colour;
        m_counts[vertex - m_firstVertex]++;
        return vertex;
    }

    private int Make(int place, int x, int y, int z, Vector3 normal, Colour32 colour)
    {
        int vertex = m_buffer.AddVertex(new Vector3(x + 0.5f, y + 0.5f, z + 0.5f), normal, colour);
        int own = vertex - m_firstVertex;
        if (own >= m_next.Length)
        {
            Array.Resize(ref m_next, own * 2);
            Array.Resize(ref m_colourSums, own * 2);
            Array.Resize(ref m_counts, own * 2);
        }
        if (m_first[place] == k_none)
            m_usedPlaces.Add(place);
        m_next[own] = m_first[place];
        m_first[place] = vertex + 1;
        return vertex;
    }

    /// <summary>Brings the vertices to their final place, length and colour.</summary>
    internal void Finish(in MeshPiece piece)
    {
        for (int vertex = m_firstVertex; vertex < m_buffer.VertexCount; vertex++)
        {
            m_buffer.Vertices[vertex] = (m_buffer.Vertices[vertex] + piece.Place) * piece.VoxelSize;
            float length = m_buffer.Normals[vertex].Length();
            m_buffer.Normals[vertex] = length > 0 ? m_buffer.Normals[vertex] / length : Vector3.UnitY;
            if (m_isSmooth)
                m_buffer.Colours[vertex] = (m_colourSums[vertex - m_firstVertex] / m_counts[vertex - m_firstVertex]).ToColour32();
        }
    }
}
