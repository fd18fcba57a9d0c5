using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

using static VoxelEditorService;
using static VoxelEditorService.ConcreteVoxelOperationBase;

/// <summary>Shows, in the voxels' grid, what a press would add, paint or take away.</summary>
public sealed partial class VoxelEditCursor : Component
{
    /// <summary>Keeps its faces apart from those of the model: outside them for all but what is added.</summary>
    private const float k_margin = 0.0025f;

    [Authored] public Mesh m_defaultMesh = null!;

    /// <summary>Carries the mesh, at the snapped place.</summary>
    [Authored] public SceneObject m_cursorParent = null!;

    [Authored] public MeshRenderer m_cursorModel = null!;
    [Authored] public MeshRenderer m_centerCircle = null!;
    [Authored] public Material m_addMaterial = null!, m_removeMaterial = null!, m_paintMaterial = null!;
    [Authored] public VoxelCursorRaycaster[] m_raycasters = null!;

    private VoxelEditorService? m_myController;
    private ColorBlendMode m_currentBlendMode = ColorBlendMode.MULTIPLY;
    private Colour m_currentCursorColor = Colour.White;
    private Material m_cursorAddMaterial = null!, m_cursorRemoveMaterial = null!, m_cursorPaintMaterial = null!, m_myCenterMaterial = null!;

    /// <summary>How far the mesh is shifted, in voxels.</summary>
    private Vector3 m_modelOffset;

    private Vector3 m_currentScale;

    /// <summary>Grows the mesh by such a part of its size, or shrinks it.</summary>
    internal float CursorScale { get; private set; } = k_margin;

    protected override void OnCreated()
    {
        m_cursorAddMaterial = m_addMaterial.Clone();
        m_cursorRemoveMaterial = m_removeMaterial.Clone();
        m_cursorPaintMaterial = m_paintMaterial.Clone();
        m_centerCircle.Material = m_myCenterMaterial = m_centerCircle.Material!.Clone();
        m_cursorModel.Material = m_cursorAddMaterial;
        foreach (VoxelCursorRaycaster ray in m_raycasters)
            ray.m_myOwner = this;
        BuildSounds();
    }

    /// <param name="controller">Null for the brush that a window shows.</param>
    public void SetController(VoxelEditorService? controller) => m_myController = controller;

    public VoxelEditorService? GetController() => m_myController.OrNull();
    public Vector3 GetWorldPosition() => Transform.Position;
    public Vector3 GetSnappedWorldPosition() => m_cursorParent.Transform.Position;

    public void SetEditMode(EditMode mode)
    {
        if (EditTool.Of(mode).Deed is not { } deed)
            return;
        (m_cursorModel.Material, CursorScale) = deed switch
        {
            VoxelOperationType.ADD_VOXEL => (m_cursorAddMaterial, -k_margin),
            VoxelOperationType.PAINT_VOXEL => (m_cursorPaintMaterial, k_margin),
            _ => (m_cursorRemoveMaterial, k_margin),
        };
    }

    public void SetCursorMesh(Mesh mesh, Vector3 offset)
    {
        m_modelOffset = offset;
        m_cursorModel.Mesh = mesh;
        ApplyScale();
    }

    /// <param name="offsetEvenSizes">Even brushes have no middle voxel: half a voxel aside they lie in the grid like odd ones.</param>
    internal void SetBrush(VoxelBrushController? brush, bool offsetEvenSizes)
    {
        if (brush.OrNull()?.GetVoxelVolume().GetCurrentFrame().GetMeshFromChunks() is not { } mesh)
        {
            SetToDefaultMesh();
            return;
        }
        Vector3 size = brush!.GetBrushSize().ToFloatVector(), offset = size / -2;
        for (int axis = 0; axis < 3; axis++)
            if (offsetEvenSizes && size[axis] % 2 == 0)
                offset -= Axes.Along(axis, (1 - CursorScale) / 2);
        SetCursorMesh(mesh, offset);
    }

    public void SetToDefaultMesh() => SetCursorMesh(m_defaultMesh, Vector3.Zero);

    /// <param name="size">Of one voxel of the mesh.</param>
    public void SetCursorForScale(Vector3 size)
    {
        if (size == m_currentScale)
            return;
        m_currentScale = size;
        ApplyScale();
    }

    public void AlignmentCall(Quaternion volumeRotation, Quaternion modelRotation)
    {
        Transform.Rotation = volumeRotation;
        m_cursorParent.Transform.Rotation = modelRotation;
    }

    public void SetPosition(Vector3 worldPosition, Vector3 snappedPosition)
    {
        Transform.Position = worldPosition;
        m_cursorParent.Transform.Position = snappedPosition;
    }

    public void SetCursorColor(Colour colour)
    {
        m_currentCursorColor = colour;
        ApplyCursorMaterialColors();
    }

    public void SetBlendMode(ColorBlendMode mode)
    {
        m_currentBlendMode = mode;
        ApplyCursorMaterialColors();
    }

    public void ApplyCursorMaterialColors()
    {
        Colour colour = m_currentBlendMode == ColorBlendMode.MULTIPLY ? m_currentCursorColor : Colour.White;
        m_cursorAddMaterial.Colour = colour;
        m_cursorAddMaterial.Accent = (colour * 0.85f).WithAlpha(0.15f);
        m_cursorPaintMaterial.Colour = colour.WithAlpha(0.5f);
        m_cursorPaintMaterial.Accent = colour.WithAlpha(0.75f);
        m_myCenterMaterial.Colour = GameUtils.GetComplimentaryColor(colour);
    }

    /// <summary>Shows or hides the lines that lead from it to the model.</summary>
    public void SetRaycastStatus(bool isOn)
    {
        foreach (VoxelCursorRaycaster ray in m_raycasters)
            ray.SceneObject.SetActive(isOn);
    }

    /// <summary>The box around the shown mesh, in the room.</summary>
    [Agreed]
    public Bounds GetMeshBounds()
    {
        if (m_cursorModel.Mesh is not null)
            return m_cursorModel.WorldBounds;
        Log.Error("no mesh!");
        return default;
    }

    private void ApplyScale()
    {
        Transform model = m_cursorModel.Transform;
        model.LocalScale = m_currentScale * (1 + CursorScale);
        model.LocalPosition = m_modelOffset * model.LocalScale;
        m_centerCircle.Transform.LocalScale = m_currentScale * 0.2f;
        foreach (VoxelCursorRaycaster ray in m_raycasters)
            ray.SetSize(m_currentScale);
    }
}
