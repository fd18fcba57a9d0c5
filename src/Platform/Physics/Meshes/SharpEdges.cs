namespace Platform.Physics;

/// <summary>
/// Which edges of a mesh stand out: rims, and ridges between faces. At all others a body meets only the faces, or it
/// would stumble over the seams of a floor.
/// </summary>
internal sealed class SharpEdges
{
    /// <summary>Cosine of the angle from which on a ridge is sharp.</summary>
    private const float k_flat = 0.94f;

    /// <summary>Share of a triangle's height that still counts as the edge itself.</summary>
    private const float k_nearEdge = 0.02f;

    /// <summary>One bit for the edge across from each corner.</summary>
    private readonly byte[] m_sharp;

    internal SharpEdges(ReadOnlySpan<Triangle> triangles)
    {
        m_sharp = new byte[triangles.Length];
        var open = new Dictionary<(Vector3, Vector3), int>(triangles.Length * 3 / 2);
        for (int i = 0; i < triangles.Length; i++)
            for (int corner = 0; corner < 3; corner++)
            {
                (Vector3 from, Vector3 to, _) = Edge(triangles[i], corner);
                // The neighbour runs along the same edge the other way.
                if (open.Remove((to, from), out int other))
                {
                    if (IsRidge(triangles[i], triangles[other / 3], other % 3))
                    {
                        Mark(i, corner);
                        Mark(other / 3, other % 3);
                    }
                }
                else
                    open[(from, to)] = i * 3 + corner;
            }
        foreach (int edge in open.Values)
            Mark(edge / 3, edge % 3);
    }

    /// <summary>Whether a point of a triangle lies on one of its sharp edges.</summary>
    internal bool IsAt(in Triangle triangle, int index, Vector3 point)
    {
        int sharp = m_sharp[index];
        if (sharp == 0)
            return false;
        Vector3 normal = triangle.Normal;
        float area = normal.LengthSquared();
        for (int corner = 0; corner < 3; corner++)
        {
            if ((sharp & 1 << corner) == 0)
                continue;
            (Vector3 from, Vector3 to, _) = Edge(triangle, corner);
            if (Vector3.Dot(Vector3.Cross(to - from, point - from), normal) < area * k_nearEdge)
                return true;
        }
        return false;
    }

    private static bool IsRidge(in Triangle a, in Triangle b, int cornerOfB)
    {
        Vector3 across = Edge(b, cornerOfB).Across, normal = a.Normal;
        return Vector3.Dot(across - a.A, normal) < 0
            && Vector3.Dot(normal, b.Normal) < k_flat * normal.Length() * b.Normal.Length();
    }

    private void Mark(int triangle, int corner) => m_sharp[triangle] |= (byte)(1 << corner);

    private static (Vector3 From, Vector3 To, Vector3 Across) Edge(in Triangle t, int corner) => corner switch
    {
        0 => (t.B, t.C, t.A),
        1 => (t.C, t.A, t.B),
        _ => (t.A, t.B, t.C),
    };
}
