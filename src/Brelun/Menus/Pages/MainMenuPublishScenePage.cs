/*
 * Hands the stage to the export window when it holds at least one item, and otherwise says at the
 * button why not.
 */
using Brelun.VoxelEditor;

namespace Brelun.Menus;

public sealed class MainMenuPublishScenePage : UIPage3D, I_UiLayout<MainMenuPublishScenePage>
{
    [Authored] public UIButton3D m_publishButton = null!;

    public static void Layout(MainMenuPublishScenePage page, Ui ui)
    {
        StageFigure.Add(ui);
        ui.Text("Others can load a copy of this<br>scene by its link or code.", lines: 2);
        page.m_publishButton = ui.MainButton("Publish", Icons.Publish, page.PublishPressed);
    }

    public void PublishPressed()
    {
        // A missing stage is treated like an empty one, so the count is read only when there is a
        // stage.
        if (GameManager.Instance.GetStage() is { } stage && stage.GetItemCount() > 0)
            UIManager.Instance.DisplayExportWindow(stage.SceneObject);
        else
            FloatingTextManager.Instance.Display("Can't publish an empty<br>Scene", m_publishButton.Transform.Position);
    }
}
