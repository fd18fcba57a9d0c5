/*
 * Keeps the window's pages in the order they were added and switches between them, with at most
 * one current. AdoptPages hands each page its window, and the page registers itself through
 * AddPage. ShowPage makes the switch, and RemovePage falls back on it when the current page goes.
 */
namespace Brelun.UI;

public partial class UIWindow3D
{
    private readonly List<I_UIPage> m_pagesList = [];
    private I_UIPage? m_currentlyShowingPage;

    protected IReadOnlyList<I_UIPage> Pages => m_pagesList;

    public I_UIPage? GetCurrentActivePage() => m_currentlyShowingPage;

    /// <summary>Adds a page, and neither shows nor hides it.</summary>
    public virtual bool AddPage(I_UIPage page)
    {
        if (m_pagesList.Contains(page))
        {
            Log.Error($"Attempted to add page twice: {page} i am {SceneObject.Name}");
            return false;
        }
        m_pagesList.Add(page);
        return true;
    }

    public virtual bool RemovePage(I_UIPage page)
    {
        if (!m_pagesList.Remove(page))
        {
            Log.Warning($"Attempted to remove page that i don't have: {page}");
            return false;
        }
        if (page != m_currentlyShowingPage)
            return true;
        // A page being destroyed also comes through here, so it may no longer be alive.
        page.OrNull()?.SetActive(false);
        m_currentlyShowingPage = null;
        // The oldest page left takes over: of A, B and C, removing a shown A brings B.
        if (m_showFirstPageWhenActivePageRemoved && m_pagesList.Count > 0)
            ShowPage(m_pagesList[0]);
        else
            ContentChanged(null);
        return true;
    }

    /// <summary>Shows one of the window's pages; null shows none. False for a page that the window does not have.</summary>
    public virtual bool ShowPage(I_UIPage? page)
    {
        if (page is not null && !m_pagesList.Contains(page))
        {
            Log.Error($"cannot show a page that i don't have: {page}");
            return false;
        }
        if (page is not null && page == m_currentlyShowingPage)
        {
            Log.Info($"already showing {page}");
            return true;
        }
        m_currentlyShowingPage.OrNull()?.SetActive(false);
        // Set before the page is activated, because its OnEnabled reports to observers, who may
        // ask for the current page.
        m_currentlyShowingPage = page;
        page?.SetActive(true);
        WindowOrPageTitleChanged();
        return true;
    }

    public void PageTitleChanged(I_UIPage page)
    {
        // A hidden page's new title changes nothing that the window shows.
        if (page == m_currentlyShowingPage)
            WindowOrPageTitleChanged();
    }

    /// <summary>Pages directly below the window are its own; deeper ones belong to inner windows.</summary>
    private void AdoptPages()
    {
        foreach (SceneObject child in SceneObject.Children)
            foreach (UIPage3D page in child.GetAll<UIPage3D>())
            {
                // Adding a page that is already registered would log an error.
                if (page.GetParentWindow() == this)
                    continue;
                if (page.GetParentWindow() is not null)
                    Log.Error("How did that page have a different parent window?");
                // This calls back into AddPage, so the list is not touched here.
                page.SetParentWindow(this);
            }
    }
}
