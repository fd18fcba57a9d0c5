namespace Brelun.Menus;

public sealed class MainMenuLegalPage : UIPage3D, I_UiLayout<MainMenuLegalPage>
{
    [Authored] public UIText3D m_gameVersion = null!;

    public static void Layout(MainMenuLegalPage page, Ui ui)
    {
        page.m_gameVersion = ui.Text("Version: 0.0.0");
        ui.Detail("The licences of fonts and icons lie in the<br>program's folder \"fonts\".", lines: 2);
    }

    protected override void OnCreated() => m_gameVersion.SetText($"Version: {AppVersion.Text}");
}
