/*
 * Fills the page that greets the user: three picture tiles, and below them a place shared by the
 * news, a hint and the lost things. ShowNews decides whether there is news, and ShowHint then
 * shows one of the other two only if there is none. Opening the page refreshes everything, and
 * OnFrame catches a remote configuration that arrives later.
 */
using System.Text.RegularExpressions;
using Brelun.Content.Cloud;

namespace Brelun.Menus;

/// <summary>Greets the user with things to do at once, and with the message of the day or word of a newer version.</summary>
public sealed partial class MainMenuWelcomePage : UIPage3D, I_UiLayout<MainMenuWelcomePage>
{
    private const float k_largeTile = 0.0752f, k_smallTile = 0.055f, k_bringBackWidth = 0.058f;

    [Authored] public UIText3D m_hintText = null!, m_remoteText = null!, m_lostText = null!;
    [Authored] private SceneObject m_lostThings = null!;
    [Authored] public UIPictureTile[] m_tiles = null!;
    [Authored] public MainMenuWindow m_mainMenuWindow = null!;

    public static void Layout(MainMenuWelcomePage page, Ui ui)
    {
        const float belowTitle = 0.004f, belowTiles = 0.005f;
        ui.Gap(belowTitle);
        UIPictureTile large = ui.PictureTile(k_largeTile), left = null!, right = null!;
        ui.Row(() => (left, right) = (ui.PictureTile(k_smallTile), ui.PictureTile(k_smallTile)));
        // The order counts: ShowBeginnings fills the tiles by index and puts the figure of a kept
        // scene into the first, the large one.
        page.m_tiles = [large, left, right];
        ui.Gap(belowTiles);
        ui.Stack(() =>
        {
            page.m_hintText = ui.Detail("", lines: 2);
            page.m_remoteText = ui.Detail("", lines: 2);
            page.m_remoteText.m_frontColor = UiStyle.s_cream;
            page.m_lostThings = ui.Group("Lost things", () => ui.Row(() =>
            {
                page.m_lostText = ui.Detail("", lines: 2);
                page.m_lostText.m_frontColor = UiStyle.s_cream;
                ui.Column(k_bringBackWidth, () => ui.Button("Bring back", page.BringBackPressed));
            }));
        });
    }

    /// <summary>
    /// The update time of the configuration on show. OnFrame compares it, so the news is built
    /// again only after a change.
    /// </summary>
    private float m_shownUpdate;

    protected override void OnCreated()
    {
        GameSettings.Instance.AddOnPlaymodeChangedListener(ShowBeginnings);
        // Things that are made or removed can change the hint, so FollowWork has it looked at
        // again. OnDestroyed must remove the same method.
        World.Service<Handiwork>().Done.Add(FollowWork);
    }

    protected override void OnDestroyed()
    {
        World.Service<Handiwork>().Done.Remove(FollowWork);
        GameSettings.Instance.OrNull()?.RemoveOnPlaymodeChangedListener(ShowBeginnings);
        base.OnDestroyed();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        ShowNews();
        ShowBeginnings();
        LookForToys();
    }

    /// <summary>Shows news from the web that come when the page is open already.</summary>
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
        // Word of a newer version takes the place of the message of the day.
        if (IsNewer(configuration.GetLatestVersion(), AppVersion.Text))
            message = "A new version is available<br>please update the app";
        m_remoteText.SetText(message);
        m_remoteText.SetActive(message.Length > 0);
        // Must come after the text is switched, because ShowHint asks HasNews, which reads whether
        // that text is active.
        ShowHint();
    }

    /// <summary>Whether a version is newer than this one, number by number: 0.10 is newer than 0.9.</summary>
    internal static bool IsNewer(string? latest, string own) => Read(latest) is { } theirs && Read(own) is { } ours && theirs > ours;

    /// <summary>Reads a version, also "2", "v1.2" and "1.2.0-beta". Null for other texts.</summary>
    private static Version? Read(string? text)
    {
        // Pads with zeros and keeps four numbers: "v1.2" becomes 1.2.0.0. Version counts a missing
        // number as lower than 0, so without this 1.2.0 would pass as newer than 1.2. A text that
        // doesn't match leaves an empty first part, which fails to parse.
        string[] parts = [.. Numbers().Match(text ?? "").Groups[1].Value.Split('.'), "0", "0", "0"];
        // A number too large for an int fails here too and gives null, and IsNewer then says no.
        return Version.TryParse(string.Join('.', parts[..4]), out Version? version) ? version : null;
    }

    /// <summary>
    /// The end of the pattern forbids a further digit or dot, so "1.2.3.4.5" is refused as a whole
    /// and not cut to its first four numbers. "1.2.0-beta" passes, as a hyphen may follow.
    /// </summary>
    [GeneratedRegex(@"^\s*[vV]?(\d+(?:\.\d+){0,3})(?![\d.])")]
    private static partial Regex Numbers();
}
