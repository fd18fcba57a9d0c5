using Brelun.Content.Cloud;

namespace Brelun.Menus;

/// <summary>Looks through one source at a time: what was typed, cards of what was found, and the way to further pages.</summary>
public sealed partial class MainMenuSearchPage : ImportWindowHostPage, I_GridDisplayOwner, I_HasMainField
{
    [Authored] public UIMessage m_statusText = null!;
    /// <summary>The field for all sources without an input of their own.</summary>
    [Authored] public SceneObject m_searchBar = null!;

    [Authored] public UIInputTextField m_searchField = null!;
    [Authored] public UIGridDisplay m_gridDisplay = null!;
    [Authored] public SearchMenuProviderReddit m_redditProvider = null!;
    [Authored] public SearchMenuProviderGiphy m_giphyProvider = null!;
    [Authored] public SearchMenuProviderSketchfab m_sketchfabProvider = null!;
    [Authored] public SearchMenuProviderYoutube m_youTubeProvider = null!;

    private I_SearchMenuProvider? m_currentSearchProvider;
    private string m_searchedText = "";
    private bool m_initialized;

    /// <summary>Width of the field beside a filter.</summary>
    private float m_fieldWidth;

    public UIInputTextField MainField => m_currentSearchProvider == m_redditProvider ? m_redditProvider.m_subRedditField : m_searchField;

    private I_SearchMenuProvider[] Providers => [m_redditProvider, m_giphyProvider, m_sketchfabProvider, m_youTubeProvider];

    protected override void OnCreated()
    {
        base.OnCreated();
        EnsureInitialized();
    }

    protected override void OnDisabled()
    {
        ClearSearchResults();
        base.OnDisabled();
    }

    public void EnsureInitialized()
    {
        if (!m_initialized)
            InitializeOnDemand();
    }

    public void InitializeOnDemand()
    {
        m_initialized = true;
        m_gridDisplay.SetOwner(this);
        foreach (I_SearchMenuProvider provider in Providers)
            provider.InitializeWith(this);
    }

    public void SetToRedditMode() => SetSearchProvider(m_redditProvider);
    public void SetToGiphyMode() => SetSearchProvider(m_giphyProvider);
    public void SetToSketchfabMode() => SetSearchProvider(m_sketchfabProvider);
    public void SetToYoutubeMode() => SetSearchProvider(m_youTubeProvider);

    public void SetSearchProvider(I_SearchMenuProvider provider)
    {
        DetachImportWindow();
        TakeWordsAlong(provider);
        foreach (I_SearchMenuProvider other in Providers)
            other.GetSceneObject().SetActive(false);
        m_currentSearchProvider = provider;
        m_isFilterOpen = false;
        provider.GetSceneObject().SetActive(true);
        m_searchBar.SetActive(!provider.UsesCustomSearchBar());
        // Films have no filter beside the field.
        m_fieldWidth = m_fieldWidth > 0 ? m_fieldWidth : m_searchField.m_boxSize.X;
        m_searchField.SetWidth(m_fieldWidth + (provider == m_youTubeProvider ? UiStyle.k_widgetHeight + UiStyle.k_betweenEquals : 0));
        m_searchField.SetEmptyText(provider.FieldText);
        SearchParametersChanged();
    }

    /// <summary>Takes what was typed to the next tab. Elsewhere the names of communities are no words to look for.</summary>
    private void TakeWordsAlong(I_SearchMenuProvider next)
    {
        if (next == m_currentSearchProvider || !ServiceAddresses.Current.Links.StartsWith('/'))
            return;
        if (next == m_redditProvider)
            m_redditProvider.m_subRedditField.SetTextString(m_searchField.GetTextString());
        else if (m_currentSearchProvider == m_redditProvider)
            m_searchField.SetTextString(m_redditProvider.Words);
    }

    /// <summary>Shows again what was given back when the page was hidden.</summary>
    public void OnParentPageEnabled()
    {
        if (!SceneObject.IsActive || !m_currentSearchProvider.IsAlive())
            return;
        if (!m_currentSearchProvider.IsSearching())
            Search(isSeenAgain: true);
    }

    /// <summary>
    /// Searches if there is something else to look for. Who leaves the field by a press on one of the cards wants that
    /// card, and not the same ones anew.
    /// </summary>
    public void OnSearchInputChanged()
    {
        if (m_searchField.GetTextString() != m_searchedText || m_gridDisplay.GetGridItems().Count == 0)
            SearchParametersChanged();
    }

    public void SearchParametersChanged() => Search(isSeenAgain: false);

    private void Search(bool isSeenAgain)
    {
        if (m_currentSearchProvider.OrNull() is not { } provider || provider.UsesCustomSearchBar())
            return;
        ClearSearchResults();
        string text = m_searchField.GetTextString();
        bool isSame = isSeenAgain && text == m_searchedText;
        m_searchedText = text;
        if (text.Length == 0 && !provider.FindsWithoutWords)
            return;
        if (isSame)
            provider.RepeatSearch();
        else
            provider.PerformSearch(text);
    }

    /// <summary>Shows what a source has found: the one way in which results come back.</summary>
    /// <param name="resultCode">200 when the search succeeded, 0 without any answer.</param>
    public void HandleSearchResults(int resultCode, List<I_GridDisplayItem> cards, I_SearchMenuProvider provider)
    {
        bool isExpected = provider == m_currentSearchProvider;
        if (!isExpected)
            Log.Warning("Got a HandleSearchResults call but it wasn't from the current search provider");
        if (!isExpected || resultCode != 200)
            cards.ForEach(DoneWithItem);
        if (!isExpected)
            return;
        if (resultCode == 200 && cards.Count > 0)
            m_gridDisplay.SetGridItems(cards);
        else if (resultCode == 200)
            m_statusText.Show("No results<br>Try other or fewer words,<br>or look under another tab.");
        else
            OfferToTryAgain(resultCode == 0 ? "No internet?<br>Nobody answered. Look at the<br>connection, then try again." : $"Search error<br>Code: {resultCode}");
    }

    /// <summary>Says something in place of whatever is said now.</summary>
    public void SetStatusText(string text) => m_statusText.Show(text);

    public void HideStatusText() => m_statusText.Hide();

    public void ClearSearchResults()
    {
        HideStatusText();
        m_gridDisplay.ClearCurrentItems();
    }

    public string GetPageTitle() => m_currentSearchProvider.OrNull()?.GetPageTitle() ?? "";
    public int GetGridCapacity() => m_gridDisplay.GetGridCapacity();

    public void OnItemPressed(I_GridDisplayItem item) => ShowInImportWindow(item);

    public void DoneWithItem(I_GridDisplayItem item) => item.GetSceneObject().Destroy();

    private void OfferToTryAgain(string text) => m_statusText.Show(text, Icons.Refresh, "Try again", () =>
    {
        if (m_currentSearchProvider.OrNull() is SearchMenuProviderReddit communities)
            communities.SearchParametersChanged();
        else
            SearchParametersChanged();
    });
}
