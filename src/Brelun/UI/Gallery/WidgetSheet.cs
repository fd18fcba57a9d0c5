/*
 * Lays out samples in a grid with a column for each state, and below them some widgets that stay
 * as they are made. The template calls AddRow for each kind, which notes every sample with its
 * state's number in m_samples. OnStart then goes through that list and lets Show bring each one
 * into its state, so the rows have to be built before it runs.
 */
namespace Brelun.UI;

/// <summary>All widgets in all their states on one window, to look at while working on them.</summary>
public sealed class WidgetSheet : UIWindow3D
{
    /// <summary>
    /// The index is the state number that Show switches on, so a name that is moved or added needs
    /// its case moved or added too. Headings and column counts follow the length by themselves.
    /// </summary>
    private static readonly string[] s_states = ["Default", "Highlighted", "Pressed", "Selected", "Disabled"];

    private readonly List<(UIElement3D Element, int State)> m_samples = [];

    public static readonly Template Template = Ui.Window<WidgetSheet>("Widgets and their states", 0, (sheet, ui) =>
    {
        ui.Frame(0.56f);
        ui.Title("Widgets and their states");
        ui.Plate("Samples", () =>
        {
            ui.Grid(s_states.Length, () =>
            {
                foreach (string state in s_states)
                    ui.Detail(state);
            });
            sheet.AddRow(ui, () => ui.Button("Save scene", Icons.Save, Ignore));
            sheet.AddRow(ui, () => ui.MainButton("Create", Icons.Tools, Ignore));
            sheet.AddRow(ui, () => ui.IconButton(Icons.Copy, "Copy", Ignore));
            sheet.AddRow(ui, () => ui.Toggle("Snapping", Ignore));
            sheet.AddRow(ui, () => ui.TextField("Your name", Ignore));
            sheet.AddRow(ui, () => ui.Popup("Style: Cubes", () => ui.Options(Ignore, "Cubes", "Rounded", "Smooth")));
            sheet.AddRow(ui, () => ui.Slider("", 0, 10, 0, Ignore));
            ui.Row(() =>
            {
                ui.Choice(Ignore, "Low", "Medium", "High");
                ui.NumberField(0, 10, 1, Ignore);
            });
            ui.Row(() =>
            {
                ui.ColourDisc(Ignore);
                ui.Pad((0, 1), (0, 1), Ignore);
                ui.Tile("Voxel model", Icons.Cube, Ignore);
                ui.Tile("Painting", Icons.Painting, Ignore);
            });
        });
    });

    protected override void OnStart()
    {
        foreach ((UIElement3D element, int state) in m_samples)
            Show(element, state);
    }

    /// <summary>
    /// Calls make once for each state, so it has to return a new widget every time. Seven rows of
    /// five states give 35 samples.
    /// </summary>
    private void AddRow(Ui ui, Func<UIElement3D> make) => ui.Grid(s_states.Length, () =>
    {
        for (int state = 0; state < s_states.Length; state++)
            m_samples.Add((make(), state));
    });

    private static void Show(UIElement3D element, int state)
    {
        switch (state)
        {
            case 1: element.SetModelHighligtedState(true); break;
            case 2: element.SetModelClickedState(true); break;
            // Has to stand before the plain case 3. A toggle shows selection by its own visual;
            // the others look the same as when pressed.
            case 3 when element is UIToggle3D toggle: toggle.SetToggleVisual(true); break;
            case 3: element.SetModelClickedState(true); break;
            case 4: element.SetInteractionEnabled(false); break;
        }
    }

    private static void Ignore() { }
}
