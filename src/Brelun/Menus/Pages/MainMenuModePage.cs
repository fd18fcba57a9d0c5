/*
 * Offers the choice between play and create mode and adapts its texts, options and picture to it.
 * GameSettings holds the mode: PlayModePressed writes it there, and OnPlaymodeChanged reads it
 * back and redraws, also when the mode is changed elsewhere. The two toggles can moreover be lent
 * out as hand equipment. For this OnCreated builds a HandUIPageMode and a handler for it, to which
 * the lender methods pass their calls.
 */
namespace Brelun.Menus;

/// <summary>Lets the user choose between playing and creating. A hand can wear the choice.</summary>
public sealed class MainMenuModePage : UIPage3D, I_UiLayout<MainMenuModePage>, I_UIContextOptionLender
{
    /// <summary>
    /// The handler's entry and the lent toggles must use the same key, or the handler would not
    /// find what a toggle asks for.
    /// </summary>
    private const string k_modePage = "Mode";
    private const float k_pictureHeight = 0.058f;

    [Authored] public UIToggleGroup m_playModeToggleGroup = null!;
    [Authored] public UIText3D m_modeDescriptionText = null!, m_modeDetailsText = null!;
    [Authored] public SceneObject m_createModeOptions = null!;
    [Authored] public UIToggle3D m_quickModeSwitchToggle = null!;
    [Authored] public VideoCaptureWidget m_videoCaptureWidget = null!;

    /// <summary>A picture only for those who play where nothing can film: there its place is free.</summary>
    [Authored] private UIShippedPicture m_playPicture = null!;

    /// <summary>
    /// Exists from OnCreated on; the lender methods rely on it.
    /// </summary>
    private HandUIEquipmentHandler m_handEquipmentHandler = null!;

    public SceneObject? GetContextWithID(object? contextId, I_UIContextOptionBorrower borrower, BPNode bodyPartNode, out Transform? targetTransform)
    {
        // No target is named, and the answer depends on the id alone: borrower and body part play
        // no role.
        targetTransform = null;
        return m_handEquipmentHandler.GetContextWithID(contextId);
    }

    public bool IsContextAvailable(object? contextId) => m_handEquipmentHandler.IsContextAvailable(contextId);
    public void TakeContextMenuBack(SceneObject aContext, object? contextId) => m_handEquipmentHandler.TakeContextMenuBack(aContext, contextId);

    public static void Layout(MainMenuModePage page, Ui ui)
    {
        // Play is index 0 and Create index 1; PlayModePressed and OnPlaymodeChanged both count on
        // this order.
        page.m_playModeToggleGroup = ui.MainChoice(page.PlayModePressed, ("Play", Icons.Mode), ("Create", Icons.Tools));
        ui.Stack(() =>
        {
            ui.Column(() =>
            {
                page.m_modeDescriptionText = ui.Text("Optimized for editing");
                page.m_modeDetailsText = ui.Detail("", lines: 3);
                page.m_createModeOptions = ui.Group("Create options", () =>
                    page.m_quickModeSwitchToggle = ui.Switch("Quick mode switch", "Puts both modes at the foot of the menu", page.OnQuickModeSwitchChanged));
                ui.Spacer();
                page.m_videoCaptureWidget = ui.Group<VideoCaptureWidget>("Recording");
            });
            ui.Column(() =>
            {
                ui.Spacer();
                page.m_playPicture = ui.Picture(k_pictureHeight, "photos/figure.png");
            });
        });
    }

    protected override void OnCreated()
    {
        GameSettings.Instance.AddOnPlaymodeChangedListener(OnPlaymodeChanged);
        var worn = World.Instantiate(HandUIPageMode.Template, SceneObject).Get<HandUIPageMode>()!;
        // Made before the toggles are lent, because from then on a borrower may call the lender
        // methods that need it.
        m_handEquipmentHandler = new HandUIEquipmentHandler([new(k_modePage, worn)], Transform);
        foreach (UIToggle3D toggle in m_playModeToggleGroup.m_togglesToPreregister)
            UIContextOptionContainer.Lend(toggle, k_modePage, this);
    }

    protected override void OnDestroyed()
    {
        // The settings may be destroyed before this page when the program ends. If they live on,
        // they must not keep calling a page that is gone.
        GameSettings.Instance.OrNull()?.RemoveOnPlaymodeChangedListener(OnPlaymodeChanged);
        base.OnDestroyed();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // The listener only tells of changes, so the state at opening has to be read here.
        OnPlaymodeChanged();
        m_quickModeSwitchToggle.SetToggleVisual(GameSettings.Instance.GetPreferenceQuickModeSwitch());
    }

    private void OnPlaymodeChanged()
    {
        bool playMode = GameSettings.Instance.GetPlayModeEnabled();
        m_playModeToggleGroup.SetToggleVisualByIndex(playMode ? 0 : 1);
        m_createModeOptions.SetActive(!playMode);
        // Where filming works, the recording widget shows in both modes and the picture in
        // neither. Elsewhere play mode gets the picture and create mode only its options.
        bool canFilm = GameCamera.Instance.SupportsVideoCapture();
        m_videoCaptureWidget.SceneObject.SetActive(canFilm);
        m_playPicture.SceneObject.SetActive(playMode && !canFilm);
        m_modeDescriptionText.SetText(playMode ? "Optimized for playing" : "Optimized for editing");
        m_modeDetailsText.SetText(playMode
            ? "- Simple to use<br>- Limited features"
            : "- All features unlocked<br>- No hand physics<br>- No throwing");
    }

    private void PlayModePressed()
    {
        GameSettings.Instance.SetEnablePlayMode(m_playModeToggleGroup.GetActiveToggleIndex() == 0);
        // May run a second time after the listener's call. That changes nothing, since all it sets
        // is derived from the settings.
        OnPlaymodeChanged();
    }

    private void OnQuickModeSwitchChanged() => GameSettings.Instance.SetPreferenceQuickModeSwitch(m_quickModeSwitchToggle.IsToggled());
}
