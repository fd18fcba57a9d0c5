namespace Brelun.Manipulation;

/// <summary>Draws the edges of the box beside it while it is enabled: equally thin, however large the box.</summary>
[FrameOrder(FrameOrder.PropertySets - 1)]
public sealed class SelectionBox : Component
{
    private const float k_thickness = 0.0017f;
    private const float k_gap = 0.006f;

    /// <summary>Metres from the eye; from here on edges grow with the distance, to stay visible.</summary>
    private const float k_thickensFrom = 1;
    private const float k_alpha = 0.83f;

    /// <summary>Metres that it is drawn nearer to the eye, so that what a thing stands on does not hide its lower edges.</summary>
    private const float k_nearer = 0.018f;

    private static readonly (Vector3 Corner, Vector3 Offset)[] s_vertices;
    private static readonly int[] s_triangles;

    private readonly Mesh m_mesh = new("Selection box");
    private readonly Material m_material = new(Shading.Unlit, Colour.White) { IsTransparent = true };
    private SceneObject m_drawing = null!;
    private BoxCollider m_box = null!;
    private (Vector3 Half, float Thickness) m_shape;

    /// <summary>Edges and balls at the corners, each vertex as the box's corner it goes with and its place around it.</summary>
    static SelectionBox()
    {
        var builder = new MeshBuilder();
        var corners = new List<Vector3>();
        for (int axis = 0; axis < 3; axis++)
            for (int edge = 0; edge < 4; edge++)
            {
                Vector3 corner = default;
                corner[(axis + 1) % 3] = (edge & 1) * 2 - 1;
                corner[(axis + 2) % 3] = (edge & 2) - 1;
                int first = builder.VertexCount;
                builder.Add(Primitives.Box);
                for (int i = first; i < builder.VertexCount; i++)
                {
                    corner[axis] = MathF.Sign(builder.Vertices[i][axis]);
                    builder.Vertices[i][axis] = 0;
                    corners.Add(corner);
                }
            }
        for (int i = 0; i < 8; i++)
        {
            int first = builder.VertexCount;
            Solids.AddBall(builder, new Vector3(1.3f), Vector3.Zero, 8);
            corners.AddRange(Enumerable.Repeat(new Vector3((i & 1) * 2 - 1, (i & 2) - 1, (i & 4) / 2 - 1), builder.VertexCount - first));
        }
        s_vertices = [.. corners.Select((corner, i) => (corner, builder.Vertices[i]))];
        s_triangles = builder.ToMesh().SubMeshes[0];
    }

    public Colour Colour
    {
        get => m_material.Colour;
        set => m_material.Colour = value.WithAlpha(MathF.Min(value.A, k_alpha));
    }

    protected override void OnCreated()
    {
        m_box = Get<BoxCollider>()!;
        m_mesh.Normals = [.. s_vertices.Select(_ => Vector3.UnitY)];
        m_mesh.SubMeshes = [s_triangles];
        m_mesh.Vertices = new Vector3[s_vertices.Length];
        // Apart from the object, whose size is measured by all that is drawn below it.
        m_drawing = World.CreateObject("Selection box");
        m_drawing.Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.Material, renderer.CastsShadows) = (m_mesh, m_material, false));
    }

    protected override void OnEnabled() => m_drawing.SetActive(true);
    protected override void OnDisabled() => m_drawing.OrNull()?.SetActive(false);

    /// <summary>After everything has moved.</summary>
    protected override void OnLateFrame()
    {
        Vector3 middle = Transform.ToWorldPoint(m_box.Center);
        Vector3 eye = GameCamera.Instance.IsAlive() ? GameCamera.main.Transform.Position : middle;
        float distance = Vector3.Distance(eye, middle);
        // Smaller by as much as it is nearer, it covers the same part of the picture.
        float scale = distance > k_nearer * 4 ? 1 - k_nearer / distance : 1;
        m_drawing.Transform.SetPose(Vector3.Lerp(eye, middle, scale), Transform.Rotation);
        m_drawing.Transform.LocalScale = new Vector3(scale);
        Shape(Vector3.Abs(m_box.Size * Transform.WorldScale) / 2 + new Vector3(k_gap), k_thickness * MathF.Max(1, distance / k_thickensFrom));
    }

    protected override void OnDestroyed()
    {
        m_drawing.OrNull()?.Destroy();
        m_mesh.Destroy();
    }

    private void Shape(Vector3 half, float thickness)
    {
        if (half == m_shape.Half && MathF.Abs(thickness / m_shape.Thickness - 1) < 0.05f)
            return;
        m_shape = (half, thickness);
        for (int i = 0; i < s_vertices.Length; i++)
            m_mesh.Vertices[i] = s_vertices[i].Corner * half + s_vertices[i].Offset * thickness;
        m_mesh.Changed();
    }
}
