/*
 * Makes a player when the object is enabled and destroys it when disabled, so a clip lasts only as
 * long as its object is active. Changing the topic meanwhile replaces the player; the owner's
 * callback hears of the end through OnVideoStop.
 */
namespace Brelun.UI;

/// <summary>Plays the clip of a help topic for as long as it is active.</summary>
public sealed class VideoTooltip : Component
{
    [Authored(optional: true)] public TooltipID m_tooltipID;
    [Authored(optional: true)] public bool m_looping;

    private VideoPlayerScreen? m_currentVideoPlayer;
    private Action? m_onVideoStop;

    /// <summary>Sets what is called at the end of a clip, unless it begins again.</summary>
    public void SetOnVideoStopCallback(Action onStop) => m_onVideoStop = onStop;

    public void ChangeTooltip(TooltipID topic)
    {
        if (topic == m_tooltipID)
            return;
        m_tooltipID = topic;
        // While inactive, storing the topic is enough: OnEnabled will show it.
        if (!SceneObject.IsActiveInHierarchy)
            return;
        // Show overwrites the reference to the player, so the old one has to be destroyed first.
        Close();
        Show();
    }

    public void RestartVideo() => m_currentVideoPlayer.OrNull()?.RestartVideo();

    protected override void OnEnabled() => Show();
    protected override void OnDisabled() => Close();

    private void Show()
    {
        Tooltip? topic = GameSettings.Instance.GetTooltip(m_tooltipID);
        if (topic?.HasBeenSeen() == false)
            topic.MarkAsSeen();
        if (topic?.GetVideoInfo() is not { } video)
        {
            Log.Error($"No video found for tooltip {m_tooltipID}");
            // Without a clip no player will ever report an end, so the owner is told at once, even
            // if looping is set.
            m_onVideoStop?.Invoke();
            return;
        }
        m_currentVideoPlayer = VideoPlayerScreen.AddTo(SceneObject, OnVideoStop);
        m_currentVideoPlayer.SetIsLooping(m_looping);
        m_currentVideoPlayer.PlayVideo(video.clip, video.subtitles);
    }

    private void Close()
    {
        m_currentVideoPlayer.OrNull()?.SceneObject.Destroy();
        m_currentVideoPlayer = null;
    }

    private void OnVideoStop()
    {
        // A looping player reports each turn, which is no end for the owner.
        if (!m_looping)
            m_onVideoStop?.Invoke();
    }
}
