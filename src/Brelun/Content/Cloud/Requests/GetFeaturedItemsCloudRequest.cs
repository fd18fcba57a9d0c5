/*
 * Fetches the list of recommended assets and tells the callback which of them this program version
 * can use. ExecuteAsTask puts each answer into a new RemoteFeaturedItemsList, which
 * FinalizeRequest delivers with its status. The list does its own parsing and compares the version
 * in each item with that of the program. Items that are too new stay in the list and are only
 * marked, so the receiver has to look at the flag.
 */
using Platform.Web;

namespace Brelun.Content.Cloud;

public interface I_FetchFeaturedItemsCallback
{
    void FetchFeaturedItemsComplete(RemoteFeaturedItemsList list);
}

/// <summary>Asks which published things are recommended.</summary>
public sealed class GetFeaturedItemsCloudRequest : CloudRequest
{
    private const string k_fetchListPath = "/featured";

    private I_FetchFeaturedItemsCallback? m_callback;
    private RemoteFeaturedItemsList m_fetchedDetails = new();

    public static I_CloudRequest CreateRequest(I_FetchFeaturedItemsCallback callback)
    {
        var request = Create<GetFeaturedItemsCloudRequest>("GetFeaturedItems");
        request.m_callback = callback;
        return request;
    }

    public override bool Validate() => m_callback.IsAlive();

    public override void ExecuteAsTask(string serverURL) => AskCloud(serverURL + k_fetchListPath, "-", answer =>
    {
        // A new list for each run, since LoadFromJSON only appends and would otherwise add to the
        // items of an earlier run.
        m_fetchedDetails = new RemoteFeaturedItemsList();
        if (HasAnswer(answer))
            m_fetchedDetails.LoadFromJSON(answer.Text);
        else
            m_fetchedDetails.status = RemoteFeaturedItemsList.RequestStatus.NETWORK_ERROR;
    });

    public override void FinalizeRequest(bool shouldReportError) => m_callback.OrNull()?.FetchFeaturedItemsComplete(m_fetchedDetails);
}

public sealed class RemoteFeaturedItemsList
{
    public RequestStatus status;
    public readonly List<Item> m_featuredItems = [];

    public enum RequestStatus { OK = 0, INVALID = 1, NETWORK_ERROR = 2 }

    /// <param name="compatibleGameVersion">This program is new enough for it.</param>
    public sealed record Item(string? assetId, bool compatibleGameVersion);

    internal void LoadFromJSON(string text)
    {
        // Stays INVALID unless both nodes are found; a list without items still ends as OK.
        status = RequestStatus.INVALID;
        Json data = Json.Parse(text)["data"], featured = data["featured"];
        if (!data.Exists)
            Log.Warning("data node was null");
        else if (!featured.Exists)
            Log.Warning("featured node was null");
        else
        {
            foreach (Json item in featured.Items)
            {
                // Only warns: without the node there is no version to read, and the item is added
                // as incompatible.
                if (!item["meta"].Exists)
                    Log.Warning("meta node was null");
                // With a program of version 1.4.0, an item with "1.3.9" or "1.4.0" is compatible
                // and one with "1.5.0" isn't. A version that is missing or can't be parsed makes
                // it incompatible too.
                bool isCompatible = Version.TryParse(item["meta"]["version"].Text, out Version? version) && version <= AppVersion.Number;
                m_featuredItems.Add(new Item(item["uid"].Text, isCompatible));
            }
            status = RequestStatus.OK;
        }
    }
}
