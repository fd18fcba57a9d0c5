using Brelun.Content.Cloud;

namespace Brelun.Menus;

/// <summary>Greets the user, with the message of the day or word of a newer version.</summary>
public sealed class MainMenuWelcomePage : UIPage3D, I_UiLayout<MainMenuWelcomePage>
{
    [Authored] public UIText3D m_remoteText = null!;

    public static void Layout(MainMenuWelcomePage page, Ui ui)
    {
        ui.Text("Everything on the table is yours:<br>point at a toy, press, and take it.", lines: 2);
        ui.Detail("Walk with W A S D, look around with the<br>right mouse button. F1 shows all controls.", lines: 2);
        ui.Gap();
        page.m_remoteText = ui.Text("", lines: 4);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        RemoteConfigBrelun configuration = GameManager.Instance.GetRemoteConfig();
        string message = configuration.GetMOTD() ?? "";
        if (IsNewer(configuration.GetLatestVersion(), AppVersion.Text))
            message = "A new version is available<br>please update the app";
        m_remoteText.SetText(message);
        m_remoteText.SetActive(message.Length > 0);
    }

    /// <summary>Compares number by number: 0.10 is newer than 0.9.</summary>
    internal static bool IsNewer(string? latest, string own) =>
        Version.TryParse(latest, out Version? theirs) && Version.TryParse(own, out Version? ours) && theirs > ours;
}
