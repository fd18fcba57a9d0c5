namespace Brelun.UI;

/// <summary>Opens a help text or a clip. It glows until the user has seen it, and goes when the user has had enough of it.</summary>
public sealed class TutorialTooltipWidget : UIButton3DPopupMenu
{
    [Authored(optional: true)] public TooltipID m_tooltipID;
    [Authored(optional: true)] public bool m_autoShowFirstTime;
    /// <summary>It glows while it is new to the user.</summary>
    [Authored(optional: true)] public bool m_glows = true;

    [Authored] public UIToggle3D m_dontShowAgainToggle = null!;
    [Authored] public UIText3D m_textModeText = null!;
    [Authored] public SceneObject m_notSeenVFX = null!;

    /// <summary>A second topic of the same page, and its text.</summary>
    [Authored(optional: true)] public TooltipID m_moreTopic;
    [Authored(optional: true)] public UIText3D? m_moreText;

    /// <summary>Where there is room for a clip. Topics without one show their text all the same.</summary>
    [Authored(optional: true)] public SceneObject? m_videoPlayerParent;

    private Tooltip? m_myTooltip;
    private VideoPlayerScreen? m_currentVideoPlayer;

    /// <summary>Reports an error for any topic but its own, which stays the same for as long as it lives.</summary>
    public void SetNewTooltipID(TooltipID id)
    {
        if (id != m_tooltipID)
            Log.Error("ERROR: we are not coded to change the tooltip id on runtime");
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        m_myTooltip = GameSettings.Instance.GetTooltip(m_tooltipID);
        if (m_myTooltip is null)
        {
            SetActive(false);
            return;
        }
        m_myTooltip.AddOnResetListener(SetState);
        SetButtonText(m_myTooltip.GetTitle());
        OnPopupTriggeredEvents.Add(OnWidgetOpen);
        OnPopupDismissedEvents.Add(OnWidgetClose);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        SetState();
    }

    protected override void OnStart()
    {
        base.OnStart();
        if (m_autoShowFirstTime && m_myTooltip is not null && !m_myTooltip.HasBeenSeen())
            ShowPopup();
    }

    protected override void OnDestroyed()
    {
        m_myTooltip?.RemoveOnResetListener(SetState);
        base.OnDestroyed();
    }

    private void SetState()
    {
        SetActive(m_myTooltip is not null && !m_myTooltip.IsMarkedAsDontShowAgain());
        m_notSeenVFX.SetActive(m_glows && m_myTooltip is not null && !m_myTooltip.HasBeenSeen());
    }

    private void OnWidgetOpen()
    {
        SetVisibility(false);
        if (!m_myTooltip!.HasBeenSeen())
        {
            m_myTooltip.MarkAsSeen();
            m_myTooltip.PersistToPreferences();
        }
        m_notSeenVFX.SetActive(false);
        m_dontShowAgainToggle.SetToggleVisual(false);
        m_textModeText.Tell(m_myTooltip.GetTooltipText() ?? "");
        m_moreText.OrNull()?.Tell(GameSettings.Instance.GetTooltip(m_moreTopic)?.GetTooltipText() ?? "");
        if (!m_videoPlayerParent.IsAlive() || m_myTooltip.GetVideoInfo() is not { } video)
            return;
        m_currentVideoPlayer = VideoPlayerScreen.AddTo(m_videoPlayerParent!, DismissPopup);
        m_currentVideoPlayer.PlayVideo(video.clip, video.subtitles);
    }

    private void OnWidgetClose()
    {
        SetVisibility(true);
        m_currentVideoPlayer.OrNull()?.SceneObject.Destroy();
        m_currentVideoPlayer = null;
        if (!m_dontShowAgainToggle.IsToggled())
            return;
        m_myTooltip!.MarkAsDontShowAgain();
        m_myTooltip.PersistToPreferences();
        SetActive(false);
    }

    private void SetVisibility(bool isVisible)
    {
        m_iconContainer.OrNull()?.SetActive(isVisible);
        m_myModel.OrNull()?.SceneObject.SetActive(isVisible);
        m_textContainer.OrNull()?.SetActive(isVisible && !m_showTextOnHighlight);
    }
}
