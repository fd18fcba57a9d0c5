/*
 * Searches GIPHY for one page of GIFs or stickers and gives the results to a callback.
 * CreateRequest keeps the words, rating and page, from which Address builds the link only when
 * ExecuteAsTask runs. The answer fills a new GiphySearchResults, and FinalizeRequest delivers it
 * unless CancelRequest has removed the callback. Further pages need a new request with another
 * offset.
 */
using Platform.Web;

namespace Brelun.Content.Cloud;

public interface I_GiphySearchCallback
{
    void SearchComplete(GiphySearchResults results);
}

/// <summary>Asks for one page of GIFs or stickers that match some words.</summary>
public sealed class SearchGiphyCloudRequest : CloudRequest
{
    private I_GiphySearchCallback? m_callback;
    private GiphySearchResults m_searchResults = new();
    private string[] m_searchKeywords = [];
    private int m_pageSize = 24;
    private int m_pageOffset;
    private string m_searchEndpoint = "";
    private CONTENT_RATING m_contentRating = CONTENT_RATING.R;

    public enum CONTENT_RATING { G = 0, PG = 1, PG13 = 2, R = 3 }

    public static I_CloudRequest CreateRequest(I_GiphySearchCallback callback, string? searchText, bool stickersOnly, CONTENT_RATING contentRating,
        int pageSize, int pageOffset)
    {
        var request = Create<SearchGiphyCloudRequest>("GiphySearch");
        request.m_callback = callback;
        // No text gives no words and thus an empty q. Split keeps empty entries, so two spaces in
        // a row become two plus signs in the address.
        request.m_searchKeywords = searchText?.Split(' ') ?? [];
        // Both addresses are bases without the last step; Address appends /search to either.
        request.m_searchEndpoint = stickersOnly ? CloudManager.Instance.m_giphyStickerSearchURL : CloudManager.Instance.m_giphyGIFSearchURL;
        (request.m_contentRating, request.m_pageSize, request.m_pageOffset) = (contentRating, pageSize, pageOffset);
        return request;
    }

    public override bool Validate() => m_callback.IsAlive();

    /// <summary>
    /// The server address passed in isn't used, since the search goes to GIPHY's own endpoint.
    /// </summary>
    public override void ExecuteAsTask(string serverURL) => Ask(new WebRequest(Address) { LargestAnswer = SearchAnswers.k_largestPage }, answer =>
    {
        m_searchResults = new GiphySearchResults { httpCode = answer.Code };
        if (HasAnswer(answer))
            m_searchResults.LoadFromJSON(answer.Text);
        else
            m_searchResults.status = GiphySearchResults.RequestStatus.NETWORK_ERROR;
    });

    /// <summary>Ends the search. Nobody gets its answer, which could be taken for that of the next one.</summary>
    public override void CancelRequest() => m_callback = null;

    /// <summary>
    /// A cancelled request still comes through here, but finds the callback null and tells nobody.
    /// </summary>
    public override void FinalizeRequest(bool shouldReportError) => m_callback.OrNull()?.SearchComplete(m_searchResults);

    /// <summary>
    /// Words are escaped one by one and joined afterwards, so that the plus signs between them stay
    /// separators: "tom &amp; jerry" becomes tom+%26+jerry, and a plus within a word becomes %2B.
    /// </summary>
    private string Address => $"{m_searchEndpoint}/search?q={string.Join('+', m_searchKeywords.Select(Uri.EscapeDataString))}"
        + $"&api_key={CloudManager.Instance.m_giphyAPIKey}&limit={m_pageSize}&offset={m_pageOffset}&rating={Rating}";

    /// <summary>
    /// Everything but the three named ratings falls to "r", the widest one, and so would a new enum
    /// member without a case here.
    /// </summary>
    private string Rating => m_contentRating switch
    {
        CONTENT_RATING.G => "g",
        CONTENT_RATING.PG => "pg",
        CONTENT_RATING.PG13 => "pg-13",
        _ => "r",
    };
}
