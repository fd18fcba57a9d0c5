namespace Platform.Graphics;

/// <summary>
/// Triangles, clockwise seen from outside. Set the arrays, then <see cref="Changed"/> after writing into one.
/// </summary>
public sealed class Mesh
{
    private static int s_count;

    private Vector3[] m_vertices = [];
    private Bounds m_bounds;

    /// <summary>Set last: worlds on several threads may share a mesh.</summary>
    private volatile bool m_isMeasured;

    private Bounds?[]? m_boneBounds;
    private Vector3[]? m_outermost;

    public Mesh(string name = "") => Name = name;

    public string Name { get; }

    /// <summary>Number of the mesh, never used twice.</summary>
    [AnyThread]
    public int Id { get; } = Interlocked.Increment(ref s_count);

    public Vector3[] Vertices
    {
        get => m_vertices;
        set
        {
            m_vertices = value;
            Changed();
        }
    }

    /// <summary>Directions of the vertices: none, or one for each, as are the other lists of vertices.</summary>
    public Vector3[] Normals { get; set; } = [];

    public Vector2[] TexturePoints { get; set; } = [];

    /// <summary>Texture points for those maps of a <see cref="SurfaceDetail"/> that lie otherwise than the colour.</summary>
    public Vector2[] SecondTexturePoints { get; set; } = [];

    public Colour32[] Colours { get; set; } = [];

    /// <summary>Triangle corners, one list for each material.</summary>
    public int[][] SubMeshes { get; set; } = [[]];

    /// <summary>Bones of a skinned mesh, for each vertex.</summary>
    public BoneWeights[] Bones { get; set; } = [];

    /// <summary>The ways from the mesh into each bone as it rests.</summary>
    public Matrix4x4[] BindPoses { get; set; } = [];

    /// <summary>Other shapes that a renderer may mix in. Set them before the mesh is first drawn.</summary>
    public MorphTarget[] MorphTargets { get; set; } = [];

    /// <summary>The same shape with ever fewer triangles, for where it looks small. Lost when the mesh changes.</summary>
    public CoarseShape[] Coarser { get; set; } = [];

    public bool IsSkinned => BindPoses.Length > 0 && Bones.Length == m_vertices.Length;

    public Bounds Bounds
    {
        get
        {
            if (!m_isMeasured)
                (m_bounds, m_isMeasured) = (Bounds.FromPoints(m_vertices), true);
            return m_bounds;
        }
    }

    /// <summary>The few vertices that tell how large it looks from anywhere.</summary>
    public Vector3[] Outermost => m_outermost ??= OutermostPoints.Among(m_vertices, Bounds);

    /// <summary>What each bone moves, as a box in the bone's frame; null when it moves nothing.</summary>
    public Bounds?[] BoneBounds => m_boneBounds ??= MeasureBones();

    /// <summary>Grows with every change, so that copies elsewhere know when they are old.</summary>
    public int Version { get; private set; }

    public bool IsDestroyed { get; private set; }

    public int TriangleCount => SubMeshes.Sum(indices => indices.Length) / 3;

    public void Changed()
    {
        m_isMeasured = false;
        m_boneBounds = null;
        m_outermost = null;
        Coarser = [];
        Version++;
    }

    public Mesh Clone() => new(Name)
    {
        Vertices = [.. m_vertices],
        Normals = [.. Normals],
        TexturePoints = [.. TexturePoints],
        SecondTexturePoints = [.. SecondTexturePoints],
        Colours = [.. Colours],
        SubMeshes = [.. SubMeshes.Select(indices => indices.ToArray())],
    };

    /// <summary>Frees what the graphics device holds of it. Harmless when repeated.</summary>
    public void Destroy() => IsDestroyed = true;

    public void RecalculateNormals()
    {
        Normals = ComputeNormals();
        Changed();
    }

    /// <summary>The vertices of a skinned mesh where its bones take them.</summary>
    /// <param name="bones">From each bone to where the vertices are wanted.</param>
    public Vector3[] Bend(Matrix4x4[] bones)
    {
        Matrix4x4[] moves = [.. BindPoses.Zip(bones, static (pose, bone) => pose * bone)];
        var bent = new Vector3[m_vertices.Length];
        for (int i = 0; i < bent.Length; i++)
        {
            (Vector3 vertex, BoneWeights b) = (m_vertices[i], Bones[i]);
            bent[i] = (Move(b.Bone0, b.Share0) + Move(b.Bone1, b.Share1) + Move(b.Bone2, b.Share2) + Move(b.Bone3, b.Share3)) / byte.MaxValue;

            Vector3 Move(ushort bone, byte share) => share == 0 || bone >= moves.Length ? Vector3.Zero : Vector3.Transform(vertex, moves[bone]) * share;
        }
        return bent;
    }

    private Bounds?[] MeasureBones()
    {
        var boxes = new Bounds?[BindPoses.Length];
        if (!IsSkinned)
            return boxes;
        for (int i = 0; i < m_vertices.Length; i++)
        {
            BoneWeights b = Bones[i];
            Include(b.Bone0, b.Share0, m_vertices[i]);
            Include(b.Bone1, b.Share1, m_vertices[i]);
            Include(b.Bone2, b.Share2, m_vertices[i]);
            Include(b.Bone3, b.Share3, m_vertices[i]);
        }
        return boxes;

        void Include(ushort bone, byte share, Vector3 vertex)
        {
            if (share == 0 || bone >= boxes.Length)
                return;
            Vector3 p = Vector3.Transform(vertex, BindPoses[bone]);
            boxes[bone] = boxes[bone]?.With(p) ?? new Bounds(p, Vector3.Zero);
        }
    }

    /// <summary>Works out normals that are smooth across triangles that share vertices.</summary>
    public Vector3[] ComputeNormals()
    {
        var normals = new Vector3[m_vertices.Length];
        foreach (int[] indices in SubMeshes)
            for (int i = 0; i + 2 < indices.Length; i += 3)
            {
                (int a, int b, int c) = (indices[i], indices[i + 1], indices[i + 2]);
                Vector3 normal = Vector3.Cross(m_vertices[b] - m_vertices[a], m_vertices[c] - m_vertices[a]);
                normals[a] += normal;
                normals[b] += normal;
                normals[c] += normal;
            }
        for (int i = 0; i < normals.Length; i++)
        {
            float length = normals[i].Length();
            normals[i] = length > 0 ? normals[i] / length : Vector3.UnitY;
        }
        return normals;
    }
}

/// <param name="SubMeshes">Corners of the same vertices, one list for each of the mesh.</param>
/// <param name="Error">How far it strays from the mesh, in the mesh's own frame.</param>
public sealed record CoarseShape(int[][] SubMeshes, float Error);

/// <summary>The bones that move a vertex, and each one's share of 255.</summary>
public readonly record struct BoneWeights(ushort Bone0, ushort Bone1, ushort Bone2, ushort Bone3, byte Share0, byte Share1, byte Share2, byte Share3)
{
    public static BoneWeights Single(ushort bone) => new(bone, 0, 0, 0, 255, 0, 0, 0);
}
