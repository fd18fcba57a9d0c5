using Platform.Web;

namespace Brelun.Content.Cloud;

public interface I_FetchRemoteAssetDetailsCallback
{
    void FetchRemoteAssetDetailsComplete(RemoteAssetDetails details);
}

/// <summary>Asks what a published thing is and where its files are.</summary>
public sealed class FetchAssetDetailsCloudRequest : CloudRequest
{
    private const string k_fetchDetailsPath = "/asset";

    private string? m_assetId;
    private int m_trackingId;
    private I_FetchRemoteAssetDetailsCallback? m_callback;
    private RemoteAssetDetails? m_fetchedDetails;

    /// <param name="trackingId">The scanned code that led to it, or 0.</param>
    public static I_CloudRequest CreateRequest(string assetId, int trackingId, I_FetchRemoteAssetDetailsCallback callback)
    {
        var request = Create<FetchAssetDetailsCloudRequest>("FetchAssetDetails");
        (request.m_assetId, request.m_trackingId, request.m_callback) = (assetId, trackingId, callback);
        return request;
    }

    public override bool Validate() => m_assetId is not null && m_callback.IsAlive();

    public override void ExecuteAsTask(string serverURL) =>
        AskCloud(serverURL + k_fetchDetailsPath, $$"""{"uid":{{Json.Quote(m_assetId)}}}""", answer =>
        {
            m_fetchedDetails = new RemoteAssetDetails { codeTrackingId = m_trackingId };
            if (HasAnswer(answer))
                m_fetchedDetails.LoadFromJSON(m_assetId!, answer.Text);
            else
                m_fetchedDetails.status = RemoteAssetDetails.RemoteAssetCodeStatus.NETWORK_ERROR;
        });

    public override void FinalizeRequest(bool shouldReportError)
    {
        if (m_callback.IsAlive() && m_fetchedDetails is not null)
            m_callback.FetchRemoteAssetDetailsComplete(m_fetchedDetails);
        else
            Log.Warning("invalid remote assets request!");
    }
}
