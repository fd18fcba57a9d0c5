/*
 * Offers a list of short films and plays the chosen one in the place of that list. Two groups
 * share the page, and one of them is shown at a time: PlayVideo changes to the film,
 * ResetToInitialState back to the buttons. The player is made for the first film, used again for
 * the next ones, and destroyed when the page is disabled.
 */
namespace Brelun.Menus;

/// <summary>Short films about how things are done.</summary>
public sealed class MainMenuTutorialPage : UIPage3D, I_UiLayout<MainMenuTutorialPage>
{
    private const string k_question = "What would you like to learn?";

    /// <summary>
    /// The position in this table is the key to the rest: the button at index 1 gets its title from
    /// entry 1 and plays the film of entry 1. A new entry brings its own button.
    /// </summary>
    private static readonly (TooltipID Film, string Purpose, string Icon)[] s_topics =
    [
        (TooltipID.TUTORIAL_MOVE, "Pick a toy up and let it fly", Icons.Grab),
        (TooltipID.TUTORIAL_RESIZE, "Make a thing smaller or larger", Icons.Size),
        (TooltipID.TUTORIAL_REMOVE, "Take away what is in the way", Icons.Delete),
    ];

    [Authored] public SceneObject m_buttonsParent = null!, m_film = null!, m_videoPlace = null!;
    [Authored] private UIButton3D[] m_videoButtons = null!;

    private VideoPlayerScreen? m_currentVideoPlayer;

    public static void Layout(MainMenuTutorialPage page, Ui ui) => ui.Stack(() =>
    {
        page.m_buttonsParent = ui.Group("Films", () =>
            page.m_videoButtons = [.. s_topics.Select((topic, index) =>
                ui.PurposeButton("", topic.Purpose, topic.Icon, () => page.PlayVideo(index)))]);
        page.m_film = ui.Group("Film", () => page.m_videoPlace = ui.Place(VideoPlayerScreen.s_height));
    });

    protected override void OnCreated()
    {
        // Layout leaves the titles empty, and they are filled in here from the tooltips. A topic
        // without a tooltip keeps its button, with an empty title.
        for (int i = 0; i < s_topics.Length; i++)
            m_videoButtons[i].SetButtonText(Topic(i)?.GetTitle() ?? "");
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        ResetToInitialState();
    }

    protected override void OnDisabled()
    {
        // Takes a running film along with the page. The field is emptied so that the next film
        // gets a new player.
        m_currentVideoPlayer.OrNull()?.SceneObject.Destroy();
        m_currentVideoPlayer = null;
    }

    private static Tooltip? Topic(int index) => GameSettings.Instance.GetTooltip(s_topics[index].Film);

    private void PlayVideo(int index)
    {
        // Both the tooltip and its video must be there. This is settled before anything is
        // switched, so the list stays when one is missing.
        if (Topic(index) is not { } topic || topic.GetVideoInfo() is not { } video)
        {
            FloatingTextManager.Instance.Display("Video missing", Transform.Position);
            return;
        }
        m_heading!.SetText(topic.GetTitle());
        m_buttonsParent.SetActive(false);
        m_film.SetActive(true);
        // OrNull makes a player that was destroyed meanwhile count as none, and a new one is
        // added. It gets ResetToInitialState as its way back to the list.
        m_currentVideoPlayer = m_currentVideoPlayer.OrNull() ?? VideoPlayerScreen.AddTo(m_videoPlace, ResetToInitialState);
        m_currentVideoPlayer.PlayVideo(video.clip, video.subtitles);
    }

    private void ResetToInitialState()
    {
        m_heading!.SetText(k_question);
        m_buttonsParent.SetActive(true);
        m_film.SetActive(false);
    }
}
