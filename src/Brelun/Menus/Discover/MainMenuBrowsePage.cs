/*
 * Puts a row of tabs above one shared search page. A press on a tab looks up its method in Tabs by
 * the index of the active toggle; that method has Show set the mode of the search page and then
 * copy its title into the heading. Creation goes the same way for the first tab.
 */
namespace Brelun.Menus;

/// <summary>Finds pictures, GIFs, models and films on the web, with one tab for each source.</summary>
public sealed class MainMenuBrowsePage : UIPage3D, I_UiLayout<MainMenuBrowsePage>
{
    [Authored] public UIToggleGroup m_tabToggleGroup = null!;
    [Authored] public MainMenuSearchPage m_searchPage = null!;

    /// <summary>
    /// The order must match the labels in Layout: "3D models" has index 2, and so has
    /// SketchFabPressed.
    /// </summary>
    private Action[] Tabs => [RedditPressed, GiphyPressed, SketchFabPressed, YouTubePressed];

    public static void Layout(MainMenuBrowsePage page, Ui ui)
    {
        page.m_searchPage = ui.Group<MainMenuSearchPage>("Search", search => search.Layout(ui, () =>
            page.m_tabToggleGroup = ui.Choice(page.TabPressed, "Pictures", "GIFs", "3D models", "Videos")));
        // Has to agree with the mode that OnCreated sets, since switching this toggle on is not
        // what chooses the source there.
        page.m_tabToggleGroup.m_togglesToPreregister[0].IsOn = true;
        page.m_searchPage.LayoutTitleLine(ui);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        // Gives the sources their page and the grid its owner before a mode is set. The search
        // page calls it too when created; whichever comes second does nothing.
        m_searchPage.EnsureInitialized();
        RedditPressed();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        m_searchPage.OnParentPageEnabled();
    }

    public void RedditPressed() => Show(m_searchPage.SetToRedditMode);
    public void GiphyPressed() => Show(m_searchPage.SetToGiphyMode);
    public void SketchFabPressed() => Show(m_searchPage.SetToSketchfabMode);
    public void YouTubePressed() => Show(m_searchPage.SetToYoutubeMode);

    private void TabPressed() => Tabs[m_tabToggleGroup.GetActiveToggleIndex()]();

    private void Show(Action setMode)
    {
        // The mode goes first because the title comes from the current source, and is empty while
        // there is none.
        setMode();
        m_searchPage.SetActive(true);
        m_heading!.SetText(m_searchPage.GetPageTitle());
    }
}
