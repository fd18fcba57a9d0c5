namespace Brelun.Menus;

/// <summary>Play or create.</summary>
public sealed class MainMenuModePage : UIPage3D, I_UiLayout<MainMenuModePage>
{
    [Authored] public UIToggleGroup m_playModeToggleGroup = null!;
    [Authored] public UIText3D m_modeDescriptionText = null!, m_modeDetailsText = null!;
    [Authored] public SceneObject m_createModeOptions = null!;
    [Authored] public UIToggle3D m_quickModeSwitchToggle = null!;
    [Authored] public VideoCaptureWidget m_videoCaptureWidget = null!;

    public static void Layout(MainMenuModePage page, Ui ui)
    {
        page.m_playModeToggleGroup = ui.MainChoice(page.PlayModePressed, ("Play", Icons.Mode), ("Create", Icons.Tools));
        page.m_modeDescriptionText = ui.Text("Optimized for editing");
        page.m_modeDetailsText = ui.Detail("", lines: 3);
        page.m_createModeOptions = ui.Group("Create options", () =>
            page.m_quickModeSwitchToggle = ui.Toggle("Quick mode switch", page.OnQuickModeSwitchChanged));
        ui.Spacer();
        page.m_videoCaptureWidget = ui.Group<VideoCaptureWidget>("Recording");
    }

    protected override void OnCreated() => GameSettings.Instance.AddOnPlaymodeChangedListener(OnPlaymodeChanged);

    protected override void OnDestroyed()
    {
        GameSettings.Instance.OrNull()?.RemoveOnPlaymodeChangedListener(OnPlaymodeChanged);
        base.OnDestroyed();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        OnPlaymodeChanged();
        m_videoCaptureWidget.SceneObject.SetActive(GameCamera.Instance.SupportsVideoCapture());
        m_quickModeSwitchToggle.SetToggleVisual(GameSettings.Instance.GetPreferenceQuickModeSwitch());
    }

    private void OnPlaymodeChanged()
    {
        bool playMode = GameSettings.Instance.GetPlayModeEnabled();
        m_playModeToggleGroup.SetToggleVisualByIndex(playMode ? 0 : 1);
        m_createModeOptions.SetActive(!playMode);
        m_modeDescriptionText.SetText(playMode ? "Optimized for playing" : "Optimized for editing");
        m_modeDetailsText.SetText(playMode
            ? "- Simple to use<br>- Limited features"
            : "- All features unlocked<br>- No hand physics<br>- No throwing");
    }

    private void PlayModePressed()
    {
        GameSettings.Instance.SetEnablePlayMode(m_playModeToggleGroup.GetActiveToggleIndex() == 0);
        OnPlaymodeChanged();
    }

    private void OnQuickModeSwitchChanged() => GameSettings.Instance.SetPreferenceQuickModeSwitch(m_quickModeSwitchToggle.IsToggled());
}
