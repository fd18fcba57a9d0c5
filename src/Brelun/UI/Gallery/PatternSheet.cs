/*
 * Describes sample windows and ring menus with the Ui builder, without any function behind them.
 * Widgets are added inside the lambda of the row, column, grid, page or ring that is to hold them,
 * so the nesting of the code is the nesting of the window. Callbacks lead to Ignore or an empty
 * lambda, so a pattern can be tried without changing a scene. AddPages and AddLetters fill the
 * container from whose lambda they are called.
 */
namespace Brelun.UI;

/// <summary>Patterns for windows, to look at and to begin new ones from.</summary>
internal static class PatternSheet
{
    /// <summary>A window with tabs, page buttons at its left and one page shown.</summary>
    internal static readonly Template s_pages = Ui.Window<UIWindow3D>("Pages", theme: 0, (_, ui) =>
    {
        ui.Frame(0.32f);
        ui.Row(() =>
        {
            ui.Tabs(("Home", Ignore), ("Scene", Ignore), ("Settings", Ignore));
            ui.IconButton(Icons.Close, "Hide", Ignore);
        });
        ui.Row(() =>
        {
            ui.Column(0.086f, () =>
            {
                ui.Button("Clear scene", Icons.Clear, Ignore);
                ui.Button("Save scene", Icons.Save, Ignore);
                ui.Button("Room centre", Icons.Centre, Ignore);
                ui.Button("Publish scene", Icons.Publish, Ignore);
                ui.Button("Physics", Icons.Physics, Ignore);
                ui.Button("Walls", Icons.Walls, Ignore);
                ui.Button("Room items", Icons.List, Ignore);
                ui.Spacer();
                ui.Choice(Ignore, "Play", "Create");
            });
            // Called inside the row and after the column, so that the pages share the row with the
            // buttons and come second in it.
            AddPages(ui);
        });
    });

    /// <summary>
    /// Shows the search row above a grid of equal cards, enough of them to judge the spacing.
    /// </summary>
    internal static readonly Template s_cards = Ui.Window<UIWindow3D>("Cards", theme: 0, (_, ui) =>
    {
        ui.Frame(0.254f);
        ui.Row(() =>
        {
            ui.Title("3D models");
            ui.IconButton(Icons.Previous, "Previous", Ignore);
            ui.IconButton(Icons.Next, "Next", Ignore);
        });
        ui.Row(() =>
        {
            ui.TextField("Search", Ignore, Icons.Search);
            // The callback of History takes an argument, so Ignore does not fit and an empty
            // lambda stands here.
            ui.History(3, _ => { });
        });
        ui.Gap();
        ui.Grid(6, () =>
        {
            // Six to a row, the 24 cards make four full rows. The caption is set on the returned
            // card, and the picture's renderer is left as it comes.
            for (int i = 0; i < 24; i++)
                ui.Card<UIButton3D>(out MeshRenderer picture).m_myText!.m_text = "Forest mushroom";
        });
    });

    /// <summary>
    /// Each lambda fills one ring: six letters in the first and twelve in the second, which shows
    /// how a wheel copes with rings of unequal number.
    /// </summary>
    internal static readonly Template s_roundMenu = Ui.Window<UIWindow3D>("Round menu", theme: 2, (_, ui) => ui.Wheel(Icons.Back, "Back", Ignore,
        () => AddLetters(ui, "ABCDEF"),
        () => AddLetters(ui, "GHIJKLMNOPQR")));

    /// <summary>
    /// One lambda makes one ring, here with eight buttons that have both caption and icon.
    /// </summary>
    internal static readonly Template s_objectMenu = Ui.Window<UIWindow3D>("Object menu", theme: 2, (_, ui) => ui.Wheel(Icons.Close, "Close", Ignore, () =>
    {
        ui.RingButton("Save", Icons.Save, Ignore);
        ui.RingButton("Publish", Icons.Publish, Ignore);
        ui.RingButton("Delete", Icons.Delete, Ignore);
        ui.RingButton("Lock", Icons.Lock, Ignore);
        ui.RingButton("Placement", Icons.Placement, Ignore);
        ui.RingButton("Edit Model", Icons.Cube, Ignore);
        ui.RingButton("Edit Physics", Icons.Physics, Ignore);
        ui.RingButton("Voxelize", Icons.Voxelize, Ignore);
    }));

    private static void AddPages(Ui ui)
    {
        ui.Page("Walls", () =>
        {
            ui.Toggle("Walls around the scene", Ignore).IsOn = true;
            // The starting value is set on the returned slider and has to suit its limits: 4.2
            // lies within 1 to 10, and the height's 2.4 within 1 to 4.
            ui.Slider("Length", 1, 10, 0.1f, Ignore, "metres").m_defaultXValue = 4.2f;
            ui.Slider("Width", 1, 10, 0.1f, Ignore, "metres").m_defaultXValue = 3.6f;
            ui.Slider("Height", 1, 4, 0.1f, Ignore, "metres").m_defaultXValue = 2.4f;
        });
        ui.Page("Settings", () =>
        {
            ui.Toggle("Snapping", Ignore).IsOn = true;
            ui.Toggle("Grab toggle", Ignore);
            ui.Toggle("Robot", Ignore).IsOn = true;
            ui.Row(() =>
            {
                ui.Text("Texture quality");
                ui.Choice(Ignore, "High", "Medium", "Low");
            });
            ui.Button("Reset preferences", Icons.Reset, Ignore);
        });
        ui.Page("New", () => ui.Grid(2, () =>
        {
            ui.Tile("Voxel model", Icons.Cube, Ignore);
            ui.Tile("Painting", Icons.Painting, Ignore);
            ui.Tile("Text label", Icons.Label, Ignore);
            ui.Tile("Group", Icons.Group, Ignore);
        }));
        ui.Page("Mode", () =>
        {
            ui.Row(() =>
            {
                ui.MainButton("Play", Icons.Mode, Ignore);
                ui.MainButton("Create", Icons.Tools, Ignore);
            });
            ui.Text("Optimized for editing");
            ui.Detail("- All features unlocked<br>- No hand physics<br>- No throwing");
            ui.Toggle("Quick mode switch", Ignore);
        });
    }

    /// <summary>
    /// Adds one button for each character, with the letter as caption and no icon, so "ABCDEF"
    /// gives six buttons and an empty text would give none.
    /// </summary>
    private static void AddLetters(Ui ui, string letters)
    {
        foreach (char letter in letters)
            ui.RingButton(letter.ToString(), null, Ignore);
    }

    private static void Ignore() { }
}
