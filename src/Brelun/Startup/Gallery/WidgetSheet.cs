/*
 * Lays out a table with a row for each kind of widget and a column for each SlabState. Row makes a
 * new widget for every cell and notes it with its state in m_cells; once the window starts,
 * OnStart goes through that list and Show forces each widget into its state. To add a widget, add
 * a line to the template; a new SlabState gets its column by itself but needs a case in Show to
 * look different.
 */
namespace Brelun.Startup;

/// <summary>Every widget in every state, to look at after a change to the style.</summary>
internal sealed class WidgetSheet : UIWindow3D
{
    /// <summary>
    /// The heading and all rows share these widths, which keeps the states under their names.
    /// </summary>
    private const float k_labelWidth = 0.05f, k_cellWidth = 0.1f;

    internal static readonly Template Template = Ui.Window<WidgetSheet>("Widgets", theme: 0, (sheet, ui) =>
    {
        ui.Frame("Widgets and their states", 0.63f);
        ui.Plate("Sheet", () =>
        {
            ui.Row(() =>
            {
                ui.Column(k_labelWidth, () => ui.Detail("State"));
                // Row goes through the same enum in the same order, so each heading stands above
                // its own state.
                foreach (SlabState state in Enum.GetValues<SlabState>())
                    ui.Column(k_cellWidth, () => ui.Detail(state.ToString()));
            });
            sheet.Row(ui, "Button, tab", () => ui.Button("Save scene", Icons.Save, Ignore));
            sheet.Row(ui, "Icon button", () => ui.IconButton(Icons.Copy, "Copy", Ignore));
            sheet.Row(ui, "Main choice", () => ui.MainButton("Create", Icons.Tools, Ignore));
            sheet.Row(ui, "Toggle", () => ui.Toggle("Snapping", Ignore));
            sheet.Row(ui, "Latch", () => ui.Latch("Grid", Icons.Grid, Ignore));
            sheet.Row(ui, "Icon toggle", () => ui.IconToggle(Icons.Settings, "Settings", Ignore));
            // Hands back only the second toggle, Medium, so the state of the cell is applied to
            // that one and not to the whole group.
            sheet.Row(ui, "Toggle group", () => ui.Choice(Ignore, "Low", "Medium", "High").m_togglesToPreregister[1]);
            sheet.Row(ui, "Slider", () => Half(ui.Slider("", 0, 10, 0.5f, Ignore)));
            sheet.Row(ui, "Text field", () => ui.TextField("Your name", Ignore));
            sheet.Row(ui, "Number field", () => ui.NumberField(0, 10, 1, Ignore));
            sheet.Row(ui, "Popup button", () => ui.Popup("Style: Cubes", () => ui.Options(Ignore, "Cubes", "Rounded", "Smooth")));
            sheet.Row(ui, "Two lines", () => ui.Button("Standard<br>Material", Ignore));
            sheet.Row(ui, "Colour", () => ui.ColourPopup("Colour", Ignore));
            sheet.Row(ui, "Two-axis slider", () => ui.Pad((0, 1), (0, 1), Ignore));
            sheet.Row(ui, "Colour disc", () => ui.ColourDisc(Ignore, UiStyle.k_discRadius));
        });
    });

    /// <summary>
    /// Filled while the template is built and read in OnStart.
    /// </summary>
    private readonly List<(UIElement3D Element, SlabState State)> m_cells = [];

    protected override void OnStart()
    {
        foreach ((UIElement3D element, SlabState state) in m_cells)
            Show(element, state);
    }

    private static void Ignore() { }

    /// <summary>
    /// Half of the maximum is the middle because the slider begins at 0: from 0 to 10 it starts at
    /// 5.
    /// </summary>
    private static UISlider3D Half(UISlider3D slider)
    {
        slider.m_defaultXValue = slider.m_maxXValue / 2;
        return slider;
    }

    private static void Show(UIElement3D element, SlabState state)
    {
        // A state without a case leaves the widget as it was built. The order matters for On: the
        // two cases with a condition must stand before the general one.
        switch (state)
        {
            case SlabState.Pointed:
                element.SetModelHighligtedState(true);
                break;
            case SlabState.Pressed:
                element.SetModelClickedState(true);
                break;
            case SlabState.On when element is UIToggle3D toggle:
                toggle.SetToggleVisual(true);
                break;
            // Other popups show On by being open. The colour popup is left out and gets the
            // clicked look of the general case below.
            case SlabState.On when element is UIButton3DPopupMenu popup and not UIColorPickerPopup:
                popup.ShowPopup();
                break;
            case SlabState.On:
                element.SetModelClickedState(true);
                break;
            case SlabState.Off:
                element.SetInteractionEnabled(false);
                break;
        }
    }

    /// <summary>
    /// The spacers above and below hold the name at the middle of the row's height.
    /// </summary>
    private void Row(Ui ui, string name, Func<UIElement3D> make) => ui.Row(() =>
    {
        ui.Column(k_labelWidth, () =>
        {
            ui.Spacer();
            ui.Text(name);
            ui.Spacer();
        });
        // make is called once per state: a widget can show only one state, so no cell may share
        // its widget with another.
        foreach (SlabState state in Enum.GetValues<SlabState>())
            ui.Column(k_cellWidth, () => m_cells.Add((make(), state)));
    });
}
