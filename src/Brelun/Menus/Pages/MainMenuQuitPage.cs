/*
 * Says that the scene will wait, and leaves the quitting itself to KeptScenes when the button is
 * pressed.
 */
using Brelun.Keeping;
using Brelun.VoxelEditor;

namespace Brelun.Menus;

public sealed class MainMenuQuitPage : UIPage3D, I_UiLayout<MainMenuQuitPage>
{
    public static void Layout(MainMenuQuitPage page, Ui ui)
    {
        StageFigure.Add(ui);
        ui.Text("Your scene waits on the first page<br>until you come back.", lines: 2);
        ui.MainButton("Quit Brelun", Icons.Quit, () => KeptScenes.Instance.Quit());
    }
}
