/*
 * Shows the web imports of the logged-in user as cards, one grid page at a time. OnEnabled chooses
 * between a login notice, an offline notice, the list kept from before and a new request by
 * RetrieveImports. FetchImportsComplete filters and keeps the answer, DisplayImports works out the
 * last page, and ShowImportPage builds the cards of one page. TakeImport adds what is brought into
 * the room in the meantime. The kept list counts only for the user in m_importsOwner, so a change
 * of account leads to a new fetch.
 */
using Brelun.Content.Cloud;

namespace Brelun.Menus;

/// <summary>Shows what the user has collected on the product's web site.</summary>
public sealed class MainMenuImportPage
    : ImportWindowHostPage, I_GetImportsCallback, I_DeleteImportCallback, I_GridDisplayOwner, I_UiSubPage, I_UiLayout<MainMenuImportPage>
{
    private const float k_secondsBetweenFetches = 5, k_emptyHeight = 0.084f;

    /// <summary>So many are one row of large cards. Below it there is room.</summary>
    private const int k_oneRow = 3;

    private const float k_besideOneRow = 0.09f;

    [Authored] public MainMenuWindow m_mainMenuWindow = null!;
    [Authored] public UIMessage m_statusText = null!;
    [Authored] public UIGridDisplay m_gridDisplay = null!;
    [Authored] public SceneObject m_more = null!;
    [Authored] public UIRightEnd m_titleLine = null!;
    [Authored] public UIButton3D m_nextButton = null!, m_prevButton = null!, m_refreshButton = null!;

    /// <summary>
    /// Started by RetrieveImports to keep requests apart, and stopped early once a deletion is
    /// answered.
    /// </summary>
    private readonly Cooldown m_refreshCooldown = new();

    /// <summary>What the user has collected, the newest first; null until it is fetched.</summary>
    private List<BrelunImport>? m_imports;

    /// <summary>
    /// User id at the moment the list arrived; OnEnabled and TakeImport compare it with the present
    /// user before they touch the list.
    /// </summary>
    private string? m_importsOwner;
    /// <summary>
    /// Counted from 0. ClearResults leaves it alone, so that a kept list can be shown again at the
    /// same page.
    /// </summary>
    private int m_currentPage;
    /// <summary>
    /// Index of the last page, not the number of pages: 0 means one page or none.
    /// </summary>
    private int m_totalPages;

    public static void Layout(MainMenuImportPage page, Ui ui)
    {
        page.m_titleLine = ui.TitleButtons(() =>
        {
            ui.IconButton(Icons.Web, "Add in the browser", page.OnWebSitePressed);
            page.m_refreshButton = ui.IconButton(Icons.Refresh, "Refresh", page.OnRefreshPressed);
            page.m_prevButton = ui.IconButton(Icons.Previous, "Previous", page.OnPreviousButtonPressed);
            page.m_nextButton = ui.IconButton(Icons.Next, "Next", page.OnNextButtonPressed);
        });
        ui.Gap();
        ui.Stack(() =>
        {
            page.m_gridDisplay = ui.CardGrid();
            page.m_statusText = ui.Message(0.09f, () => ui.Row(() =>
            {
                foreach (string kind in (string[])[Icons.Jpg, Icons.Cube, Icons.Play])
                    ui.EmptyCase(k_emptyHeight, kind);
            }));
            page.m_more = ui.Group("More", () =>
            {
                ui.Gap(k_besideOneRow);
                ui.PurposeButton("Add more", "Pictures, 3D models and links, in your browser", Icons.Web, page.OnWebSitePressed);
            });
        });
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        m_gridDisplay.SetOwner(this);
        CloudManager.Instance.m_onImportAdded.Add(TakeImport);
        ShowPageButtons();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        CloudManager cloud = CloudManager.Instance;
        if (!cloud.IsAuthenticated())
        {
            ClearResults();
            // The empty text is only there to hide the refresh button along with it; the login
            // message replaces it at once.
            SetStatusText("", hideRefresh: true);
            m_statusText.Show("You are not logged in. Please log in @<br>Control panel - Settings - Account", Icons.Account, "Open account",
                () => m_mainMenuWindow.OpenAccount());
        }
        else if (!cloud.HasInternetConnection())
            SetStatusText("No Internet", hideRefresh: false);
        else if (m_imports is not null && m_importsOwner == cloud.GetUserID())
            DisplayImports(GivesWay ? m_currentPage : 0);
        else
        {
            // Too soon after the last time nothing else would show it.
            m_titleLine.Show(m_refreshButton.SceneObject, true);
            RetrieveImports();
        }
    }

    protected override void OnDisabled()
    {
        ClearResults();
        base.OnDisabled();
    }

    public void BackPressed() => m_mainMenuWindow.m_importSelectPage.ShowSelectOptionPage();
    /// <summary>
    /// ShowImportPage takes the index as it comes. The range is kept by ShowPageButtons, which
    /// hides this button on the last page and the other one on the first.
    /// </summary>
    public void OnNextButtonPressed() => ShowImportPage(m_currentPage + 1);
    public void OnPreviousButtonPressed() => ShowImportPage(m_currentPage - 1);
    public void OnRefreshPressed() => RetrieveImports();

    public void OnWebSitePressed() => CloudManager.Instance.FindImportPage(GameUtils.OpenURL);

    public void OnDeleteImportCallback(string importId)
    {
        if (!CloudManager.Instance.PerformCloudRequest(DeleteImportCloudRequest.CreateRequest(importId, this)))
            SetStatusText("Delete import Error", hideRefresh: false);
    }

    public void DeleteImportComplete(CloudRequestResult result, string importId)
    {
        // Without this, a deletion within five seconds of the last fetch would end in "Wait a
        // little longer" and the deleted card would stay.
        m_refreshCooldown.StopCooldown();
        if (!SceneObject.IsActiveInHierarchy)
            return;
        if (result == CloudRequestResult.SUCCESS)
            RetrieveImports();
        else
            SetStatusText("Delete import failed", hideRefresh: false);
    }

    public void FetchImportsComplete(GetImportsResult result)
    {
        // An answer for a hidden page is dropped. RetrieveImports has set m_imports to null, so
        // the next opening asks again.
        if (!SceneObject.IsActiveInHierarchy)
            return;
        switch (result.result)
        {
            case CloudRequestResult.UNAUTHORIZED:
                SetStatusText("Authentication error<br>Are you logged in?", hideRefresh: true);
                break;
            case CloudRequestResult.NETWORK_ERROR:
                SetStatusText("Couldn't retrieve imports<br>No internet ? ", hideRefresh: false);
                break;
            case CloudRequestResult.ERROR:
                SetStatusText("Error: request failed", hideRefresh: true);
                break;
            // Whatever is not one of the failures above counts as success.
            default:
                m_importsOwner = CloudManager.Instance.GetUserID();
                // Turned round to have the newest in front, where TakeImport also inserts. The
                // filter runs before the pages are counted, so kinds without a place here leave no
                // gaps.
                m_imports = [.. Enumerable.Reverse(result.GetImportList()).Where(IsShown).Select(WithPlainVideoId)];
                DisplayImports(0);
                break;
        }
    }

    public void OnItemPressed(I_GridDisplayItem item) => ShowInImportWindow(item);
    /// <summary>
    /// The grid gives its cards back here, and they are destroyed rather than reused;
    /// ShowImportPage makes new ones each time.
    /// </summary>
    public void DoneWithItem(I_GridDisplayItem item) => item.GetSceneObject().Destroy();

    private static bool IsShown(BrelunImport import) =>
        import.type is BrelunImport.ImportType.IMAGE or BrelunImport.ImportType.SKETCHFAB or BrelunImport.ImportType.BRELUN_ASSET or BrelunImport.ImportType.YOUTUBE;

    /// <summary>
    /// Puts the video id in place of a YouTube import's data; other kinds pass unchanged.
    /// </summary>
    private static BrelunImport WithPlainVideoId(BrelunImport import)
    {
        if (import.type == BrelunImport.ImportType.YOUTUBE)
            import.data = ImportLinks.VideoIdOf(import.data);
        return import;
    }

    /// <summary>Adds something to the imports that was brought into the room, maybe not for the first time.</summary>
    private void TakeImport(BrelunImport import)
    {
        // Without a fetched list of this user there is nothing to add to; the next fetch builds
        // the list anew.
        if (m_imports is null || m_importsOwner != CloudManager.Instance.GetUserID())
            return;
        // Type and data together tell whether two imports are the same. A known one is taken out
        // first, so it moves to the front instead of standing there twice.
        m_imports.RemoveAll(known => (known.type, known.data) == (import.type, import.data));
        m_imports.Insert(0, import);
        // While the page is hidden only the list changes; OnEnabled draws it later.
        if (SceneObject.IsActiveInHierarchy)
            DisplayImports(m_currentPage);
    }

    private void RetrieveImports()
    {
        if (!CloudManager.Instance.IsAuthenticated())
        {
            Log.Error("can't retrieve imports without auth");
            return;
        }
        if (m_refreshCooldown.IsOnCooldown())
        {
            FloatingTextManager.Instance.Display("Wait a little longer", m_refreshButton.Transform.Position);
            return;
        }
        // Started before the request goes out, so the wait also follows a request that fails.
        m_refreshCooldown.StartCooldown(k_secondsBetweenFetches);
        // Comes before the message because it hides the status text, and before the list is
        // dropped because it also takes the page buttons away.
        ClearResults();
        SetStatusText("Connecting...", hideRefresh: true);
        // From here until a good answer there is no list, so reopening after a failure fetches
        // again.
        m_imports = null;
        if (!CloudManager.Instance.PerformCloudRequest(GetImportsCloudRequest.CreateRequest(this)))
            SetStatusText("Fetch Error", hideRefresh: false);
    }

    private void ClearResults()
    {
        m_statusText.Hide();
        m_gridDisplay.ClearCurrentItems();
        m_more.SetActive(false);
        // With 0 here ShowPageButtons hides both buttons, whatever m_currentPage holds.
        m_totalPages = 0;
        ShowPageButtons();
    }

    private void SetStatusText(string text, bool hideRefresh)
    {
        m_statusText.Show(text);
        m_titleLine.Show(m_refreshButton.SceneObject, !hideRefresh);
    }

    private void DisplayImports(int page)
    {
        m_titleLine.Show(m_refreshButton.SceneObject, true);
        // Covers both a missing and an empty list, so ShowImportPage is reached only with at least
        // one import.
        if (m_imports is not { Count: > 0 } imports)
        {
            m_statusText.Show("No imports<br><br>Import images and more @<br>" + World.Web.WithHost(ServiceAddresses.Current.Share),
                Icons.Web, "Open this page", OnWebSitePressed);
            return;
        }
        // Index of the last page. With room for 6 cards, 6 imports give 5 / 6 = 0, one page, and 7
        // give 6 / 6 = 1, two pages. Without the - 1, a full page would be followed by an empty
        // one.
        m_totalPages = (imports.Count - 1) / m_gridDisplay.GetGridCapacity();
        ShowImportPage(page);
    }

    private void ShowImportPage(int page)
    {
        m_currentPage = page;
        int capacity = m_gridDisplay.GetGridCapacity();
        var cards = new List<I_GridDisplayItem>();
        // With room for 6 cards, page 1 skips 6 and takes the 7th to the 12th import; Take stops
        // early on a short last page. The list is not null here: DisplayImports checks it, and the
        // page buttons are hidden before RetrieveImports drops it.
        foreach (BrelunImport import in m_imports!.Skip(page * capacity).Take(capacity))
        {
            // An import that yields no preview card is left out, and its place on the page is not
            // filled from the next one.
            if (UIManager.Instance.GeneratePreviewCard(import) is not ImportPreviewCard card)
                continue;
            card.SetImportPage(this);
            cards.Add(card);
        }
        m_gridDisplay.SetGridItems(cards);
        // Counts the cards of this page, not all imports, so a short last page offers "Add more"
        // too.
        m_more.SetActive(cards.Count <= k_oneRow);
        m_statusText.Hide();
        ShowPageButtons();
    }

    private void ShowPageButtons()
    {
        // The first condition matters after ClearResults, when m_currentPage may still be above 0
        // though nothing is shown.
        m_titleLine.Show(m_prevButton.SceneObject, m_totalPages > 0 && m_currentPage > 0);
        m_titleLine.Show(m_nextButton.SceneObject, m_currentPage < m_totalPages);
    }
}
