/*
 * Takes a code as text or as a dropped picture, with QRCodePublishingManager in charge of the
 * import. The page registers itself there once, switches the import on while it is enabled, and
 * shows the manager's error message as its status. A code that leads to a room comes back through
 * OfferRoom, which keeps it and shows the button that passes it on to the menu window.
 */
using Brelun.Content.Cloud;

namespace Brelun.Menus;

/// <summary>Takes codes that people bring, and opens what they lead to.</summary>
public sealed class MainMenuScanQRPage : UIPage3D, I_UiSubPage, I_HasMainField, I_UiLayout<MainMenuScanQRPage>
{
    private const float k_dropHeight = 0.072f;

    [Authored] public MainMenuWindow m_mainMenuWindow = null!;
    [Authored] public CodeField m_codeField = null!;
    [Authored] public UIText3D m_statusText = null!;
    [Authored] public SceneObject m_helpTooltip = null!;
    [Authored] public UIButton3D m_roomButton = null!;

    /// <summary>The last code that led to a room.</summary>
    private DecodedQRCode m_roomCode;

    public UIInputTextField MainField => m_codeField.m_field;

    public static void Layout(MainMenuScanQRPage page, Ui ui)
    {
        ui.TitleButtons(() => ui.IconButton(Icons.Help, "Help", page.HelpTooltipPressed));
        ui.Text("Type or paste the code<br>that somebody gave you.", lines: 2);
        page.m_codeField = CodeField.AddTo(ui, "BRL:A:...");
        ui.Stack(() =>
        {
            ui.DropPlace(k_dropHeight, Icons.QrCode, "Or drop a picture of it here");
            page.m_helpTooltip = ui.Popover(() => ui.Text("Whatever is published gets a code, as text and as a picture."
                + " Its thing comes out of the code, to be taken from there. A room's code leads to the others in that room."));
        }, growsHigh: false);
        WayOut.AddTo(page.m_helpTooltip, WayOutOf.Menu, page.HelpTooltipPressed, whole: page.SceneObject);
        ui.Stack(() =>
        {
            page.m_statusText = ui.Detail("", lines: 2);
            // The code is read at the press and not during layout, so the one offered last is the
            // one that is opened.
            page.m_roomButton = ui.Button("Open multiplayer", Icons.Multiplayer, () => page.m_mainMenuWindow.OpenRoom(page.m_roomCode));
        }, growsHigh: false);
    }

    protected override void OnCreated() => QRCodePublishingManager.Instance.RegisterScanQRPage(this);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        m_helpTooltip.SetActive(false);
        // Hides an offer from an earlier visit. The old code stays in m_roomCode, but cannot be
        // used until OfferRoom replaces it and shows the button again.
        m_roomButton.SetActive(false);
        QRCodePublishingManager.Instance.EnableQRImport();
        // Asked after the import is switched on, so the text shows the manager's state as that
        // call left it.
        CheckPublishingManagerState();
        CloudManager.Instance.PingServer();
    }

    /// <summary>
    /// The manager may be gone before the page when things are torn down, and then there is nothing
    /// to switch off.
    /// </summary>
    protected override void OnDisabled() => QRCodePublishingManager.Instance.OrNull()?.DisableQRImport();

    public void BackPressed() => m_mainMenuWindow.m_importSelectPage.ShowSelectOptionPage();

    public void HelpTooltipPressed() => m_helpTooltip.SetActive(!m_helpTooltip.IsActive);

    /// <summary>Offers to enter a room, which is done on a page of its own.</summary>
    internal void OfferRoom(DecodedQRCode code)
    {
        // Stored before the button appears, since a press hands on whatever is in the field.
        m_roomCode = code;
        m_roomButton.SetActive(true);
    }

    public void CheckPublishingManagerState() => m_statusText.SetText(QRCodePublishingManager.Instance.GetErrorMessage());

    public void ForceStopQRCodetracking()
    {
        // Without this check a call that comes while the page is closed would switch the import
        // page under a user who is busy elsewhere.
        if (SceneObject.IsActiveInHierarchy)
            BackPressed();
    }
}
