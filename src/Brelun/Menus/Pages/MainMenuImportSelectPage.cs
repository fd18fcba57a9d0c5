namespace Brelun.Menus;

/// <summary>The ways to bring in what the cloud has for the user.</summary>
public sealed class MainMenuImportSelectPage : UIPage3D, I_UiLayout<MainMenuImportSelectPage>
{
    [Authored] public MainMenuWindow m_mainMenuWindow = null!;

    public static void Layout(MainMenuImportSelectPage page, Ui ui)
    {
        AddWay(ui, "Featured", Icons.Featured, "Made by others, picked for today", page.OnFeaturedItemsPressed);
        AddWay(ui, "Web imports", Icons.Web, "What you collected on our web site", page.OnWeblinksPressed);
        AddWay(ui, "Enter a code", Icons.QrCode, "Opens what somebody published", page.OnScanPressed);
    }

    public void OnScanPressed() => m_mainMenuWindow.ShowSubPage(m_mainMenuWindow.m_scanPage);

    public void OnFeaturedItemsPressed() => m_mainMenuWindow.ShowSubPage(m_mainMenuWindow.m_featuredItemsPage);
    public void OnWeblinksPressed() => m_mainMenuWindow.ShowSubPage(m_mainMenuWindow.m_importPage);

    private static void AddWay(Ui ui, string caption, string icon, string purpose, Action onPressed)
    {
        ui.MainButton(caption, icon, onPressed);
        ui.Detail(purpose);
    }
}
