/*
 * Lists the program's version and the licences of its fonts and icons, all laid out once and not
 * changed afterwards except for the version text.
 */
namespace Brelun.Menus;

/// <summary>Which version this is, and whose letters and icons it shows.</summary>
public sealed class MainMenuLegalPage : UIPage3D, I_UiLayout<MainMenuLegalPage>
{
    private const string k_openFont = "SIL Open Font License";

    [Authored] public UIText3D m_gameVersion = null!;

    public static void Layout(MainMenuLegalPage page, Ui ui)
    {
        // Only holds the place; OnCreated writes the real version over it.
        page.m_gameVersion = ui.Text("Version: 0.0.0");
        ui.Gap();
        ui.Detail("Letters and icons");
        // A font or icon set appears on the page only through a pair in this list.
        foreach ((string name, string licence) in ((string, string)[])
        [
            ("Inter", k_openFont), ("Fredoka", k_openFont), ("Noto", k_openFont), ("JetBrains Mono", k_openFont),
            ("Roboto Slab", "Apache License"), ("Material Design", "Pictogrammers License"),
        ])
            ui.Entry(name, licence);
        ui.Gap();
        ui.Detail("The whole licences lie in the program's<br>folder \"fonts\".", lines: 2);
    }

    protected override void OnCreated() => m_gameVersion.SetText($"Version: {AppVersion.Text}");
}
