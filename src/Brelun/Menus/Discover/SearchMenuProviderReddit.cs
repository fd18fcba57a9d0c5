/*
 * Searches the pictures of one community and shows them page by page from a list held in memory. A
 * name comes from the text field or a history button, passes through TakeName and reaches
 * PerformSearch, which answers from the cache or sends a request. Both ways end in SearchComplete,
 * which keeps the list and shows page 0. The current key links the steps: it names the request,
 * the cache entry and the history item, so it must not change while an answer is awaited.
 */
using Brelun.Content.Cloud;

namespace Brelun.Menus;

/// <summary>What the people of a community have shared last. All of it comes at once and is shown page by page.</summary>
public sealed class SearchMenuProviderReddit : SearchMenuProvider, I_RedditSearchCallback
{
    public const string m_preferencesRedditHistoryKey = "GamePref_RDH";
    /// <summary>
    /// Names divided by commas, in the form that DeserializeHistory reads. They fill the history
    /// until one is stored, and again after a reset.
    /// </summary>
    public const string m_redditHistoryDefault = "art,aww,brelun,gifs,holdmybeer,music,pics,woahdude";

    private const string k_firstCommunity = "brelun";

    [Authored] public UIInputTextField m_subRedditField = null!;
    [Authored] public UIHistoryWidget m_historyWidget = null!;

    private readonly SearchCache m_searchCache = new(900);
    private string m_currentSearchCacheKey = "";
    private IReadOnlyList<BrelunImport> m_allSearchResults = [];
    private int m_currentPage;
    private int m_totalPages;

    protected override void OnCreated()
    {
        m_historyWidget.SetOnItemSelectedCallback(SuggestedButtonPressed);
        m_historyWidget.DeserializeHistory(GameSettings.Instance.GetCustomPreference(m_preferencesRedditHistoryKey, m_redditHistoryDefault));
        GameSettings.Instance.AddOnPreferencesResetListener(OnGamePreferencesReset);
    }

    /// <summary>The words that were typed; none while all is shown.</summary>
    internal string Words => m_subRedditField.GetTextString() is k_firstCommunity ? "" : m_subRedditField.GetTextString();

    /// <summary>Shows something without anything typed.</summary>
    protected override void OnEnabled()
    {
        // On first opening the key is still empty and TakeName never returns an empty name, so a
        // new search starts. Later an unchanged name repeats the search and keeps the page.
        if (TakeName() == m_currentSearchCacheKey)
            RepeatSearch();
        else
            SearchParametersChanged();
    }

    public override bool UsesCustomSearchBar() => true;
    public override string GetPageTitle() => "Pictures people share";
    public override bool HasNextSearchResults() => m_currentPage + 1 < m_totalPages;
    public override bool HasPreviousSearchResults() => m_currentPage > 0;
    /// <summary>
    /// Neither paging method checks the range: ask HasNextSearchResults or HasPreviousSearchResults
    /// first.
    /// </summary>
    public override void RequestNextSearchResults() => ShowPage(m_currentPage + 1);
    public override void RequestPreviousSearchResults() => ShowPage(m_currentPage - 1);

    /// <summary>Searches if another community was typed. Who leaves the field as it was may have pressed one of the cards.</summary>
    internal void OnCommunityTyped()
    {
        if (TakeName() != m_currentSearchCacheKey)
            SearchParametersChanged();
    }

    public void SearchParametersChanged()
    {
        string name = TakeName();
        GameManager.Instance.Analytics_SendCustomEvent("s_reddit", new Dictionary<string, object>());
        m_mySearchPage.ClearSearchResults();
        PerformSearch(name);
    }

    public void SuggestedButtonPressed(string name)
    {
        m_subRedditField.DisconnectKeyboard();
        // The name goes through the field because SearchParametersChanged reads it from there.
        m_subRedditField.SetTextString(name);
        SearchParametersChanged();
    }

    public override void PerformSearch(string searchText)
    {
        // Cancelled before the key changes, since SearchComplete files its results under the key
        // of that moment.
        CancelSearchRequestIfPending();
        (m_allSearchResults, m_totalPages, m_currentPage) = ([], 0, 0);
        m_currentSearchCacheKey = searchText.Trim();
        if (m_searchCache.GetValue(m_currentSearchCacheKey) is RedditSearchResults known)
            SearchComplete(known);
        else
            Ask(SearchRedditCloudRequest.CreateRequest(this, null, m_currentSearchCacheKey));
    }

    public override void RepeatSearch()
    {
        // Kept aside because PerformSearch sets the page back to 0.
        int page = m_currentPage;
        PerformSearch(m_currentSearchCacheKey);
        // Holds only if the cache has answered during the call. While a request is still on its
        // way m_totalPages is 0, and its answer will show the first page.
        if (page > 0 && page < m_totalPages)
            ShowPage(page);
    }

    public void SearchComplete(RedditSearchResults results)
    {
        // Failed and empty answers enter neither history nor cache, and the page counts stay 0
        // from PerformSearch.
        if (results.httpCode != 200 || results.GetResults().Count == 0)
        {
            Show(results.httpCode, []);
            return;
        }
        m_historyWidget.AddHistoryItem(m_currentSearchCacheKey);
        GameSettings.Instance.SetCustomPreference(m_preferencesRedditHistoryKey, m_historyWidget.SerializeHistory());
        if (!m_searchCache.ContainsKey(m_currentSearchCacheKey))
            m_searchCache.AddEntry(m_currentSearchCacheKey, results);
        m_allSearchResults = results.GetResults();
        // Rounds up: with a PageSize of 10, 25 results give 34 / 10 = 3 pages, the last with 5
        // cards.
        m_totalPages = (m_allSearchResults.Count + PageSize - 1) / PageSize;
        ShowPage(0);
    }

    public void OnGamePreferencesReset()
    {
        GameSettings.Instance.SetCustomPreference(m_preferencesRedditHistoryKey, m_redditHistoryDefault);
        m_historyWidget.DeserializeHistory(m_redditHistoryDefault);
    }

    /// <summary>
    /// Brings the name to one form and writes it back to the field: " Aww " becomes "aww", an empty
    /// field becomes "brelun". Cache keys and comparisons rely on that form.
    /// </summary>
    private string TakeName()
    {
        string name = m_subRedditField.GetTextString().Trim().ToLowerInvariant();
        if (name.Length == 0)
            name = k_firstCommunity;
        m_subRedditField.SetTextString(name);
        return name;
    }

    private void ShowPage(int page)
    {
        m_currentPage = page;
        Show(200, m_allSearchResults.Skip(page * PageSize).Take(PageSize));
    }
}
