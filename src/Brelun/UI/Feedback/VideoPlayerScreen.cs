/*
 * Shows a clip with a still before it, subtitles over it and a bar below. AddTo makes the screen,
 * and PlayVideo clears what was there, then opens the file or remembers it as awaited. The
 * player's Ready event swaps the still for the moving picture, and OnFrame polls the player for
 * slider and subtitles, or looks again for an awaited file. A drag on the slider suspends that
 * polling and sets the player's time instead. The end, a failure and the stop button all run the
 * one callback of the owner.
 */
using Platform.Video;

namespace Brelun.UI;

/// <summary>Plays a clip that came with the program, with its subtitles and a bar to pause, seek and stop it.</summary>
public sealed class VideoPlayerScreen : Component
{
    internal const float k_width = 0.19f;

    /// <summary>
    /// The picture, a gap and one row of widgets for the bar.
    /// </summary>
    internal static readonly float s_height = Ui.HeightOfScreen(k_width) + UiStyle.k_betweenEquals + UiStyle.k_widgetHeight;

    /// <summary>Clips are shown beside other things.</summary>
    private const float k_volume = 0.8f;

    private const float k_subtitlePollDelay = 0.25f;

    /// <summary>Picture for a clip that has no still of its own yet.</summary>
    private const string k_anyStill = "photos/take.png";

    /// <summary>Shown until a film is there: the first start of the program leaves them for later.</summary>
    private const string k_notYet = "This film is still being made";
    private const float k_secondsBetweenLooks = 1;

    [Authored] private VideoPlayer m_player = null!;
    [Authored] private MeshRenderer m_picture = null!;
    [Authored] private UIShippedPicture m_still = null!;
    [Authored] private UISlider3D m_slider = null!;
    [Authored] private UIToggle3D m_playPauseToggle = null!;
    [Authored] private UIText3D m_subtitleTextField = null!;

    private AudioSource m_playerAudioSource = null!;
    private SRTParser? m_subtitleParser;
    private SubtitleBlock? m_currentSubtitle;
    private Action? m_onVideoStop;
    /// <summary>
    /// True while the user holds the slider. Only then does a changed value move the clip, and only
    /// otherwise does the clip move the slider.
    /// </summary>
    private bool m_isChangingTime;
    private bool m_isLooping;
    /// <summary>
    /// Set while the file of the clip is missing, and null otherwise.
    /// </summary>
    private (string Clip, string? Subtitles)? m_awaited;
    /// <summary>
    /// Time of the last poll, jump or clearing. The looks for an awaited clip are timed by it too,
    /// as each PlayVideo renews it through ClearVideoClip.
    /// </summary>
    private double m_lastSliderUpdateTime;

    internal static readonly Template Template = Ui.Part<VideoPlayerScreen>("Video player", (screen, ui) => ui.Column(k_width, () =>
    {
        screen.m_player = screen.SceneObject.Add<VideoPlayer>();
        screen.m_picture = ui.Screen(Ui.HeightOfScreen(k_width), out screen.m_still, out screen.m_subtitleTextField);
        ui.Row(() =>
        {
            screen.m_playPauseToggle = ui.PlayToggle(screen.OnPlayPausePressed);
            screen.m_slider = ui.ProgressSlider(screen.OnSliderValueChanged);
            ui.IconButton(Icons.Stop, "Stop", screen.OnStopPressed);
        });
        screen.m_slider.AddOnPointerDownListener(screen.OnSliderPointerDown);
        screen.m_slider.AddOnPointerUpListener(screen.OnSliderPointerUp);
    }));

    /// <param name="onStop">See <see cref="SetOnVideoStopCallback"/>.</param>
    internal static VideoPlayerScreen AddTo(SceneObject place, Action onStop)
    {
        VideoPlayerScreen screen = place.World.Instantiate(UIManager.Instance.m_videoPlayerPrefab, place).Get<VideoPlayerScreen>()!;
        screen.SetOnVideoStopCallback(onStop);
        // Needs the audio source that OnCreated builds.
        screen.SetVolume(k_volume);
        return screen;
    }

    /// <param name="clip">Its place among the shipped files, as that of the subtitles.</param>
    public void PlayVideo(string clip, string? subtitles)
    {
        // Must come first: it empties the subtitle field, which may get the notice below, and
        // drops the awaited clip, which is set again if the file is still missing.
        ClearVideoClip();
        // The still lies beside its clip under the same name: "a/b.mp4" has "a/b.png".
        string still = Path.ChangeExtension(clip, ".png");
        m_still.Show(World.Shipped.Find(still) is null ? k_anyStill : still);
        m_still.SceneObject.SetActive(true);
        if (World.Shipped.Find(clip) is not { } file)
        {
            m_awaited = (clip, subtitles);
            m_subtitleTextField.SetText(k_notYet);
            return;
        }
        if (subtitles is not null && World.Shipped.Find(subtitles) is { } text)
            m_subtitleParser = new SRTParser(File.ReadAllText(text));
        // The wish to loop is handed over only here, so SetIsLooping has to be called before
        // PlayVideo.
        m_player.IsLooping = m_isLooping;
        m_player.Open(file);
        m_player.Play();
        SetPlaybackButtonTo(true);
        m_slider.SetValueVisual(0);
        m_slider.SceneObject.SetActive(true);
    }

    public void RestartVideo()
    {
        m_player.Time = 0;
        SkipSubtitles();
        m_player.Play();
        SetPlaybackButtonTo(true);
    }

    /// <summary>Closes the clip and hides its last picture.</summary>
    public void ClearVideoClip()
    {
        m_player.Close();
        m_awaited = null;
        m_picture.IsEnabled = false;
        m_subtitleParser = null;
        SkipSubtitles();
        m_slider.SceneObject.SetActive(false);
    }

    /// <summary>Lets clips that are played from now on begin again at their end, or not.</summary>
    public void SetIsLooping(bool isLooping) => m_isLooping = isLooping;

    public void SetVolume(float volume) => m_playerAudioSource.Volume = volume;

    /// <summary>Sets what is called at each end of the clip, and when the user stops it.</summary>
    public void SetOnVideoStopCallback(Action onStop) => m_onVideoStop = onStop;

    protected override void OnCreated()
    {
        m_playerAudioSource = DeviceManager.Instance.BuildAudioSourceFor(Transform, null, loop: false, dopplerLevel: 0);
        m_player.Output = m_playerAudioSource;
        m_player.Ready.Add(ShowPicture);
        m_player.Finished.Add(OnEndReached);
        // A failure also runs the callback, so an owner can't take each call as a clip that was
        // seen to its end.
        m_player.Failed.Add(reason =>
        {
            Log.Error($"The clip can't be played: {reason}");
            m_onVideoStop?.Invoke();
        });
    }

    protected override void OnFrame()
    {
        // A missing file is looked for again after more than a second, by starting PlayVideo anew.
        if (m_awaited is var (clip, subtitles) && World.Clock.Time - m_lastSliderUpdateTime > k_secondsBetweenLooks)
            PlayVideo(clip, subtitles);
        // Polls at most about four times a second. A length of zero would spoil the division
        // below, and a held slider must not be pulled from the hand.
        if (!m_player.IsPlaying || m_isChangingTime || m_player.Length <= 0 || World.Clock.Time - m_lastSliderUpdateTime <= k_subtitlePollDelay)
            return;
        m_lastSliderUpdateTime = World.Clock.Time;
        m_slider.SetValueVisual((float)(m_player.Time / m_player.Length));
        // Blocks are compared by value, so the field is written only when the block changes.
        // Between two blocks Blank comes and empties it. Trim removes the line end that Load
        // leaves after a block, which would else become a last "<br>".
        if (m_subtitleParser?.GetForTime(m_player.Time) is { } block && block != m_currentSubtitle)
            m_subtitleTextField.Tell(Guide.FindFor((m_currentSubtitle = block).Text.Trim().ReplaceLineEndings("<br>")));
    }

    /// <summary>
    /// Ends a drag that was going on. If the flag stayed set, OnFrame would update neither slider
    /// nor subtitles after the screen is enabled again.
    /// </summary>
    protected override void OnDisabled() => m_isChangingTime = false;

    /// <summary>
    /// Runs when the player is ready. Until then the still hides the lack of a picture, and only
    /// now is it known whether the clip can be sought in, without which the slider is hidden.
    /// </summary>
    private void ShowPicture()
    {
        m_picture.Material!.Texture = m_player.Texture;
        m_picture.IsEnabled = true;
        m_still.SceneObject.SetActive(false);
        m_slider.SceneObject.SetActive(m_player.CanSetTime);
    }

    public void SetPlaybackButtonTo(bool isPlaying) => m_playPauseToggle.ShowWhetherItPlays(isPlaying);

    private void OnSliderPointerDown() => m_isChangingTime = true;
    private void OnSliderPointerUp() => m_isChangingTime = false;

    private void OnPlayPausePressed()
    {
        bool isPlaying = m_playPauseToggle.IsToggled();
        if (isPlaying)
            m_player.Play();
        else
            m_player.Pause();
        SetPlaybackButtonTo(isPlaying);
    }

    private void OnSliderValueChanged()
    {
        if (!m_isChangingTime)
            return;
        // The reverse of the division in OnFrame: a slider at 0.25 in a clip of 40 seconds leads
        // to second 10.
        m_player.Time = m_slider.GetValue() * m_player.Length;
        SkipSubtitles();
    }

    private void OnStopPressed()
    {
        m_player.Stop();
        SetPlaybackButtonTo(false);
        // Comes last, as the owner may destroy this screen in answer.
        m_onVideoStop?.Invoke();
    }

    private void OnEndReached()
    {
        // A looping clip is already playing again here, so the button stays on and the slider
        // returns to 0; otherwise it rests at 1.
        SetPlaybackButtonTo(m_player.IsPlaying);
        m_slider.SetValueVisual(m_player.IsPlaying ? 0 : 1);
        SkipSubtitles();
        m_onVideoStop?.Invoke();
    }

    /// <summary>Takes the subtitles away after a jump; those of the new place come with the next update.</summary>
    private void SkipSubtitles()
    {
        // With null, the next poll writes its block even if it is the one shown before the jump.
        m_currentSubtitle = null;
        m_lastSliderUpdateTime = World.Clock.Time;
        m_subtitleTextField.SetText("");
    }
}
