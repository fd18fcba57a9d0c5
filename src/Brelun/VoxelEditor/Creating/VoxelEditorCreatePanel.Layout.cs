/*
 * Builds the window in which the user sets the dimensions and voxel size of a new model. The
 * template runs Layout, which adds the rows from top to bottom and keeps the parts needed later in
 * fields. Two tabs switch between the dimension sliders and the voxel size; the sliders report to
 * OnSizeChanged, while closing and creating go to m_owner.
 */
namespace Brelun.VoxelEditor;

public sealed partial class VoxelEditorCreatePanel
{
    private const float k_width = 0.236f, k_nameWidth = 0.042f, k_metresWidth = 0.022f;

    [Authored] private UIText3D m_titleText = null!, m_tooltip = null!, m_sizeCaption = null!, m_widthText = null!, m_heightText = null!, m_lengthText = null!;
    [Authored] private UISlider3D m_width = null!, m_height = null!, m_length = null!, m_voxelSize = null!;
    [Authored] private SceneObject m_lengthLine = null!;
    [Authored] private UIButton3D m_pasteSize = null!, m_create = null!;
    [Authored] private LaserPointerArrow m_arrow = null!;

    internal static readonly Template Template = Ui.Window<VoxelEditorCreatePanel>("New model", theme: 0, (panel, ui) => panel.Layout(ui));

    private void Layout(Ui ui)
    {
        ui.Frame(k_width, hasText: true);
        ui.GrabBar();
        ui.Row(() =>
        {
            m_titleText = ui.Title("New model");
            ui.Help(TooltipID.VOXEL_CREATE);
            ui.CloseButton(() => m_owner.OrNull()?.ClosePressed());
        });
        m_tooltip = ui.Text("You can only draw within this space");
        // The tab callback captures these variables rather than their values, so it sees the
        // groups assigned further down. It must not run before they are.
        SceneObject volume = null!, info = null!;
        UIToggleGroup tabs = null!;
        tabs = ui.Choice(() =>
        {
            // Index 0 shows the dimensions and 1 the voxel size; any other index would hide both.
            volume.SetActive(tabs.GetActiveToggleIndex() == 0);
            info.SetActive(tabs.GetActiveToggleIndex() == 1);
        }, "Size", "Voxels");
        tabs.m_togglesToPreregister[0].IsOn = true;
        ui.Stack(() =>
        {
            volume = ui.Group("Size", () => AddSize(ui));
            info = ui.Group("Voxels", () => ui.Row(() =>
            {
                // In centimetres, whereas the controller counts in metres: 0.1 to 5 here is 0.001
                // to 0.05 there, and its default of 0.01 for models is 1.
                m_voxelSize = ui.Slider("Voxel size", 0.1f, 5, 0.1f, OnSizeChanged, "cm");
                ui.Help(TooltipID.VOXEL_EDITOR_SCALE);
            }));
        });
        m_create = ui.MainButton("Create", Icons.Confirm, () => m_owner.OrNull()?.SpawnVoxelVolume());
        m_arrow = ui.PointerArrow();
        m_arrow.SceneObject.SetActive(false);
    }

    private void AddSize(Ui ui)
    {
        m_sizeCaption = ui.Detail("Dimensions at scale 1 (in metres)");
        // The upper limit of 90 equals s_max3DSize in VoxelCreatorController, so change them
        // together. The lower limit of 1 keeps the box from losing an edge.
        m_width = ui.LineSlider("Width", k_nameWidth, 1, 90, 1, OnSizeChanged, k_metresWidth, out m_widthText);
        m_height = ui.LineSlider("Height", k_nameWidth, 1, 90, 1, OnSizeChanged, k_metresWidth, out m_heightText);
        m_lengthLine = ui.Group("Length", () => m_length = ui.LineSlider("Length", k_nameWidth, 1, 90, 1, OnSizeChanged, k_metresWidth, out m_lengthText));
        ui.Gap();
        m_pasteSize = ui.Button("Size of my own brush", Icons.Paste, OnPasteCustomBrushSizePressed);
    }
}
