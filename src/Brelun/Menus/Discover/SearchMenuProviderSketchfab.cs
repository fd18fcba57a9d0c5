/*
 * Passes words and filter choices to SketchfabManager and turns the models it answers with into
 * cards for the search page. InitializeWith must come first, as the other methods report to the
 * page it stores. PerformSearch hands over the filters and the callback; repeating and paging only
 * tell the manager to go on from there. Each of these raises m_pendingSearch, and OnResults takes
 * an answer only while it is raised.
 */
using Brelun.Content.Cloud;
using Brelun.Sketchfab;

namespace Brelun.Menus;

/// <summary>Models of the public library. The library's client keeps the place among the pages.</summary>
public sealed class SearchMenuProviderSketchfab : Component, I_SearchMenuProvider
{
    [Authored] public UIToggle3D m_featuredToggle = null!;
    [Authored] public UIToggleGroup m_sortByToggleGroup = null!, m_maxTrianglesToggleGroup = null!;
    [Authored] public UIText3D m_sortByText = null!, m_maxTrianglesText = null!;

    private MainMenuSearchPage m_mySearchPage = null!;
    /// <summary>
    /// True from a request until its answer, a cancel or the disabling of this component.
    /// </summary>
    private bool m_pendingSearch;

    protected override void OnDisabled() => m_pendingSearch = false;

    public void InitializeWith(MainMenuSearchPage page)
    {
        m_mySearchPage = page;
        // The filter is not open yet: its choices exist all the same.
        m_sortByToggleGroup.ForceInitialize();
        m_maxTrianglesToggleGroup.ForceInitialize();
        // The labels read the active toggles, so both groups have to be initialized before this.
        SetSortFilterText();
        SetMaxTrianglesText();
    }

    public bool UsesCustomSearchBar() => false;
    public bool FindsWithoutWords => true;
    public string GetPageTitle() => "Find a 3D model";
    public bool IsSearching() => m_pendingSearch;
    public SceneObject GetSceneObject() => SceneObject;
    public void OnFiltersDisplayed() => m_mySearchPage.OnFiltersDisplayed(this);
    public void OnFiltersDismissed() => m_mySearchPage.OnFiltersDismissed(this);
    public void OnFiltersChanged() => m_mySearchPage.OnFiltersChanged(this);

    public void OnSortPicked()
    {
        SetSortFilterText();
        OnFiltersChanged();
    }

    public void OnMaxTrianglesPicked()
    {
        SetMaxTrianglesText();
        OnFiltersChanged();
    }

    /// <summary>
    /// The switch binds tighter than the plus, so it turns only SortBy into a word: LIKES gives
    /// "Sort by&lt;br&gt;Likes". An index without a case of its own reads "Views".
    /// </summary>
    public void SetSortFilterText() => m_sortByText.SetText("Sort by<br>" + SortBy switch
    {
        SORT_BY.RELEVANCE => "Relevance",
        SORT_BY.LIKES => "Likes",
        SORT_BY.RECENT => "Recent",
        _ => "Views",
    });

    /// <summary>
    /// K50 gives "50k&lt;br&gt;Max polygons", a choice without a limit listed here "No&lt;br&gt;Max
    /// polygons".
    /// </summary>
    public void SetMaxTrianglesText() => m_maxTrianglesText.SetText(MostTriangles switch
    {
        TRIANGLES_FILTER.K10 => "10k",
        TRIANGLES_FILTER.K50 => "50k",
        TRIANGLES_FILTER.K100 => "100k",
        TRIANGLES_FILTER.K150 => "150k",
        _ => "No",
    } + "<br>Max polygons");

    public void PerformSearch(string searchText)
    {
        // Raised before the call, so that an answer given during the call is not dropped.
        m_pendingSearch = true;
        SketchfabManager.Instance.PerformSearch(searchText, m_featuredToggle.IsToggled(), false, SortBy, MostTriangles, OnResults);
    }

    public void RepeatSearch()
    {
        m_pendingSearch = true;
        SketchfabManager.Instance.RepeatSearch();
    }

    public bool HasNextSearchResults() => SketchfabManager.Instance.HasNextSearchResults();
    public bool HasPreviousSearchResults() => SketchfabManager.Instance.HasPreviousSearchResults();

    public void RequestNextSearchResults()
    {
        m_pendingSearch = true;
        SketchfabManager.Instance.RequestNextSearchResults();
    }

    public void RequestPreviousSearchResults()
    {
        m_pendingSearch = true;
        SketchfabManager.Instance.RequestPreviousSearchResults();
    }

    /// <summary>Stops listening: the library still answers.</summary>
    public void CancelSearchRequestIfPending() => m_pendingSearch = false;

    /// <summary>
    /// The index is cast directly, so the order of the toggles must match the values of the enum.
    /// The same holds for the triangle filter below.
    /// </summary>
    private SORT_BY SortBy => (SORT_BY)m_sortByToggleGroup.GetActiveToggleIndex();
    private TRIANGLES_FILTER MostTriangles => (TRIANGLES_FILTER)m_maxTrianglesToggleGroup.GetActiveToggleIndex();

    private void OnResults(int resultCode, List<SketchfabModel>? models)
    {
        if (!m_pendingSearch)
            return;
        // Lowered before the page is told, so IsSearching is already false when it handles the
        // results.
        m_pendingSearch = false;
        var cards = new List<I_GridDisplayItem>();
        // A failure or a missing list makes no cards, but the page still gets the code and can
        // tell the user.
        foreach (SketchfabModel model in resultCode == 200 && models is not null ? models : [])
        {
            SketchfabPreviewCard card = World.Instantiate(SketchfabPreviewCard.Template).Get<SketchfabPreviewCard>()!;
            card.InitializeWith(model);
            cards.Add(card);
        }
        m_mySearchPage.HandleSearchResults(resultCode, cards, this);
    }
}
