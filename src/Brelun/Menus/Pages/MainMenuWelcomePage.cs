using Brelun.Content.Cloud;

namespace Brelun.Menus;

/// <summary>Greets the user, with the message of the day or word of a newer version.</summary>
public sealed class MainMenuWelcomePage : UIPage3D, I_UiLayout<MainMenuWelcomePage>
{
    [Authored] public UIText3D m_remoteText = null!;

    public static void Layout(MainMenuWelcomePage page, Ui ui)
    {
        ui.Text("Everything on the table is yours:<br>point at a toy, press, and take it.", lines: 2);
        ui.Gap();
        ui.Detail("Walk with W A S D, look around with the<br>right mouse button. F1 shows all controls.", lines: 2);
        ui.Gap();
        page.m_remoteText = ui.Text("", lines: 4);
    }

    private float m_shownUpdate;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        ShowNews();
    }

    /// <summary>News from the web may come when the page is open already.</summary>
    protected override void OnFrame()
    {
        if (GameManager.Instance.GetRemoteConfig().GetLastUpdatedTime() != m_shownUpdate)
            ShowNews();
    }

    private void ShowNews()
    {
        RemoteConfigBrelun configuration = GameManager.Instance.GetRemoteConfig();
        m_shownUpdate = configuration.GetLastUpdatedTime();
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
