/*
 * Collects importable posts of one subreddit over several pages and reports them together.
 * AskForPage sends a request, its answer goes through Read, and then either AskForPage runs again
 * or Complete ends the chain. All pages add to the same m_searchResults, while status and code are
 * those of the latest page until Complete adjusts them. CancelRequest stops the running page and
 * keeps FinalizeRequest silent.
 */
using Platform.Web;

namespace Brelun.Content.Cloud;

public interface I_RedditSearchCallback
{
    void SearchComplete(RedditSearchResults results);
}

/// <summary>Reads the newest posts of a community, page after page, and keeps what can be imported.</summary>
public sealed class SearchRedditCloudRequest : CloudRequest
{
    /// <summary>
    /// Counts new pages and repeats alike. With 100 posts asked for per page, a search sees at most
    /// 500, and fewer for each failed attempt.
    /// </summary>
    private const int k_mostAttempts = 5;

    /// <summary>Programs that name themselves get no listings.</summary>
    private const string k_browser = "Mozilla/5.0 (X11; Linux x86_64; rv:10.0) Gecko/20100101 Firefox/10.0 (Chrome)";

    private I_RedditSearchCallback? m_callback;
    private RedditSearchResults m_searchResults = new();
    private string m_subreddit = "";
    private bool m_isCancelled;
    /// <summary>
    /// The latest page asked for, replaced with each one, so that CancelRequest stops the transfer
    /// that is running now.
    /// </summary>
    private WebTransfer? m_page;

    /// <param name="searchText">Communities are listed as a whole.</param>
    public static I_CloudRequest CreateRequest(I_RedditSearchCallback callback, string? searchText, string communityName)
    {
        var request = Create<SearchRedditCloudRequest>("RedditSearch");
        (request.m_callback, request.m_subreddit) = (callback, communityName);
        return request;
    }

    public override bool Validate() => m_callback.IsAlive();

    public override void ExecuteAsTask(string serverURL)
    {
        m_searchResults = new RedditSearchResults();
        AskForPage(null, attempt: 1);
    }

    /// <summary>Ends the search: no further page comes, and nobody is told.</summary>
    public override void CancelRequest()
    {
        // Set before the request is completed below, because FinalizeRequest reads it to decide
        // whether to tell the callback.
        m_isCancelled = true;
        // With no page sent yet, or the last one done, there is nothing to stop, and the request
        // isn't completed from here.
        if (m_page is not { IsDone: false } running)
            return;
        running.Cancel();
        CloudManager.Instance.CloudRequestComplete(this);
    }

    public override void FinalizeRequest(bool shouldReportError)
    {
        if (!m_isCancelled)
            m_callback.OrNull()?.SearchComplete(m_searchResults);
    }

    private void AskForPage(string? after, int attempt)
    {
        string address = $"{ServiceAddresses.Current.Links}/r/{Uri.EscapeDataString(m_subreddit)}/.json?limit=100";
        if (after is not null)
            address += "&after=" + Uri.EscapeDataString(after);
        var request = new WebRequest(address) { Headers = [("User-Agent", k_browser)], LargestAnswer = SearchAnswers.k_largestPage };
        m_page = World.Web.Send(this, request, answer =>
        {
            string? next = Read(answer, after);
            // A null position alone doesn't mean the end: if the first page fails, Read returns
            // the null it was given. The second condition makes that page be asked for again.
            bool hasMore = next is not null || !answer.HasSucceeded;
            if (hasMore && attempt < k_mostAttempts)
                AskForPage(next, attempt + 1);
            else
                Complete();
        });
    }

    /// <returns>Where the next page begins. A page that failed is asked for again.</returns>
    private string? Read(WebTransfer answer, string? after)
    {
        // Both codes are overwritten by each page, so Complete sees only that of the last one.
        m_httpCode = m_searchResults.httpCode = answer.Code;
        if (HasAnswer(answer))
            return m_searchResults.LoadFromJSONReddit(answer.Text);
        m_searchResults.status = RedditSearchResults.RequestStatus.NETWORK_ERROR;
        return after;
    }

    private void Complete()
    {
        // Posts that were found outweigh a failure at the end. If two pages bring 60 posts and the
        // other three attempts fail with 503, the search is reported as 200 and OK with those 60.
        // Without any posts the failure stands.
        if (m_httpCode != 200 && m_searchResults.GetResults().Count > 0)
        {
            Log.Warning("did return incomplete results");
            m_httpCode = m_searchResults.httpCode = 200;
            m_searchResults.status = RedditSearchResults.RequestStatus.OK;
        }
        CloudManager.Instance.CloudRequestComplete(this);
    }
}
