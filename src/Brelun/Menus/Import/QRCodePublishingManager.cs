/*
 * Listens for tracked codes and opens what they stand for. QRCodeAquired sorts each code: a known
 * one wakes its window, an invitation opens a room, and for an asset the details are requested
 * from the cloud. The answer arrives in FetchRemoteAssetDetailsComplete, which tells the user what
 * failed or opens a window. m_activeImports, keyed by tracking id, is filled through
 * ImportWindowShowing and emptied through ImportWindowDismissed; it keeps a code from getting a
 * second window. DisableQRImport ends the listening but leaves that table as it is.
 */
using Brelun.Content.Cloud;
using static Brelun.Core.RemoteAssetDetails;
using static Brelun.Xr.DecodedQRCode;

namespace Brelun.Menus;

/// <summary>Opens what is behind the codes that are found while the page for them is shown: one window for each.</summary>
public sealed class QRCodePublishingManager : Singleton<QRCodePublishingManager>, I_QRCodeTrackingListener, I_FetchRemoteAssetDetailsCallback
{
    private readonly Dictionary<int, ImportWindowQRCodeController> m_activeImports = [];
    private MainMenuScanQRPage? m_scanQRPage;
    private bool m_isTracking;

    /// <summary>What the device last had to say; empty for nothing.</summary>
    private string m_errorMessage = "";

    public void RegisterScanQRPage(MainMenuScanQRPage page) => m_scanQRPage = page;
    /// <summary>
    /// A message alone is no error: the same text counts as one when tracking has stopped, but not
    /// while it runs.
    /// </summary>
    [Agreed]
    public bool IsInErrorState() => m_errorMessage.Length > 0 && !m_isTracking;
    public string GetErrorMessage() => m_errorMessage;

    public void EnableQRImport()
    {
        // Wiped before listening begins, so that a message from an earlier run doesn't count as an
        // error until the device reports again.
        m_errorMessage = "";
        if (QRCodeTrackingManager.Instance.HasListener(this))
            Log.Warning("I was looking for codes already");
        else
            QRCodeTrackingManager.Instance.AddTrackingListener(this);
    }

    public void DisableQRImport()
    {
        // The tracker may be gone already, and a listener that isn't registered is left alone, so
        // this may be called twice or without a start.
        if (QRCodeTrackingManager.Instance.OrNull() is { } codes && codes.HasListener(this))
            codes.RemoveTrackingListener(this);
    }

    internal void ImportWindowShowing(int codeTrackingId, ImportWindowQRCodeController controller)
    {
        // When the id is taken the first controller keeps its entry; the new one is only logged.
        if (!m_activeImports.TryAdd(codeTrackingId, controller))
            Log.Error($"The same import window started to show! {codeTrackingId}");
    }

    internal void ImportWindowDismissed(int codeTrackingId)
    {
        if (!m_activeImports.Remove(codeTrackingId))
            Log.Error($"There was no window for code {codeTrackingId}");
    }

    internal IEnumerable<ImportWindowQRCodeController> OthersThan(ImportWindowQRCodeController one) => m_activeImports.Values.Where(other => other != one);

    /// <summary>
    /// The order of the cases matters. Without a connection nothing else is tried, not even waking
    /// a known window. Invitations are read before the type is compared, so a code that holds one
    /// is opened even if its type is MULTIPLAYER_ROOM, and only the others get the refusal. A code
    /// of a type not named here is passed over without a word.
    /// </summary>
    public void QRCodeAquired(int codeTrackingId, DecodedQRCode content, Vector3 worldPosition, Quaternion worldRotation)
    {
        if (!CloudManager.Instance.HasInternetConnection())
            Tell("No internet<br>Please enable and try again");
        else if (m_activeImports.TryGetValue(codeTrackingId, out ImportWindowQRCodeController? known))
            known.TrackingRegained();
        else if (Invitation.Read(content) is not null)
            UIManager.Instance.GetMainMenu()?.OpenRoom(content);
        else if (content.qrCodeType == QRCodeType.MULTIPLAYER_ROOM)
        {
            Tell("Online mode is not<br>open to the public");
            m_scanQRPage.OrNull()?.OfferRoom(content);
            QRCodeTrackingManager.Instance.Desktop?.TakeDown(codeTrackingId);
        }
        else if (content.qrCodeType == QRCodeType.ASSET
            && !CloudManager.Instance.PerformCloudRequest(FetchAssetDetailsCloudRequest.CreateRequest(content.assetId!, codeTrackingId, this)))
            Tell("Failed to get<br>details");
    }

    /// <summary>
    /// A code without a window, such as one whose details are still on their way, is ignored.
    /// </summary>
    public void QRCodeTrackingLost(int codeTrackingId) => m_activeImports.GetValueOrDefault(codeTrackingId)?.TrackingLost();

    /// <summary>
    /// Both values are stored before the page is asked to check, so that IsInErrorState already
    /// answers with the new state.
    /// </summary>
    public void TrackingStateChanged(bool isTracking, string? errorMessage)
    {
        (m_isTracking, m_errorMessage) = (isTracking, errorMessage ?? "");
        m_scanQRPage.OrNull()?.CheckPublishingManagerState();
    }

    public void ForceStopQRCodetracking() => m_scanQRPage.OrNull()?.ForceStopQRCodetracking();

    public void FetchRemoteAssetDetailsComplete(RemoteAssetDetails details)
    {
        switch (details.status)
        {
            case RemoteAssetCodeStatus.INVALID:
                Tell(details.SilentServer is { } server ? $"It isn't here, and<br>{server} doesn't answer" : "Invalid QR Code");
                break;
            case RemoteAssetCodeStatus.NOT_PUBLISHED:
                Tell("This Code has no content<br>It's waiting for a Publish");
                break;
            case RemoteAssetCodeStatus.BLOCKED:
                Tell("This content is<br>BLOCKED");
                break;
            case RemoteAssetCodeStatus.OUTDATED_VERSION:
                Tell("Please update your App<br>This asset is from a newer version");
                break;
            case RemoteAssetCodeStatus.NETWORK_ERROR:
                Tell("Error<br>No internet?");
                break;
            // A status not listed above counts as found. This case returns where the others break,
            // because the code must stay up for its window.
            default:
                m_scanQRPage.OrNull()?.m_codeField.Clear();
                DisplayQRCodeImportWindow(details);
                return;
        }
        // It would hang there for nothing.
        QRCodeTrackingManager.Instance.Desktop?.TakeDown(details.codeTrackingId);
    }

    private void DisplayQRCodeImportWindow(RemoteAssetDetails details)
    {
        // A code can be acquired again while its first request is still running, since it enters
        // the table only when its window shows. The later answer then ends here.
        if (m_activeImports.ContainsKey(details.codeTrackingId))
            return;
        if (GameManager.Instance.GetStage() is null)
        {
            Log.Warning("There is no stage for what was found");
            return;
        }
        // The pose is asked for now, as the code may have moved since the request was sent.
        QRCodeTrackingManager.Instance.GetTrackingState(details.codeTrackingId, out Vector3 position, out Quaternion rotation);
        UIManager.Instance.InstantiateImportAssetWindow(new ImportWindowQRCodeController(), details, position, rotation);
    }

    private static void Tell(string text) => FloatingTextManager.Instance.Display(text);
}
