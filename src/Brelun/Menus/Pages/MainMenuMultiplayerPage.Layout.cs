namespace Brelun.Menus;

public sealed partial class MainMenuMultiplayerPage
{
    [Authored] public UIText3D m_statusText = null!, m_noteText = null!, m_errorText = null!, m_scanningCodeStatusText = null!;
    [Authored] public UIInputTextField m_roomField = null!, m_serverField = null!;
    [Authored] public CodeField m_codeField = null!;
    [Authored] public UIButton3D m_theButton = null!, m_codeButton = null!, m_accountButton = null!;
    [Authored] public SceneObject m_errorPlate = null!, m_serverContent = null!, m_roomContent = null!, m_scanCodeContent = null!;

    public static void Layout(MainMenuMultiplayerPage page, Ui ui) => ui.Stack(() =>
    {
        page.m_roomContent = ui.Group("Room", () => AddRoom(page, ui));
        page.m_scanCodeContent = ui.Group("Code", () =>
        {
            ui.Text("Type or paste a room's code, or drop<br>a picture of it on this window.", lines: 2);
            page.m_codeField = CodeField.AddTo(ui, "BRL:R:...");
            page.m_scanningCodeStatusText = ui.Detail("", lines: 3);
            ui.Spacer();
            ui.Row(() =>
            {
                ui.Button("Back", Icons.Back, page.NetworkCancel);
                page.m_accountButton = ui.Button("Open Account", Icons.Account, static () => UIManager.Instance.GetMainMenu()?.OpenAccount());
            });
        });
    });

    private static void AddRoom(MainMenuMultiplayerPage page, Ui ui)
    {
        ui.Row(() =>
        {
            ui.Column(() =>
            {
                page.m_statusText = ui.Text("Status: Connecting...", lines: 1);
                ui.Spacer();
                ui.Detail("Name of the room");
                page.m_roomField = ui.TextField("garden", static () => { });
                HoldName(page.m_roomField);
                page.m_roomField.m_onEnteredEvents.Add(page.ButtonPressed);
            });
            ui.Column(UiStyle.k_tileHeight, () => page.m_theButton = ui.Tile("Go<br>Online", Icons.Multiplayer, page.ButtonPressed));
        });
        ui.Stack(() =>
        {
            ui.Group("Note", () => page.m_noteText = ui.Detail("", lines: 2));
            page.m_errorPlate = ui.Error(out page.m_errorText, lines: 3);
        }, growsHigh: false);
        ui.Spacer();
        page.m_serverContent = ui.Group("Server", () =>
        {
            ui.Detail("Server");
            ui.Row(() =>
            {
                page.m_serverField = ui.TextField("This computer", page.OnServerTyped);
                HoldName(page.m_serverField);
                page.m_codeButton = ui.Button("Room code", Icons.QrCode, page.BeginScanningForRoomCodes);
            });
        });
    }

    /// <summary>The next room or server has another one.</summary>
    private static void HoldName(UIInputTextField field) =>
        (field.m_characterLimit, field.m_linesAtRest, field.m_isReplacedByTyping) = (k_longestName, 1, true);
}
