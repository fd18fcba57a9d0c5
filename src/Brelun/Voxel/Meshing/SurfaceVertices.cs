namespace Brelun.VoxelEngine;

/// <summary>
/// Finds vertices again that were made before. Every vertex lies on the centre of a voxel, so each of those begins a
/// short chain. Flat surfaces share a vertex only with the same normal and colour; smooth ones average both.
/// </summary>
internal sealed class SurfaceVertices
{
    private const int k_side = SolidBits.k_side;
    private const int k_none = 0;

    private record struct Vertex(int Place, int Next, int Way, Colour32 Colour);

    /// <summary>Normals and colours of all triangles that meet in a vertex, added up for their mean; W of the normal counts them.</summary>
    private record struct Sums(Vector4 Normal, Vector4 Colour);

    private static readonly Vector3[] s_normals = Array.ConvertAll(SurfaceCells.Ways, way => way / way.Length());
    private static readonly Vector4[] s_ways = Array.ConvertAll(SurfaceCells.Ways, way => new Vector4(way, 1));

    // Vertex number + 1 at each centre, as in the chains.
    private readonly int[] m_first = new int[k_side * k_side * k_side];
    private Vertex[] m_vertices = new Vertex[4096];
    private Sums[] m_sums = new Sums[4096];
    private int m_count;

    internal static int PlaceOf(int x, int y, int z) => x + 1 + k_side * (y + 1 + k_side * (z + 1));

    /// <summary>Steps from a cell to each of its corners.</summary>
    internal static ReadOnlySpan<int> Steps =>
        [0, 1, k_side * k_side, k_side * k_side + 1, k_side, k_side + 1, k_side * k_side + k_side, k_side * k_side + k_side + 1];

    /// <summary>The vertex of a flat triangle.</summary>
    internal int Share(int place, int way, Colour32 colour)
    {
        Vertex[] vertices = m_vertices;
        for (int known = m_first[place]; known != k_none; known = vertices[known - 1].Next)
            if (vertices[known - 1].Way == way && vertices[known - 1].Colour == colour)
                return known - 1;
        return Make(place, way, colour);
    }

    /// <summary>The vertex of a smooth triangle.</summary>
    internal int Average(int place, int way, Vector4 colour)
    {
        int vertex = m_first[place] - 1;
        if (vertex < 0)
        {
            vertex = Make(place, 0, default);
            m_sums[vertex] = default;
        }
        ref Sums sums = ref m_sums[vertex];
        sums.Normal += s_ways[way];
        sums.Colour += colour;
        return vertex;
    }

    private int Make(int place, int way, Colour32 colour)
    {
        if (m_count == m_vertices.Length)
        {
            Array.Resize(ref m_vertices, m_count * 2);
            Array.Resize(ref m_sums, m_count * 2);
        }
        m_vertices[m_count] = new Vertex(place, m_first[place], way, colour);
        m_first[place] = ++m_count;
        return m_count - 1;
    }

    /// <summary>Hands over all vertices of a piece and forgets them.</summary>
    internal void Finish(in MeshPiece piece, MeshBuffer buffer, bool isSmooth)
    {
        Span<Vector3> places = buffer.AddVertices(m_count, out Span<Vector3> normals, out Span<Colour32> colours);
        for (int i = 0; i < places.Length; i++)
        {
            Vertex vertex = m_vertices[i];
            m_first[vertex.Place] = k_none;
            var centre = new Vector3(vertex.Place % k_side - 0.5f, vertex.Place / k_side % k_side - 0.5f, vertex.Place / k_side / k_side - 0.5f);
            places[i] = (centre + piece.Place) * piece.VoxelSize;
            (normals[i], colours[i]) = isSmooth ? Mean(m_sums[i]) : (s_normals[vertex.Way], vertex.Colour);
        }
        m_count = 0;
    }

    private static (Vector3 Normal, Colour32 Colour) Mean(in Sums sums)
    {
        Vector3 normal = sums.Normal.AsVector3();
        float length = normal.Length();
        return (length > 0 ? normal / length : Vector3.UnitY, (sums.Colour / sums.Normal.W).ToColour32());
    }
}
