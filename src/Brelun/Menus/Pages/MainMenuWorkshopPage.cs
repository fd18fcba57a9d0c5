/*
 * Opens the consoles for developers and switches a few aids for testing. Three tiles lead to Show,
 * which hides the other two consoles and opens the wanted one at ConsolePlace, so they can share a
 * single place beside the menu. The switches write straight to the managers or to the hand
 * tracking module, and OnEnabled reads two of them back.
 */
namespace Brelun.Menus;

/// <summary>Tools for those who build the program itself, and for those who film it.</summary>
public sealed class MainMenuWorkshopPage : UIPage3D, I_UiLayout<MainMenuWorkshopPage>
{
    /// <summary>The way from the page to the consoles at its right: the menu itself stands at the left edge of the view.</summary>
    private static readonly Vector3 s_consoleOffset = new(0.35f, 0, 0);

    [Authored] public UIToggle3D m_simulateQRCodeToggle = null!, m_debugImageCameraToggle = null!, m_offsetHandsToggle = null!;

    public static void Layout(MainMenuWorkshopPage page, Ui ui)
    {
        ui.Detail("For those who build and test Brelun");
        ui.Grid(3, () =>
        {
            ui.Tile("Messages", Icons.List, page.OnShowConsole);
            ui.Tile("Scene tools", Icons.Tools, page.OnShowSceneTools);
            ui.Tile("Hand tuning", Icons.Grab, page.OnShowHandTuningConsole);
        });
        ui.Gap();
        page.m_simulateQRCodeToggle = ui.Switch("Simulate codes", "A code is found without one being there", page.SimulateQRCodePressed);
        page.m_debugImageCameraToggle = ui.Switch("Code camera", "Shows what is searched for codes", page.DebugImageCapturePressed);
        page.m_offsetHandsToggle = ui.Switch("Reach farther", "Bare hands are 10 cm before your own", page.OnOffsetHandsPressed);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        m_debugImageCameraToggle.SetToggleVisual(GameSettings.Instance.GetEnableDebugImageCamera());
        var hands = World.Find<HandTrackingModule>();
        // Without a hand tracking module there is nothing to move, so the switch can't be used.
        m_offsetHandsToggle.SetInteractionEnabled(hands is not null);
        // With no module the comparison with null is false, and the switch shows off.
        m_offsetHandsToggle.SetToggleVisual(hands?.HandOffset > 0);
    }

    /// <summary>Where all consoles open, as far from the eyes as the page.</summary>
    private Vector3 ConsolePlace
    {
        get
        {
            Vector3 eye = GameCamera.main.Transform.Position;
            // The offset turns and grows with the menu, so the consoles stay at its right
            // whichever way it faces.
            Vector3 beside = Transform.Position + Transform.Rotation.Rotate(s_consoleOffset * UIManager.Instance.GetParentUITransformScale());
            // Keeps the direction to that point but takes the distance of the page. With the eye
            // at the origin, the page at (0, 0, 1) unturned and a scale of 1, the point is (0.35,
            // 0, 1), about 1.06 away. The console then opens near (0.33, 0, 0.94), at distance 1.
            return eye + Vector3.Normalize(beside - eye) * Vector3.Distance(eye, Transform.Position);
        }
    }

    /// <summary>
    /// In metres: 0.1 is the 10 cm that the switch promises. OnEnabled takes an offset above 0 as
    /// on.
    /// </summary>
    private void OnOffsetHandsPressed() => World.Find<HandTrackingModule>()?.SetHandOffset(m_offsetHandsToggle.IsToggled() ? 0.1f : 0);

    private static GameManager Consoles => GameManager.Instance;

    private void OnShowHandTuningConsole() => Show(Consoles.ShowHandTuningConsole, Consoles.HideDeveloperConsole, Consoles.HideSceneToolsConsole);
    private void OnShowConsole() => Show(Consoles.ShowDeveloperConsole, Consoles.HideHandTuningConsole, Consoles.HideSceneToolsConsole);
    private void OnShowSceneTools() => Show(Consoles.ShowSceneToolsConsole, Consoles.HideHandTuningConsole, Consoles.HideDeveloperConsole);

    /// <summary>
    /// The caller names the two consoles to hide. A fourth console would need one more action here
    /// and in the three calls above.
    /// </summary>
    private void Show(Action<Vector3> console, Action hideOne, Action hideOther)
    {
        // The others go first, as the new console opens in the very place where they stood.
        hideOne();
        hideOther();
        console(ConsolePlace);
    }

    private void DebugImageCapturePressed() => GameSettings.Instance.SetEnableDebugImageCamera(m_debugImageCameraToggle.IsToggled());

    private void SimulateQRCodePressed()
    {
        QRCodeTrackingManager.Instance.SimulateQRCodes(m_simulateQRCodeToggle.IsToggled());
        // Explained only when switched on. The simulation has been set by then, and the dialog
        // doesn't ask for consent.
        if (m_simulateQRCodeToggle.IsToggled())
            PlayerManager.Instance.GetLocalPlayer()?.ShowTwoButtonModalDialog(
                "Simulated Codes", "This is for capturing footage only<br>A code will be simulated 4 seconds<br>after opening the Scan Code panel",
                "Ok", "Ok", null, null, null, null);
    }
}
