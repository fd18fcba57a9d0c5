namespace Brelun.PhysicsEditor;

/// <summary>A small copy of the edited thing, turned as the thing is, with its axes and the place where its weight lies.</summary>
internal sealed class BalanceView : Component
{
    /// <summary>Sizes of mark and axes as parts of the thing's longest side.</summary>
    private const float k_markSize = 0.13f, k_axisWidth = 0.035f, k_shortestAxis = 0.3f;

    /// <summary>Size of the rim as part of the mark, which is seen by it on light and dark things.</summary>
    private const float k_rim = 1.5f;

    /// <summary>Metres of the mark in the room.</summary>
    private const float k_markInRoom = 0.012f;

    private static readonly Material s_mark = new(Shading.Unlit, UiStyle.s_ivory) { IgnoresDepth = true, IsTransparent = true, DrawOrder = 3900 };
    private static readonly Material s_rim = new(Shading.Unlit, UiStyle.s_ink) { IgnoresDepth = true, IsTransparent = true, DrawOrder = 3890 };
    private static readonly Material[] s_axes = [Axis("#F2674F"), Axis("#58C48C"), Axis("#6FA8FF")];

    [Authored] private UICase m_case = null!;
    [Authored] private SceneObject m_marks = null!, m_center = null!, m_centerOfMassModel = null!;
    [Authored] private SceneObject[] m_axes = null!;

    /// <summary>Borrowed with the first thing, and kept.</summary>
    private VoxelPreviewController? m_preview;

    /// <summary>What is drawn of the copy: figures stand in a larger drawing space.</summary>
    private Bounds m_drawn;

    internal static BalanceView Add(Ui ui, float height)
    {
        UICase hollow = ui.Case(height);
        return hollow.SceneObject.Add<BalanceView>(view =>
        {
            view.m_case = hollow;
            view.m_marks = view.World.CreateObject("Marks", hollow.SceneObject);
            view.m_axes = Array.ConvertAll(s_axes, material => view.AddMark("Axis", Primitives.Box, material));
            view.m_center = view.AddCenter("Centre of mass");
            view.m_centerOfMassModel = view.AddCenter("Centre of mass in the room");
            view.m_centerOfMassModel.SetParent(hollow.SceneObject);
            view.m_centerOfMassModel.Transform.LocalScale = new Vector3(k_markInRoom);
        });
    }

    internal void Scan(SceneObject model, Action onComplete)
    {
        if (!m_preview.IsAlive())
            m_preview = PoolManager.Instance.BorrowVoxelPreview(SceneObject);
        VoxelPreviewController preview = m_preview;
        m_marks.SetParent(SceneObject);
        m_marks.SetActive(false);
        m_case.Clear();
        preview.SceneObject.SetParent(SceneObject);
        preview.SceneObject.SetActive(false);
        // Meshes become voxels only for a preview that could be stored too.
        if (!preview.Scan(model, serializeVolumeToo: false, Show))
            preview.Scan(model, serializeVolumeToo: true, Show);

        void Show()
        {
            m_case.Show(preview);
            // As large as what is drawn: the drawing space may be much larger.
            m_case.Show(preview.SceneObject);
            m_case.m_pivot.SetIsSpinning(false);
            PlaceAxes(preview);
            onComplete();
        }
    }

    internal void CancelScan() => m_preview.OrNull()?.CancelScan();

    /// <param name="place">0 to 1 from one face to the other, on each axis.</param>
    internal void Mark(Vector3 place) => m_center.Transform.LocalPosition = m_drawn.Size * place;

    /// <summary>Turns the copy as the thing is turned now, and marks where its weight lies.</summary>
    internal void Follow(Quaternion rotation, Vector3 centerOfMass)
    {
        m_case.m_pivot.Transform.LocalRotation = Transform.Rotation.Inverse() * rotation;
        m_centerOfMassModel.Transform.Position = centerOfMass;
    }

    private void PlaceAxes(VoxelPreviewController preview)
    {
        m_drawn = GameUtils.GetMeshBoundsIn(preview.Transform, preview.SceneObject);
        m_marks.SetParent(preview.SceneObject, keepWorldPose: false);
        m_marks.SetActive(true);
        m_marks.Transform.SetLocalPose(m_drawn.Min, Quaternion.Identity);
        float side = m_drawn.Size.LargestComponent();
        m_center.Transform.LocalScale = new Vector3(side * k_markSize);
        for (int axis = 0; axis < 3; axis++)
        {
            float length = MathF.Max(m_drawn.Size[axis], side * k_shortestAxis);
            m_axes[axis].Transform.LocalScale = new Vector3(side * k_axisWidth).With(axis, length);
            m_axes[axis].Transform.LocalPosition = Axes.Along(axis, length / 2);
        }
    }

    private SceneObject AddCenter(string name)
    {
        SceneObject center = AddMark(name, Primitives.Sphere, s_mark), rim = AddMark("Rim", Primitives.Sphere, s_rim);
        rim.SetParent(center, keepWorldPose: false);
        rim.Transform.LocalScale = new Vector3(k_rim);
        return center;
    }

    private SceneObject AddMark(string name, Mesh mesh, Material material)
    {
        SceneObject mark = World.CreateObject(name, m_marks);
        mark.Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.Material, renderer.CastsShadows) = (mesh, material, false));
        return mark;
    }

    private static Material Axis(string colour) => new(Shading.Unlit, Colour.Hex(colour)) { IgnoresDepth = true, IsTransparent = true, DrawOrder = 3880 };
}
