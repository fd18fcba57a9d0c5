namespace Brelun.Manipulation;

/// <summary>
/// Draws four corners around what one sees of the beacon's owner while it is enabled: equally thin, however large or far
/// that is, and with a dark rim that shows on bright things.
/// </summary>
[FrameOrder(FrameOrder.PropertySets - 1)]
public sealed class SelectionBox : Component
{
    /// <summary>All sizes are those a metre before the eye.</summary>
    private const float k_thickness = 0.0042f;

    /// <summary>Thicknesses, with the rim on both sides.</summary>
    private const float k_withRim = 1.9f;

    private const float k_gap = 0.007f;

    /// <summary>How long corners are: a part of each edge, within these lengths.</summary>
    private const float k_part = 0.18f, k_shortest = 0.008f, k_longest = 0.03f;

    /// <summary>Half of the shortest edge: around something tiny the corners still stand apart.</summary>
    private const float k_least = 0.012f;

    /// <summary>How far it is from the eye, as a part of the way to the thing: what that stands on does not hide it.</summary>
    private const float k_way = 0.9f;

    /// <summary>Metres from the eye at which it is drawn at least, and while its thing is seen before whatever hides it.</summary>
    private const float k_beforeWindows = 0.2f;

    private static readonly Vertex[] s_vertices;
    private static readonly int[][] s_parts;

    /// <summary>The material of the rim, drawn below the colour, as neither hides what lies behind it.</summary>
    private static readonly Material s_rim = new(Shading.Unlit, UiStyle.s_ink) { IsTransparent = true, DrawOrder = 2999 };

    private readonly Mesh m_mesh = new("Selection box");
    private readonly Material m_material = new(Shading.Unlit, Colour.White) { IsTransparent = true };
    private SceneObject m_drawing = null!;
    private BoxCollider m_box = null!;
    private readonly List<SurfaceRenderer> m_parts = [];
    private (Vector2 Least, Vector2 Most) m_shape;

    /// <summary>Makes two bars at each corner, and the same once more for the rim.</summary>
    static SelectionBox()
    {
        var builder = new MeshBuilder();
        var vertices = new List<Vertex>();
        for (int part = 0; part < 2; part++)
            for (int bar = 0; bar < 8; bar++)
            {
                int axis = bar / 4;
                var corner = new Vector3((bar & 1) * 2 - 1, (bar & 2) - 1, 0);
                builder.Part = part;
                builder.Add(Primitives.Quad);
                foreach (Vector3 place in Primitives.Quad.Vertices)
                {
                    Vector3 inwards = Axes.Along(axis, place[axis] * corner[axis] < 0 ? -corner[axis] : 0);
                    vertices.Add(new Vertex(corner, inwards, place * (part == 0 ? 1 : k_withRim)));
                }
            }
        s_vertices = [.. vertices];
        s_parts = builder.ToMesh().SubMeshes;
    }

    public Colour Colour
    {
        get => m_material.Colour;
        set => m_material.Colour = value.WithAlpha(1);
    }

    protected override void OnCreated()
    {
        m_box = Get<BoxCollider>()!;
        m_mesh.Normals = [.. s_vertices.Select(_ => Vector3.UnitY)];
        m_mesh.SubMeshes = s_parts;
        m_mesh.Vertices = new Vector3[s_vertices.Length];
        // Apart from the object, whose size is measured by all that is drawn below it.
        m_drawing = World.CreateObject("Selection box");
        m_drawing.Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.Materials, renderer.CastsShadows) = (m_mesh, [m_material, s_rim], false));
    }

    protected override void OnEnabled() => m_drawing.SetActive(true);
    protected override void OnDisabled() => m_drawing.OrNull()?.SetActive(false);

    /// <summary>Draws it after everything has moved.</summary>
    protected override void OnLateFrame()
    {
        if (!GameCamera.Instance.IsAlive())
            return;
        Transform eye = GameCamera.main.Transform;
        var box = new SeenOutline(eye);
        box.Add(Bounds.FromSize(m_box.Center, m_box.Size), Transform.ToWorld);
        var thing = new SeenOutline(eye);
        if (Get<Beacon>()?.GetOwner() is { } owner)
            thing.Add(owner, m_parts);
        // What hangs on a thing without being in its box, such as the grid around the scene's centre, does not count.
        Vector2 least = Vector2.Max(thing.Least, box.Least), most = Vector2.Min(thing.Most, box.Most);
        Shape(least.X <= most.X && least.Y <= most.Y ? (least, most) : (box.Least, box.Most));
        bool isForemost = GameCamera.main.Foreground is { } foreground && SceneObject.IsBelow(foreground);
        m_drawing.Transform.SetPose(eye.Position, eye.Rotation);
        m_drawing.Transform.LocalScale = new Vector3(isForemost ? k_beforeWindows : MathF.Max(box.Nearest * k_way, k_beforeWindows));
    }

    protected override void OnDestroyed()
    {
        m_drawing.OrNull()?.Destroy();
        m_mesh.Destroy();
    }

    private void Shape((Vector2 Least, Vector2 Most) shape)
    {
        if (shape == m_shape)
            return;
        m_shape = shape;
        var middle = new Vector3((shape.Least + shape.Most) / 2, 1);
        var half = new Vector3(Vector2.Max((shape.Most - shape.Least) / 2 + new Vector2(k_gap), new Vector2(k_least)), 0);
        Vector3 length = Vector3.Clamp(half * 2 * k_part, new Vector3(k_shortest), new Vector3(k_longest));
        for (int i = 0; i < s_vertices.Length; i++)
        {
            (Vector3 corner, Vector3 inwards, Vector3 around) = s_vertices[i];
            m_mesh.Vertices[i] = middle + corner * half + inwards * length + around * k_thickness;
        }
        m_mesh.Changed();
    }

    /// <param name="Corner">Which of the four, by the signs.</param>
    /// <param name="Inwards">Along the edge, at the far end of a bar.</param>
    /// <param name="Around">In thicknesses.</param>
    private readonly record struct Vertex(Vector3 Corner, Vector3 Inwards, Vector3 Around);
}
