/*
 * Shows the settings as switches and writes a change through as soon as it is made, so there is no
 * step to confirm. OnEnabled reads most of the present values back from the managers and hides
 * what the device or the mode doesn't offer. EvaluatePlayMode does the part that depends on the
 * mode, and runs both on opening and whenever the mode changes. The handlers take the new value
 * from their switch and pass it to the manager that owns it.
 */
namespace Brelun.Menus;

/// <summary>The options that everybody may want.</summary>
public sealed class MainMenuSettingsPage : UIPage3D, I_UiLayout<MainMenuSettingsPage>
{
    private const float k_labelWidth = 0.058f;

    /// <summary>Room below switches for what explains them.</summary>
    private const float k_forTag = UiStyle.k_tagHeight - UiStyle.k_tagLap;

    [Authored] public UIToggle3D m_snappingToggle = null!, m_grabToggle = null!;
    [Authored] public UIButton3D m_resetPreferencesButton = null!;
    [Authored] public UIToggle3D m_forceVRToggle = null!, m_hideRobotToggle = null!, m_cinematicCameraToggle = null!, m_freezeRotationToggle = null!;
    [Authored] public UIToggle3D m_handTrackingToggle = null!;
    [Authored] public UIToggleGroup m_qualityToggleGroup = null!;
    [Authored] public SceneObject m_createModeOptions = null!;

    public static void Layout(MainMenuSettingsPage page, Ui ui)
    {
        ui.Row(() =>
        {
            page.m_forceVRToggle = ui.Switch("Outdoors", "Open country in place of your room", page.OnForceVRPressed);
            page.m_handTrackingToggle = ui.Switch("Bare hands", "Fingers in place of controllers", page.HandTrackingPressed);
        });
        ui.Gap(k_forTag);
        ui.Row(() =>
        {
            page.m_cinematicCameraToggle = ui.Switch("Steady horizon", "Your view never tilts to a side", page.OnCinematicCameraPressed);
            // Shown only while the steady horizon is on. OnEnabled and OnCinematicCameraPressed
            // both keep to that.
            page.m_freezeRotationToggle = ui.Switch("Hold it still", "Your view keeps its direction", page.OnFreezeCameraPressed);
        });
        ui.Gap(k_forTag);
        // Above the others: its popup opens downwards, and leaves the tabs in sight.
        ui.Row(() =>
        {
            ui.Label("Scan the room", k_labelWidth);
            SpatialMappingWidget.AddTo(ui).m_explanation = "Things bump into your furniture";
        });
        ui.Row(() =>
        {
            ui.Label("Textures", k_labelWidth);
            // The order of the captions must match the values of GameSettings.TextureQuality,
            // because index and value are cast into each other. "High" is at index 0 and so stands
            // for the value 0. Whoever adds or moves a caption must change the enum alike.
            page.m_qualityToggleGroup = ui.Choice(page.OnTextureQualityChanged, "High", "Medium", "Low");
        });
        ui.Gap(k_forTag);
        // One group for both switches and their heading, so that EvaluatePlayMode hides them
        // together.
        page.m_createModeOptions = ui.Group("Create options", () =>
        {
            ui.Detail("While you create");
            ui.Row(() =>
            {
                page.m_snappingToggle = ui.Switch("Snapping", "Things turn in steps and lie flat on others", page.SnapTogglePressed);
                page.m_grabToggle = ui.Switch("Press to carry", "One press takes, the next puts down", page.GrabTogglePressed);
            });
        });
        ui.Row(() =>
        {
            page.m_resetPreferencesButton = ui.Button("Reset preferences", Icons.Reset, page.OnResetPreferencesPressed);
            page.m_resetPreferencesButton.m_explanation = "The first questions and hints come again";
            page.m_hideRobotToggle = ui.Switch("Helper", "Shows who carries your windows", page.ShowRobotPressed);
        });
    }

    /// <summary>
    /// Bound to the life of the page and not to its being open, so the listener is added once and
    /// OnDestroyed removes it again.
    /// </summary>
    protected override void OnCreated() => GameSettings.Instance.AddOnPlaymodeChangedListener(EvaluatePlayMode);

    protected override void OnDestroyed()
    {
        // The settings may be gone before the page when the program ends, and then there is no
        // list to leave.
        GameSettings.Instance.OrNull()?.RemoveOnPlaymodeChangedListener(EvaluatePlayMode);
        base.OnDestroyed();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // Read again at each opening, because the state belongs to the managers and can change
        // while the page is closed.
        m_forceVRToggle.SetToggleVisual(DeviceManager.Instance.IsVRForced);
        m_hideRobotToggle.SetToggleVisual(GameSettings.Instance.GetAssistantVisible());
        // Where windows have a fixed place nobody carries them.
        m_hideRobotToggle.SetActive(UIManager.Instance.GetFixedUIPlacementReferenceTransform() is null);
        m_qualityToggleGroup.SetToggleVisualByIndex((int)GameSettings.Instance.GetTextureQuality());
        // Follows the state of the switch itself, since this page reads no stored value for the
        // steady horizon.
        m_freezeRotationToggle.SetActive(m_cinematicCameraToggle.IsToggled());
        // Where the device forces this way of carrying there is nothing to choose, so the switch
        // goes.
        m_grabToggle.SetActive(!DeviceManager.Instance.GetDeviceConfiguration().grabToggleIsForced);
        m_handTrackingToggle.SetToggleVisual(GameSettings.Instance.GetHandTrackingEnabled());
        m_handTrackingToggle.SetActive(BodyPartManager.Instance.HandTrackingCanBeToggled());
        // Completes the refresh: the snapping and carrying switches get their values there and not
        // above.
        EvaluatePlayMode();
    }

    /// <summary>Shows the options of the present mode: some count in one mode only.</summary>
    private void EvaluatePlayMode()
    {
        // The group is for creating, so it shows exactly when play mode is off. The two values
        // below are set even while it is hidden, and are right when it appears.
        m_createModeOptions.SetActive(!GameSettings.Instance.GetPlayModeEnabled());
        m_snappingToggle.SetToggleVisual(GameSettings.Instance.GetSnappingEnabled());
        m_grabToggle.SetToggleVisual(GameSettings.Instance.GetSelectGrabToggleEnabled());
    }

    /// <summary>
    /// The switch has its new state by the time a handler runs, so this handler and those like it
    /// pass it on without inverting it.
    /// </summary>
    private void SnapTogglePressed() => GameSettings.Instance.SetSnappingEnabled(m_snappingToggle.IsToggled());
    private void GrabTogglePressed() => GameSettings.Instance.SetEnableSelectGrabToggle(m_grabToggle.IsToggled());
    private void OnForceVRPressed() => DeviceManager.Instance.ForceVRMode(m_forceVRToggle.IsToggled());

    /// <summary>Sets how fine the pictures of models are that come from now on.</summary>
    private void OnTextureQualityChanged()
    {
        // The reverse of the cast in OnEnabled: the third caption, "Low", has index 2 and becomes
        // the value 2.
        var quality = (GameSettings.TextureQuality)m_qualityToggleGroup.GetActiveToggleIndex();
        GameSettings.Instance.SetTextureQuality(quality);
        Template? ok = UIManager.Instance.m_confirmIconPrefab;
        // The quality is set by now and both buttons say Ok, so the dialog informs and doesn't
        // ask. The other qualities pass without a word.
        if (quality == GameSettings.TextureQuality.FULL)
            PlayerManager.Instance.GetLocalPlayer()?.ShowTwoButtonModalDialog(
                "Warning", "Full quality textures can lead<br>to out of memory crashes", "Ok", "Ok", ok, ok, null, null);
    }

    /// <summary>
    /// On means that the helper is visible, contrary to what the field's name suggests. OnEnabled
    /// reads it the same way round.
    /// </summary>
    private void ShowRobotPressed() => GameSettings.Instance.SetAssistantVisible(m_hideRobotToggle.IsToggled());

    private void OnCinematicCameraPressed()
    {
        GameCamera.Instance.SetUseCinematicCamera(m_cinematicCameraToggle.IsToggled());
        m_freezeRotationToggle.SetActive(m_cinematicCameraToggle.IsToggled());
        // Holding still is a choice within the steady horizon, so its switch starts as off
        // whenever the horizon is switched, in either direction.
        m_freezeRotationToggle.SetToggleVisual(false);
    }

    private void OnFreezeCameraPressed() => GameCamera.Instance.FreezeCinematicCameraRotation(m_freezeRotationToggle.IsToggled());

    private void HandTrackingPressed()
    {
        // Two receivers need the value: the settings, from which OnEnabled reads it back, and the
        // manager of the body parts, which is told directly.
        GameSettings.Instance.SetHandTrackingEnabled(m_handTrackingToggle.IsToggled());
        BodyPartManager.Instance.SetHandTrackingEnabled(m_handTrackingToggle.IsToggled());
    }

    private void OnResetPreferencesPressed()
    {
        GameSettings.Instance.ResetPreferences();
        // As low as the button it would hide what stands beside the menu.
        FloatingTextManager.Instance.Display("Preferences reset", m_resetPreferencesButton.Transform.Position with { Y = Transform.Position.Y });
    }
}
