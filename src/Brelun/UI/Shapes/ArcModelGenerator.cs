namespace Brelun.UI;

/// <summary>
/// A piece of a ring in the local xy plane, from the x axis towards y. Its exact body is <see cref="mesh"/>, which a
/// mesh collider takes; what is drawn has rounded corners and leaves joints to its neighbours.
/// </summary>
public sealed class ArcModelGenerator : Component
{
    /// <summary>Parts of a full turn for 1 to 20 segments, each a multiple of its place.</summary>
    private static readonly int[] s_partsFor = [42, 42, 42, 40, 40, 42, 42, 48, 45, 40, 44, 48, 39, 42, 45, 48, 51, 54, 57, 60];

    private const int k_leastParts = 16;

    /// <summary>How many of these make a full ring.</summary>
    [Authored(optional: true)] public int segments = 2;

    [Authored(optional: true)] public float innerRadius = 0.04f, outerRadius = 0.1f;

    /// <summary>Thickness along z.</summary>
    [Authored(optional: true)] public float width = 0.04f;

    /// <summary>Turn about z in degrees.</summary>
    [Authored(optional: true)] public float angle;

    /// <summary>Steps of a full turn.</summary>
    [Authored(optional: true)] public int parts = 36;

    public readonly Mesh mesh = new("ArcButton");

    /// <summary>What the present meshes were made from.</summary>
    private (int, float, float, float, int)? m_made;

    private MeshRenderer m_renderer = null!;
    private MeshCollider? m_meshCollider;

    protected override void OnCreated()
    {
        m_renderer = Get<MeshRenderer>() ?? SceneObject.Add<MeshRenderer>();
        m_renderer.CastsShadows = false;
        m_meshCollider = Get<MeshCollider>();
    }

    protected override void OnStart() => UpdateData();

    protected override void OnDestroyed()
    {
        m_renderer.Mesh?.Destroy();
        m_renderer.Mesh = null;
        mesh.Destroy();
    }

    public void SetMaterial(Material? material)
    {
        if (material is not null)
            m_renderer.Material = material;
    }

    public void setAngle(float degrees)
    {
        angle = degrees;
        Transform.LocalEuler = new Vector3(0, 0, degrees);
    }

    /// <summary>Makes the meshes anew if a setting has changed. One that was never seen does it when it starts.</summary>
    public void UpdateData()
    {
        if (m_renderer.OrNull() is not { } renderer)
            return;
        parts = Math.Max(parts, k_leastParts);
        if (segments is >= 1 and <= 20 && parts % segments != 0)
            parts = s_partsFor[segments - 1];
        if (m_made == (segments, innerRadius, outerRadius, width, parts))
            return;
        m_made = (segments, innerRadius, outerRadius, width, parts);
        FillMesh();
        renderer.Mesh?.Destroy();
        renderer.Mesh = ArcLook.Make(this);
        if (m_meshCollider.OrNull() is not { } collider)
            return;
        collider.Mesh = null;
        collider.Mesh = mesh;
    }

    private void FillMesh()
    {
        if (segments < 1)
        {
            mesh.Vertices = [];
            mesh.SubMeshes = [[]];
            return;
        }
        int steps = parts / segments;
        var vertices = new Vector3[4 * (steps + 1)];
        var texturePoints = new Vector2[vertices.Length];
        for (int k = 0; k <= steps; k++)
        {
            (float sin, float cos) = MathF.SinCos(2 * MathF.PI * k / parts);
            var direction = new Vector2(cos, sin);
            for (int corner = 0; corner < 4; corner++)
            {
                float radius = corner < 2 ? innerRadius : outerRadius;
                vertices[4 * k + corner] = new Vector3(direction * radius, corner % 2 == 0 ? -width / 2 : width / 2);
                texturePoints[4 * k + corner] = new Vector2(0.5f) + 0.25f * (corner < 2 ? innerRadius / outerRadius : 1) * direction;
            }
        }
        mesh.Vertices = vertices;
        mesh.TexturePoints = texturePoints;
        mesh.SubMeshes = [TrianglesFor(steps, vertices.Length)];
        mesh.RecalculateNormals();
    }

    /// <summary>The triangles of the body, three indices each. Places that stay 0 are empty triangles.</summary>
    private int[] TrianglesFor(int steps, int vertexCount)
    {
        int[] triangles = new int[24 * (steps + 1) + 12];
        int next = 0;
        if (segments > 1)
            AddQuad(3, 2, 1, 0);
        next = 6;
        for (int b = 0; b < 4 * steps; b += 4)
        {
            AddQuad(b + 4, b + 5, b, b + 1);
            AddQuad(b + 4, b, b + 6, b + 2);
            AddQuad(b + 1, b + 5, b + 3, b + 7);
            AddQuad(b + 2, b + 3, b + 6, b + 7);
        }
        next = triangles.Length - 6;
        if (segments > 1)
            AddQuad(vertexCount - 4, vertexCount - 2, vertexCount - 3, vertexCount - 1);
        return triangles;

        void AddQuad(int lowerLeft, int lowerRight, int upperLeft, int upperRight)
        {
            foreach (int corner in (ReadOnlySpan<int>)[lowerLeft, upperLeft, lowerRight, upperLeft, upperRight, lowerRight])
                triangles[next++] = corner;
        }
    }
}
