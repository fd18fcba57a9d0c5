namespace Brelun.Menus;

/// <summary>The ways to bring in what the cloud has for the user.</summary>
public sealed class MainMenuImportSelectPage : UIPage3D, I_UiLayout<MainMenuImportSelectPage>
{
    [Authored] public MainMenuWindow m_mainMenuWindow = null!;

    public static void Layout(MainMenuImportSelectPage page, Ui ui)
    {
        ui.PurposeButton("Featured", "Made by others, picked for today", Icons.Featured, page.OnFeaturedItemsPressed);
        ui.PurposeButton("Web imports", "What you collected on our web site", Icons.Web, page.OnWeblinksPressed);
        ui.PurposeButton("Enter a code", "Opens what somebody published", Icons.QrCode, page.OnScanPressed);
        ui.Detail("Files of your own: drop them into the room.");
    }

    /// <summary>Leads back from one of the ways to the choice between them.</summary>
    public void ShowSelectOptionPage() => m_mainMenuWindow.ShowSubPage(this);

    public void OnScanPressed() => m_mainMenuWindow.ShowSubPage(m_mainMenuWindow.m_scanPage);

    public void OnFeaturedItemsPressed() => m_mainMenuWindow.ShowSubPage(m_mainMenuWindow.m_featuredItemsPage);
    public void OnWeblinksPressed() => m_mainMenuWindow.ShowSubPage(m_mainMenuWindow.m_importPage);
}
