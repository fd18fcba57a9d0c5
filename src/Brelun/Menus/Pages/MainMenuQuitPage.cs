namespace Brelun.Menus;

public sealed class MainMenuQuitPage : UIPage3D, I_UiLayout<MainMenuQuitPage>
{
    public static void Layout(MainMenuQuitPage page, Ui ui)
    {
        ui.Text("What stands in the room now<br>is not kept.", lines: 2);
        ui.MainButton("Quit", Icons.Quit, () => GameManager.Instance.ExitApp());
    }
}
