using Platform.Rooms.Udp;
using Platform.Web;

namespace Brelun.Content.Cloud;

/// <summary>
/// The one client of all services. It runs request objects and hands each its result in a later frame. What the
/// product's cloud refuses for an old login is asked once more with a fresh one.
/// </summary>
public sealed partial class CloudManager : Singleton<CloudManager>
{
    public const string m_previewExtension = "prev";
    public const string m_dataExtension = "dat";

    /// <summary>Those who hear when the service has taken an import from here.</summary>
    public readonly ListenerList<BrelunImport> m_onImportAdded = new();

    private const string k_graphQLPath = "/graphql";
    private const string k_refreshTokenPath = "/refresh";
    private const string k_guestPath = "/guest";

    /// <summary>Started and not yet delivered, also those that wait for a refresh.</summary>
    private readonly List<I_CloudRequest> m_pendingCloudRequests = [];

    private readonly List<I_CloudRequest> m_completedCloudRequests = [];
    private readonly List<I_CloudRequest> m_pendingTokenRefreshRequestsList = [];
    private string m_serverURL = "";
    private string m_shareURL = "";
    private bool m_pinging;

    public string m_giphyGIFSearchURL { get; private set; } = "";
    public string m_giphyStickerSearchURL { get; private set; } = "";
    public string m_giphyAPIKey { get; private set; } = "";

    /// <summary>Says so to the user when the program may not use it.</summary>
    public bool HasInternetConnection()
    {
        if (!PermissionsManager.Instance.HasPermission(DevicePermission.INTERNET))
        {
            FloatingTextManager.Instance.Display("No Internet permission!");
            PermissionsManager.Instance.RequestPermission(DevicePermission.INTERNET, null);
        }
        return World.Web.IsReachable;
    }

    /// <summary>Starts a request, whose callback is then called once, in a later frame. False when it can't run.</summary>
    public bool PerformCloudRequest(I_CloudRequest theRequest)
    {
        if (!HasInternetConnection())
        {
            Log.Warning("No internet!, check before calling me!");
            DestroyCloudRequest(theRequest);
            return false;
        }
        if (theRequest.RequiresAuthentication() && !IsAuthenticated())
        {
            Log.Warning("Not authenticated, check before calling me!");
            DestroyCloudRequest(theRequest);
            return false;
        }
        if (!theRequest.IsAlive())
        {
            Log.Error("Null cloud request!");
            return false;
        }
        if (!theRequest.Validate())
        {
            DestroyCloudRequest(theRequest);
            return false;
        }
        if (m_pendingCloudRequests.Contains(theRequest))
        {
            Log.Warning($"Already was pending cloud request for request {theRequest}");
            return false;
        }
        m_pendingCloudRequests.Add(theRequest);
        theRequest.GetSceneObject().SetParent(SceneObject);
        return Execute(theRequest);
    }

    public void CancelCloudRequest(I_CloudRequest? aRequest) => aRequest.OrNull()?.CancelRequest();

    /// <summary>A request's own word that its transfer is over.</summary>
    public void CloudRequestComplete(I_CloudRequest aRequest)
    {
        if (m_completedCloudRequests.Remove(aRequest))
            Log.Warning("how did we already have a completed fetch and we just did it again?");
        m_completedCloudRequests.Add(aRequest);
    }

    /// <summary>The same request with the login, when there is one. Only the service that gave it gets it.</summary>
    public WebRequest AddAuthorizationHeaders(WebRequest httpRequest) => m_idToken is null ? httpRequest : httpRequest with
    {
        Headers = [.. httpRequest.Headers, ("Authorization", $"Bearer {m_idToken}")],
        Home = HomeOf(httpRequest.Address),
    };

    /// <summary>The page on which everybody sees a published thing.</summary>
    public string GetShareLinkURL(string assetId)
    {
        string link = World.Web.WithHost(m_shareURL) + assetId;
        // Whoever sits at the room server's own machine may call it "localhost"; nobody else can.
        return m_place is { Name.Length: > 0 } && new Uri(link) is { IsLoopback: true } here && OwnAddress.Find() is { } address
            ? new UriBuilder(here) { Host = address.ToString() }.Uri.AbsoluteUri
            : link;
    }

    /// <summary>Address of a published thing's picture; null in other clouds than the built-in one, which alone paints them.</summary>
    internal string? FindPictureOf(string assetId) => m_shareURL.StartsWith('/') ? $"{m_shareURL}{Uri.EscapeDataString(assetId)}/picture.png" : null;

    public string GetGraphQLPath() => k_graphQLPath;

    public bool BuildAssetDownloadRequest(string? link, out string url)
    {
        url = link ?? "";
        if (link is null)
            Log.Error("the download link was null!");
        return link is not null;
    }

    /// <summary>Wakes the cloud up before it is needed.</summary>
    public void PingServer()
    {
        if (m_pinging)
            return;
        m_pinging = true;
        WebRequest ping = WebRequest.PostJson(m_serverURL + k_graphQLPath, GraphQL.Body(GraphQL.k_info));
        World.Web.Send(this, AddAuthorizationHeaders(ping), _ => m_pinging = false);
    }

    /// <summary>Puts something among the imports of who is logged in. Other clouds than the built-in one have their own ways.</summary>
    internal void AddImport(BrelunImport import)
    {
        if (!IsAuthenticated() || !IsBuiltIn)
            return;
        WebRequest request = WebRequest.PostJson(m_serverURL + k_graphQLPath, GraphQL.Body(GraphQL.CreateImport(m_userID, import)));
        World.Web.Send(this, AddAuthorizationHeaders(request), answer =>
        {
            import.importId = Json.Parse(answer.Text)["data"]["createImport"]["uid"].Text ?? "";
            if (import.importId.Length > 0)
                m_onImportAdded.Run(import);
        });
    }

    /// <summary>Finds the page on which the user collects imports. The built-in one knows who comes from here.</summary>
    internal void FindImportPage(Action<string> then)
    {
        string site = ServiceAddresses.Current.Share, page = World.Web.WithHost(site);
        if (!IsAuthenticated() || !IsBuiltIn || !site.StartsWith('/') || !PerformCloudRequest(ImportPageCloudRequest.CreateRequest(key =>
            then(key is null ? page : $"{page}/for/{Uri.EscapeDataString(key)}"))))
            then(page);
    }

    protected override void OnCreated()
    {
        ServiceAddresses services = ServiceAddresses.Current;
        m_serverURL = services.Cloud + "/v1";
        m_shareURL = services.Share + "/asset/";
        m_giphyGIFSearchURL = services.Gifs + "/v1/gifs";
        m_giphyStickerSearchURL = services.Gifs + "/v1/stickers";
        m_giphyAPIKey = services.GifKey;
        bool mayMove = World.ServiceOrNull<I_ServiceFinder>() is not null;
        if (!IsBuiltIn || !mayMove)
            RestoreLogin();
        if (mayMove)
        {
            World.Web.HomeIsSilent += FindServices;
            FindServices();
        }
    }

    protected override void OnDestroyed() => World.Web.HomeIsSilent -= FindServices;

    protected override void OnFrame()
    {
        TellAccessCode();
        HandleRefreshTokenStatus();
        if (m_completedCloudRequests.Count == 0)
            return;
        I_CloudRequest[] completed = [.. m_completedCloudRequests];
        m_completedCloudRequests.Clear();
        foreach (I_CloudRequest request in completed)
            if (NeedsFreshLogin(request))
                m_pendingTokenRefreshRequestsList.Add(request);
        if (m_pendingTokenRefreshRequestsList.Count > 0 && m_refresh is null)
            RefreshToken();
        foreach (I_CloudRequest request in completed)
            // A callback before this one may have ended others, as by logging out.
            if (!m_pendingTokenRefreshRequestsList.Contains(request) && m_pendingCloudRequests.Contains(request))
                Deliver(request, shouldReportError: false);
    }

    private bool NeedsFreshLogin(I_CloudRequest request) =>
        request.GetHTTPResultCode() == 401 && request.RequiresAuthentication() && HasRefreshToken() && !request.HasRetried();

    private void Deliver(I_CloudRequest request, bool shouldReportError)
    {
        m_pendingCloudRequests.Remove(request);
        try
        {
            request.FinalizeRequest(shouldReportError);
        }
        catch (Exception e)
        {
            Log.Error($"exception occured while calling back {request}", e);
        }
        DestroyCloudRequest(request);
    }

    private bool Execute(I_CloudRequest request)
    {
        try
        {
            request.ExecuteAsTask(m_serverURL);
            return true;
        }
        catch (Exception e)
        {
            Log.Error("exception occured while executing cloud request", e);
            m_pendingCloudRequests.Remove(request);
            DestroyCloudRequest(request);
            return false;
        }
    }

    /// <summary>Runs the requests again that waited for a fresh login.</summary>
    private void RetryAllPendingTokenRefreshOperations()
    {
        foreach (I_CloudRequest request in TakeWaiting())
        {
            request.PrepareForRetry();
            Execute(request);
        }
    }

    /// <summary>Lets the requests fail that waited for a fresh login: there will be none.</summary>
    private void InvalidateAllPendingTokenRefreshOperations()
    {
        foreach (I_CloudRequest request in TakeWaiting())
            Deliver(request, shouldReportError: true);
    }

    private I_CloudRequest[] TakeWaiting()
    {
        I_CloudRequest[] waiting = [.. m_pendingTokenRefreshRequestsList.Where(static request => request.IsAlive())];
        m_pendingTokenRefreshRequestsList.Clear();
        return waiting;
    }

    private static void DestroyCloudRequest(I_CloudRequest theRequest)
    {
        if (theRequest.IsAlive())
            theRequest.GetSceneObject().Destroy();
        else
            Log.Warning("that request was already destroyed");
    }
}
