namespace Brelun.Menus;

/// <summary>
/// The first window of a run. It shows the pages that are due, one after the other, and then makes way for the main
/// menu.
/// </summary>
public sealed class StartupPlacementWindow : UIWindow3D
{
    [Authored] public StartupPlacementPage m_placementPage = null!;
    [Authored] public StartupMappingPage m_mappingPage = null!;
    [Authored] public StartupTutorialPage m_tutorialPage = null!;
    [Authored] public SceneObject m_devRecordButton = null!;

    private bool m_pendingShowPlacement = true;
    private bool m_pendingShowMapping = true;
    private bool m_pendingShowTutorial = true;

    internal static readonly Template Template = Ui.Window<StartupPlacementWindow>("Start", theme: 0, (window, ui) =>
    {
        ui.Frame(VideoPlayerScreen.k_width + 2 * (UiStyle.k_windowPadding + UiStyle.k_platePadding));
        window.m_placementPage = ui.Page<StartupPlacementPage>("Where is your floor?", TooltipID.STARTUP_SCENE_CENTER);
        window.m_mappingPage = ui.Page<StartupMappingPage>("Your room");
        window.m_tutorialPage = ui.Page<StartupTutorialPage>("Welcome");
        window.m_devRecordButton = window.m_tutorialPage.m_recordButton;
        window.m_placementPage.m_window = window.m_mappingPage.m_window = window.m_tutorialPage.m_window = window;
    });

    /// <summary>Says which pages are due. To be called before the window starts.</summary>
    public void ConfigureWith(bool shouldShowPlacementPage, bool shouldShowMappingPage, bool shouldShowTutorialPage)
    {
        (m_pendingShowPlacement, m_pendingShowTutorial) = (shouldShowPlacementPage, shouldShowTutorialPage);
        m_pendingShowMapping = shouldShowMappingPage && CanScan;
    }

    private static bool CanScan => SpatialManager.Instance.SupportsSpatialMapping() && SpatialManager.MayScan;

    /// <summary>Begins to scan the room. Does nothing on a device that can't, nor in a room with others.</summary>
    internal static void EnableSpatialMapping(bool isMeshVisible)
    {
        if (!CanScan)
            return;
        SpatialManager.Instance.EnableMeshing();
        SpatialManager.Instance.SetMeshVisibility(isMeshVisible);
    }

    internal static void DisableSpatialMapping() => SpatialManager.Instance.DisableMeshing();

    /// <summary>Ends the scan of the room. What was found stays solid, and is no longer seen.</summary>
    internal static void CompleteSpatialMappingCapture()
    {
        SpatialManager.Instance.SetMeshVisibility(false);
        SpatialManager.Instance.FinishCapturing();
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        if (!GameCamera.Instance.SupportsVideoCapture())
            HideRecordButton();
    }

    protected override void OnStart() => EvaluateNextStep();

    private void HideRecordButton()
    {
        m_devRecordButton.SetActive(false);
        Ui.Widen(m_tutorialPage.m_dontAskToggle, UiStyle.k_widgetHeight + UiStyle.k_betweenEquals);
    }

    /// <summary>Begins to film. A card before the view ends the film, and so does the main menu.</summary>
    internal void OnRecordPressed()
    {
        HideRecordButton();
        GameCamera camera = GameCamera.Instance;
        camera.ToggleVideoCapture();
        FloatingTextManager.Instance.Display(camera.IsCapturing
            ? "Recording. Press its card<br>at the lower right to end it"
            : $"Capture error<br>{camera.CaptureFailure}");
    }

    [Agreed] public void PlacementPageDone() => EvaluateNextStep();
    [Agreed] public void MappingPageDone() => EvaluateNextStep();
    [Agreed] public void TutorialPageDone() => EvaluateNextStep();

    /// <summary>Shows the next page that is due, or ends.</summary>
    public void EvaluateNextStep()
    {
        if (m_pendingShowPlacement)
        {
            m_pendingShowPlacement = false;
            ShowPage(m_placementPage);
        }
        else if (m_pendingShowMapping)
        {
            m_pendingShowMapping = false;
            ShowPage(m_mappingPage);
        }
        else if (m_pendingShowTutorial)
        {
            m_pendingShowTutorial = false;
            ShowPage(m_tutorialPage);
        }
        else
        {
            ShowPage(null);
            GameManager.Instance.StartupWindowDone();
        }
    }
}
