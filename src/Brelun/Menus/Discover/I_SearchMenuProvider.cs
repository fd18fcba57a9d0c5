namespace Brelun.Menus;

/// <summary>A source that the search page can look through. It keeps its own place among the pages of results.</summary>
public interface I_SearchMenuProvider
{
    void InitializeWith(MainMenuSearchPage page);

    /// <summary>Whether the source has an input of its own, and decides when to search.</summary>
    bool UsesCustomSearchBar();

    /// <summary>It shows something before anything is typed.</summary>
    bool FindsWithoutWords => false;

    /// <summary>What stands in the field before anything is typed.</summary>
    string FieldText => "Search";

    string GetPageTitle();
    void PerformSearch(string searchText);

    /// <summary>Shows the same results as last, for who comes back to them.</summary>
    void RepeatSearch();

    bool IsSearching();
    bool HasNextSearchResults();
    void RequestNextSearchResults();
    bool HasPreviousSearchResults();
    void RequestPreviousSearchResults();

    /// <summary>The source's own object, active while it is looked through.</summary>
    SceneObject GetSceneObject();

    /// <summary>Ends a search whose answer the user doesn't want to wait for.</summary>
    void CancelSearchRequestIfPending();
}
