using Platform.Web;

namespace Brelun.Content.Cloud;

/// <summary>What all requests have in common. A request is a scene object of its own and ends with it.</summary>
public abstract class CloudRequest : Component, I_CloudRequest
{
    protected const long k_notAnswered = 400;

    protected long m_httpCode = k_notAnswered;
    protected bool m_hasRetried;

    public abstract bool Validate();
    public abstract void ExecuteAsTask(string serverURL);
    public abstract void FinalizeRequest(bool shouldReportError);

    public long GetHTTPResultCode() => m_httpCode;
    public bool HasRetried() => m_hasRetried;
    public SceneObject GetSceneObject() => SceneObject;
    public virtual bool RequiresAuthentication() => false;

    /// <summary>Called to end the request. By default the callback still comes.</summary>
    public virtual void CancelRequest()
    {
    }

    public virtual void PrepareForRetry() => m_hasRetried = true;

    protected static T Create<T>(string name) where T : CloudRequest, new() => World.Current.CreateObject(name).Add<T>();

    /// <summary>Sends one request; when <paramref name="read"/> has looked at its answer this request is complete.</summary>
    protected void Ask(WebRequest request, Action<WebTransfer> read) => World.Web.Send(this, request, answer =>
    {
        m_httpCode = answer.Code;
        try
        {
            read(answer);
        }
        finally
        {
            CloudManager.Instance.CloudRequestComplete(this);
        }
    });

    /// <summary>Asks the services, with the login when there is one.</summary>
    protected void AskCloud(string url, string body, Action<WebTransfer> read) =>
        Ask(CloudManager.Instance.AddAuthorizationHeaders(WebRequest.PostJson(url, body)), read);

    protected void AskGraphQL(string serverURL, string document, Action<WebTransfer> read) =>
        AskCloud(serverURL + CloudManager.Instance.GetGraphQLPath(), GraphQL.Body(document), read);

    /// <summary>Notes a failed transfer in the log.</summary>
    protected static bool HasAnswer(WebTransfer answer)
    {
        if (!answer.HasSucceeded)
            Log.Warning($"{(answer.Code == 0 ? "network" : "http")} error: {answer.Error}");
        return answer.HasSucceeded;
    }
}
