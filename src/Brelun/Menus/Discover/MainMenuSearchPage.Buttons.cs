/*
 * Keeps the title line in step with the current source by asking it anew in each OnFrame, so no
 * source has to report that a search began, ended or has more pages. The buttons hand their
 * presses on to that source, and results come back through HandleSearchResults. Sources also
 * report here when their filter opens, closes or changes; an open filter hides the buttons for
 * paging.
 */
namespace Brelun.Menus;

/// <summary>The end of the title line: how far the page is, and the way on.</summary>
public sealed partial class MainMenuSearchPage
{
    [Authored] public UIButton3D m_nextButton = null!, m_previousButton = null!, m_stopButton = null!;
    [Authored] public UIText3D m_progressText = null!;
    [Authored] public UIRightEnd m_titleLine = null!;

    private bool m_isFilterOpen;
    /// <summary>
    /// What the progress text was last made from, so that OnFrame writes it only after a change.
    /// The initial zeros fit the empty label that LayoutTitleLine makes.
    /// </summary>
    private (bool IsSearching, int Waiting, int All) m_shownProgress;

    public void OnNextButtonPressed()
    {
        // Clear before asking: a request that can't be sent is answered within the call, and
        // clearing afterwards would wipe its message.
        ClearSearchResults();
        m_currentSearchProvider.OrNull()?.RequestNextSearchResults();
    }

    public void OnPreviousButtonPressed()
    {
        ClearSearchResults();
        m_currentSearchProvider.OrNull()?.RequestPreviousSearchResults();
    }

    /// <summary>Stops the search. What has come stays.</summary>
    public void OnStopPressed()
    {
        // If only cards are still loading, there is no search to cancel and no message; the loop
        // below then does all the work.
        if (m_currentSearchProvider.OrNull() is { } provider && provider.IsSearching())
        {
            provider.CancelSearchRequestIfPending();
            OfferToTryAgain("Stopped");
        }
        foreach (ImportPreviewCard card in m_gridDisplay.GetGridItems().OfType<ImportPreviewCard>())
            card.StopLoading();
    }

    /// <summary>To be called by a source when its filter opens.</summary>
    public void OnFiltersDisplayed(I_SearchMenuProvider provider)
    {
        if (IsCurrent(provider, nameof(OnFiltersDisplayed)))
            m_isFilterOpen = true;
    }

    public void OnFiltersDismissed(I_SearchMenuProvider provider)
    {
        // No warning for another source here: SetSearchProvider has already reset the flag, so a
        // late dismissal from the former one means nothing.
        if (provider == m_currentSearchProvider)
            m_isFilterOpen = false;
    }

    /// <summary>Searches anew with another filter, which stays open: what it does is seen below it.</summary>
    public void OnFiltersChanged(I_SearchMenuProvider provider)
    {
        if (IsCurrent(provider, nameof(OnFiltersChanged)))
            SearchParametersChanged();
    }

    protected override void OnFrame()
    {
        if (m_currentSearchProvider.OrNull() is not { } provider)
            return;
        IReadOnlyList<I_GridDisplayItem> cards = m_gridDisplay.GetGridItems();
        int waiting = 0;
        for (int i = 0; i < cards.Count; i++)
            if (cards[i] is ImportPreviewCard card && card.IsLoading())
                waiting++;
        // A filter may stay open over cards from its last search, so cards alone don't bring up
        // the buttons for paging.
        bool isSearching = provider.IsSearching(), hasResults = cards.Count > 0 && !m_isFilterOpen;
        if (m_shownProgress != (isSearching, waiting, cards.Count))
        {
            m_shownProgress = (isSearching, waiting, cards.Count);
            // With 12 cards of which 5 still load it reads "7 of 12"; once none is loading it is
            // empty.
            m_progressText.SetText(isSearching ? "Searching" : waiting > 0 ? $"{cards.Count - waiting} of {cards.Count}" : "");
        }
        m_titleLine.Show(m_stopButton.SceneObject, isSearching || waiting > 0);
        m_titleLine.Show(m_previousButton.SceneObject, hasResults && provider.HasPreviousSearchResults());
        m_titleLine.Show(m_nextButton.SceneObject, hasResults && provider.HasNextSearchResults());
    }

    private bool IsCurrent(I_SearchMenuProvider provider, string call)
    {
        if (provider == m_currentSearchProvider)
            return true;
        Log.Warning($"Got a {call} call but it wasn't from the current search provider");
        return false;
    }
}
