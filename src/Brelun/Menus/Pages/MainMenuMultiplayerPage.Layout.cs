/*
 * Builds the widgets of the multiplayer page and ties them to its handlers. Layout stacks two
 * groups, the room and the code, and AddRoom fills the first with status, fields, the big button
 * and a second stack of home content and invitation. The lambdas store what they make in the
 * fields below, which the page's handlers later write into and switch on and off, so a widget must
 * be assigned here before the page is opened.
 */
namespace Brelun.Menus;

public sealed partial class MainMenuMultiplayerPage
{
    /// <summary>
    /// OnFrame shows the first once the field holds text. While it is empty, the second marks the
    /// placeholder as an example and not as a name already chosen.
    /// </summary>
    private const string k_name = "Name of the room", k_nameForExample = "Name of the room, for example";

    [Authored] private UIText3D m_nameText = null!;
    [Authored] public UIText3D m_statusText = null!, m_noteText = null!, m_errorText = null!, m_inviteText = null!, m_scanningCodeStatusText = null!;
    [Authored] public UIInputTextField m_roomField = null!, m_serverField = null!;
    [Authored] public CodeField m_invitationField = null!, m_codeField = null!;
    [Authored] public UICodePicture m_invitationPicture = null!;
    [Authored] public UIButton3D m_theButton = null!, m_copyButton = null!, m_accountButton = null!, m_hostButton = null!;
    [Authored] public SceneObject m_errorPlate = null!, m_homeContent = null!, m_invitationContent = null!, m_roomContent = null!, m_scanCodeContent = null!;

    public static void Layout(MainMenuMultiplayerPage page, Ui ui) => ui.Stack(() =>
    {
        page.m_roomContent = ui.Group("Room", () => AddRoom(page, ui));
        page.m_scanCodeContent = ui.Group("Code", () =>
        {
            ui.Text(Guide.JoinByCode, lines: 2);
            page.m_codeField = CodeField.AddTo(ui, "BRL:R:...");
            page.m_scanningCodeStatusText = ui.Detail("", lines: 3);
            ui.Spacer();
            ui.Row(() =>
            {
                // NetworkCancel also serves as the way back: it ends the scan, forgets a pending
                // room and draws the page anew.
                ui.Button("Back", Icons.Back, page.NetworkCancel);
                page.m_accountButton = ui.Button("Open account", Icons.Account, static () => UIManager.Instance.GetMainMenu()?.OpenAccount());
            });
        });
    });

    private static void AddRoom(MainMenuMultiplayerPage page, Ui ui)
    {
        const float buttonHeight = 0.086f;
        ui.Row(() =>
        {
            ui.Column(() =>
            {
                page.m_statusText = ui.Text("Status: Connecting...", lines: 1);
                ui.Spacer();
                page.m_nameText = ui.Detail(k_nameForExample);
                // Completing a name does nothing by itself. ButtonPressed reads the field, called
                // by the big button or by the entered event from AddField.
                page.m_roomField = AddField(page, ui, "garden", static () => { });
                ui.Detail("Server");
                ui.Row(() =>
                {
                    page.m_serverField = AddField(page, ui, "This computer", page.OnServerTyped);
                    page.m_hostButton = ui.IconButton(Icons.Computer, "Be the host", page.BeHost);
                });
            });
            ui.Column(UiStyle.k_tileHeight, () => page.m_theButton = ui.Tile("Go<br>Online", Icons.Multiplayer, page.ButtonPressed, buttonHeight));
        });
        // Home and invitation are alternatives: SetToInitialState shows the first offline and the
        // second online.
        ui.Stack(() =>
        {
            page.m_homeContent = ui.Group("Home", () =>
            {
                ui.Stack(() =>
                {
                    // The note needs a group of its own, because ShowNote hides it by its parent.
                    // Straight in the stack, it would take the error plate along.
                    ui.Group("Note", () => page.m_noteText = ui.Detail("", lines: 2));
                    page.m_errorPlate = ui.Error(out page.m_errorText, lines: 2);
                }, growsHigh: false);
                ui.Spacer();
                page.m_invitationField = CodeField.AddTo(ui, "Invited? Paste the invitation here");
                page.m_invitationField.m_take = page.TakeCode;
                TakePastedInto(page.m_invitationField.m_field, page);
            });
            page.m_invitationContent = ui.Group("Invitation", () => ui.Row(() =>
            {
                ui.Column(() =>
                {
                    page.m_inviteText = ui.Text("No network: nobody can join", lines: 1);
                    page.m_copyButton = ui.Button("Copy", Icons.Copy, page.CopyInvitation);
                    ui.People();
                });
                // Last: without a network there is none.
                page.m_invitationPicture = ui.CodePicture(UiStyle.k_tileHeight);
            }));
        });
    }

    /// <summary>Adds a field for the name of a room or server.</summary>
    private static UIInputTextField AddField(MainMenuMultiplayerPage page, Ui ui, string placeholder, Action onComplete)
    {
        UIInputTextField field = ui.TextField(placeholder, onComplete);
        (field.m_isReplacedByTyping, field.m_keepsColour) = (true, true);
        // Entering does the same as the big button, so an invitation or a name is handled alike
        // both ways.
        field.m_onEnteredEvents.Add(page.ButtonPressed);
        TakePastedInto(field, page);
        return field;
    }

    /// <summary>
    /// This runs on key presses, so also while only a piece of a pasted text is there. TakePasted
    /// therefore waits until the field equals the clipboard.
    /// </summary>
    private static void TakePastedInto(UIInputTextField field, MainMenuMultiplayerPage page) =>
        field.m_onKeyPressedEvents.Add(() => page.TakePasted(field));
}
