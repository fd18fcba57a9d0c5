/*
 * Builds the window's controls in code and keeps them in fields that the rest of the class reads.
 * Template runs Layout, which puts a title row above a narrow column of tools and a stack of
 * plates; an Add method fills each plate. Handlers are handed over while the controls are made but
 * run later, when the user acts. Several choices are read by position, so the order of their
 * entries has to match the enums and handlers that use them.
 */
using Brelun.Content;

namespace Brelun.VoxelEditor;

public sealed partial class VoxelEditWindow
{
    /// <summary>
    /// Tools and options take 0.086 + 0.107 = 0.193 of the 0.34 width, leaving 0.147 for the
    /// palette, whose ring needs 2 * 0.047 = 0.094. The ring's radius also has room for a chosen
    /// colour, which reaches 0.0445 + 0.0022 = 0.0467.
    /// </summary>
    private const float k_width = 0.34f, k_toolsWidth = 0.086f, k_optionsWidth = 0.107f, k_ringRadius = 0.047f, k_discRadius = 0.046f;

    /// <summary>
    /// Null until Layout has run, so nothing may touch these fields earlier.
    /// </summary>
    [Authored] private UIText3D m_titleText = null!, m_unitSize = null!, m_modelScale = null!;
    [Authored] private UIToggleGroup m_panels = null!, m_operations = null!, m_shapes = null!, m_tabs = null!, m_brushOptions = null!, m_palette = null!;
    [Authored] private UIButton3D m_undo = null!, m_redo = null!, m_saveBrush = null!;
    [Authored] private SceneObject m_homePlate = null!, m_settingsPlate = null!, m_copyPlate = null!, m_adjustPlate = null!;
    [Authored] private SceneObject m_brushPanel = null!, m_colourPanel = null!, m_pointOptions = null!, m_customOptions = null!;
    [Authored] private SceneObject m_untracked = null!;
    [Authored] private SceneObject[] m_shapeHelp = null!;
    [Authored] private UISlider3D m_pointSize = null!, m_brushScale = null!, m_brightness = null!, m_saturation = null!, m_hue = null!;
    [Authored] private UIToggle3D m_fullStrength = null!, m_colorMix = null!, m_grid = null!, m_snap = null!;
    /// <summary>
    /// Index 0 belongs to the round brush and 1 to the user's own; AddPressOptions fills both.
    /// </summary>
    [Authored] private UIToggle3D[] m_stampMode = new UIToggle3D[2], m_dynamicSize = new UIToggle3D[2];
    [Authored] private UIButton3DColorPicker m_picker = null!;
    [Authored] private VoxelEditorBrushPreview m_brushPreview = null!;
    [Authored] private VoxelEditorBrushInventoryPage m_inventoryPage = null!;
    [Authored] private ColliderModeSelect m_collider = null!;
    [Authored] private MeshingModeSelect m_meshing = null!;
    [Authored] private MaterialSelectWidget m_material = null!;
    [Authored] private LaserPointerArrow m_arrow = null!;

    /// <summary>
    /// The window comes in as a parameter, because a static template has no instance of its own to
    /// lay out.
    /// </summary>
    internal static readonly Template Template = Ui.Window<VoxelEditWindow>("Model editor", theme: 0, (window, ui) => window.Layout(ui));

    private void Layout(Ui ui)
    {
        ui.Frame(k_width, hasText: true);
        ui.GrabBar();
        ui.Row(() =>
        {
            m_titleText = ui.Title(k_title);
            m_panels = ui.IconChoice(OnPanelPicked, ("Brushes", Icons.Home), ("Settings", Icons.Settings));
            ui.Help(TooltipID.VOXEL_EDITOR_BASICS, hasClip: true, more: TooltipID.VOXEL_EDITOR_BRUSHES);
            ui.CloseButton(ClosePressed);
        });
        ui.Row(() =>
        {
            ui.Column(k_toolsWidth, () => AddTools(ui));
            // The plates share one place in a stack, so showing one means hiding the others.
            ui.Stack(() =>
            {
                m_homePlate = ui.Plate("Brushes", () => AddHome(ui));
                m_settingsPlate = ui.Plate("Settings", () => AddSettings(ui));
                m_copyPlate = ui.Plate("Copy", () => AddCopying(ui));
                m_adjustPlate = ui.Plate("Adjust", () => AddAdjusting(ui));
                m_inventoryPage = VoxelEditorBrushInventoryPage.Add(ui, this);
            });
        });
        // Made along with the window but hidden, ready to be switched on when something has to be
        // pointed out.
        m_arrow = ui.PointerArrow();
        m_arrow.SceneObject.SetActive(false);
    }

    private void AddTools(Ui ui)
    {
        m_operations = ui.ChoiceGrid(1, UiStyle.k_largeHeight, SetShapeAndOperationModes,
            ("Sculpt", Icons.Sculpt), ("Carve", Icons.Carve), ("Paint", Icons.Paint), ("Grab Model", Icons.Grab));
        ui.Gap();
        ui.Row(() =>
        {
            // The lambda reads m_service when pressed, so the service needn't be set yet while the
            // window is laid out.
            m_undo = ui.IconButton(Icons.Undo, "Undo", () => m_service.PerformUndo(), isWide: true);
            m_redo = ui.IconButton(Icons.Redo, "Redo", () => m_service.PerformRedo(), isWide: true);
        });
        ui.Spacer();
        m_untracked = ui.Group("Untracked", () => ui.Note(Icons.Error, "A phone only points:<br>it can't tell how near<br>you hold it"));
        // Hidden from the start, since the note applies only to devices whose position isn't
        // tracked.
        m_untracked.SetActive(false);
        // The values here are starting text; the returned fields are kept so that they can be
        // replaced later.
        m_unitSize = ui.Fact("Unit size", "1 cm");
        m_modelScale = ui.Fact("Scale", "1");
    }

    private void AddHome(Ui ui)
    {
        // OnTabPicked goes by position: 0 shows the brush options, 1 and 2 the colour disc, with
        // greys for 2.
        m_tabs = ui.Choice(OnTabPicked, "Brush", "Colour", "Greys");
        ui.Row(() =>
        {
            // Brush options and colour disc lie in the same column and take turns, while the
            // palette beside them stays visible on each tab.
            ui.Column(k_optionsWidth, () => ui.Stack(() =>
            {
                m_brushPanel = ui.Group("Brush", () => AddBrushOptions(ui));
                m_colourPanel = ui.Group("Colours", () =>
                {
                    m_picker = ui.ColourDisc(OnColorPickerChanged, k_discRadius);
                    ui.Button("Pick from model", Icons.PickColour, OnPickFromModelPressed);
                });
            }));
            ui.Column(() => AddPalette(ui));
        });
        ui.Spacer();
        ui.Gap(UiStyle.k_betweenEquals);
        ui.Row(() =>
        {
            ui.Button("Copy", Icons.Copy, CopyPressed);
            ui.Button("Adjust", Icons.Adjust, OnAdjustColorsPressed);
            m_grid = ui.Latch("Grid", Icons.Grid, GridPressed);
            m_snap = ui.Latch("Snap", Icons.Snap, BrushSnapTogglePressed);
        });
    }

    private void AddBrushOptions(Ui ui)
    {
        // The buttons follow the order of EditTool.Shapes, and BrushOptionChanged selects one by
        // its ShapeMode number, so list and enum must keep the same order.
        m_shapes = ui.ChoiceGrid(2, OnShapePicked, [.. EditTool.Shapes.Select(shape => (shape.Name, shape.Icon))]);
        // Round options, own options and the help texts share one place; ShowShapeOptions decides
        // which of them is seen.
        ui.Stack(() =>
        {
            m_pointOptions = ui.Group("Round brush", () =>
            {
                // Whole steps from 1 up to the largest brush; the handler rounds the slider's
                // float before it sets the size.
                m_pointSize = ui.Slider("Brush size", 1, BrushShelf.k_largestBrush, 1, OnPointBrushSizeChanged);
                AddPressOptions(ui, 0);
            });
            m_customOptions = ui.Group("Own brush", () =>
            {
                m_brushScale = ui.Slider("Brush scale", BrushChoice.k_leastScale, BrushChoice.k_mostScale, BrushChoice.k_scaleStep, OnBrushScaleChanged);
                m_colorMix = ui.Toggle("Color Mix", BrushBlendModeChanged);
                AddPressOptions(ui, 1);
                ui.Row(() =>
                {
                    m_saveBrush = ui.Button("Save", Icons.Save, SaveCustomBrushPressed);
                    ui.Button("Load", Icons.Load, LoadCustomBrushPressed);
                });
            });
            // Only shapes without a brush get a help group, so each of those needs a Help text.
            // The group takes the shape's name, by which ShowShapeOptions finds it again.
            m_shapeHelp = [.. EditTool.Shapes.Where(shape => !shape.UsesBrush).Select(shape => ui.Group(shape.Name, () => ui.Detail(shape.Help!, lines: 3)))];
        });
    }

    /// <summary>
    /// Called once for each brush. The parameter is captured separately in each call, so a latch's
    /// handler looks up its own entry, which is filled by the time anyone presses it.
    /// </summary>
    private void AddPressOptions(Ui ui, int brush) => ui.Row(() =>
    {
        m_stampMode[brush] = ui.Latch("Stamp", Icons.Stamp, () => OnStampModePressed(m_stampMode[brush]));
        m_stampMode[brush].m_explanation = "Stamp mode: one mark each press";
        m_dynamicSize[brush] = ui.Latch("Pressure", Icons.DynamicSize, () => OnDynamicSizePressed(m_dynamicSize[brush]));
        m_dynamicSize[brush].m_explanation = "Dynamic size: a light press draws thinner";
    });

    private void AddPalette(Ui ui)
    {
        // The ring is an empty square as wide as the circle. It carries the toggle group, and
        // BuildPalette later hangs the colour buttons below it.
        SceneObject ring = ui.Room("Palette", 2 * k_ringRadius, _ => { });
        m_palette = ring.Add<UIToggleGroup>();
        m_brushPreview = VoxelEditorBrushPreview.AddTo(ring);
        ui.Gap();
        // The order must match BrushOption, because IsOnCustomBrushMode compares the active index
        // with Own, which is 1.
        m_brushOptions = ui.Choice(BrushOptionChanged, "Round", "My own");
        // While this is on, the service is told to ignore the trigger. The lambda reads the field
        // on press, after the assignment is done.
        m_fullStrength = ui.Toggle("Full strength", () => m_service.SetIgnoreTrigger(m_fullStrength.IsToggled()));
    }

    private void AddSettings(Ui ui)
    {
        ui.Title("Settings");
        ui.Row(() =>
        {
            // Meshing and material are widgets that build themselves into this row and report
            // through the handlers given here.
            m_meshing = MeshingModeSelect.Add(ui, OnMeshingChanged, OnSelfShadingChanged);
            m_material = MaterialSelectWidget.Add(ui, OnMaterialChanged);
        });
        ui.Row(() =>
        {
            m_collider = ColliderModeSelect.AddWide(ui, OnColliderChanged, OnAproxColliderLODChanged);
            ui.Help(TooltipID.COLLIDER);
        });
        ui.Text("Scale");
        ui.Row(() =>
        {
            ui.Button("Back to 1", Icons.Reset, ResizeToOnePressed);
            ui.Button("Call this 1", Icons.Size, ModelScaleOnePressed);
        });
        ui.Button("Scan the room", Icons.Scan, ScanPressed);
    }

    private void AddCopying(Ui ui)
    {
        ui.Text(Guide.CopyPart, lines: 3);
        ui.Gap();
        ui.Text("It becomes your own brush: press its<br>picture to turn it. Sculpt stamps it.");
        ui.Spacer();
        // Leaves through CancelSpecialMode, as the adjusting plate does, so that the mode ends and
        // doesn't stay on behind another plate.
        ui.Button("Back", Icons.Back, CancelSpecialMode);
    }

    private void AddAdjusting(Ui ui)
    {
        // Steps of 0.1 from 0 to 2 give 21 positions, with the default of 1 in the middle;
        // saturation works the same way.
        m_brightness = ui.Slider("Brightness", 0, 2, 0.1f, OnAdjustmentChanged);
        m_saturation = ui.Slider("Saturation", 0, 2, 0.1f, OnAdjustmentChanged);
        // The range spans the whole colour circle, so both ends stand for the same turn; the
        // default of 0 leaves the hue as it is.
        m_hue = ui.Slider("Hue", -180, 180, 5, OnAdjustmentChanged, "degrees");
        (m_brightness.m_defaultXValue, m_saturation.m_defaultXValue, m_hue.m_defaultXValue) = (1, 1, 0);
        ui.Gap();
        ui.Text("Brush over what shall change,<br>or change all of it at once.");
        ui.Spacer();
        ui.Row(() =>
        {
            ui.Button("Back", Icons.Back, CancelSpecialMode);
            // Applies the sliders to the whole model at once, as opposed to brushing over parts of
            // it.
            ui.Button("Change all", Icons.Confirm, OnApplyAdjustColorsPressed);
        });
    }
}
