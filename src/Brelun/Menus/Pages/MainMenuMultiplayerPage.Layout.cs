namespace Brelun.Menus;

public sealed partial class MainMenuMultiplayerPage
{
    [Authored] public UIText3D m_statusText = null!, m_noteText = null!, m_errorText = null!;
    [Authored] public UIInputTextField m_roomField = null!, m_serverField = null!;
    [Authored] public UIButton3D m_theButton = null!;
    [Authored] public SceneObject m_errorPlate = null!, m_serverContent = null!;

    public static void Layout(MainMenuMultiplayerPage page, Ui ui)
    {
        ui.Row(() =>
        {
            ui.Column(() =>
            {
                page.m_statusText = ui.Text("Status: Connecting...", lines: 1);
                ui.Spacer();
                ui.Detail("Name of the room");
                page.m_roomField = ui.TextField("garden", static () => { });
                page.m_roomField.m_characterLimit = k_longestName;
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
            page.m_serverField = ui.TextField("This computer", page.OnServerTyped);
            page.m_serverField.m_characterLimit = k_longestName;
        });
    }
}
