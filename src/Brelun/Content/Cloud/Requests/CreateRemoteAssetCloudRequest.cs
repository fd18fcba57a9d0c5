/*
 * Creates the record of an asset through a GraphQL call and hands its new id to a callback.
 * CreateRequest fills in the request and Validate checks it; ExecuteAsTask sends it and keeps the
 * outcome in m_operationResult, which FinalizeRequest passes on. An outcome counts as success only
 * when LoadFromJSON finds an id.
 */
using System.Text;
using Platform.Web;

namespace Brelun.Content.Cloud;

public interface I_CreateAssetCallback
{
    void RequestComplete(CreateAssetResult result);
}

/// <summary>Makes the record of a thing that is about to be published.</summary>
public sealed class CreateRemoteAssetCloudRequest : CloudRequest
{
    private string? m_title;
    private string? m_description;
    private I_CreateAssetCallback? m_callback;
    private CreateAssetResult m_operationResult = new();

    public static I_CloudRequest CreateRequest(string title, string description, I_CreateAssetCallback callback)
    {
        var request = Create<CreateRemoteAssetCloudRequest>("CreateRemoteAssetCloudRequest");
        (request.m_title, request.m_description, request.m_callback) = (title, description, callback);
        return request;
    }

    public override bool Validate() => !string.IsNullOrEmpty(m_title) && !string.IsNullOrEmpty(m_description) && m_callback is not null;
    public override bool RequiresAuthentication() => true;

    public override void ExecuteAsTask(string serverURL) =>
        AskGraphQL(serverURL, GraphQL.CreateAsset(CloudManager.Instance.GetUserID(), Encode(m_title!), Encode(m_description!)), answer =>
        {
            // A fresh result for each answer, so that nothing of an earlier attempt is left after
            // a retry.
            m_operationResult = new CreateAssetResult();
            if (answer.HasSucceeded)
            {
                m_operationResult.LoadFromJSON(answer.Text);
                return;
            }
            Log.Warning($"Error while completing publish: {answer.Error}");
            // Code 0 means that no answer came at all, so it is told apart from an answer that
            // reports a failure.
            m_operationResult.result = answer.Code == 0 ? CloudRequestResult.NETWORK_ERROR : CloudRequestResult.ERROR;
        });

    public override void FinalizeRequest(bool shouldReportError)
    {
        // A failed login overrides whatever the answer had left in the result.
        if (shouldReportError)
            m_operationResult.result = CloudRequestResult.UNAUTHORIZED;
        m_callback.OrNull()?.RequestComplete(m_operationResult);
    }

    public override void PrepareForRetry() => (m_hasRetried, m_httpCode) = (true, k_notAnswered);

    /// <summary>
    /// Base64 has only letters, digits and the signs +, / and =, so quotes or line breaks in the
    /// user's text can't break the GraphQL document. "Hi" becomes "SGk=".
    /// </summary>
    private static string Encode(string text) => Convert.ToBase64String(Encoding.UTF8.GetBytes(text));
}

public sealed class CreateAssetResult
{
    /// <summary>
    /// Starts as a failure: each early way out of LoadFromJSON only logs and leaves it so.
    /// </summary>
    public CloudRequestResult result = CloudRequestResult.ERROR;
    public string? assetId;

    /// <summary>
    /// Success needs a non-empty uid under data and createAsset; result and id are set together, so
    /// a success from here has an id.
    /// </summary>
    internal void LoadFromJSON(string text)
    {
        Json data = Json.Parse(text)["data"], asset = data["createAsset"];
        if (!data.Exists)
            Log.Warning("data node was null");
        else if (!asset.Exists)
            Log.Warning("createAsset node was null");
        else if (asset["uid"].Text is not { Length: > 0 } uid)
            Log.Warning("invalid asset id");
        else
            (result, assetId) = (CloudRequestResult.SUCCESS, uid);
    }
}
