/*
 * Sets the menu body wide or not before a page shows, and before the page on show is removed, has
 * the open panel forget it and its button.
 */
namespace Brelun.Menus;

/// <summary>Shows one page of the main menu at a time.</summary>
public sealed class MainMenuCentralWindow : UIWindow3D
{
    [Authored] public MainMenuWindow m_mainMenuWindow = null!;

    public override bool ShowPage(I_UIPage? page)
    {
        m_mainMenuWindow.m_body.SetWide(page is UIPage3D { m_isWide: true });
        return base.ShowPage(page);
    }

    public override bool RemovePage(I_UIPage page)
    {
        if (page == GetCurrentActivePage())
            m_mainMenuWindow.OrNull()?.ClearShownPage();
        return base.RemovePage(page);
    }
}
