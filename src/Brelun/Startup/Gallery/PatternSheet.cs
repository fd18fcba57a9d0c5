/*
 * Two wheel menus on plain UIWindow3D windows, whose buttons all lead to the empty Ignore. The
 * letters show how a wheel looks with several rings, the object menu how one ring looks with icons
 * and words.
 */
namespace Brelun.Startup;

/// <summary>Patterns for windows, to look at and to begin new ones from.</summary>
internal static class PatternSheet
{
    /// <summary>
    /// Each action after the middle button fills one ring: six letters in the first, twelve in the
    /// second.
    /// </summary>
    internal static readonly Template s_roundMenu = Ui.Window<UIWindow3D>("Round menu", theme: 2, (_, ui) => ui.Wheel(Icons.Back, "Back", Ignore,
        () => AddLetters(ui, "ABCDEF"),
        () => AddLetters(ui, "GHIJKLMNOPQR")));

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

    /// <summary>
    /// One button for each character, in the order of the string and without an icon, so the length
    /// of the string sets how full the ring is.
    /// </summary>
    private static void AddLetters(Ui ui, string letters)
    {
        foreach (char letter in letters)
            ui.RingButton(letter.ToString(), null, Ignore);
    }

    private static void Ignore() { }
}
