/*
 * Finds videos by words, one page per request, after the terms were accepted. PerformSearch,
 * RepeatSearch and both paging methods meet in AskFor, which takes a page token, looks in the
 * cache and otherwise sends a request. SearchComplete receives the answer either way and stores
 * the tokens of the neighbouring pages, which decide whether paging is offered. Until acceptance
 * is stored in the settings, ShowTerms locks the search field and AskFor sends nothing.
 */
using Brelun.Content.Cloud;

namespace Brelun.Menus;

/// <summary>Films by words, once the user has accepted the terms of the service.</summary>
public sealed class SearchMenuProviderYoutube : SearchMenuProvider, I_SearchMenuProvider, I_YoutubeSearchCallback
{
    [Authored] public SceneObject m_acceptTermsPage = null!;

    private readonly SearchCache m_searchCache = new(7200);
    private string m_currentSearchString = "";
    private string m_currentSearchCacheKey = "";
    /// <summary>
    /// Null in the first means the first page; null in the others means there is no page on that
    /// side.
    /// </summary>
    private string? m_pageToken, m_previousPageToken, m_nextPageToken;

    protected override void OnEnabled() => ShowTerms();

    protected override void OnDisabled()
    {
        m_acceptTermsPage.SetActive(false);
        // The field belongs to the search page, so it must not stay locked once this provider is
        // gone.
        m_mySearchPage.m_searchField.SetInteractionEnabled(true);
        base.OnDisabled();
    }

    public override string GetPageTitle() => "Find a video";

    /// <summary>What stands in the field before anything is typed: there is nothing to see before.</summary>
    public string FieldText => "Try horse or sea";
    public override void RepeatSearch() => AskFor(m_pageToken);
    public override bool HasNextSearchResults() => m_nextPageToken is not null;
    public override void RequestNextSearchResults() => AskFor(m_nextPageToken);
    public override bool HasPreviousSearchResults() => m_previousPageToken is not null;
    public override void RequestPreviousSearchResults() => AskFor(m_previousPageToken);

    public void OnAcceptTermsPressed()
    {
        // Stored first because ShowTerms reads it to unlock the field, which then gets the
        // keyboard.
        GameSettings.Instance.SetPreferenceAcceptedYoutube(true);
        ShowTerms();
        UIManager.Instance.ConnectKeyboardTo(m_mySearchPage.m_searchField);
        // Only who asks for it sends words there.
        if (m_mySearchPage.m_searchField.GetTextString().Length > 0)
            m_mySearchPage.SetStatusText("Press Enter to find videos");
    }

    public void OnReadTermsPressed() => GameUtils.OpenURL(World.Web.WithHost(ServiceAddresses.Current.VideoPages));

    public override void PerformSearch(string searchText)
    {
        m_currentSearchString = searchText;
        AskFor(null);
    }

    public void SearchComplete(YoutubeSearchResults results)
    {
        (m_nextPageToken, m_previousPageToken) = (null, null);
        if (results.httpCode != 200)
        {
            Show(results.httpCode, []);
            // This code is taken as the daily limit; other failures get no text of their own here.
            if (results.httpCode == 403)
                SayLimitIsReached();
            return;
        }
        if (results.GetResults().Count > 0)
        {
            // A cached answer comes through here too and is not added a second time.
            if (!m_searchCache.ContainsKey(m_currentSearchCacheKey))
                m_searchCache.AddEntry(m_currentSearchCacheKey, results);
            (m_nextPageToken, m_previousPageToken) = (results.nextPageToken, results.previousPageToken);
        }
        Show(200, results.GetResults());
    }

    private void AskFor(string? pageToken)
    {
        CancelSearchRequestIfPending();
        (m_pageToken, m_nextPageToken, m_previousPageToken) = (pageToken, null, null);
        // The neighbouring tokens are already null here, so no paging is offered while the terms
        // are open.
        if (!GameSettings.Instance.GetPreferenceAcceptedYoutube())
            return;
        // Each page has its own entry: "horse " without a token is kept as "horse", with a token
        // "X1" as "horseX1".
        m_currentSearchCacheKey = m_currentSearchString.Trim() + pageToken;
        if (m_searchCache.GetValue(m_currentSearchCacheKey) is YoutubeSearchResults known)
            SearchComplete(known);
        else
            Ask(SearchYoutubeCloudRequest.CreateRequest(this, m_currentSearchString, pageToken, PageSize));
    }

    private void ShowTerms()
    {
        // The terms and the field exclude each other: one is on exactly when the other is off.
        bool isAccepted = GameSettings.Instance.GetPreferenceAcceptedYoutube();
        m_acceptTermsPage.SetActive(!isAccepted);
        m_mySearchPage.m_searchField.SetInteractionEnabled(isAccepted);
    }

    private void SayLimitIsReached()
    {
        m_mySearchPage.SetStatusText(
            "Sorry<br><br>We've reached our daily<br>search limit. Try again later<br><br>You can still import YouTube<br>web-links through<br><br>"
            + World.Web.WithHost(ServiceAddresses.Current.Share));
        GameManager.Instance.Analytics_SendCustomEvent("yt_quota_reached", new Dictionary<string, object>());
    }
}
