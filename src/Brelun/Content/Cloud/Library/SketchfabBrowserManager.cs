/*
 * Turns search settings into a web address, asks the model library for it page by page, and keeps
 * one record per model under its uid. The address is stored first; RequestPage adds a cursor and
 * sends it, and HandleSearch turns the answer into records and notes the cursors of the
 * neighbouring pages. Details of a single model are fetched separately and completed in the same
 * record. Results go to the two callbacks given to the constructor. The manager's API must exist
 * before construction, which already sends a request, and a search must come before paging or
 * repeating.
 */
using System.Globalization;
using Brelun.Content.Cloud;
using Platform.Web;

namespace Brelun.Sketchfab;

/// <summary>Searches the model library, and keeps a record of every model that was ever seen.</summary>
public sealed class SketchfabBrowserManager
{
    public const string ALL_CATEGORIES = "All categories";

    /// <summary>
    /// A missing cursor is held as this text, not as a null reference, so checks must compare with
    /// it.
    /// </summary>
    private const string k_none = "null";
    /// <summary>
    /// No request sends this number. It must match the library's own page size, or TakeCursors
    /// computes a wrong previous page.
    /// </summary>
    private const int k_pageSize = 24;

    private readonly SketchfabManager m_manager;
    private readonly SketchfabSearchCallback m_searchCallback;
    private readonly SketchfabModelCallback m_modelDetailsCallback;
    /// <summary>
    /// Entries are added or replaced but not removed, so a model keeps its details across searches.
    /// </summary>
    private readonly Dictionary<string, SketchfabModel> m_sketchfabModels = [];
    private readonly List<(string Name, string Slug)> m_categories = [];
    private bool m_hasAskedForCategories;
    /// <summary>
    /// Compared by reference in the callbacks of RequestPage to tell the newest search from older
    /// ones.
    /// </summary>
    private SketchfabRequest? m_currentSearch;
    private string m_lastQuery = "";
    /// <summary>
    /// Empty for a first page, else the whole parameter such as "&amp;cursor=24", ready to be
    /// appended again.
    /// </summary>
    private string m_lastCursor = "";
    private string m_prevCursor = "";
    private string m_nextCursor = "";

    internal SketchfabBrowserManager(SketchfabManager manager, SketchfabSearchCallback searchCallback, SketchfabModelCallback detailsCallback)
    {
        (m_manager, m_searchCallback, m_modelDetailsCallback) = (manager, searchCallback, detailsCallback);
        checkValidity();
    }

    /// <param name="searchResults">Null when the search failed.</param>
    public delegate void SketchfabSearchCallback(int resultCode, List<SketchfabModel>? searchResults);

    /// <summary>Stands for every model whose own picture has not arrived.</summary>
    public static Texture _defaultThumbnail => World.Current.Service<DefaultThumbnail>().Picture;

    /// <summary>Asks for the categories, if nobody has.</summary>
    public void checkValidity()
    {
        if (!m_hasAskedForCategories)
            fetchCategories();
    }

    public void fetchCategories()
    {
        // Set on sending, not on the answer, so that checkValidity doesn't ask twice while the
        // first request is under way.
        m_hasAskedForCategories = true;
        m_categories.Clear();
        var request = new SketchfabRequest(SketchfabManager.Urls.categoryEndpoint);
        request.setCallback((string answer) =>
        {
            // Cleared again here because two overlapping fetches would otherwise both add their
            // categories.
            m_categories.Clear();
            m_categories.Add((ALL_CATEGORIES, ""));
            foreach (Json category in Utils.JSONParse(answer)["results"].Items)
                m_categories.Add((category["name"].Text ?? "", category["slug"].Text ?? ""));
        });
        m_manager.GetAPI().registerRequest(request);
    }

    public List<string> getCategories() => [.. m_categories.Select(static category => category.Name)];

    /// <summary>
    /// The upper bound comes before the lower one, and both have the same type, so the compiler
    /// won't notice swapped arguments.
    /// </summary>
    public void search(string query, bool staffpicked, bool animated, SORT_BY sortby, string categoryName, TRIANGLES_FILTER maxFaceCount,
        TRIANGLES_FILTER minFaceCount, bool myModels)
    {
        string address = myModels ? SketchfabManager.Urls.ownModelsSearchEndpoint : SketchfabManager.Urls.searchEndpoint;
        // Escaping keeps the text within its parameter: "a&b" is sent as "a%26b" and doesn't begin
        // another one.
        if (query.Length > 0)
            address += $"&q={Uri.EscapeDataString(query)}";
        if (minFaceCount != TRIANGLES_FILTER.ANY)
            address += $"&min_face_count={GetTrianglesString(minFaceCount)}";
        if (maxFaceCount != TRIANGLES_FILTER.ANY)
            address += $"&max_face_count={GetTrianglesString(maxFaceCount)}";
        if (staffpicked)
            address += "&staffpicked=true";
        if (animated)
            address += "&animated=true";
        address += sortby switch
        {
            SORT_BY.LIKES => "&sort_by=-likeCount",
            SORT_BY.VIEWS => "&sort_by=-viewCount",
            SORT_BY.RECENT => "&sort_by=-publishedAt",
            _ => "",
        };
        // Find gives a tuple of nulls when no name matches, and ALL_CATEGORIES has an empty slug.
        // Neither passes the pattern, so both search without a category.
        if (m_categories.Find(category => category.Name == categoryName).Slug is { Length: > 0 } slug)
            address += $"&categories={slug}";
        // Kept without a cursor, so that each page of this search can append its own.
        m_lastQuery = address;
        RequestPage("");
    }

    public static string GetTrianglesString(TRIANGLES_FILTER bound) => bound switch
    {
        TRIANGLES_FILTER.K10 => "10000",
        TRIANGLES_FILTER.K50 => "50000",
        TRIANGLES_FILTER.K100 => "100000",
        TRIANGLES_FILTER.K150 => "150000",
        _ => "",
    };

    /// <summary>
    /// The cursor is empty before the first answer, and k_none once an answer has named no further
    /// page.
    /// </summary>
    public bool hasNextResults() => m_nextCursor is not ("" or k_none);
    public bool hasPreviousResults() => m_prevCursor is not ("" or k_none);

    public void RequestSameResults() => RequestPage(m_lastCursor);

    public void requestNextResults()
    {
        if (!hasNextResults())
            Log.Error("No next results");
        RequestPage($"&cursor={m_nextCursor}");
    }

    public void requestPreviousResults()
    {
        if (!hasPreviousResults())
            Log.Error("No previous results");
        RequestPage($"&cursor={m_prevCursor}");
    }

    /// <summary>
    /// Counts what all searches and detail fetches have left behind, not the hits of the latest
    /// search.
    /// </summary>
    [Agreed]
    public bool hasResults() => m_sketchfabModels.Count > 0;
    [Agreed]
    public IReadOnlyDictionary<string, SketchfabModel> getResults() => m_sketchfabModels;
    [Agreed]
    public bool isInModels(string uid) => m_sketchfabModels.ContainsKey(uid);
    public SketchfabModel? getModel(string uid) => m_sketchfabModels.GetValueOrDefault(uid);
    public bool IsModelDetailsReady(string uid) => getModel(uid)?.HasDetails() ?? false;

    public void fetchModelDetails(string uid, ResultCodeCallback? failCallback)
    {
        // An unknown uid gets a bare record at once, because the answer's callback looks the model
        // up in the dictionary.
        SketchfabModel model = getModel(uid) ?? Keep(new SketchfabModel(m_manager, uid));
        if (model.HasDetails())
        {
            Log.Error("We already had details, why don't you check first?");
            m_modelDetailsCallback(model);
            return;
        }
        var request = new SketchfabRequest(Utils.buildModelFetchUrl(uid));
        request.setCallback((string answer) =>
        {
            Json details = Utils.JSONParse(answer);
            if (getModel(details["uid"].Text ?? "") is not { } known)
                return;
            // A record made from a bare uid has no name yet and needs the general data first; one
            // found by a search got them in HandleSearch.
            if (known.name is null)
                known.Fill(details);
            known.FillDetails(details);
            m_modelDetailsCallback(known);
        });
        if (failCallback is not null)
            request.setFailedCallback(failCallback);
        m_manager.GetAPI().registerRequest(request);
    }

    /// <summary>Frees the pictures that nobody shows.</summary>
    public void ReleaseUnusedModels()
    {
        // Only memory is released. The records stay in the dictionary and can still be found by
        // uid.
        foreach (SketchfabModel model in m_sketchfabModels.Values)
            if (!model.IsInUse())
                model.ReleaseMemory();
    }

    private SketchfabModel Keep(SketchfabModel model) => m_sketchfabModels[model.uid] = model;

    /// <param name="cursor">Empty for a new search.</param>
    private void RequestPage(string cursor)
    {
        m_lastCursor = cursor;
        // Only a first page releases pictures; turning to another page leaves them in place.
        if (cursor.Length == 0)
            ReleaseUnusedModels();
        // The logger is fetched for each request because the manager may have replaced it. Ask
        // adds the login only where the address is the library's own.
        SketchfabRequest request = m_manager.GetLogger().Ask(m_lastQuery + cursor);
        m_currentSearch = request;
        // A late answer would be taken for that of the newer search.
        request.setCallback((string text) =>
        {
            if (request == m_currentSearch)
                HandleSearch(text);
        });
        // The receiver gets null instead of a list, and the code tells why. The failure of a
        // superseded search is not reported.
        request.setFailedCallback((long code) =>
        {
            if (request == m_currentSearch)
                m_searchCallback((int)code, null);
        });
        m_manager.GetAPI().registerRequest(request);
    }

    private void HandleSearch(string text)
    {
        Json answer = Utils.JSONParse(text);
        if (answer["cursors"] is { Exists: true } cursors)
            TakeCursors(cursors["previous"].Text ?? k_none, cursors["next"].Text ?? k_none);
        var results = new List<SketchfabModel>();
        foreach (Json result in answer["results"].Items)
        {
            if (result["uid"].Text is not { Length: > 0 } uid)
                continue;
            // A known model keeps its record, with whatever details it already has; only a new one
            // is filled from the search result.
            if (getModel(uid) is not { } model)
                (model = Keep(new SketchfabModel(m_manager, uid))).Fill(result);
            results.Add(model);
        }
        m_searchCallback(200, results);
    }

    /// <summary>
    /// Notes where the pages before and after this one begin. The library names none before it, though its cursors are
    /// plain numbers.
    /// </summary>
    private void TakeCursors(string previous, string next)
    {
        (m_prevCursor, m_nextCursor) = (previous, next);
        // A previous cursor that the library does name is used as it is. Without a next one there
        // is no number to reckon from.
        if (previous != k_none || next is k_none or "")
            return;
        // The next page's offset lies two pages after the previous one's. With 24 to a page, next
        // 72 gives 72 - 48 = 24, and next 48 gives 0, the first page. Next 24 means the first page
        // is showing, so none is set.
        if (!int.TryParse(next, CultureInfo.InvariantCulture, out int offset))
            Log.Error($"Exception while trying to process next cursor: {next}");
        else if (offset >= 2 * k_pageSize)
            m_prevCursor = (offset - 2 * k_pageSize).ToString(CultureInfo.InvariantCulture);
    }
}
