/*
 * Lays out and runs the bar with which a film is played, paused, moved and set up. What somebody
 * does goes out through m_film, which shares it, and what is shared comes back through the Show
 * methods, which set the toggles, sliders and texts. While the slider of the place is held, the
 * film is moved here alone, and letting go shares the new place. m_isChangingTime keeps OnFrame
 * from moving the slider under the hand. OnCreated has to run before Depth is read.
 */
using static Brelun.Content.YoutubePlayerModel;

namespace Brelun.Content;

/// <summary>The bar below a film.</summary>
public sealed class FilmControls : Component
{
    /// <summary>People stand farther away than from a window.</summary>
    private const float k_scale = 1.75f;

    private const float k_width = 0.3f, k_optionsWidth = 0.2f, k_belowScreen = 0.012f;
    /// <summary>
    /// Seconds. ShowPlace notes its time too, so a place that was just shared stays shown for this
    /// long before OnFrame moves it.
    /// </summary>
    private const float k_betweenSliderUpdates = 0.25f;
    private const int k_longestTitle = 36;

    [Authored] public YoutubeNetworkObject m_film = null!;
    [Authored] public SceneObject m_bar = null!;
    [Authored] private UIToggle3D m_playPauseToggle = null!, m_spatialToggle = null!, m_loopToggle = null!;
    [Authored] private UISlider3D m_progressSlider = null!, m_volumeSlider = null!;
    [Authored] private UIToggleGroup m_videoModeToggleGroup = null!;
    [Authored] private UIText3D m_titleText = null!, m_optionsTitleText = null!, m_optionsVideoIdText = null!;

    private double m_lastSliderUpdateTime;

    /// <summary>Somebody holds the slider of the place.</summary>
    private bool m_isChangingTime;

    internal static Template MakeTemplate() => Ui.Part<FilmControls>("Controls", (controls, ui) => controls.Layout(ui));

    /// <summary>Metres from the middle of the screen down to the lower edge, at scale 1.</summary>
    internal float Depth { get; private set; }

    /// <summary>Whether everybody shall see it play.</summary>
    internal bool IsPlayWanted => m_playPauseToggle.IsToggled();

    internal void ShowWhetherItPlays(bool isPlaying) => m_playPauseToggle.ShowWhetherItPlays(isPlaying);

    internal void ShowPlace(float share)
    {
        m_lastSliderUpdateTime = World.Clock.Time;
        m_progressSlider.SetValueVisual(share);
    }

    internal void ShowTitle(string title)
    {
        title = GameUtils.Shorten(title, k_longestTitle);
        m_titleText.SetPlainText(title);
        m_optionsTitleText.SetPlainText(title);
    }

    internal void ShowId(string id) => m_optionsVideoIdText.SetText($"YouTube Id:<br>{id}");
    internal void ShowVolume(float volume) => m_volumeSlider.SetValueVisual(volume);
    internal void ShowSpatialBlend(float blend) => m_spatialToggle.SetToggleVisual(blend > 0.5f);
    internal void ShowLooping(bool isLooping) => m_loopToggle.SetToggleVisual(isLooping);
    /// <summary>
    /// The number of the mode picks the toggle, so the choices in LayoutOptions must stand in the
    /// order of VideoMode.
    /// </summary>
    internal void ShowMode(VideoMode mode) => m_videoModeToggleGroup.SetToggleVisualByIndex((int)mode);

    protected override void OnCreated()
    {
        // The height is measured before the bar is scaled, hence the factor. Measured as 0.04 it
        // becomes 0.07: Depth is 0.16 + 0.012 + 0.07 = 0.242 and the middle lies at -0.207, which
        // leaves the 0.012 free below the picture.
        float height = GameUtils.GetUnturnedBounds(m_bar.Transform).Size.Y * k_scale;
        m_bar.Transform.LocalScale = new Vector3(k_scale);
        Depth = YoutubeNetworkObject.k_height / 2 + k_belowScreen + height;
        m_bar.Transform.LocalPosition = new Vector3(0, height / 2 - Depth, 0);
    }

    protected override void OnFrame()
    {
        if (!m_isChangingTime && m_film.OrNull()?.Model is { } model && model.IsPlaying() && model.GetDuration() > 0
            && World.Clock.Time - m_lastSliderUpdateTime > k_betweenSliderUpdates)
            ShowPlace(model.GetCurrentPlaybackPercentage());
    }

    /// <summary>
    /// Hidden during a drag, the bar might not hear the release, and OnFrame would then leave the
    /// slider where it is.
    /// </summary>
    protected override void OnDisabled() => m_isChangingTime = false;

    private void Layout(Ui ui)
    {
        m_bar = ui.Plate("Bar", () => ui.Column(k_width, () =>
        {
            m_titleText = ui.Text("", lines: 1);
            ui.Row(() =>
            {
                m_playPauseToggle = ui.PlayToggle(OnPlayPausePressed);
                m_progressSlider = ui.ProgressSlider(OnSliderMoved);
                ui.IconPopup(Icons.Settings, "Options", k_optionsWidth, () => LayoutOptions(ui));
            });
        }), isFree: true);
        m_progressSlider.AddOnPointerDownListener(OnSliderPressed);
        m_progressSlider.AddOnPointerUpListener(OnSliderReleased);
    }

    private void LayoutOptions(Ui ui)
    {
        m_optionsTitleText = ui.Text("", lines: 1);
        m_optionsVideoIdText = ui.Detail("", lines: 2);
        // Moving it changes the volume here; the listener for letting go shares the last value, so
        // a drag doesn't send each step.
        m_volumeSlider = ui.LineSlider("Volume", 0.04f, 0, 1, 0, () => m_film.Model!.SetVolume(m_volumeSlider.GetValue()));
        m_volumeSlider.m_defaultXValue = 1;
        m_volumeSlider.m_displayAsPercentage = true;
        m_volumeSlider.AddOnPointerUpListener(() => m_film.SetVolume(m_volumeSlider.GetValue()));
        m_spatialToggle = ui.Toggle("Sound comes from it", () => m_film.SetSpatialBlend(m_spatialToggle.IsToggled() ? 1 : 0));
        m_loopToggle = ui.Toggle("Again from the start", () => m_film.SetLooping(m_loopToggle.IsToggled()));
        m_videoModeToggleGroup = ui.Choice(() => m_film.SetVideoMode((VideoMode)m_videoModeToggleGroup.GetActiveToggleIndex()), "Flat", "3D beside", "3D below");
    }

    private void OnPlayPausePressed() => m_film.ShareStatus(IsPlayWanted);

    private void OnSliderPressed()
    {
        m_isChangingTime = true;
        // Pauses the model without touching the toggle, so IsPlayWanted still tells at the release
        // whether to play on.
        m_film.Model!.SetPlaybackTo(false);
    }

    private void OnSliderMoved()
    {
        if (m_isChangingTime)
            m_film.Model!.SkipTo(m_progressSlider.GetValue());
    }

    private void OnSliderReleased()
    {
        m_isChangingTime = false;
        if (m_film.Model is not { } model || model.GetDuration() <= 0)
            return;
        // ShareStatus reads the place from the model, so the skip comes first.
        model.SkipTo(m_progressSlider.GetValue());
        m_film.ShareStatus(IsPlayWanted);
    }
}
