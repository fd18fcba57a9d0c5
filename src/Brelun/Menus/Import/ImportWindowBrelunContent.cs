/*
 * Turns a collected item's data into a published asset's details and shows them in the import
 * window. DisplayImport decodes the data as a QR code, turns away what is not an asset, and sends
 * a cloud request. The answer arrives in FetchRemoteAssetDetailsComplete, which shows either a
 * message or the asset's body. InitializeWith has to come first, since the other steps report
 * through the window it stores.
 */
using Brelun.Content.Cloud;
using static Brelun.Core.RemoteAssetDetails;
using static Brelun.Xr.DecodedQRCode;

namespace Brelun.Menus;

/// <summary>Shows published things that the user has collected.</summary>
public sealed class ImportWindowBrelunContent : Component, I_ImportWindowContent, I_FetchRemoteAssetDetailsCallback
{
    [Authored] public AssetBody m_body = null!;

    private ImportWindow m_myWindow = null!;
    /// <summary>
    /// Id of the asset whose details are awaited, or null. It decides whether an answer still
    /// counts.
    /// </summary>
    private string? m_currentlyFetchingAssetId;

    internal void Layout(Ui ui) => m_body = ui.Group<AssetBody>("Asset");

    public void InitializeWith(ImportWindow window)
    {
        m_myWindow = window;
        m_body.Closed = window.DismissButtonPressed;
    }

    public string GetTitle() => "Brelun XR Import";
    public Vector3 GetPreviewWorldPosition() => m_body.m_crystalButton.Transform.Position;
    public void SetActive(bool isActive) => SceneObject.SetActive(isActive);

    public void OnMainWindowDisabled()
    {
        m_currentlyFetchingAssetId = null;
        m_body.Clear();
    }

    public void ConfirmPressed() { }
    public void CancelPressed() { }

    public void DisplayImport(BrelunImport anImport)
    {
        // Dropped before the checks, so that a late answer can't replace the message of an import
        // that fails one.
        m_currentlyFetchingAssetId = null;
        DecodedQRCode code = Read(0, anImport.data);
        // A missing connection may pass, so it offers another try; the refusals below depend on
        // the import itself and offer none.
        if (!CloudManager.Instance.HasInternetConnection())
            m_myWindow.DisplayFailure("Error", "No internet");
        else if (anImport.type != BrelunImport.ImportType.BRELUN_ASSET)
            m_myWindow.DisplayMessage("Internal Error", "Invalid import type");
        else if (code.status != DecodedQRCodeStatus.OK)
            m_myWindow.DisplayMessage("Internal Error", "Corrupted import");
        else if (code.qrCodeType == QRCodeType.MULTIPLAYER_ROOM)
            m_myWindow.DisplayMessage("Error", "Online mode is not<br> open to the public");
        else if (code.qrCodeType != QRCodeType.ASSET)
            m_myWindow.DisplayMessage("Error", "Invalid asset type");
        else
            AskFor(code.assetId!);
    }

    public void FetchRemoteAssetDetailsComplete(RemoteAssetDetails details)
    {
        // If A was requested and B is shown since, A's answer doesn't match the awaited id and is
        // ignored. A second answer for B is too, as the first clears the id.
        if (!m_myWindow.IsWindowActiveAndShowing(this) || details.assetId != m_currentlyFetchingAssetId)
            return;
        m_currentlyFetchingAssetId = null;
        switch (details.status)
        {
            case RemoteAssetCodeStatus.INVALID:
                m_myWindow.DisplayMessage("Error", "Invalid Asset");
                break;
            case RemoteAssetCodeStatus.NOT_PUBLISHED:
                m_myWindow.DisplayMessage("Error", "This asset has no content<br>It's waiting for a Publish");
                break;
            case RemoteAssetCodeStatus.BLOCKED:
                m_myWindow.DisplayMessage("Error", "This content is<br>BLOCKED");
                break;
            case RemoteAssetCodeStatus.OUTDATED_VERSION:
                m_myWindow.DisplayMessage("Error", "Please update your App<br>This asset is from a newer version");
                break;
            case RemoteAssetCodeStatus.NETWORK_ERROR:
                m_myWindow.DisplayFailure("Network error", "No internet?");
                break;
            // Any status not named above counts as success, so a new kind of failure needs its own
            // case.
            default:
                m_myWindow.ShowMainContent(this);
                m_body.Show(details);
                break;
        }
    }

    private void AskFor(string assetId)
    {
        m_myWindow.DisplayMessage("", "Requesting...");
        // Set before the request goes out, so that even an answer during the call would match.
        m_currentlyFetchingAssetId = assetId;
        if (!CloudManager.Instance.PerformCloudRequest(FetchAssetDetailsCloudRequest.CreateRequest(assetId, 0, this)))
            m_myWindow.DisplayFailure("Error", "Failed to get<br>details");
    }
}
