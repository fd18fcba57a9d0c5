using Brelun.VoxelEditor;

namespace Brelun.Menus;

public sealed class MainMenuQuitPage : UIPage3D, I_UiLayout<MainMenuQuitPage>
{
    private const float k_caseHeight = 0.078f;

    public static void Layout(MainMenuQuitPage page, Ui ui)
    {
        StageFigure.AddTo(ui.Case(k_caseHeight, isScene: true));
        ui.Text("Your scene waits on the first page<br>until you come back.", lines: 2);
        ui.MainButton("Quit Brelun", Icons.Quit, () => KeptScenes.Instance.Quit());
    }
}
