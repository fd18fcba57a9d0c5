using Platform.Web;
using static Brelun.Core.RemoteAssetDetails;

namespace Brelun.Content.Cloud;

public interface I_FetchRemoteAssetDetailsCallback
{
    void FetchRemoteAssetDetailsComplete(RemoteAssetDetails details);
}

/// <summary>
/// Asks what a published thing is and where its files are. What the present services don't have may lie in the program's own, or at
/// the room server where it was published, or where the user was last.
/// </summary>
public sealed class FetchAssetDetailsCloudRequest : CloudRequest
{
    private const string k_fetchDetailsPath = "/asset";

    /// <summary>Room servers that are still to be asked; null is the program's own services.</summary>
    private readonly Queue<string?> m_otherServers = [];

    private string? m_assetId;
    private int m_trackingId;
    private I_FetchRemoteAssetDetailsCallback? m_callback;
    private WebRequest m_question = null!;
    private RemoteAssetDetails? m_fetchedDetails;

    /// <param name="trackingId">The scanned code that led to it, or 0.</param>
    public static I_CloudRequest CreateRequest(string assetId, int trackingId, I_FetchRemoteAssetDetailsCallback callback)
    {
        var request = Create<FetchAssetDetailsCloudRequest>("FetchAssetDetails");
        (request.m_assetId, request.m_trackingId, request.m_callback) = (assetId, trackingId, callback);
        return request;
    }

    public override bool Validate() => m_assetId is not null && m_callback.IsAlive();

    public override void ExecuteAsTask(string serverURL)
    {
        m_question = WebRequest.PostJson(serverURL + k_fetchDetailsPath, $$"""{"uid":{{Json.Quote(m_assetId)}}}""");
        if (CloudManager.Instance.IsBuiltIn)
            foreach (string? server in new[] { null, AssetLinks.FindServer(m_assetId!), NetManager.Instance.RememberedServer }.Distinct())
                m_otherServers.Enqueue(server);
        World.Web.Send(this, CloudManager.Instance.AddAuthorizationHeaders(m_question), answer =>
        {
            m_httpCode = answer.Code;
            m_fetchedDetails = Read(answer);
            LookElsewhere();
        });
    }

    public override void FinalizeRequest(bool shouldReportError)
    {
        if (m_callback.IsAlive() && m_fetchedDetails is not null)
            m_callback.FetchRemoteAssetDetailsComplete(m_fetchedDetails);
        else
            Log.Warning("invalid remote assets request!");
    }

    private RemoteAssetDetails Read(WebTransfer answer, Uri? home = null)
    {
        var details = new RemoteAssetDetails { codeTrackingId = m_trackingId, Home = home };
        if (HasAnswer(answer))
            details.LoadFromJSON(m_assetId!, answer.Text);
        else
            details.status = RemoteAssetCodeStatus.NETWORK_ERROR;
        return details;
    }

    private void LookElsewhere()
    {
        if (m_fetchedDetails!.status == RemoteAssetCodeStatus.INVALID && World.ServiceOrNull<I_ServiceFinder>() is { } finder
            && m_otherServers.TryDequeue(out string? server))
            World.Background.Run(this, finder.Find(server, isAtHome: false).WaitAsync, place => LookAt(server, place), _ => LookElsewhere());
        else
            CloudManager.Instance.CloudRequestComplete(this);
    }

    /// <param name="place">The program's own services if nobody answers at the server.</param>
    private void LookAt(string? server, ServicePlace? place)
    {
        bool isSilent = server is not null && place is not { Name.Length: > 0 };
        if (isSilent && server != NetManager.k_thisComputer)
            m_fetchedDetails!.SilentServer ??= server;
        if (isSilent || place is null || place.Home == CloudManager.Instance.HomeOf(m_question.Address))
        {
            LookElsewhere();
            return;
        }
        World.Web.Know(place.Home.AbsoluteUri);
        // Without the login: that is for the present services only.
        World.Web.Send(this, m_question with { Home = place.Home }, answer =>
        {
            if (Read(answer, place.Home) is { status: not (RemoteAssetCodeStatus.INVALID or RemoteAssetCodeStatus.NETWORK_ERROR) } found)
                m_fetchedDetails = found;
            LookElsewhere();
        });
    }
}
