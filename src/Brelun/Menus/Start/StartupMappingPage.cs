/*
 * Asks whether to scan the room and, after a yes, swaps the question for a panel that stays until
 * the user presses Done. A no and a finished scan both end in the window's EvaluateNextStep, which
 * brings the next due page. The stage floor's collision is off during the scan, so whatever leaves
 * the scan panel must turn it on again.
 */
namespace Brelun.Menus;

/// <summary>Offers to scan the room, so that things bump into its furniture.</summary>
public sealed class StartupMappingPage : UIPage3D, I_UiLayout<StartupMappingPage>
{
    [Authored] public SceneObject m_askPanel = null!, m_mappingPanel = null!;
    [Authored] public UIToggle3D m_dontAskToggle = null!;
    [Authored] public StartupPlacementWindow m_window = null!;

    public static void Layout(StartupMappingPage page, Ui ui) => ui.Stack(() =>
    {
        page.m_askPanel = ui.Group("Question", () =>
        {
            ui.Text("Shall I look at your room,<br>so that things can stand in it?", lines: 2);
            ui.Answers(page.OnDoMapPressed, page.OnDontMapPressed);
            ui.Row(() =>
            {
                ui.MainButton("Yes", Icons.Confirm, page.OnDoMapPressed);
                ui.MainButton("No", Icons.Close, page.OnDontMapPressed);
            });
            ui.Gap();
            page.m_dontAskToggle = ui.Toggle("Don't ask again", () => { });
        });
        page.m_mappingPanel = ui.Group("Scan", () =>
        {
            ui.Text("Walk about and look around,<br>until you see the net on everything.", lines: 2);
            ui.MainButton("Done", Icons.Confirm, page.OnMapppingCompletePressed);
            ui.LeadsOn(page.OnMapppingCompletePressed);
        });
        // The panels share one stack, so this one stays hidden until a yes swaps them.
        page.m_mappingPanel.SetActive(false);
    });

    private void OnDoMapPressed()
    {
        m_askPanel.SetActive(false);
        m_mappingPanel.SetActive(true);
        StartupPlacementWindow.EnableSpatialMapping(isMeshVisible: true);
        ShowFloor(false);
    }

    private void OnDontMapPressed()
    {
        // Stored before the window moves on; an unticked box leaves the preference as it was.
        if (m_dontAskToggle.IsToggled())
            GameSettings.Instance.SetPreferenceMapAtStart(false);
        m_window.EvaluateNextStep();
    }

    private void OnMapppingCompletePressed()
    {
        // Hides the mesh and finishes the capture, where the placement page switches meshing off.
        StartupPlacementWindow.CompleteSpatialMappingCapture();
        ShowFloor(true);
        m_window.EvaluateNextStep();
    }

    private static void ShowFloor(bool isShown)
    {
        GameManager.Instance.GetStage()?.SetFloorGridVisibility(!isShown);
        GameManager.Instance.GetStage()?.SetFloorCollision(isShown);
    }
}
