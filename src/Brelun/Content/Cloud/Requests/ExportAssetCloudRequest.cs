/*
 * Uploads an asset's preview and then its content, and publishes it through GraphQL if both
 * arrived. PerformExportAsset leads through these steps as a routine; for each file
 * PerformAssetPut asks the server for an upload address and puts the bytes there. Progress and
 * outcome are kept in an ExportAssetDetails, which OnFrame and FinalizeRequest read for the
 * callback. The same object serves to notice a cancel: a run whose details are no longer in
 * m_exportDetails has been cancelled.
 */
using Platform.Web;

namespace Brelun.Content.Cloud;

public interface I_ExportToQRCallback
{
    /// <summary>Tells how much is done: 0 to 1 for the preview, then again for the content.</summary>
    void ExportProgress(float progress);

    /// <summary>
    /// The message is empty on success; otherwise it says what failed.
    /// </summary>
    void QRCodeExportComplete(bool success, string assetId, string errorMessage);
}

/// <summary>Uploads the two files of a thing and then publishes it.</summary>
public sealed class ExportAssetCloudRequest : CloudRequest
{
    private const int k_unauthorized = 401;

    private string? m_assetId;
    private int m_objectType;
    private byte[]? m_serializedPreview;
    private byte[]? m_serializedDataSave;
    private I_ExportToQRCallback? m_callback;

    /// <summary>What is to be published. Null after a cancel.</summary>
    private ExportAssetDetails? m_exportDetails;

    /// <param name="objectType">A <see cref="RemoteAssetDetails.RemoteAssetType"/>.</param>
    public static I_CloudRequest CreateRequest(string assetId, int objectType, byte[] dataSave, byte[] preview, I_ExportToQRCallback callback)
    {
        var request = Create<ExportAssetCloudRequest>("ExportAssetCloudRequest");
        (request.m_assetId, request.m_objectType, request.m_callback) = (assetId, objectType, callback);
        (request.m_serializedDataSave, request.m_serializedPreview) = (dataSave, preview);
        return request;
    }

    public override bool Validate() =>
        m_assetId is not null && m_serializedDataSave is not null && m_serializedPreview is not null && m_callback is not null;

    public override bool RequiresAuthentication() => true;
    public override void ExecuteAsTask(string serverURL) => StartRoutine(PerformExportAsset(serverURL));

    /// <summary>The upload breaks off and nobody is told.</summary>
    public override void CancelRequest() => m_exportDetails = null;

    /// <summary>
    /// Clearing the details also marks an earlier run as cancelled, should it still be going. The
    /// next run makes its own.
    /// </summary>
    public override void PrepareForRetry() => (m_hasRetried, m_httpCode, m_exportDetails) = (true, k_notAnswered, null);

    public override void FinalizeRequest(bool shouldReportError)
    {
        // No details means cancelled or never started, so nobody is told.
        if (m_exportDetails is not { } details || !m_callback.IsAlive())
            return;
        bool hasSucceeded = details.state == ExportAssetDetails.ProgressState.DONE && !shouldReportError;
        // OnFrame stops telling once the state is no longer UPLOADING, so the last progress is
        // passed on here, before the completion.
        if (hasSucceeded)
            m_callback.ExportProgress(details.progress);
        m_callback.QRCodeExportComplete(hasSucceeded, m_assetId!, shouldReportError ? "Authentication error" : details.errorMessage);
    }

    protected override void OnFrame()
    {
        // While the publication is awaited the state is still UPLOADING, so the last progress of
        // the content is told again in each frame.
        if (m_exportDetails is { state: ExportAssetDetails.ProgressState.UPLOADING } details)
            m_callback.OrNull()?.ExportProgress(details.progress);
    }

    private IEnumerator<float> PerformExportAsset(string serverURL)
    {
        // The local variable keeps this run's own details even when a cancel clears the field;
        // IsCancelled compares the two.
        var details = m_exportDetails = new ExportAssetDetails();
        // These stay at "not answered" when a step is never reached or gets no upload address,
        // which leads to the failure branch below.
        int previewResult = (int)k_notAnswered, dataResult = (int)k_notAnswered;
        // An iterator can't have ref or out parameters, so the response code comes back through a
        // callback.
        foreach (float wait in PerformAssetPut(serverURL, CloudManager.m_previewExtension, m_serializedPreview!, details, code => previewResult = code))
            yield return wait;
        // The content follows only after a preview answered with exactly 200. With 200 for the
        // preview and 500 for the content nothing is published, though the preview has been
        // uploaded.
        if (previewResult == 200)
            foreach (float wait in PerformAssetPut(serverURL, CloudManager.m_dataExtension, m_serializedDataSave!, details, code => dataResult = code))
                yield return wait;

        if (previewResult == k_unauthorized || dataResult == k_unauthorized)
        {
            // The uploads are not sent by the request's own answer handling, so their 401 has to
            // be put into m_httpCode here. Other upload failures leave the code as it was.
            m_httpCode = k_unauthorized;
            details.End(ExportAssetDetails.ProgressState.UNAUTHORIZED, "Could not authorize user");
        }
        else if (previewResult == 200 && dataResult == 200 && !IsCancelled(details))
        {
            // The cancel was checked just before; from here on it no longer stops the publication,
            // only the report to the callback.
            WebTransfer publishing = Publish(serverURL);
            while (!publishing.IsDone)
                yield return 0;
            ReadPublication(publishing, details);
        }
        else
        {
            Log.Warning($"found issues pushing data, {previewResult} {dataResult}");
            details.End(ExportAssetDetails.ProgressState.ERROR, "Publish Failed");
        }
        // Reached on every outcome, a cancelled run included, so that the manager learns that the
        // request has ended.
        CloudManager.Instance.CloudRequestComplete(this);
    }

    /// <summary>
    /// Calls report with the code of the upload, or with 401 when the address was refused for that
    /// reason. It ends without a report if there is no address for another reason or the cancel
    /// came before the upload.
    /// </summary>
    private IEnumerable<float> PerformAssetPut(string serverURL, string kind, byte[] content, ExportAssetDetails details, Action<int> report)
    {
        WebTransfer link = AskForLink(serverURL, kind);
        while (!link.IsDone)
            yield return 0;
        if (ReadLink(link) is not { } address)
        {
            // So that a login that has ended is refreshed here too.
            if (link.Code == k_unauthorized)
                report(k_unauthorized);
            yield break;
        }
        if (IsCancelled(details))
            yield break;
        WebTransfer upload = World.Web.Send(this, WebRequest.Put(address, content));
        while (!upload.IsDone)
        {
            // Runs from 0 to 1 for each file, so it starts over with the second one.
            details.progress = upload.UploadProgress;
            yield return 0;
            // After a cancel the loop still waits until the transfer is done, and its code is
            // reported as usual. Even if that is 200, the caller's own check keeps a cancelled run
            // from publishing.
            if (IsCancelled(details))
                upload.Cancel();
        }
        details.progress = upload.UploadProgress;
        // A 401 is not logged here, because the caller turns it into an outcome of its own.
        if (!upload.HasSucceeded && upload.Code != k_unauthorized)
            Log.Warning($"ERROR {upload.Error}");
        report(upload.Code);
    }

    /// <summary>
    /// Compares the objects themselves, not their contents: true after a cancel, and also for an
    /// old run once a retry has made new details.
    /// </summary>
    private bool IsCancelled(ExportAssetDetails details) => m_exportDetails != details;

    private WebTransfer AskForLink(string serverURL, string kind)
    {
        // The id is escaped, so signs such as & or # in it can't change the query.
        string address = $"{serverURL}/share?asset_uid={Uri.EscapeDataString(m_assetId!)}&asset_type={kind}";
        return World.Web.Send(this, CloudManager.Instance.AddAuthorizationHeaders(new WebRequest(address)));
    }

    private static string? ReadLink(WebTransfer answer)
    {
        if (!answer.HasSucceeded)
            Log.Warning($"/share failed: {answer.Error}");
        string link = answer.HasSucceeded ? answer.Text : "";
        // The address may come as a quoted JSON string: "abc" in quotes becomes abc. Only the
        // quotes go; escapes inside are not decoded. A pair of quotes with nothing between them
        // counts as no address.
        if (link is ['"', .. var bare, _])
            link = bare;
        if (link.Length > 0)
            return link;
        Log.Warning("couldn't get put URLs");
        return null;
    }

    private WebTransfer Publish(string serverURL)
    {
        string document = GraphQL.PublishAsset(CloudManager.Instance.GetUserID(), m_assetId!, m_objectType);
        WebRequest request = WebRequest.PostJson(serverURL + CloudManager.Instance.GetGraphQLPath(), GraphQL.Body(document));
        return World.Web.Send(this, CloudManager.Instance.AddAuthorizationHeaders(request));
    }

    private void ReadPublication(WebTransfer answer, ExportAssetDetails details)
    {
        // Taken over on failure too, so a 401 for the publication is also visible in m_httpCode. A
        // GraphQL error can come with code 200, which is why the outcome doesn't depend on the
        // code alone.
        m_httpCode = answer.Code;
        if (answer.HasSucceeded && !GraphQL.HasErrors(answer))
        {
            details.End(ExportAssetDetails.ProgressState.DONE, "");
            return;
        }
        Log.Warning($"Error while completing publish: {answer.Error}");
        details.End(ExportAssetDetails.ProgressState.ERROR, "Publish Failed");
    }
}

/// <summary>How far an upload has come.</summary>
public sealed class ExportAssetDetails
{
    public float progress;
    /// <summary>
    /// Starts as UPLOADING, so progress is told from the first frame until End sets the outcome.
    /// </summary>
    public ProgressState state = ProgressState.UPLOADING;
    public string errorMessage = "";

    public enum ProgressState { UPLOADING = 0, DONE = 1, UNAUTHORIZED = 2, ERROR = 3 }

    internal void End(ProgressState outcome, string message) => (state, errorMessage) = (outcome, message);
}
