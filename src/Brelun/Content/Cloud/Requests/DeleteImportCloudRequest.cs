/*
 * Deletes one import of the user through a GraphQL call and tells a callback how it went.
 * ExecuteAsTask keeps the outcome in m_result until FinalizeRequest reports it together with the
 * import's id. A cancel drops only the callback, so a call already sent is not stopped.
 */
namespace Brelun.Content.Cloud;

public interface I_DeleteImportCallback
{
    void DeleteImportComplete(CloudRequestResult result, string importId);
}

/// <summary>Removes one of the user's imports.</summary>
public sealed class DeleteImportCloudRequest : CloudRequest
{
    private string? m_importId;
    private I_DeleteImportCallback? m_callback;
    private CloudRequestResult m_result = CloudRequestResult.ERROR;

    public static I_CloudRequest CreateRequest(string importId, I_DeleteImportCallback callback)
    {
        var request = Create<DeleteImportCloudRequest>("DelImport");
        (request.m_importId, request.m_callback) = (importId, callback);
        return request;
    }

    public override bool Validate() => m_callback.IsAlive() && m_importId is not null;
    public override bool RequiresAuthentication() => true;

    public override void ExecuteAsTask(string serverURL) =>
        AskGraphQL(serverURL, GraphQL.DeleteImport(CloudManager.Instance.GetUserID(), m_importId!), answer =>
        {
            // Having an answer is not enough: one that lists GraphQL errors becomes ERROR, and
            // only one without them SUCCESS.
            if (!HasAnswer(answer))
                m_result = CloudRequestResult.NETWORK_ERROR;
            else
                m_result = GraphQL.HasErrors(answer) ? CloudRequestResult.ERROR : CloudRequestResult.SUCCESS;
        });

    /// <summary>
    /// A failed login takes precedence over the stored outcome. After a cancel the callback is null
    /// and nothing is called.
    /// </summary>
    public override void FinalizeRequest(bool shouldReportError) =>
        m_callback.OrNull()?.DeleteImportComplete(shouldReportError ? CloudRequestResult.UNAUTHORIZED : m_result, m_importId!);

    /// <summary>The import goes all the same, but nobody is told.</summary>
    public override void CancelRequest() => m_callback = null;

    /// <summary>
    /// The outcome goes back to ERROR, so that the new attempt doesn't start with the old one's
    /// result.
    /// </summary>
    public override void PrepareForRetry() => (m_hasRetried, m_httpCode, m_result) = (true, k_notAnswered, CloudRequestResult.ERROR);
}
