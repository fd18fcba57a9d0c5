namespace Brelun.Menus;

public sealed class MainMenuQuitPage : UIPage3D, I_UiLayout<MainMenuQuitPage>
{
    public static void Layout(MainMenuQuitPage page, Ui ui)
    {
        ui.Text("Save the scene first if you want<br>to go on with it another time.", lines: 2);
        ui.MainButton("Quit Brelun", Icons.Quit, () => GameManager.Instance.ExitApp());
    }
}
