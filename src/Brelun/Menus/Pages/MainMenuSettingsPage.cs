namespace Brelun.Menus;

/// <summary>The user's options.</summary>
public sealed class MainMenuSettingsPage : UIPage3D, I_UiLayout<MainMenuSettingsPage>
{
    [Authored] public UIToggle3D m_grabToggle = null!;
    [Authored] public UIButton3D m_resetPreferencesButton = null!;
    [Authored] public UIToggle3D m_cinematicCameraToggle = null!, m_forceVRToggle = null!, m_freezeRotationToggle = null!;
    [Authored] public SceneObject m_createModeOptions = null!;

    public static void Layout(MainMenuSettingsPage page, Ui ui)
    {
        page.m_createModeOptions = ui.Group("Create options", () => page.m_grabToggle = ui.Toggle("A short press holds things", page.GrabTogglePressed));
        page.m_forceVRToggle = ui.Toggle("Sky in place of the room", page.OnForceVRPressed);
        page.m_cinematicCameraToggle = ui.Toggle("Steady view", page.OnCinematicCameraPressed);
        page.m_freezeRotationToggle = ui.Toggle("Keep looking one way", page.OnFreezeCameraPressed);
        ui.Spacer();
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
        m_grabToggle.SetToggleVisual(GameSettings.Instance.GetSelectGrabToggleEnabled());
        m_grabToggle.SetActive(!DeviceManager.Instance.GetDeviceConfiguration().grabToggleIsForced);
        m_freezeRotationToggle.SetActive(m_cinematicCameraToggle.IsToggled());
        EvaluatePlayMode();
    }

    private void EvaluatePlayMode() => m_createModeOptions.SetActive(!GameSettings.Instance.GetPlayModeEnabled());

    private void GrabTogglePressed() => GameSettings.Instance.SetEnableSelectGrabToggle(m_grabToggle.IsToggled());
    private void OnForceVRPressed() => DeviceManager.Instance.ForceVRMode(m_forceVRToggle.IsToggled());
    private void OnFreezeCameraPressed() => GameCamera.Instance.FreezeCinematicCameraRotation(m_freezeRotationToggle.IsToggled());

    private void OnCinematicCameraPressed()
    {
        GameCamera.Instance.SetUseCinematicCamera(m_cinematicCameraToggle.IsToggled());
        m_freezeRotationToggle.SetActive(m_cinematicCameraToggle.IsToggled());
        m_freezeRotationToggle.SetToggleVisual(false);
    }

    private void OnResetPreferencesPressed()
    {
        GameSettings.Instance.ResetPreferences();
        FloatingTextManager.Instance.Display("Preferences reset", m_resetPreferencesButton.Transform.Position);
    }
}
