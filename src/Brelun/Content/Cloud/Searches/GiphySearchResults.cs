/*
 * Turns one page of GIPHY's JSON into imports of type IMAGE, together with the numbers needed for
 * paging. LoadFromJSON checks the page, passes each item to Add and then reads the pagination. Add
 * skips an item without a usable picture, so there may be fewer results than thisPageCount says.
 * The request that owns the object sets httpCode, and the status when there is no answer to parse.
 */
using Platform.Web;

namespace Brelun.Content.Cloud;

/// <summary>One page of a search for GIFs.</summary>
public sealed class GiphySearchResults
{
    /// <summary>Stands before the authors of what was found there.</summary>
    internal const string k_source = "GIPHY";

    private const string k_author = " by ";

    private readonly List<BrelunImport> m_results = [];

    public RequestStatus status = RequestStatus.OK;
    /// <summary>
    /// Counts as a failure until the request puts in the code of a real answer.
    /// </summary>
    public int httpCode = 400;
    public int thisPageCount;
    public int pageOffset;

    /// <summary>Number of results on all pages; the largest number when it isn't known.</summary>
    public int total_results = -1;

    public enum RequestStatus { OK = 0, INVALID = 1, NETWORK_ERROR = 2 }

    public IReadOnlyList<BrelunImport> GetResults() => m_results;

    internal void LoadFromJSON(string text)
    {
        status = RequestStatus.INVALID;
        Json page = Json.Parse(text), data = page["data"];
        if (!data.Exists)
        {
            Log.Warning("data node was null");
            return;
        }
        foreach (Json item in data.Items)
            Add(item);
        // A page without this node is still OK: offset and count remain 0 and the total remains
        // -1.
        if (page["pagination"] is { Exists: true } pagination)
        {
            pageOffset = pagination["offset"].Number;
            thisPageCount = pagination["count"].Number;
            total_results = pagination["total_count"] is { Exists: true } total ? total.Number : int.MaxValue;
        }
        status = RequestStatus.OK;
    }

    private void Add(Json item)
    {
        if (item["images"] is not { Exists: true } images)
        {
            Log.Warning("null images node!");
            return;
        }
        // The downsized picture is what gets imported, so an item without its address is useless
        // and is left out. A missing preview is no obstacle and becomes "".
        if (images["downsized"]["url"].Text is not { Length: > 0 } picture)
        {
            Log.Warning("invalid image url");
            return;
        }
        string title = item["title"].Text ?? "", user = item["username"].Text ?? "";
        // The author has a field of its own, so it is cut from the title: with a user, "Cat Jump
        // GIF by Studio" has the pattern at 12 and becomes "Cat Jump GIF". The cut is at the first
        // match. A title that begins with the pattern is left whole, since nothing would remain.
        if (user.Length > 0 && title.IndexOf(k_author, StringComparison.Ordinal) is var end and > 0)
            title = title[..end];
        m_results.Add(new BrelunImport
        {
            type = BrelunImport.ImportType.IMAGE,
            title = SearchAnswers.ReadableText(title),
            author = k_source + ":" + SearchAnswers.ReadableText(user),
            data = picture,
            extraData = images["preview_gif"]["url"].Text ?? "",
        });
    }
}
