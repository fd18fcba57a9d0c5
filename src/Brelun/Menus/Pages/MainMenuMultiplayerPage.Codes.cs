/*
 * Turns room codes into a room to join. BeginScanningForRoomCodes shows the scan view and, if the
 * user is online and logged in, registers the page as a listener; codes then come in through
 * QRCodeAquired, or through TakeCode from elsewhere in the program. An invitation is taken at
 * once, while a plain room code is looked up in the cloud and ends in FetchRoomDetailsComplete,
 * which calls RoomChosen. Being registered as a listener is what counts as scanning.
 */
using Brelun.Content.Cloud;
using static Brelun.Content.Cloud.RemoteRoomDetails;

namespace Brelun.Menus;

/// <summary>Rooms by their code: what they are called stands in the cloud.</summary>
public sealed partial class MainMenuMultiplayerPage : I_QRCodeTrackingListener, I_FetchRoomDetailsCallback
{
    private const string k_noInternet = "No internet", k_notLoggedIn = "You are not logged in<br>Please log in @<br>Control panel - Settings - Account";

    /// <summary>The room where simulated codes lead.</summary>
    private static readonly RoomDetails s_debugRoom = new("0f0c5a0e-7d5b-4f1e-9a53-5f3c1f6f2d11", "Debug Room", "b4a1c9de-26a3-4a0c-8f5d-1f1f9a7c3e02", "Debug room");

    /// <summary>
    /// Lets one lookup run at a time. It takes the result of PerformCloudRequest, so a request that
    /// could not be sent leaves it false and the next code can try again.
    /// </summary>
    private bool m_fetchingDetails;

    /// <summary>The code that was entered last.</summary>
    private int m_codeId;

    private static QRCodeTrackingManager Codes => QRCodeTrackingManager.Instance;

    private void BeginScanningForRoomCodes()
    {
        ShowScanning(true);
        m_scanningCodeStatusText.SetText(!CloudManager.Instance.HasInternetConnection() ? k_noInternet : !CloudManager.Instance.IsAuthenticated() ? k_notLoggedIn : "");
        // The text itself is the state: the account button belongs to the login notice, and only
        // an empty text, with both checks passed, starts the listening below.
        m_accountButton.SetActive(m_scanningCodeStatusText.GetTextString() == k_notLoggedIn);
        if (m_scanningCodeStatusText.GetTextString().Length == 0)
            Codes.AddTrackingListener(this);
    }

    internal void TakeCode(DecodedQRCode code)
    {
        // Asked before the online check, so an invitation also works from within a room; other
        // codes are ignored there.
        if (Invitation.Read(code) is { } invitation)
        {
            TakeInvitation(invitation);
            return;
        }
        if (Net.IsOnline)
            return;
        BeginScanningForRoomCodes();
        m_codeField.m_field.SetTextString(DecodedQRCode.TextOf(code.qrCodeType, code.assetId!));
        // Without internet or login, BeginScanningForRoomCodes did not register the page. The code
        // then stands in the field but is not looked up.
        if (Codes.HasListener(this))
            QRCodeAquired(code.codeTrackingId, code, default, default);
    }

    private void StopScanningForCodes()
    {
        // May be called when nothing is being scanned, or after the manager is gone.
        if (Codes.OrNull()?.HasListener(this) == true)
            Codes.RemoveTrackingListener(this);
    }

    public void QRCodeAquired(int codeTrackingId, DecodedQRCode content, Vector3 worldPosition, Quaternion worldRotation)
    {
        m_codeId = codeTrackingId;
        if (m_fetchingDetails)
            Log.Warning("i was already fetching details");
        else if (content.qrCodeType != DecodedQRCode.QRCodeType.MULTIPLAYER_ROOM)
        {
            FloatingTextManager.Instance.Display("That is not a room code");
            Codes.Desktop?.TakeDown(codeTrackingId);
        }
        else if (Invitation.Read(content) is { } invitation)
            TakeInvitation(invitation);
        else if (!(m_fetchingDetails = CloudManager.Instance.PerformCloudRequest(FetchRoomDetailsCloudRequest.CreateRequest(content.assetId!, this))))
            FloatingTextManager.Instance.Display("Failed to get<br> room details");
    }

    public void QRCodeTrackingLost(int codeTrackingId) { }

    public void TrackingStateChanged(bool isTracking, string? errorMessage)
    {
        if (SceneObject.IsActive)
            m_scanningCodeStatusText.SetText(errorMessage ?? "");
    }

    public void ForceStopQRCodetracking()
    {
        // Does nothing unless a scan is running, so it does not throw the user out of the room
        // list.
        if (!SceneObject.IsActive || !Codes.HasListener(this))
            return;
        StopScanningForCodes();
        SetToInitialState();
    }

    public void FetchRoomDetailsComplete(RemoteRoomDetails details)
    {
        // Reset before the outcome is looked at; otherwise one failure would block all later
        // codes.
        m_fetchingDetails = false;
        // A network error ends the scan and leaves its message standing. An invalid code keeps the
        // page listening, so another can be tried. Good details for a hidden page are dropped.
        if (details.status == RoomCodeStatus.NETWORK_ERROR)
        {
            m_scanningCodeStatusText.SetText(k_noInternet);
            StopScanningForCodes();
        }
        else if (details.status != RoomCodeStatus.OK)
        {
            FloatingTextManager.Instance.Display("Invalid room code");
            Codes.Desktop?.TakeDown(m_codeId);
        }
        else if (SceneObject.IsActiveInHierarchy)
        {
            StopScanningForCodes();
            RoomChosen(new RoomDetails(details.roomId, details.title, details.ownerId, details.description));
        }
    }

    private void ShowScanning(bool isScanning)
    {
        // The two views share the page, so one is shown exactly when the other is not.
        m_scanCodeContent.SetActive(isScanning);
        m_roomContent.SetActive(!isScanning);
    }
}
