/*
 * Builds two sample windows, Template and s_showing, out of the parts that real windows use, with
 * handlers that do nothing. Building and showing are two steps: while a window is laid out, parts
 * that need a later push leave an action in m_states, and OnStart runs these in the order they
 * were added. Each window has a PartsSheet of its own, so the actions touch only its own parts.
 * Choices and sliders that can hold a starting value get it directly during the layout.
 */
using Platform.Input;

namespace Brelun.Startup;

/// <summary>What windows are made of beside the widgets of <see cref="WidgetSheet"/>, each as it is used.</summary>
internal sealed class PartsSheet : UIWindow3D
{
    /// <summary>
    /// AddValues needs the sheet because it leaves actions in m_states; AddChoices sets all it
    /// needs while building and can be static.
    /// </summary>
    internal static readonly Template Template = Ui.Window<PartsSheet>("Parts of windows", theme: 0, (sheet, ui) =>
    {
        ui.Frame("Parts of windows", 0.5f);
        ui.Row(() =>
        {
            ui.Column(() => sheet.AddValues(ui));
            ui.Column(() => AddChoices(ui));
        });
    });

    /// <summary>Brings parts into the state in which they are shown.</summary>
    private readonly List<Action> m_states = [];

    /// <summary>
    /// Runs after the layout has filled the list; an action added later than this would not be
    /// carried out.
    /// </summary>
    protected override void OnStart() => m_states.ForEach(show => show());

    private void AddValues(Ui ui)
    {
        UIProgressBar bar = ui.Progress("Voxelizing");
        m_states.Add(() => bar.SetProgress(0.42f, "42 %"));
        ui.Gap();
        // The slider runs from 1 to 100 and starts at 45. Its handler does nothing, so the text
        // beside it is set by hand below to the matching 0.45.
        ui.LineSlider("Width", 0.04f, 1, 100, 1, Ignore, 0.02f, out UIText3D metres).m_defaultXValue = 45;
        m_states.Add(() => metres.SetText("0.45"));
        ui.LineSlider("X", 0.04f, 0, 1, 0.01f, Ignore).m_defaultXValue = 0.5f;
        ui.Gap();
        ui.Fact("Original", "Polys: 4K - Memory: 0.42 MB");
        ui.Fact("Voxels", "Voxelize first");
        ui.Gap();
        ui.Row(() =>
        {
            ui.Label("Fredoka<br>font", 0.05f);
            ui.Choice(Ignore, "Ag", "Ag", "Ag");
        });
        ui.Spacer();
        ui.Row(() =>
        {
            UIColorPickerPopup colour = ui.ColourPopup("Colour", Ignore);
            // The popup is opened at the start so that the colour picker itself can be seen, while
            // the material popup next to it stays closed.
            m_states.Add(colour.ShowPopup);
            ui.Popup("Standard<br>Material", () => ui.Options(Ignore, "Standard", "Metallic"));
        });
    }

    private static void AddChoices(Ui ui)
    {
        // The toggle is switched on by its index in the order of the choices, so moving a choice
        // changes which one is shown as picked.
        ui.ChoiceGrid(2, Ignore, ("Point", Icons.Point), ("Line", Icons.Line), ("Box", Icons.Cube), ("Sphere", Icons.Sphere)).m_togglesToPreregister[0].IsOn = true;
        ui.Gap();
        // Index 1 here, so that this grid shows a later choice picked than the one above.
        ui.ChoiceGrid(1, UiStyle.k_largeHeight, Ignore, ("Sculpt", Icons.Sculpt), ("Carve", Icons.Carve)).m_togglesToPreregister[1].IsOn = true;
        ui.Gap();
        ui.Row(() =>
        {
            ui.IconButton(Icons.Undo, "Undo", Ignore, isWide: true);
            ui.IconButton(Icons.Redo, "Redo", Ignore, isWide: true);
            ui.IconChoice(Ignore, ("Brush", Icons.Home), ("Settings", Icons.Settings)).m_togglesToPreregister[0].IsOn = true;
        });
        ui.Gap();
        ui.Row(() =>
        {
            ui.Tile("Voxel<br>model", Icons.Cube, Ignore);
            ui.Tile("Painting", Icons.Painting, Ignore);
        });
        ui.MainButton("Voxelize", Icons.Voxelize, Ignore);
    }

    /// <summary>What windows say and show.</summary>
    internal static readonly Template s_showing = Ui.Window<PartsSheet>("Showing", theme: 0, (sheet, ui) =>
    {
        ui.Frame("Things, keys and errors", 0.42f, Ignore);
        ui.Row(() =>
        {
            ui.Column(0.092f, () => sheet.AddCase(ui, 0.128f, isScene: false));
            ui.Column(0.08f, () => sheet.AddCase(ui, 0.08f, isScene: true));
            ui.Column(() => AddKeys(ui));
        });
        ui.Note(Icons.Grab, "Pull it into the room");
        ui.People();
        ui.Error(out UIText3D words);
        sheet.m_states.Add(() => words.SetText("Publish error<br>No internet?"));
    });

    /// <summary>
    /// Used twice by s_showing: once for a thing that can be taken out of its case, once for a
    /// scene that can't.
    /// </summary>
    private void AddCase(Ui ui, float height, bool isScene)
    {
        UICase hollow = ui.Case(height, isScene);
        // Borrowing and loading the figure wait for OnStart, so that laying out the window takes
        // nothing from the pool.
        m_states.Add(() =>
        {
            // Without a shipped preview of the horse the case stays empty, and nothing has been
            // borrowed yet.
            if (ShippedPreviews.Of(ItemType.Toys, (int)ToysItems.Horse) is not { } horse)
                return;
            VoxelPreviewController figure = PoolManager.Instance.BorrowVoxelPreview(SceneObject);
            figure.LoadPreview(horse);
            hollow.Show(figure);
            hollow.SetCanBeTaken(!isScene);
        });
    }

    /// <summary>
    /// Shows key lines with one key, two keys, icons and mouse signs, then a gamepad line and the
    /// two parts that are also given real Key values.
    /// </summary>
    private static void AddKeys(Ui ui)
    {
        ui.KeyLine("Gas, brake", "W", "S");
        ui.KeyLine("Jump", "Space");
        ui.KeyLine("Nose up, down", Icons.ArrowUp, Icons.ArrowDown);
        ui.KeyLine("Hold: look around", Ui.MouseRight);
        ui.KeyLine("Hold: take", Ui.MouseLeft);
        ui.KeyLine("Nearer, farther", Ui.MouseWheel);
        ui.KeyLine("Point", Ui.MouseMove);
        ui.PadLine("Gas, brake", "RT", "LT");
        // Labels and keys are written in the same order: "A" stands with Key.A, "D" with Key.D.
        ui.PressedKeyLine("Steer", ["A", "D"], [Key.A, Key.D]);
        ui.KeyButton("Close", ["F1"], Key.F1);
    }

    /// <summary>
    /// Stands in wherever a part asks for a handler, so pressing things in the sheet has no effect
    /// of its own.
    /// </summary>
    private static void Ignore() { }
}
