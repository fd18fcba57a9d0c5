/*
 * Runs the voxel editor's window: it turns the chosen tool, shape and special mode into an edit
 * mode for the service, and shows the service's state on its controls. SetBuilder comes first; it
 * stores the service and subscribes to its events, which then drive the window from OnEditBegan to
 * EditorClosing. Choices meet in SetShapeAndOperationModes, which reads the toggles and
 * m_specialMode anew and calls SwitchEditMode. Special modes pass through SetToSpecialModeState,
 * which also changes title, plate and tool buttons. Meanwhile OnFrame aims an arrow at the model
 * until the brush has reached it.
 */
using Brelun.VoxelEngine;
using static Brelun.VoxelEditor.VoxelEditorService;
using static Brelun.VoxelEditor.VoxelEditorService.ConcreteVoxelOperationBase;

namespace Brelun.VoxelEditor;

/// <summary>The panel of the voxel editor. It chooses what hands do; voxels are the service's.</summary>
public sealed partial class VoxelEditWindow : UIWindow3D
{
    private const string k_title = "Model Editor";

    private readonly Cooldown m_tooltipCooldown = new();
    private VoxelEditorService m_service = null!;
    private SpecialMode m_specialMode;
    /// <summary>
    /// The size last written to the labels; ShowModel compares with it to skip formatting the same
    /// text again.
    /// </summary>
    private (float Scale, float Voxel) m_shownSize;
    private Beacon? m_dragHandleBeacon;

    /// <summary>
    /// The numbers are the positions of the buttons in m_operations, as Operation casts the active
    /// index. Reordering either one alone would make buttons choose the wrong tool.
    /// </summary>
    public enum OperationMode { OP_ADD = 0, OP_REMOVE = 1, OP_PAINT = 2, OP_GRAB = 3 }
    public enum ShapeMode { SHAPE_POINT = 0, SHAPE_LINE = 1, SHAPE_BOX = 2, SHAPE_SPHERE = 3 }
    public enum SpecialMode { NONE = 0, COPY = 1, ADJUST_COLORS = 2 }

    private OperationMode Operation => (OperationMode)m_operations.GetActiveToggleIndex();
    /// <summary>
    /// Looks the shape up by button position, so the buttons must stand in the order of
    /// EditTool.Shapes.
    /// </summary>
    private EditShape Shape => EditTool.Shapes[m_shapes.GetActiveToggleIndex()];

    /// <summary>Tells the window whose it is. Called once, before anything else.</summary>
    public void SetBuilder(VoxelEditorService service)
    {
        // Stored before all else, because the handlers subscribed below and the methods they call
        // use it.
        m_service = service;
        foreach (UIToggleGroup group in (ReadOnlySpan<UIToggleGroup>)[m_operations, m_shapes, m_tabs, m_brushOptions, m_panels])
        {
            // The groups are made ready before a button is chosen in them; the first of each
            // becomes the starting choice, which for the operations is OP_ADD.
            group.ForceInitialize();
            group.SetToggleVisualByIndex(0);
        }
        // Creates the preview's cursor, without which its Show and SetColour can't work, so it
        // comes before the brush events are subscribed.
        m_brushPreview.InitializeWith(this, service);
        BuildEquipment();
        BuildPalette();
        bool snaps = GameSettings.Instance.GetVoxelBrushSnapMode();
        m_snap.SetToggleVisual(snaps);
        service.SetBrushSnapEnabled(snaps);
        service.Brush.Changed.Add(ShowBrush);
        service.Brush.Own.AddStatusChangedObserver(TakeOwnBrush);
        service.BrushLoaded.Add(LoadCustomBrushComplete);
        service.ModelChanged.Add(ShowModel);
        service.EditBegan.Add(OnEditBegan);
        service.EditEnded.Add(EditorClosing);
    }

    protected override void OnStart()
    {
        base.OnStart();
        BodyPartManager devices = BodyPartManager.Instance;
        // The right hand is preferred. The left is only a fallback and may be inactive too, which
        // is why the next line asks again before it looks at the input type.
        BPNode hand = devices.IsBodyPartActive(BPNode.RightHand) ? BPNode.RightHand : BPNode.LeftHand;
        m_untracked.SetActive(devices.IsBodyPartActive(hand) && devices.GetBodyPartInputType(hand) == BPInputType.PhoneScreen);
    }

    private void OnEditBegan()
    {
        // The order matters for a flat model without physics: this call enables the exact
        // collider, and StartedEditingSetDefaults disables it again afterwards.
        SetVolumeUsesPhysics(m_service.IsPhysics());
        RefreshUI();
        if (m_service.VolumeIs2D() && !m_service.IsUsingCustomBrush())
            SetToCustomBrushMode();
        StartedEditingSetDefaults(!m_service.VolumeIs2D());
    }

    /// <summary>A model was taken into the editor.</summary>
    public void StartedEditingSetDefaults(bool is3DModel)
    {
        m_meshing.SetToMode(is3DModel);
        // Solid models start with adding, flat ones with painting. Only the toggle changes here;
        // the service learns of it from SetShapeAndOperationModes below.
        m_operations.SetToggleVisualByIndex((int)(is3DModel ? OperationMode.OP_ADD : OperationMode.OP_PAINT));
        if (!is3DModel)
        {
            m_collider.EnableExactCollider(false);
            // With white still chosen, the first palette colour takes its place for painting;
            // another colour stays.
            if (m_activeColour == k_white)
                OnPaletteColorSelected(0);
        }
        SetShapeAndOperationModes();
        m_arrow.SceneObject.SetActive(true);
        // Keeps the arrow for at least five seconds, since StopShowingTooltip does nothing while
        // this runs, even if the brush is in the model already.
        m_tooltipCooldown.StartCooldown(5);
    }

    public void RefreshUI()
    {
        m_grid.SetToggleVisual(m_service.IsGridEnabled());
        m_snap.SetToggleVisual(m_service.GetBrushSnapEnabled());
        UpdateCollisionModeUI();
        m_collider.SetAproxColliderLOD(m_service.GetApproximateColliderLOD(), m_service.GetApproximateColliderMaxLOD());
        m_meshing.SetMeshingMode(m_service.GetMeshingMode());
        // The toggle knows only on and off, so any intensity not close to 0 counts as on.
        m_meshing.SetSelfShading(!Scalar.Approximately(m_service.GetSelfShading(), 0));
        m_material.SetSelectedMaterialIndex(m_service.GetMaterial());
        ShowModel();
    }

    public void UpdateCollisionModeUI()
    {
        // For None the control isn't touched and goes on showing its former mode.
        if (m_service.GetCollisionMode() != CollisionMode.None)
            m_collider.SetCollisionModeVisual(m_service.GetCollisionMode());
    }

    public void SetVolumeUsesPhysics(bool usesPhysics) => m_collider.EnableExactCollider(!usesPhysics);

    /// <summary>Shows the model's size, and whether there is anything to undo.</summary>
    private void ShowModel()
    {
        (float Scale, float Voxel) size = m_service.Size;
        if (size != m_shownSize)
        {
            m_shownSize = size;
            // Both labels use a decimal point in every language. A scale of 1.256 reads "1.26",
            // and a voxel of 0.0125 reads "1.25 cm".
            m_modelScale.SetText(FormattableString.Invariant($"{size.Scale:0.##}"));
            m_unitSize.SetText(FormattableString.Invariant($"{size.Voxel * 100:0.######} cm"));
        }
        // Outside the comparison above, because an edit can change what may be undone without
        // changing the size.
        m_undo.SetInteractionEnabled(m_service.CanUndo());
        m_redo.SetInteractionEnabled(m_service.CanRedo());
    }

    public void EditorClosing()
    {
        CancelSpecialMode();
        HandleBrushInventoryPanelDone();
    }

    /// <summary>
    /// Searches below the window only while no beacon is remembered, and includes inactive objects,
    /// so a hidden handle is found too. Gives null if there is no handle.
    /// </summary>
    public Beacon? GetDragHandleBeacon() =>
        m_dragHandleBeacon = m_dragHandleBeacon.OrNull() ?? SceneObject.GetBelow<InteractibleWindowDragHandle>(inactiveToo: true)?.GetBeacon();

    /// <summary>A beam leads the eye to the model until something was drawn.</summary>
    public bool IsShowingTooltip() => m_arrow.SceneObject.IsActive;

    public void StopShowingTooltip()
    {
        if (!m_tooltipCooldown.IsOnCooldown())
            m_arrow.SceneObject.SetActive(false);
    }

    /// <summary>Goes back from copying or adjusting to the tools.</summary>
    public void CancelSpecialMode()
    {
        // Without this check, each call would show the home plate and send the edit mode again,
        // even when no special mode was on.
        if (m_specialMode != SpecialMode.NONE)
            SetToSpecialModeState(SpecialMode.NONE);
    }

    protected override void OnFrame()
    {
        if (IsShowingTooltip() && m_service.IsBrushInModel)
            StopShowingTooltip();
        // Asked a second time, because the lines above may just have hidden the arrow; during the
        // cooldown they leave it on and it is still aimed.
        if (!IsShowingTooltip())
            return;
        // The sign of the model's X in window space picks the edge: 0.4 gives +1 and so half the
        // width to the right, -0.4 the same to the left, and exactly 0 the middle.
        Vector3 model = m_service.GetVolumeWorldPosition();
        // From the nearer edge: a flat painting may hang before the window.
        m_arrow.Transform.LocalPosition = new Vector3(k_width / 2 * MathF.Sign(Transform.ToLocalPoint(model).X), 0, 0);
        m_arrow.PointAt(m_service.GetNearestPoint(m_arrow.Transform.Position));
    }

    private void SetToSpecialModeState(SpecialMode mode)
    {
        // Set before the rest, as SetShapeAndOperationModes reads it at the end to choose the edit
        // mode.
        m_specialMode = mode;
        m_titleText.SetText(mode switch
        {
            SpecialMode.COPY => "Copy mode",
            SpecialMode.ADJUST_COLORS => "Adjust colors",
            _ => k_title,
        });
        // The tools can't be pressed during a special mode, but their choice remains, and it takes
        // effect again when the mode ends.
        foreach (UIToggle3D tool in m_operations.m_togglesToPreregister)
            tool.SetInteractionEnabled(mode == SpecialMode.NONE);
        ShowPlate(mode switch
        {
            SpecialMode.COPY => m_copyPlate,
            SpecialMode.ADJUST_COLORS => m_adjustPlate,
            _ => m_homePlate,
        });
        SetShapeAndOperationModes();
    }

    /// <summary>Sets what the hands do, by tool, shape and special mode.</summary>
    private void SetShapeAndOperationModes()
    {
        bool isPoint = Shape == VoxelFreeHandOperator.s_point;
        // Free-hand point drawing in a special mode leaves the service's brush type and rotation
        // as they are; other shapes that use a brush set them in any mode.
        if (Shape.UsesBrush && !(isPoint && m_specialMode != SpecialMode.NONE))
        {
            m_service.SetAllowFreeBrushRotation(IsOnCustomBrushMode());
            // The custom brush counts only once it is ready; until then the service is told false,
            // even in custom brush mode.
            m_service.SetBrushType(IsOnCustomBrushMode() && m_service.GetCustomBrush().IsReady());
        }
        m_fullStrength.SceneObject.SetActive(isPoint && Operation == OperationMode.OP_PAINT);
        // The first match wins: a special mode goes before grabbing, and grabbing before tool and
        // shape. So copying with OP_GRAB chosen gives COPY. OP_GRAB never reaches the cast, which
        // needs the other numbers to agree with VoxelOperationType.
        m_service.SwitchEditMode(m_specialMode switch
        {
            SpecialMode.COPY => EditMode.COPY,
            SpecialMode.ADJUST_COLORS => EditMode.ADJUST_COLORS,
            _ when Operation == OperationMode.OP_GRAB => EditMode.GRAB,
            _ => EditTool.Of((VoxelOperationType)Operation, Shape).Mode,
        });
    }

    /// <summary>
    /// Shows one of the five plates and hides the rest, so they can't overlap. The copy, adjustment
    /// and inventory plates have no panel button of their own; they light the first one, as the
    /// home plate does.
    /// </summary>
    private void ShowPlate(SceneObject shown)
    {
        foreach (SceneObject plate in (ReadOnlySpan<SceneObject>)[m_homePlate, m_settingsPlate, m_copyPlate, m_adjustPlate, m_inventoryPage.SceneObject])
            plate.SetActive(plate == shown);
        m_panels.SetToggleVisualByIndex(shown == m_settingsPlate ? 1 : 0);
    }
}
