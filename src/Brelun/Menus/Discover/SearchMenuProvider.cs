/*
 * Carries a search from request to cards for the sources derived from it. A source builds its
 * request and gives it to Ask; when its callback is reached it calls Show, which makes the cards
 * and passes them to the search page. The request is held in between, and IsSearching goes by it.
 * InitializeWith has to run before all this, as PageSize and Show use the page.
 */
using Brelun.Content.Cloud;

namespace Brelun.Menus;

/// <summary>What all sources share that ask a service for each search. A new search ends the one before.</summary>
public abstract class SearchMenuProvider : Component, I_SearchMenuProvider
{
    private I_CloudRequest? m_currentSearchRequest;

    protected MainMenuSearchPage m_mySearchPage { get; private set; } = null!;

    protected int PageSize => m_mySearchPage.GetGridCapacity();

    /// <summary>
    /// Switching tabs deactivates the object of the source, so its pending search ends here as
    /// well.
    /// </summary>
    protected override void OnDisabled() => CancelSearchRequestIfPending();

    public virtual void InitializeWith(MainMenuSearchPage page) => m_mySearchPage = page;
    public virtual bool UsesCustomSearchBar() => false;
    public virtual bool IsSearching() => m_currentSearchRequest.IsAlive();
    public SceneObject GetSceneObject() => SceneObject;

    public abstract string GetPageTitle();
    public abstract void PerformSearch(string searchText);
    public abstract void RepeatSearch();
    public abstract bool HasNextSearchResults();
    public abstract void RequestNextSearchResults();
    public abstract bool HasPreviousSearchResults();
    public abstract void RequestPreviousSearchResults();

    public virtual void CancelSearchRequestIfPending()
    {
        CloudManager.Instance.OrNull()?.CancelCloudRequest(m_currentSearchRequest);
        m_currentSearchRequest = null;
    }

    /// <summary>
    /// Doesn't cancel an earlier request itself. Call CancelSearchRequestIfPending first, or the
    /// earlier one is replaced here and can no longer be cancelled.
    /// </summary>
    protected void Ask(I_CloudRequest request)
    {
        // Set before the request is sent: an answer that came during the call would clear it, and
        // setting it afterwards would leave IsSearching true.
        m_currentSearchRequest = request;
        if (CloudManager.Instance.PerformCloudRequest(request))
            return;
        Log.Warning("cloud request error, no internet?");
        // Code 0 stands for no answer, which the page turns into an offer to try again.
        Show(0, []);
    }

    /// <summary>Shows the answer of a service. What can't be shown is left out.</summary>
    protected void Show(int resultCode, IEnumerable<BrelunImport> imports)
    {
        // Cleared first, so that the search already counts as over when the page receives the
        // cards.
        m_currentSearchRequest = null;
        var cards = new List<I_GridDisplayItem>();
        foreach (BrelunImport import in imports)
        {
            if (UIManager.Instance.GeneratePreviewCard(import) is { } card)
                cards.Add(card);
            else
                Log.Warning("failed to generate preview card");
        }
        m_mySearchPage.HandleSearchResults(resultCode, cards, this);
    }
}
