using Platform.Web;

namespace Brelun.Content.Cloud;

/// <summary>The posts of a community that can be imported.</summary>
public sealed class RedditSearchResults
{
    /// <summary>Stands before the authors of what was found there.</summary>
    internal const string k_source = "REDDIT";

    private readonly ImportLinks m_links = new(ServiceAddresses.Current);
    private readonly List<BrelunImport> m_results = [];

    public RequestStatus status = RequestStatus.OK;
    public int httpCode = 400;

    public enum RequestStatus { OK = 0, INVALID = 1, NETWORK_ERROR = 2 }

    public IReadOnlyList<BrelunImport> GetResults() => m_results;

    /// <summary>Adds the posts of one page.</summary>
    /// <returns>Where the next one begins; null after the last.</returns>
    internal string? LoadFromJSONReddit(string text)
    {
        status = RequestStatus.INVALID;
        Json data = Json.Parse(text)["data"];
        if (!data.Exists)
        {
            Log.Warning("data node was null");
            return null;
        }
        foreach (Json child in data["children"].Items)
            Add(child["data"]);
        status = RequestStatus.OK;
        return data["after"].Text;
    }

    private void Add(Json post)
    {
        if (post["removed_by_category"].Exists || post["over_18"].Flag || m_links.Read(post["url"].Text) is not { } import)
            return;
        import.title = SearchAnswers.ReadableText(post["title"].Text);
        import.author = k_source + ":" + SearchAnswers.ReadableText(post["author"].Text);
        if (post["thumbnail"].Text is { } thumbnail && ImportLinks.IsImage(thumbnail))
            import.extraData = thumbnail;
        m_results.Add(import);
    }
}
