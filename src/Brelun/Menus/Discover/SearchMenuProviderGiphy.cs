/*
 * Searches page by page, with the place kept as an offset into all results. A new search, a
 * repeated one and both ways of paging end in AskFrom, which builds the request from the words,
 * the rating and the sticker toggle. SearchComplete takes place, count and total from the answer
 * and hands the results to Show. A changed filter goes to the search page, which calls
 * PerformSearch in turn and so starts from the first page.
 */
using Brelun.Content.Cloud;
using static Brelun.Content.Cloud.SearchGiphyCloudRequest;

namespace Brelun.Menus;

/// <summary>GIFs and stickers by words.</summary>
public sealed class SearchMenuProviderGiphy : SearchMenuProvider, I_SearchMenuProvider, I_GiphySearchCallback
{
    [Authored] public UIToggleGroup m_contentRatingToggleGroup = null!;
    [Authored] public UIText3D m_ratingText = null!;
    [Authored] public UIToggle3D m_stickerToggle = null!;

    private string m_currentSearchString = "";
    private int m_totalSearchResults;
    private int m_pageOffset;
    private int m_thisPageCount;

    public override void InitializeWith(MainMenuSearchPage page)
    {
        base.InitializeWith(page);
        // Its filter is not open yet: the choice exists all the same.
        m_contentRatingToggleGroup.ForceInitialize();
        // Reads the active choice, so the group has to be initialized before this.
        SetRatingText();
    }

    public override string GetPageTitle() => "Find a GIF";

    /// <summary>Whether something is shown before anything is typed. Public services want words.</summary>
    public bool FindsWithoutWords => ServiceAddresses.Current.Gifs.StartsWith('/');

    public void OnFiltersDisplayed() => m_mySearchPage.OnFiltersDisplayed(this);
    public void OnFiltersDismissed() => m_mySearchPage.OnFiltersDismissed(this);
    public void OnFiltersChanged() => m_mySearchPage.OnFiltersChanged(this);

    public void OnRatingPicked()
    {
        SetRatingText();
        OnFiltersChanged();
    }

    public void SetRatingText() => m_ratingText.SetText(Rating switch
    {
        CONTENT_RATING.G => "Rating: E",
        CONTENT_RATING.PG => "Rating: PG",
        CONTENT_RATING.PG13 => "Rating: PG-13",
        _ => "Rating: M",
    });

    /// <summary>
    /// Count and total go to zero as well, so until an answer arrives HasNextSearchResults compares
    /// 0 + 0 &lt; 0 and says no.
    /// </summary>
    public override void PerformSearch(string searchText)
    {
        (m_totalSearchResults, m_thisPageCount, m_currentSearchString) = (0, 0, searchText);
        AskFrom(0);
    }

    /// <summary>
    /// Keeps count and total, and asks for the page that was last requested.
    /// </summary>
    public override void RepeatSearch() => AskFrom(m_pageOffset);
    /// <summary>
    /// With 40 results, offset 24 and 12 on the page, 36 &lt; 40 means there is more. At offset 36
    /// with the last 4, 40 &lt; 40 is false.
    /// </summary>
    public override bool HasNextSearchResults() => m_pageOffset + m_thisPageCount < m_totalSearchResults;
    public override bool HasPreviousSearchResults() => m_pageOffset > 0;

    /// <summary>Asks for the next results, by whole pages, however few the last one has.</summary>
    public override void RequestNextSearchResults() => AskFrom(m_pageOffset + PageSize);

    /// <summary>
    /// Never goes below the start: from offset 5 with pages of 12 it asks from 0, not from -7.
    /// </summary>
    public override void RequestPreviousSearchResults() => AskFrom(Math.Max(0, m_pageOffset - PageSize));

    public void SearchComplete(GiphySearchResults results)
    {
        // A failed or empty answer leaves the offset that AskFrom set, and the earlier count and
        // total.
        if (results.httpCode == 200 && results.GetResults().Count > 0)
            (m_pageOffset, m_thisPageCount, m_totalSearchResults) = (results.pageOffset, results.thisPageCount, results.total_results);
        Show(results.httpCode, results.httpCode == 200 ? results.GetResults() : []);
    }

    /// <summary>
    /// Relies on the choices standing in the order of the enum's values.
    /// </summary>
    private CONTENT_RATING Rating => (CONTENT_RATING)m_contentRatingToggleGroup.GetActiveToggleIndex();

    private void AskFrom(int offset)
    {
        // Must precede Ask, which overwrites the reference needed to cancel the earlier request.
        CancelSearchRequestIfPending();
        // Moved before the answer is there, so RepeatSearch after an interrupted search asks for
        // the page the user was heading for.
        m_pageOffset = offset;
        Ask(SearchGiphyCloudRequest.CreateRequest(this, m_currentSearchString, m_stickerToggle.IsToggled(), Rating, PageSize, offset));
    }
}
