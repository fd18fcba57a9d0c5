namespace Brelun.Manipulation;

/// <summary>
/// Draws the corners of the box beside it while it is enabled: equally thin, however large the box, and with a dark rim
/// that shows on bright things.
/// </summary>
[FrameOrder(FrameOrder.PropertySets - 1)]
public sealed class SelectionBox : Component
{
    private const float k_thickness = 0.0021f;

    /// <summary>Thicknesses, with the rim on both sides.</summary>
    private const float k_withRim = 2.6f;

    private const float k_gap = 0.006f;

    /// <summary>How long corners are: a part of each edge, within these lengths in metres.</summary>
    private const float k_part = 0.18f, k_shortest = 0.008f, k_longest = 0.03f;

    /// <summary>Metres from the eye; from here on corners grow with the distance, to stay visible.</summary>
    private const float k_growsFrom = 1;

    /// <summary>Metres that it is drawn nearer to the eye, so that what a thing stands on does not hide its lower edges.</summary>
    private const float k_nearer = 0.018f;

    /// <summary>Metres from the eye at which it is drawn while its thing is seen before whatever hides it.</summary>
    private const float k_beforeWindows = 0.2f;

    private static readonly Vertex[] s_vertices;
    private static readonly int[][] s_parts;

    /// <summary>The material of the rim, drawn below the colour, as neither hides what lies behind it.</summary>
    private static readonly Material s_rim = new(Shading.Unlit, UiStyle.s_ink) { IsTransparent = true, DrawOrder = 2999 };

    private readonly Mesh m_mesh = new("Selection box");
    private readonly Material m_material = new(Shading.Unlit, Colour.White) { IsTransparent = true };
    private SceneObject m_drawing = null!;
    private BoxCollider m_box = null!;
    private (Vector3 Half, float Growth) m_shape;

    /// <summary>Makes three bars at each corner, and the same once more for the rim.</summary>
    static SelectionBox()
    {
        var builder = new MeshBuilder();
        var vertices = new List<Vertex>();
        for (int part = 0; part < 2; part++)
            for (int bar = 0; bar < 24; bar++)
            {
                int axis = bar / 8;
                var corner = new Vector3((bar & 1) * 2 - 1, (bar & 2) - 1, (bar & 4) / 2 - 1);
                builder.Part = part;
                builder.Add(Primitives.Box);
                foreach (Vector3 place in Primitives.Box.Vertices)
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

    /// <summary>Draws the box after everything has moved.</summary>
    protected override void OnLateFrame()
    {
        Vector3 middle = Transform.ToWorldPoint(m_box.Center);
        Vector3 eye = GameCamera.Instance.IsAlive() ? GameCamera.main.Transform.Position : middle;
        float distance = Vector3.Distance(eye, middle);
        // Smaller by as much as it is nearer, it covers the same part of the picture.
        float scale = distance > k_nearer * 4 ? 1 - k_nearer / distance : 1;
        if (distance > k_beforeWindows && GameCamera.main.Foreground is { } foreground && SceneObject.IsBelow(foreground))
            scale = k_beforeWindows / distance;
        m_drawing.Transform.SetPose(Vector3.Lerp(eye, middle, scale), Transform.Rotation);
        m_drawing.Transform.LocalScale = new Vector3(scale);
        Shape(Vector3.Abs(m_box.Size * Transform.WorldScale) / 2 + new Vector3(k_gap), MathF.Max(1, distance / k_growsFrom));
    }

    protected override void OnDestroyed()
    {
        m_drawing.OrNull()?.Destroy();
        m_mesh.Destroy();
    }

    private void Shape(Vector3 half, float growth)
    {
        if (half == m_shape.Half && MathF.Abs(growth / m_shape.Growth - 1) < 0.05f)
            return;
        m_shape = (half, growth);
        Vector3 length = Vector3.Clamp(half * 2 * k_part, new Vector3(k_shortest * growth), new Vector3(k_longest * growth));
        length = Vector3.Min(length, half);
        for (int i = 0; i < s_vertices.Length; i++)
        {
            (Vector3 corner, Vector3 inwards, Vector3 around) = s_vertices[i];
            m_mesh.Vertices[i] = corner * half + inwards * length + around * (k_thickness * growth);
        }
        m_mesh.Changed();
    }

    /// <param name="Corner">Which of the box, by the signs.</param>
    /// <param name="Inwards">Along the edge, at the far end of a bar.</param>
    /// <param name="Around">In thicknesses.</param>
    private readonly record struct Vertex(Vector3 Corner, Vector3 Inwards, Vector3 Around);
}
