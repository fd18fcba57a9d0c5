/*
 * Builds the search page and wires its controls to the sources. Layout makes the tabs, the fields
 * and the place for results; LayoutTitleLine is called after it by the page around and adds
 * progress text and buttons to that page's title line. Each source is a component on a group of
 * its own, which SetSearchProvider switches on and off. The actions handed to the Ui run at once,
 * so later steps can use the fields that earlier ones have set.
 */
namespace Brelun.Menus;

public sealed partial class MainMenuSearchPage
{
    private const int k_communities = 8;

    /// <summary>Width of a filter's words before its choices.</summary>
    private const float k_labelWidth = 0.052f;

    /// <summary>Width of an open filter. Seen from aside, it still covers the page to its left edge.</summary>
    private static float FilterWidth => UIGridDisplay.s_size.X * UiStyle.s_cardPitch.X - UiStyle.k_betweenEquals + UiStyle.k_platePadding;

    /// <summary>Adds what stands at the right end of the title line of the page around.</summary>
    internal void LayoutTitleLine(Ui ui) => m_titleLine = ui.TitleButtons(() =>
    {
        m_progressText = ui.Label("", 0.05f, Platform.Text.TextJustify.Right);
        (m_progressText.m_size, m_progressText.m_frontColor) = (UiStyle.k_smallText, UiStyle.s_soft);
        m_stopButton = ui.IconButton(Icons.Close, "Stop", OnStopPressed);
        m_previousButton = ui.IconButton(Icons.Previous, "Previous", OnPreviousButtonPressed);
        m_nextButton = ui.IconButton(Icons.Next, "Next", OnNextButtonPressed);
    });

    /// <param name="sources">To be chosen from, left of the words to look for.</param>
    internal void Layout(Ui ui, Action sources)
    {
        ui.Row(() =>
        {
            // Runs inside the row so that the caller's tabs become part of it, and it also sets
            // the caller's own toggle group.
            sources();
            ui.Stack(() => LayoutFields(ui), growsHigh: false);
        });
        ui.Gap();
        ui.Stack(() =>
        {
            m_gridDisplay = ui.CardGrid();
            m_statusText = ui.Message(0.07f);
            // Needs m_youTubeProvider, which LayoutFields has set in the row above, so the two
            // parts can't change places.
            m_youTubeProvider.m_acceptTermsPage = ui.Group("Terms", () => LayoutTerms(ui, m_youTubeProvider));
        });
    }

    private void LayoutFields(Ui ui)
    {
        // Stands outside the search bar because SetSearchProvider hides the bar for a source with
        // an input of its own, and would hide this field with it.
        m_redditProvider = ui.Group<SearchMenuProviderReddit>("Communities", communities => ui.Row(() =>
        {
            communities.m_subRedditField = ui.TextField("Community", communities.OnCommunityTyped);
            communities.m_subRedditField.m_isReplacedByTyping = true;
            communities.m_historyWidget = ui.History(k_communities, _ => { });
        }));
        m_searchBar = ui.Group("Search bar", () => ui.Row(() =>
        {
            m_searchField = ui.TextField("Search", OnSearchInputChanged);
            m_searchField.m_isReplacedByTyping = true;
            // These groups share the place beside the common field, and only that of the current
            // source is active. A source left out here would have no object for SetSearchProvider
            // to switch.
            ui.Stack(() =>
            {
                m_giphyProvider = ui.Group<SearchMenuProviderGiphy>("GIFs", gifs => LayoutFilter(ui, gifs));
                m_sketchfabProvider = ui.Group<SearchMenuProviderSketchfab>("3D models", models => LayoutFilter(ui, models));
                // Empty, as videos have no filter, but the component still needs its group.
                // SetSearchProvider widens the field into the free place.
                m_youTubeProvider = ui.Group<SearchMenuProviderYoutube>("Videos", _ => { });
            }, growsHigh: false, growsWide: false);
        }));
    }

    private static void LayoutTerms(Ui ui, SearchMenuProviderYoutube videos)
    {
        ui.Text("Videos come from a service<br>with terms of its own.");
        ui.Detail("Searching sends your words there.");
        ui.Row(() =>
        {
            ui.Button("Accept", Icons.Confirm, videos.OnAcceptTermsPressed);
            ui.Button("Read them", Icons.Link, videos.OnReadTermsPressed);
        });
    }

    /// <summary>
    /// The type of the source that Group hands over decides between this overload and the one for
    /// models.
    /// </summary>
    private static void LayoutFilter(Ui ui, SearchMenuProviderGiphy gifs)
    {
        UIButton3DPopupMenu filter = ui.IconPopup(Icons.Adjust, "Filter", FilterWidth, () =>
        {
            ui.Row(() =>
            {
                // Only a first text: InitializeWith has SetRatingText replace it with the choice
                // that is on.
                gifs.m_ratingText = ui.Label("Rating: PG-13", k_labelWidth);
                // The order counts, because the source casts the index of the active choice to
                // CONTENT_RATING. A choice put in between would shift the meaning of those after
                // it.
                gifs.m_contentRatingToggleGroup = ui.Choice(gifs.OnRatingPicked, "E", "PG", "PG-13", "M");
                gifs.m_contentRatingToggleGroup.m_togglesToPreregister[1].IsOn = true;
            });
            // Goes straight to the new search, whereas a rating goes through OnRatingPicked, which
            // has a label to rewrite first.
            gifs.m_stickerToggle = ui.Toggle("Stickers only", gifs.OnFiltersChanged);
        });
        // This pair sets and resets m_isFilterOpen by way of the source. Without the second, the
        // buttons for paging would stay hidden after the filter closes.
        filter.OnPopupTriggeredEvents.Add(gifs.OnFiltersDisplayed);
        filter.OnPopupDismissedEvents.Add(gifs.OnFiltersDismissed);
    }

    private static void LayoutFilter(Ui ui, SearchMenuProviderSketchfab models)
    {
        UIButton3DPopupMenu filter = ui.IconPopup(Icons.Adjust, "Filter", FilterWidth, () =>
        {
            ui.Row(() =>
            {
                models.m_sortByText = ui.Label("Sort by<br>Relevance", k_labelWidth);
                models.m_sortByToggleGroup = ui.Choice(models.OnSortPicked, "Relevance", "Likes", "Views", "Recent");
                // Index 0 is "Relevance", the word already in the label above; change both
                // together.
                models.m_sortByToggleGroup.m_togglesToPreregister[0].IsOn = true;
            });
            ui.Gap();
            ui.Row(() =>
            {
                models.m_maxTrianglesText = ui.Label("100k<br>Max polygons", k_labelWidth);
                models.m_maxTrianglesToggleGroup = ui.Choice(models.OnMaxTrianglesPicked, "10k", "50k", "100k", "150k", "No");
                // Index 2 is "100k", again the same as in its label. Adding a choice before it
                // would move the preselection to another limit.
                models.m_maxTrianglesToggleGroup.m_togglesToPreregister[2].IsOn = true;
            });
            models.m_featuredToggle = ui.Toggle("Featured only", models.OnFiltersChanged);
        });
        filter.OnPopupTriggeredEvents.Add(models.OnFiltersDisplayed);
        filter.OnPopupDismissedEvents.Add(models.OnFiltersDismissed);
    }
}
