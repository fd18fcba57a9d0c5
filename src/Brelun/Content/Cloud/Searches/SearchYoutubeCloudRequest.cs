/*
 * Searches YouTube for one page of videos and turns them into imports. CreateRequest keeps the
 * escaped words and the page token, ExecuteAsTask builds the address from the current
 * ServiceAddresses, and the answer fills a new YoutubeSearchResults. FinalizeRequest hands that to
 * the callback, unless CancelRequest has cleared it. To turn pages, the receiver makes a new
 * request with one of the two tokens in the results.
 */
using Platform.Web;

namespace Brelun.Content.Cloud;

public interface I_YoutubeSearchCallback
{
    void SearchComplete(YoutubeSearchResults results);
}

/// <summary>Asks for one page of films that match some words.</summary>
public sealed class SearchYoutubeCloudRequest : CloudRequest
{
    private I_YoutubeSearchCallback? m_callback;
    private YoutubeSearchResults m_searchResults = new();
    /// <summary>
    /// Already escaped by CreateRequest, so it goes into the address as it is; escaping it again
    /// would turn %20 into %2520.
    /// </summary>
    private string m_searchString = "";
    private string? m_pageToken;
    private int m_maxResults;

    public static I_CloudRequest CreateRequest(I_YoutubeSearchCallback callback, string? searchText, string? pageToken, int maxResults)
    {
        // A null search text becomes an empty one. The page token is kept raw and is escaped only
        // when the address is built.
        var request = Create<SearchYoutubeCloudRequest>("YTSearch");
        (request.m_callback, request.m_searchString, request.m_pageToken, request.m_maxResults) =
            (callback, Uri.EscapeDataString(searchText ?? ""), pageToken, maxResults);
        return request;
    }

    public override bool Validate() => m_callback.IsAlive();

    public override void ExecuteAsTask(string serverURL)
    {
        ServiceAddresses services = ServiceAddresses.Current;
        string address = $"{services.VideoData}/youtube/v3/search/?q={m_searchString}&type=video&maxResults={m_maxResults}&part=snippet,id&key={services.VideoKey}";
        // Without a token the parameter is left out altogether, which asks for the first page.
        if (m_pageToken is not null)
            address += "&pageToken=" + Uri.EscapeDataString(m_pageToken);
        Ask(new WebRequest(address) { LargestAnswer = SearchAnswers.k_largestPage }, answer =>
        {
            // Keeps the web code even when the answer can't be used, so the receiver can tell
            // failures apart that share NETWORK_ERROR.
            m_searchResults = new YoutubeSearchResults { httpCode = answer.Code };
            if (HasAnswer(answer))
                m_searchResults.LoadFromJSON(answer.Text);
            else
                m_searchResults.status = YoutubeSearchResults.RequestStatus.NETWORK_ERROR;
        });
    }

    /// <summary>The answer could be taken for that of the next search: nobody gets it.</summary>
    public override void CancelRequest() => m_callback = null;

    public override void FinalizeRequest(bool shouldReportError) => m_callback.OrNull()?.SearchComplete(m_searchResults);
}

public sealed class YoutubeSearchResults
{
    private readonly List<BrelunImport> m_results = [];

    public RequestStatus status = RequestStatus.OK;
    /// <summary>
    /// Stands for failure until an answer brings its own code.
    /// </summary>
    public int httpCode = 400;
    /// <summary>
    /// Null when the answer names no further page, as at the end of the results; the other token is
    /// null on the first page in the same way.
    /// </summary>
    public string? nextPageToken;
    public string? previousPageToken;

    public enum RequestStatus { OK = 0, INVALID = 1, NETWORK_ERROR = 2 }

    public IReadOnlyList<BrelunImport> GetResults() => m_results;

    internal void LoadFromJSON(string text)
    {
        // The tokens are read before it is known whether there are items, so they can be set even
        // if the status ends as INVALID.
        Json page = Json.Parse(text), items = page["items"];
        (nextPageToken, previousPageToken) = (page["nextPageToken"].Text, page["prevPageToken"].Text);
        foreach (Json item in items.Items)
        {
            // The id lies beside the snippet and not in it, so both are read separately and joined
            // in YTData, which makes the import.
            YouTubeDataStructures.SetSnippet(item["snippet"], out YTSnippet snippet);
            m_results.Add(new YTData(item["id"]["videoId"].Text, snippet).ToImport());
        }
        // Decided by whether the node is there and not by the number of results: a search that
        // matches nothing isn't an error.
        status = items.Exists ? RequestStatus.OK : RequestStatus.INVALID;
    }
}
