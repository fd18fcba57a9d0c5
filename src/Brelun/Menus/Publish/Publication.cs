/*
 * Carries one export through its cloud requests and reports to the window. Start asks for a new
 * asset and serializes the data on another thread at the same time. The asset's details and the
 * serialized bytes meet in BeginUploadIfReady, which first offers the pictures and models the data
 * uses and then uploads the thing itself. Fail and Stop both set m_isOver, after which answers
 * still on the way change nothing.
 */
using Brelun.Content.Cloud;
using static Brelun.Core.RemoteAssetDetails;

namespace Brelun.Menus;

/// <summary>
/// One thing on its way to the services. Each has its own answers, so that none of them can be taken for another's. What
/// is not whole there in the end is seen by nobody.
/// </summary>
internal sealed class Publication(AssetExportWindow window, string title, string description, VoxelPreview preview, DataSave data)
    : I_CreateAssetCallback, I_FetchRemoteAssetDetailsCallback, I_ExportToQRCallback
{
    /// <summary>
    /// Set only once the service has confirmed that the asset is not yet published. Until then the
    /// upload cannot begin.
    /// </summary>
    private string? m_assetId;
    private byte[]? m_serializedDataSave;
    private I_CloudRequest? m_currentExportRequest;
    private bool m_isOver;

    internal void Start()
    {
        if (!CloudManager.Instance.PerformCloudRequest(CreateRemoteAssetCloudRequest.CreateRequest(title, description, this)))
        {
            Fail("Error: no internet?");
            return;
        }
        byte[]? bytes = null;
        // The first action runs in parallel and only fills bytes; the second receives the result.
        // Null means that the data could not be serialized.
        MultithreadedTaskManager.Instance.RunActionInParalell(() => bytes = FileStorageManager.SerializeObject(data), () =>
        {
            m_serializedDataSave = bytes;
            if (bytes is not null)
                BeginUploadIfReady();
            else if (!m_isOver)
                Fail("Error exporting: part of it<br>can't be saved");
        });
    }

    /// <summary>Stops the upload. Nobody hears of it any more.</summary>
    internal void Stop()
    {
        m_isOver = true;
        // No request is held before Upload, so until then m_isOver alone ends the work: each later
        // step tests it.
        CloudManager.Instance.OrNull()?.CancelCloudRequest(m_currentExportRequest);
    }

    public void RequestComplete(CreateAssetResult result)
    {
        if (m_isOver)
            return;
        // Success needs an id as well. The details are then fetched to check the asset's state
        // before anything is sent.
        if (result is { result: CloudRequestResult.SUCCESS, assetId: { Length: > 0 } assetId })
        {
            if (!CloudManager.Instance.PerformCloudRequest(FetchAssetDetailsCloudRequest.CreateRequest(assetId, 0, this)))
                Fail("Error: no internet?");
        }
        else if (result.result is CloudRequestResult.ERROR or CloudRequestResult.NETWORK_ERROR)
            Fail(result.result == CloudRequestResult.ERROR ? "Internal error" : "Network error");
        else if (CloudManager.Instance.IsAuthenticated())
            window.ShowForm();
        else
            window.ShowLoginRequired();
    }

    public void FetchRemoteAssetDetailsComplete(RemoteAssetDetails details)
    {
        if (m_isOver)
            return;
        // A new asset must still be unpublished; with any other status the upload is not started.
        if (details.status != RemoteAssetCodeStatus.NOT_PUBLISHED)
        {
            Fail($"Internal: unexpected status<br>{details.status}");
            return;
        }
        m_assetId = details.assetId;
        BeginUploadIfReady();
    }

    public void ExportProgress(float progress) => Report(progress);

    public void QRCodeExportComplete(bool success, string assetId, string errorMessage)
    {
        if (m_isOver)
            return;
        if (success)
            window.ShowPublished(this, assetId);
        else
            Fail($"Error exporting: {errorMessage}");
    }

    /// <summary>Begins the upload with the later of the two answers. The user's own pictures and models go first.</summary>
    private void BeginUploadIfReady()
    {
        // Called by both answers in whichever order they come. If the details are first, the bytes
        // are still null and it returns; the call after serializing then passes.
        if (m_isOver || m_assetId is null || m_serializedDataSave is null)
            return;
        Report(0);
        SharedFiles.Instance.OfferAll(data, areThere =>
        {
            // The user may have pressed "Stop" while the shared files were on their way.
            if (m_isOver)
                return;
            if (areThere)
                Upload();
            else
                Fail("Error exporting: some of its<br>pictures or models can't be sent");
        }, Report);
    }

    private void Upload()
    {
        byte[] thumbnail = FileStorageManager.SerializeObject(preview);
        // Kept in the field so that Stop can cancel it.
        m_currentExportRequest = ExportAssetCloudRequest.CreateRequest(m_assetId!, preview.objectType, m_serializedDataSave!, thumbnail, this);
        // The request has the bytes now. Without them another call of BeginUploadIfReady returns
        // early, so the upload is not begun twice.
        m_serializedDataSave = null;
        if (!CloudManager.Instance.PerformCloudRequest(m_currentExportRequest))
            Fail("Publish error<br>No internet?");
    }

    private void Report(float progress)
    {
        if (!m_isOver)
            window.ShowProgress(this, $"Uploading: {title}...", progress);
    }

    private void Fail(string why)
    {
        // Set before the window is told, so that the other branch, still running, cannot report
        // after the failure.
        m_isOver = true;
        window.ShowFailure(this, why);
    }
}
