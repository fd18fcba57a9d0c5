namespace Brelun.Menus;

/// <summary>The user's options.</summary>
public sealed class MainMenuSettingsPage : UIPage3D, I_UiLayout<MainMenuSettingsPage>
{
    private const float k_labelWidth = 0.034f;

    /// <summary>At the right of the page: the menu itself stands at the left edge of the view.</summary>
    private static readonly Vector3 s_consoleOffset = new(0.35f, 0, 0);

    [Authored] public UIToggle3D m_snappingToggle = null!, m_grabToggle = null!, m_simulateQRCodeToggle = null!, m_debugImageCameraToggle = null!;
    [Authored] public UIButton3D m_resetPreferencesButton = null!;
    [Authored] public UIToggle3D m_forceVRToggle = null!, m_hideRobotToggle = null!, m_cinematicCameraToggle = null!, m_freezeRotationToggle = null!;
    [Authored] public UIToggle3D m_handTrackingToggle = null!, m_offsetHandsToggle = null!;
    [Authored] public UIToggleGroup m_qualityToggleGroup = null!;
    [Authored] public SceneObject m_createModeOptions = null!;

    public static void Layout(MainMenuSettingsPage page, Ui ui)
    {
        ui.Row(() =>
        {
            page.m_forceVRToggle = ui.Toggle("Open sky", page.OnForceVRPressed);
            page.m_handTrackingToggle = ui.Toggle("Bare hands", page.HandTrackingPressed);
        });
        ui.Row(() =>
        {
            ui.Label("Textures", k_labelWidth);
            page.m_qualityToggleGroup = ui.Choice(page.OnTextureQualityChanged, "High", "Medium", "Low");
        });
        ui.Row(() =>
        {
            ui.Label("Room", k_labelWidth);
            SpatialMappingWidget.AddTo(ui);
        });
        page.m_createModeOptions = ui.Group("Create options", () =>
        {
            ui.Row(() =>
            {
                page.m_snappingToggle = ui.Toggle("Snapping", page.SnapTogglePressed);
                page.m_grabToggle = ui.Toggle("Press to hold", page.GrabTogglePressed);
            });
            ui.Row(() =>
            {
                page.m_cinematicCameraToggle = ui.Toggle("Level view", page.OnCinematicCameraPressed);
                page.m_freezeRotationToggle = ui.Toggle("Hold it still", page.OnFreezeCameraPressed);
            });
            ui.Row(() =>
            {
                page.m_simulateQRCodeToggle = ui.Toggle("Test codes", page.SimulateQRCodePressed);
                page.m_debugImageCameraToggle = ui.Toggle("Code reader", page.DebugImageCapturePressed);
            });
            ui.Row(() =>
            {
                ui.Button("Log", Icons.List, page.OnShowConsole);
                ui.Button("Tools", Icons.Tools, page.OnShowSceneTools);
                ui.Button("Hands", Icons.Grab, page.OnShowHandTuningConsole);
            });
        });
        ui.Row(() =>
        {
            page.m_offsetHandsToggle = ui.Toggle("Long arms", page.OnOffsetHandsPressed);
            page.m_hideRobotToggle = ui.Toggle("Helper", page.ShowRobotPressed);
        });
        page.m_resetPreferencesButton = ui.Button("Reset preferences", Icons.Reset, page.OnResetPreferencesPressed);
    }

    protected override void OnCreated() => GameSettings.Instance.AddOnPlaymodeChangedListener(EvaluatePlayMode);

    protected override void OnDestroyed()
    {
        GameSettings.Instance.OrNull()?.RemoveOnPlaymodeChangedListener(EvaluatePlayMode);
        base.OnDestroyed();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        m_forceVRToggle.SetToggleVisual(GameSettings.Instance.GetForceVRMode());
        m_hideRobotToggle.SetToggleVisual(GameSettings.Instance.GetAssistantVisible());
        // Where windows have a fixed place nobody carries them.
        m_hideRobotToggle.SetActive(UIManager.Instance.GetFixedUIPlacementReferenceTransform() is null);
        m_qualityToggleGroup.SetToggleVisualByIndex((int)GameSettings.Instance.GetTextureQuality());
        m_freezeRotationToggle.SetActive(m_cinematicCameraToggle.IsToggled());
        m_grabToggle.SetActive(!DeviceManager.Instance.GetDeviceConfiguration().grabToggleIsForced);
        m_handTrackingToggle.SetToggleVisual(GameSettings.Instance.GetHandTrackingEnabled());
        m_handTrackingToggle.SetActive(BodyPartManager.Instance.HandTrackingCanBeToggled());
        m_offsetHandsToggle.SetInteractionEnabled(World.Find<HandTrackingModule>() is not null);
        EvaluatePlayMode();
    }

    /// <summary>Some options count in one mode only.</summary>
    private void EvaluatePlayMode()
    {
        m_createModeOptions.SetActive(!GameSettings.Instance.GetPlayModeEnabled());
        m_debugImageCameraToggle.SetToggleVisual(GameSettings.Instance.GetEnableDebugImageCamera());
        m_snappingToggle.SetToggleVisual(GameSettings.Instance.GetSnappingEnabled());
        m_grabToggle.SetToggleVisual(GameSettings.Instance.GetSelectGrabToggleEnabled());
    }

    /// <summary>One place for all consoles, as far from the eyes as the page.</summary>
    private Vector3 ConsolePlace
    {
        get
        {
            Vector3 eye = GameCamera.main.Transform.Position;
            Vector3 beside = Transform.Position + Transform.Rotation.Rotate(s_consoleOffset * UIManager.Instance.GetParentUITransformScale());
            return eye + Vector3.Normalize(beside - eye) * Vector3.Distance(eye, Transform.Position);
        }
    }

    private void SnapTogglePressed() => GameSettings.Instance.SetSnappingEnabled(m_snappingToggle.IsToggled());
    private void GrabTogglePressed() => GameSettings.Instance.SetEnableSelectGrabToggle(m_grabToggle.IsToggled());
    private void OnForceVRPressed() => GameSettings.Instance.SetForceVRMode(m_forceVRToggle.IsToggled());

    /// <summary>For models that come from now on.</summary>
    private void OnTextureQualityChanged()
    {
        var quality = (GameSettings.TextureQuality)m_qualityToggleGroup.GetActiveToggleIndex();
        GameSettings.Instance.SetTextureQuality(quality);
        Template? ok = UIManager.Instance.m_confirmIconPrefab;
        if (quality == GameSettings.TextureQuality.FULL)
            PlayerManager.Instance.GetLocalPlayer()?.ShowTwoButtonModalDialog(
                "Warning", "Full quality textures can lead<br>to out of memory crashes", "Ok", "Ok", ok, ok, null, null);
    }

    private void ShowRobotPressed() => GameSettings.Instance.SetAssistantVisible(m_hideRobotToggle.IsToggled());

    private void OnCinematicCameraPressed()
    {
        GameCamera.Instance.SetUseCinematicCamera(m_cinematicCameraToggle.IsToggled());
        m_freezeRotationToggle.SetActive(m_cinematicCameraToggle.IsToggled());
        m_freezeRotationToggle.SetToggleVisual(false);
    }

    private void OnFreezeCameraPressed() => GameCamera.Instance.FreezeCinematicCameraRotation(m_freezeRotationToggle.IsToggled());

    private void HandTrackingPressed()
    {
        GameSettings.Instance.SetHandTrackingEnabled(m_handTrackingToggle.IsToggled());
        BodyPartManager.Instance.SetHandTrackingEnabled(m_handTrackingToggle.IsToggled());
        m_offsetHandsToggle.SetInteractionEnabled(m_handTrackingToggle.IsToggled());
    }

    private void OnOffsetHandsPressed() => World.Find<HandTrackingModule>()?.SetHandOffset(m_offsetHandsToggle.IsToggled() ? 0.1f : 0);

    private void OnShowHandTuningConsole()
    {
        GameManager.Instance.HideDeveloperConsole();
        GameManager.Instance.HideSceneToolsConsole();
        GameManager.Instance.ShowHandTuningConsole(ConsolePlace);
    }

    private void OnShowConsole()
    {
        GameManager.Instance.HideHandTuningConsole();
        GameManager.Instance.HideSceneToolsConsole();
        GameManager.Instance.ShowDeveloperConsole(ConsolePlace);
    }

    private void OnShowSceneTools()
    {
        GameManager.Instance.HideHandTuningConsole();
        GameManager.Instance.HideDeveloperConsole();
        GameManager.Instance.ShowSceneToolsConsole(ConsolePlace);
    }

    private void OnResetPreferencesPressed()
    {
        GameSettings.Instance.ResetPreferences();
        FloatingTextManager.Instance.Display("Preferences reset", m_resetPreferencesButton.Transform.Position);
    }

    private void DebugImageCapturePressed() => GameSettings.Instance.SetEnableDebugImageCamera(m_debugImageCameraToggle.IsToggled());

    private void SimulateQRCodePressed()
    {
        QRCodeTrackingManager.Instance.SimulateQRCodes(m_simulateQRCodeToggle.IsToggled());
        if (m_simulateQRCodeToggle.IsToggled())
            PlayerManager.Instance.GetLocalPlayer()?.ShowTwoButtonModalDialog(
                "Simulated Codes", "This is for capturing footage only<br>A code will be simulated 4 seconds<br>after opening the Scan Code panel",
                "Ok", "Ok", null, null, null, null);
    }
}
