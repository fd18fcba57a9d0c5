namespace Platform.Physics;

/// <summary>
/// The triangles of one mesh, sorted so that the few near a ray or box are found quickly. It never changes.
/// </summary>
[AnyThread]
public sealed class TriangleTree
{
    private const int k_leafSize = 4;

    /// <summary>Places that each walk through the tree has for what is left to see.</summary>
    private const int k_places = 64;

    /// <summary>Depth from which on parts are halved, so that no mesh makes the tree deeper than there are places.</summary>
    private const int k_deepFrom = 30;

    private readonly Node[] m_nodes;
    private readonly Triangle[] m_triangles;
    private SharpEdges? m_edges;

    public TriangleTree(Mesh mesh) : this(mesh.Vertices, mesh.SubMeshes) { }

    public TriangleTree(Vector3[] vertices, params ReadOnlySpan<int[]> subMeshes)
    {
        var triangles = new List<Triangle>();
        int number = 0;
        foreach (int[] indices in subMeshes)
            for (int i = 0; i + 2 < indices.Length; i += 3, number++)
            {
                var triangle = new Triangle(vertices[indices[i]], vertices[indices[i + 1]], vertices[indices[i + 2]], number);
                if (triangle.HasArea)
                    triangles.Add(triangle);
            }
        m_triangles = [.. triangles];
        m_nodes = new Node[Math.Max(1, m_triangles.Length * 2)];
        if (m_triangles.Length > 0)
            Build();
    }

    public Bounds Bounds => Bounds.FromMinMax(m_nodes[0].Min, m_nodes[0].Max);

    /// <summary>Which edges stand out. Only solid meshes need that, so it is found when first asked for.</summary>
    internal SharpEdges Edges => m_edges ??= new SharpEdges(m_triangles);

    /// <summary>
    /// The nearest front face within a length, which counts in multiples of the direction.
    /// </summary>
    public bool Raycast(Vector3 origin, Vector3 direction, float length, out TriangleHit hit)
    {
        hit = default;
        if (m_triangles.Length == 0)
            return false;
        Vector3 inverse = Vector3.One / NotZero(direction);
        float nearest = length;
        int found = -1;
        Span<int> stack = stackalloc int[k_places];
        int depth = 0;
        int at = 0;
        if (!m_nodes[0].IsHit(origin, inverse, nearest, out _))
            return false;
        while (true)
        {
            ref readonly Node node = ref m_nodes[at];
            if (node.Count > 0)
            {
                for (int i = node.First; i < node.First + node.Count; i++)
                    if (m_triangles[i].IsHit(origin, direction, nearest, out float distance, out float v, out float w))
                    {
                        nearest = distance;
                        found = i;
                        hit = new TriangleHit(m_triangles[i].Number, distance, default, v, w);
                    }
            }
            else
            {
                int left = node.First, right = left + 1;
                bool hitsLeft = m_nodes[left].IsHit(origin, inverse, nearest, out float toLeft);
                bool hitsRight = m_nodes[right].IsHit(origin, inverse, nearest, out float toRight);
                if (hitsLeft || hitsRight)
                {
                    bool leftFirst = hitsLeft && (!hitsRight || toLeft <= toRight);
                    if (hitsLeft && hitsRight)
                        stack[depth++] = leftFirst ? right : left;
                    at = leftFirst ? left : right;
                    continue;
                }
            }
            if (depth == 0)
                break;
            at = stack[--depth];
        }
        if (found < 0)
            return false;
        hit = hit with { Normal = Vector3.Normalize(m_triangles[found].Normal) };
        return true;
    }

    /// <summary>Whether a way meets a triangle, from whichever side.</summary>
    public bool IsMet(Vector3 from, Vector3 way) => Raycast(from, way, 1, out _) || Raycast(from + way, -way, 1, out _);

    /// <summary>The nearest point on the surface, for a mesh at this scale.</summary>
    internal Vector3 ClosestPoint(Vector3 point, Vector3 scale)
    {
        Vector3 best = point;
        float nearest = float.PositiveInfinity;
        Span<int> stack = stackalloc int[k_places];
        int depth = 0;
        if (m_triangles.Length > 0)
            stack[depth++] = 0;
        while (depth > 0)
        {
            ref readonly Node node = ref m_nodes[stack[--depth]];
            if (node.SquareTo(point, scale) >= nearest)
                continue;
            if (node.Count == 0)
            {
                int left = node.First, right = left + 1;
                bool leftFirst = m_nodes[left].SquareTo(point, scale) <= m_nodes[right].SquareTo(point, scale);
                stack[depth++] = leftFirst ? right : left;
                stack[depth++] = leftFirst ? left : right;
                continue;
            }
            for (int i = node.First; i < node.First + node.Count; i++)
            {
                Vector3 candidate = m_triangles[i].ClosestPoint(point, scale);
                float square = Vector3.DistanceSquared(candidate, point);
                if (square < nearest)
                    (nearest, best) = (square, candidate);
            }
        }
        return best;
    }

    /// <summary>Shows the visitor each triangle near a box, until it answers true.</summary>
    internal bool Visit<T>(Bounds box, ref T visitor) where T : struct, I_TriangleVisitor, allows ref struct
    {
        Span<int> stack = stackalloc int[k_places];
        int depth = 0;
        if (m_triangles.Length > 0)
            stack[depth++] = 0;
        Vector3 min = box.Min, max = box.Max;
        while (depth > 0)
        {
            ref readonly Node node = ref m_nodes[stack[--depth]];
            if (!node.Touches(min, max))
                continue;
            if (node.Count == 0)
            {
                stack[depth++] = node.First + 1;
                stack[depth++] = node.First;
                continue;
            }
            for (int i = node.First; i < node.First + node.Count; i++)
                if (m_triangles[i].Touches(min, max) && visitor.Visit(in m_triangles[i], i))
                    return true;
        }
        return false;
    }

    private void Build()
    {
        int used = 1;
        var pending = new Stack<(int Node, int First, int Count, int Depth)>();
        pending.Push((0, 0, m_triangles.Length, 0));
        while (pending.TryPop(out (int Node, int First, int Count, int Depth) part))
        {
            Span<Triangle> triangles = m_triangles.AsSpan(part.First, part.Count);
            Vector3 min = triangles[0].Min, max = triangles[0].Max, lowest = triangles[0].Middle, highest = lowest;
            foreach (ref readonly Triangle triangle in triangles)
            {
                min = Vector3.Min(min, triangle.Min);
                max = Vector3.Max(max, triangle.Max);
                lowest = Vector3.Min(lowest, triangle.Middle);
                highest = Vector3.Max(highest, triangle.Middle);
            }
            if (part.Count <= k_leafSize)
            {
                m_nodes[part.Node] = new Node(min, max, part.First, part.Count);
                continue;
            }
            int left = Split(triangles, lowest, highest, mustHalve: part.Depth >= k_deepFrom);
            m_nodes[part.Node] = new Node(min, max, used, 0);
            pending.Push((used, part.First, left, part.Depth + 1));
            pending.Push((used + 1, part.First + left, part.Count - left, part.Depth + 1));
            used += 2;
        }
    }

    /// <summary>Sorts the triangles to both sides of the middle of the longest way, and answers how many come first.</summary>
    private static int Split(Span<Triangle> triangles, Vector3 lowest, Vector3 highest, bool mustHalve)
    {
        Vector3 way = highest - lowest;
        int axis = way.X >= way.Y && way.X >= way.Z ? 0 : way.Y >= way.Z ? 1 : 2;
        if (mustHalve)
            return Halve(triangles, axis);
        float middle = (lowest[axis] + highest[axis]) / 2;
        int left = 0;
        for (int i = 0; i < triangles.Length; i++)
            if (triangles[i].Middle[axis] < middle)
            {
                (triangles[i], triangles[left]) = (triangles[left], triangles[i]);
                left++;
            }
        // Halves keep the tree shallow where many triangles share one middle.
        int least = triangles.Length / 16;
        return left <= least || left >= triangles.Length - least ? Halve(triangles, axis) : left;
    }

    private static int Halve(Span<Triangle> triangles, int axis)
    {
        triangles.Sort((a, b) => a.Middle[axis].CompareTo(b.Middle[axis]));
        return triangles.Length / 2;
    }

    private static Vector3 NotZero(Vector3 v) => new(
        MathF.Abs(v.X) < 1e-20f ? 1e-20f : v.X,
        MathF.Abs(v.Y) < 1e-20f ? 1e-20f : v.Y,
        MathF.Abs(v.Z) < 1e-20f ? 1e-20f : v.Z);

    /// <summary>A leaf has a count; any other node has its two children side by side.</summary>
    private readonly record struct Node(Vector3 Min, Vector3 Max, int First, int Count)
    {
        internal bool IsHit(Vector3 origin, Vector3 inverse, float length, out float near)
        {
            Vector3 a = (Min - origin) * inverse, b = (Max - origin) * inverse;
            Vector3 enter = Vector3.Min(a, b), leave = Vector3.Max(a, b);
            near = MathF.Max(MathF.Max(enter.X, enter.Y), MathF.Max(enter.Z, 0));
            return near <= MathF.Min(MathF.Min(leave.X, leave.Y), MathF.Min(leave.Z, length)) * 1.000001f;
        }

        internal bool Touches(Vector3 min, Vector3 max) =>
            !Vector3.LessThanAny(Max, min) && !Vector3.GreaterThanAny(Min, max);

        internal float SquareTo(Vector3 point, Vector3 scale)
        {
            Vector3 a = Min * scale, b = Max * scale;
            return Vector3.DistanceSquared(Vector3.Clamp(point, Vector3.Min(a, b), Vector3.Max(a, b)), point);
        }
    }
}

/// <summary>
/// Where a ray met a triangle, which is counted through all parts of the mesh. The point is
/// A (1 - V - W) + B V + C W.
/// </summary>
public readonly record struct TriangleHit(int Triangle, float Distance, Vector3 Normal, float V, float W);

internal interface I_TriangleVisitor
{
    /// <summary>Looks at a triangle on the way through the tree. True ends the search.</summary>
    bool Visit(in Triangle triangle, int index);
}
