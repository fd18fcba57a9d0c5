/*
 * Builds the voxelizing window and fills the fields that the rest of the class works with.
 * Template runs Layout on a new panel; Layout makes the title row, the pages and the two lines of
 * statistics, and calls AddChoices for the controls. Pages that replace each other are all built
 * here and later switched by ShowWarnings, SetScanMenuEnabled and ConfigureForSourceObject. The
 * handlers given to the controls are methods of this same class.
 */
using Brelun.Content;
using Platform.Text;

namespace Brelun.VoxelEditor;

public sealed partial class ModelScannerControlPanel
{
    private const float k_width = 0.236f, k_gridWidth = 0.1f;

    /// <summary>Thousands of voxels that a model gets at least, and at first.</summary>
    private const int k_leastVoxels = 1, k_firstVoxels = 32;

    [Authored] private SceneObject m_scanEnabledContent = null!, m_scanDisabledContent = null!, m_scanDialog = null!, m_warningsDialog = null!,
        m_warningsButton = null!, m_solidLooks = null!;
    [Authored] private LaserPointerArrow m_laserPointer = null!;
    [Authored] private UIProgressBar m_progress = null!;
    [Authored] private UIText3D m_gridSizeText = null!, m_voxelSizeText = null!, m_sourceStatsText = null!, m_voxelStatsText = null!, m_warningsText = null!;
    [Authored] private UISlider3D m_budgetSlider = null!;
    /// <summary>
    /// Ends of the slider for solid and flat things, in the slider's own unit of 1024 voxels: 256
    /// stands for 262144.
    /// </summary>
    [Authored] private int m_maxBudget3d = 1000, m_maxBudget2d = 256;
    [Authored] private UIToggle3D m_subsampleToggle = null!, m_scanInsideToggle = null!;
    [Authored] private UIColorPickerPopup m_colorPickerPopup = null!;
    [Authored] private MeshingModeSelect m_solidStyle = null!, m_flatStyle = null!;
    [Authored] private ColliderModeSelect m_colliderModeSelect = null!;

    internal static readonly Template Template = Ui.Window<ModelScannerControlPanel>("Voxelize", theme: 1, (panel, ui) => panel.Layout(ui));

    private void Layout(Ui ui)
    {
        ui.Frame(k_width, hasText: true);
        ui.GrabBar();
        ui.Row(() =>
        {
            ui.Title("Voxelize");
            m_warningsButton = ui.IconButton(Icons.Error, "Warnings", OnShowWarningsPressed).SceneObject;
            ui.Help(TooltipID.VOXELIZER);
            ui.CloseButton(ClosePressed);
        });
        ui.Stack(() =>
        {
            // Shares its place with the warnings below: ShowWarnings turns one on and the other
            // off.
            m_scanDialog = ui.Group("Scan", () => ui.Stack(() =>
            {
                m_scanEnabledContent = ui.Group("Choices", () => AddChoices(ui));
                m_scanDisabledContent = ui.Group("At work", () =>
                {
                    ui.Spacer();
                    m_progress = ui.Progress("Voxelizing");
                    ui.Spacer();
                    ui.MainButton("Cancel", Icons.Close, CancelPressed);
                });
            }));
            m_warningsDialog = ui.Group("Warnings", () =>
            {
                // Starts with both warnings, which fill the four lines: one and a blank for the
                // first, two for the second. DisplayWarnings replaces the text.
                m_warningsText = ui.Text(k_skinned + k_licence, lines: 4);
                ui.Spacer();
                ui.MainButton("Ok", Icons.Confirm, OnDismissWarningsPressed);
            });
        });
        // Stands there until SetSourceStats is called, and reads "Polys: 999K  -  Memory: 999 MB",
        // since 999 << 20 bytes are 999 MB.
        m_sourceStatsText = ui.Fact("Original", Describe(999_000, 999 << 20));
        m_voxelStatsText = ui.Fact("Voxels", Describe(999_000, 999 << 20));
        m_laserPointer = ui.PointerArrow();
    }

    private void AddChoices(Ui ui)
    {
        m_budgetSlider = ui.Slider("Detail", k_leastVoxels, m_maxBudget3d, 1, OnBudgetSliderChanged, "thousand voxels");
        ui.Row(() =>
        {
            m_gridSizeText = ui.Label("X: 1 Y: 1 Z: 1", k_gridWidth);
            // Takes what the row has left after the plate's padding on both sides, the first label
            // and the gap between the columns.
            m_voxelSizeText = ui.Label("Unit size: 1 mm", k_width - 2 * UiStyle.k_platePadding - k_gridWidth - UiStyle.k_betweenColumns, TextJustify.Right);
            m_gridSizeText.m_size = m_voxelSizeText.m_size = UiStyle.k_smallText;
        });
        ui.Stack(() =>
        {
            m_solidLooks = ui.Group("Solid", () => ui.Row(() =>
            {
                m_solidStyle = MeshingModeSelect.Add(ui, OnMeshingChanged, OnSelfShadingToggleChanged);
                m_colliderModeSelect = ColliderModeSelect.AddList(ui, OnColliderChanged);
            }));
            m_flatStyle = MeshingModeSelect.Add(ui, OnMeshingChanged, OnSelfShadingToggleChanged);
        });
        // Needs no handler, as ScanPressed reads the toggle when a scan begins. The same goes for
        // the colour below.
        m_subsampleToggle = ui.Toggle("Blend colours", () => { });
        ui.Row(() =>
        {
            m_scanInsideToggle = ui.Toggle("Fill inside", ScanInsidePressed);
            m_colorPickerPopup = ui.ColourPopup("Inside", () => { });
        });
        ui.Gap();
        ui.MainButton("Voxelize", Icons.Voxelize, ScanPressed);
    }
}
