/*
 * Keeps the page in one of two modes and changes all that shows it: layers, petals, beam colour,
 * selection box and sound. TouchpadPress finds double presses and calls TriggerModeChange, which
 * picks one of the two switch methods; the petals call these directly. Both set m_scaleMode first
 * and then go through BeginMode, which reads it. MakePetals must run before any switch, and
 * ShowWhatTargetAllows before StartInMoveMode, so that the petals fit the target.
 */
namespace Brelun.Manipulation;

/// <summary>Moving or scaling. A double press, the second select key or a petal changes it.</summary>
public sealed partial class HandUIPageGrabbingTouchpad
{
    private const float k_timeBetweenSwitches = 0.5f;
    private const float k_timeForSecondPress = 0.5f;

    /// <summary>How far apart on the touchpad the two touches of a double press may be.</summary>
    private const float k_pressDistance = 0.65f;

    /// <summary>How far a thumb may slide in a press: one that goes farther drags.</summary>
    private const float k_longestPress = 0.5f;

    private const float k_loweredFrame = -0.005f;
    private const float k_petalDepth = -0.0025f;

    /// <summary>
    /// The three icons also serve HandUIPageGrabbing as its defaults.
    /// </summary>
    internal static readonly Template s_moveIcon = IconTemplate.Make("Move", Icons.Move, UiStyle.k_petalIcon);
    internal static readonly Template s_scaleIcon = IconTemplate.Make("Scale", Icons.Size, UiStyle.k_petalIcon);
    internal static readonly Template s_optionsIcon = IconTemplate.Make("Options", Icons.Options, UiStyle.k_petalIcon);

    [Authored(optional: true)] public AudioClip? m_moveAudioClip = UiSounds.s_fall;
    [Authored(optional: true)] public AudioClip? m_scaleAudioClip = UiSounds.s_rise;
    [Authored(optional: true)] public Colour m_scaleSelectionBoxColor = new(1, 0, 1);
    [Authored(optional: true)] public Template m_movePetalIconPrefab = s_moveIcon;
    [Authored(optional: true)] public Template m_scalePetalIconPrefab = s_scaleIcon;
    [Authored(optional: true)] public Template m_optionsPetalIconPrefab = s_optionsIcon;

    /// <summary>
    /// Holds back TouchpadPress alone: petals and TriggerModeChange switch without asking it.
    /// </summary>
    private readonly Cooldown m_modeSwitchCooldown = new();
    /// <summary>
    /// Runs while a first press waits for its second.
    /// </summary>
    private readonly Cooldown m_doublePressCounter = new();
    private AudioSource? m_moveSound, m_scaleSound;
    private UIButton3D m_moveModeButton = null!, m_scaleModeButton = null!, m_optionsButton = null!;
    private Vector2 m_doublePressPosition;
    private bool m_scaleMode;
    private bool m_targetSupportsScale = true;

    public void TouchpadPress()
    {
        if (m_modeSwitchCooldown.IsOnCooldown() || GetBodyPart() is not { } hand)
            return;
        hand.GetTouchpad(out Vector2 touch);
        // After a first press at (0, 0.3), one at (0, -0.3) is 0.6 away and switches. One at (0,
        // -0.4) is 0.7 away and becomes a new first press, as does one that comes too late.
        if (m_doublePressCounter.IsOnCooldown() && Vector2.Distance(touch, m_doublePressPosition) < k_pressDistance)
        {
            // Ends the pair, so that a third press can't count as the second of another, even when
            // the target refuses scaling and no mode changes.
            m_doublePressCounter.StopCooldown();
            TriggerModeChange();
            return;
        }
        m_doublePressCounter.StartCooldown(k_timeForSecondPress);
        m_doublePressPosition = touch;
    }

    public void TriggerModeChange()
    {
        if (m_scaleMode)
            SwitchToMovePress(giveFeedback: true);
        else
            SwitchToScalePress();
    }

    public void SwitchToMovePress(bool giveFeedback)
    {
        m_scaleMode = false;
        m_moveLayer.SetToTopLayer();
        m_scaleLayer.SetToBottomLayer();
        if (m_targetBeacon.OrNull() is { } beacon)
            beacon.ChangeSelectionBoxColorTemporarily(beacon.GetDefaultSelectionColor());
        BeginMode(useDefaultBeamColor: true);
        // Without feedback, only the word and the sound are left out: BeginMode still gives the
        // click on the touchpad.
        if (giveFeedback)
            Announce("Move", m_moveSound);
    }

    public void SwitchToScalePress()
    {
        // Returns before anything changes, so a double press on such a target leaves the page in
        // move mode without a word.
        if (!m_targetSupportsScale)
            return;
        m_scaleMode = true;
        m_scaleLayer.SetToTopLayer();
        m_moveLayer.SetToBottomLayer();
        m_targetBeacon.OrNull()?.ChangeSelectionBoxColorTemporarily(m_scaleSelectionBoxColor);
        BeginMode(useDefaultBeamColor: false);
        m_scaleLayer.ShowText(ScaleText);
        Announce("Scale", m_scaleSound);
    }

    public void OnOptionsPressed() => GetEditModeWindow()?.ShowBeaconContextMenuPressed();

    private void BeginMode(bool useDefaultBeamColor)
    {
        StopInput();
        if (GetBodyPart() is { } hand)
        {
            hand.ChangeTractorBeamColor(useDefaultBeamColor);
            hand.PerformTouchPadClickFeedback();
        }
        // What the thumb did before does not count in the new mode.
        m_virtualGamepad.TouchEnd();
        // Only the petal to the other mode shows. This one needs no check of the target, since
        // SwitchToScalePress turns away those that can't be scaled.
        m_moveModeButton.SetActive(m_scaleMode);
        m_scaleModeButton.SetActive(!m_scaleMode && m_targetSupportsScale);
        // Starts with every switch, also one by petal, so that presses right after it don't switch
        // back.
        m_modeSwitchCooldown.StartCooldown(k_timeBetweenSwitches);
    }

    private void Announce(string mode, AudioSource? sound)
    {
        sound.OrNull()?.Play();
        DisplayFloatingTextAtCursorLoc(mode);
    }

    private void ShowWhatTargetAllows()
    {
        // Without a beacon, the last answer stays in force.
        if (m_targetBeacon.OrNull() is { } beacon)
            m_targetSupportsScale = beacon.SupportsOperation(Beacon.SUPPORTED_OPERATIONS.EDIT_SCALE);
        m_scaleLayer.SceneObject.SetActive(m_targetSupportsScale);
        m_optionsButton.SetActive(GetEditModeWindow()?.IsTargettingBeaconWithOptions() == true);
        // The frame is lowered only when the scale layer is there as well; 0 leaves it level.
        GetParentHandUIWindow()?.OffsetFrame(m_targetSupportsScale ? k_loweredFrame : 0);
    }

    private void StartInMoveMode()
    {
        m_modeSwitchCooldown.StopCooldown();
        // A press from before must not become the first half of a double press here. BeginMode
        // then starts the switch cooldown anew, so touchpad presses are ignored for the first 0.5
        // s.
        m_doublePressCounter.StopCooldown();
        SwitchToMovePress(giveFeedback: false);
    }

    private void MakeSounds()
    {
        // Without a device manager both sounds stay null, and Announce only shows the word.
        m_moveSound = DeviceManager.Instance.OrNull()?.BuildAudioSourceFor(Transform, m_moveAudioClip, false, 1);
        m_scaleSound = DeviceManager.Instance.OrNull()?.BuildAudioSourceFor(Transform, m_scaleAudioClip, false, 1);
    }

    private void MakePetals()
    {
        // Scale and Move share petal place 0, as BeginMode never shows both.
        m_scaleModeButton = AddPetalButton("Scale", m_scalePetalIconPrefab, k_petalDepth, 0);
        m_moveModeButton = AddPetalButton("Move", m_movePetalIconPrefab, k_petalDepth, 0);
        m_optionsButton = AddPetalButton("Options", m_optionsPetalIconPrefab, k_petalDepth, 1);
        m_scaleModeButton.AddOnClickListener(SwitchToScalePress);
        m_moveModeButton.AddOnClickListener(() => SwitchToMovePress(giveFeedback: true));
        m_optionsButton.AddOnClickListener(OnOptionsPressed);
        // Fits the start in move mode, where m_scaleMode is false.
        m_moveModeButton.SetActive(false);
    }
}
