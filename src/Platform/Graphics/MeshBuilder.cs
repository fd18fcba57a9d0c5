using System.Runtime.InteropServices;

namespace Platform.Graphics;

/// <summary>
/// Collects triangles, clockwise seen from outside, and makes a mesh of them. <see cref="Colour"/> and
/// <see cref="Part"/> count for what is added next.
/// </summary>
public sealed class MeshBuilder
{
    private readonly List<Vector3> m_vertices = [];
    private readonly List<Vector3> m_normals = [];
    private readonly List<Vector2> m_texturePoints = [];
    private readonly List<Colour32> m_colours = [];
    private readonly List<List<int>> m_parts = [[]];

    public Colour32 Colour { get; set; } = Colour32.White;

    /// <summary>Sub-mesh that takes the next triangles.</summary>
    public int Part { get; set; }

    public int VertexCount => m_vertices.Count;
    public int TriangleCount => m_parts.Sum(part => part.Count) / 3;
    public Span<Vector3> Vertices => CollectionsMarshal.AsSpan(m_vertices);
    public Span<Vector3> Normals => CollectionsMarshal.AsSpan(m_normals);
    public Span<Colour32> Colours => CollectionsMarshal.AsSpan(m_colours);

    public int AddVertex(Vector3 position, Vector3 normal, Vector2 texturePoint = default)
    {
        m_vertices.Add(position);
        m_normals.Add(normal);
        m_texturePoints.Add(texturePoint);
        m_colours.Add(Colour);
        return m_vertices.Count - 1;
    }

    public void AddTriangle(int a, int b, int c)
    {
        while (m_parts.Count <= Part)
            m_parts.Add([]);
        List<int> part = m_parts[Part];
        part.Add(a);
        part.Add(b);
        part.Add(c);
    }

    /// <param name="corners">Counted from the first.</param>
    public void AddTriangles(ReadOnlySpan<int> corners, int first)
    {
        for (int i = 0; i < corners.Length; i += 3)
            AddTriangle(first + corners[i], first + corners[i + 1], first + corners[i + 2]);
    }

    /// <summary>Corners clockwise.</summary>
    public void AddQuad(int a, int b, int c, int d)
    {
        AddTriangle(a, b, c);
        AddTriangle(a, c, d);
    }

    /// <summary>A flat face with its own corners, clockwise from the lower left.</summary>
    public void AddFace(Vector3 a, Vector3 b, Vector3 c, Vector3 d)
    {
        Vector3 normal = Vector3.Cross(b - a, c - a).NormalisedOrZero();
        int first = AddVertex(a, normal, new Vector2(0, 0));
        AddVertex(b, normal, new Vector2(0, 1));
        AddVertex(c, normal, new Vector2(1, 1));
        AddVertex(d, normal, new Vector2(1, 0));
        AddQuad(first, first + 1, first + 2, first + 3);
    }

    /// <param name="isUnwanted">Gets the numbers of a triangle's corners.</param>
    public void RemoveTriangles(Func<int, int, int, bool> isUnwanted)
    {
        foreach (List<int> part in m_parts)
            for (int i = part.Count - 3; i >= 0; i -= 3)
                if (isUnwanted(part[i], part[i + 1], part[i + 2]))
                    part.RemoveRange(i, 3);
    }

    /// <summary>Takes over a mesh whole, each of its parts after the other into the present one.</summary>
    public void Add(Mesh mesh)
    {
        int first = VertexCount;
        for (int i = 0; i < mesh.Vertices.Length; i++)
        {
            Colour = mesh.Colours.Length > 0 ? mesh.Colours[i] : Colour32.White;
            AddVertex(mesh.Vertices[i], mesh.Normals[i], mesh.TexturePoints.Length > 0 ? mesh.TexturePoints[i] : default);
        }
        foreach (int[] corners in mesh.SubMeshes)
            for (int i = 0; i + 2 < corners.Length; i += 3)
                AddTriangle(first + corners[i], first + corners[i + 1], first + corners[i + 2]);
    }

    /// <summary>Moves all vertices from the given one on; a mirroring matrix also turns their triangles round.</summary>
    public void Transform(in Matrix4x4 matrix, int firstVertex = 0)
    {
        for (int i = firstVertex; i < m_vertices.Count; i++)
        {
            m_vertices[i] = Vector3.Transform(m_vertices[i], matrix);
            m_normals[i] = Vector3.TransformNormal(m_normals[i], matrix).NormalisedOrZero();
        }
        if (matrix.GetDeterminant() >= 0)
            return;
        foreach (List<int> part in m_parts)
            for (int i = 0; i + 2 < part.Count; i += 3)
                if (part[i] >= firstVertex)
                    (part[i + 1], part[i + 2]) = (part[i + 2], part[i + 1]);
    }

    /// <summary>A mesh that is drawn when first needed.</summary>
    public static Lazy<Mesh> DrawLater(string name, Action<MeshBuilder> draw) => new(() =>
    {
        var builder = new MeshBuilder();
        draw(builder);
        return builder.ToMesh(name);
    });

    public Mesh ToMesh(string name = "") => new(name)
    {
        Vertices = [.. m_vertices],
        Normals = [.. m_normals],
        TexturePoints = [.. m_texturePoints],
        Colours = [.. m_colours],
        SubMeshes = [.. m_parts.Select(part => part.ToArray())],
    };
}
