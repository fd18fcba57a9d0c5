using Brelun.Content;
using Platform.Rooms.Udp;

namespace Brelun.Menus;

/// <summary>Whoever is in a room finds here what leads friends there, and friends bring it here.</summary>
public sealed partial class MainMenuMultiplayerPage : I_TakesPictures
{
    /// <summary>Seconds until it is looked again for a network, which may have come.</summary>
    private const float k_untilNextLook = 3;

    private string m_invitation = "";

    private void ShowInvitation()
    {
        Cancel(ShowInvitation);
        if (!Net.IsOnline || !SceneObject.IsActiveInHierarchy)
            return;
        RelayAddress? server = Net.FindServerForOthers();
        m_invitation = server is { } found ? new Invitation(found, Net.Room.roomId).Code : "";
        m_roomField.SetTextString(Net.Room.title);
        m_serverField.SetTextString(server?.ShortText ?? "");
        m_inviteText.SetText(Net.Missed is { } missed ? NetManager.Explain(missed.Reason)
            : server is null ? "No network: nobody can join" : "Invite your friends");
        m_copyButton.SetInteractionEnabled(server is not null);
        m_invitationPicture.SceneObject.SetActive(server is not null);
        if (server is not null)
            m_invitationPicture.Show(m_invitation);
        else
            After(k_untilNextLook, ShowInvitation);
    }

    /// <summary>Copies the invitation, with words for who sees such a code for the first time.</summary>
    private void CopyInvitation()
    {
        World.Text.Clipboard.Text = $"Join me in Brelun XR! Copy this message, and paste it there in Home, Multiplayer.\n{m_invitation}";
        m_inviteText.SetText("Copied. Now send it.");
    }

    /// <summary>Takes a room's code. What is none stays in its field, to be corrected.</summary>
    private void TakeCode(string text)
    {
        DecodedQRCode code = DecodedQRCode.Read(0, text.Trim());
        if (code is { status: DecodedQRCode.DecodedQRCodeStatus.OK, qrCodeType: DecodedQRCode.QRCodeType.MULTIPLAYER_ROOM })
            TakeCode(code);
        else
            m_invitationField.m_field.Demand("That is not a room code");
    }

    private void TakeInvitation(Invitation invitation)
    {
        var room = RoomDetails.Named(invitation.Room);
        if (Net.IsOnline)
        {
            // It says what to do first.
            Net.ConnectToOnlineRoom(room);
            return;
        }
        NetworkCancel();
        m_invitationField.Clear();
        m_roomField.SetTextString(invitation.Room);
        m_serverField.SetTextString(invitation.Server.ShortText);
        RoomChosen(room, invitation.Server.ShortText);
    }

    private static Invitation? InvitationIn(UIInputTextField field) => Invitation.Read(DecodedQRCode.Read(0, CodeField.FindCode(field.GetTextString())));

    /// <summary>Takes an invitation that was pasted, in whichever field it lands. Not before all of it is there.</summary>
    private void TakePasted(UIInputTextField field)
    {
        if (InvitationIn(field) is not { } invitation || field.GetTextString().Trim() != UIKeyboard.InOneLine(World.Text.Clipboard.Text).Trim())
            return;
        field.DisconnectKeyboard();
        TakeInvitation(invitation);
    }

    /// <summary>Pictures of an invitation may be dropped here.</summary>
    public bool TakesPictures => m_homeContent.IsActiveInHierarchy && Net.Sought is null;

    void I_TakesPictures.TakePicture(byte[] file) =>
        World.Background.Run(this, () => PictureFile.Load(file) is { } picture ? ScanCode.Read(picture, new ScanOptions()) : null, code =>
        {
            m_invitationField.m_field.SetTextString(code ?? "");
            if (code is null)
                m_invitationField.m_field.Demand("There is no code in this picture");
            else
                TakeCode(code);
        }, DroppedFiles.TellWhyNot);
}
