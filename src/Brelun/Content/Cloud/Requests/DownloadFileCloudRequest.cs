/*
 * Downloads the bytes at an address and hands them to a callback, with progress in each frame
 * meanwhile. ExecuteAsTask starts the transfer, whose answer sets code, state and bytes before
 * CloudManager hears that the request is complete; FinalizeRequest then reports them.
 * CancelRequest drops the callback first and completes a running request itself.
 */
using Platform.Web;

namespace Brelun.Content.Cloud;

public interface I_DownloadFileCallback
{
    /// <summary>Tells how much has come, 0 to 1, in each frame while it runs.</summary>
    void DownloadProgress(float progress);

    /// <param name="httpCode">200 when it succeeded, 0 without any answer.</param>
    /// <param name="data">Only there when it succeeded.</param>
    void DownloadFileComplete(long httpCode, byte[]? data, string url);
}

/// <summary>Fetches whatever lies at an address.</summary>
public sealed class DownloadFileCloudRequest : CloudRequest
{
    private string? m_url;
    private I_DownloadFileCallback? m_callback;
    private WebTransfer? m_transfer;
    private DownloadState m_currentState = DownloadState.IDLE;
    private byte[]? m_downloadedBytes;

    public enum DownloadState { IDLE = 0, DOWNLOADING = 1, DONE = 2, ERROR = 3 }

    public static I_CloudRequest CreateRequest(string url, I_DownloadFileCallback? callback)
    {
        var request = Create<DownloadFileCloudRequest>("DownloadFileCloudRequest");
        (request.m_url, request.m_callback) = (url, callback);
        return request;
    }

    /// <summary>
    /// Only the address is required; the callback may be null, and then the download runs without
    /// telling anybody.
    /// </summary>
    public override bool Validate() => m_url is not null;

    /// <summary>
    /// The server's address is not used, since m_url is already the whole address.
    /// </summary>
    public override void ExecuteAsTask(string serverURL)
    {
        m_currentState = DownloadState.DOWNLOADING;
        m_transfer = World.Web.Get(this, m_url!, answer =>
        {
            m_httpCode = answer.Code;
            m_currentState = answer.HasSucceeded ? DownloadState.DONE : DownloadState.ERROR;
            // The body of a failed answer is dropped, so the callback can't take an error page for
            // the file.
            m_downloadedBytes = answer.HasSucceeded ? answer.Bytes : null;
            CloudManager.Instance.CloudRequestComplete(this);
        });
    }

    public override void FinalizeRequest(bool shouldReportError) =>
        m_callback.OrNull()?.DownloadFileComplete(m_httpCode, m_downloadedBytes, m_url!);

    /// <summary>Ends the download: nobody is told any more, and nothing more is fetched.</summary>
    public override void CancelRequest()
    {
        (m_currentState, m_callback) = (DownloadState.ERROR, null);
        // Before the start or after the end there is nothing to stop, and no completion is
        // reported from here. A running transfer is cancelled and then reported as complete, with
        // the callback already gone.
        if (m_transfer is not { IsDone: false } running)
            return;
        running.Cancel();
        CloudManager.Instance.CloudRequestComplete(this);
    }

    /// <summary>
    /// The bytes need no reset, because the next answer overwrites them, with null if it fails.
    /// </summary>
    public override void PrepareForRetry() => (m_hasRetried, m_httpCode, m_currentState) = (true, k_notAnswered, DownloadState.IDLE);

    protected override void OnFrame()
    {
        // ExecuteAsTask sets the state and the transfer in one go, so the transfer is there while
        // the state is DOWNLOADING.
        if (m_currentState == DownloadState.DOWNLOADING)
            m_callback.OrNull()?.DownloadProgress(m_transfer!.DownloadProgress);
    }
}
