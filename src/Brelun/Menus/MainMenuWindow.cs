/*
 * Declares a menu window whose ShowWelcomePage has an empty body.
 */
namespace Brelun.Menus;

[Pending]
public sealed class MainMenuWindow : UIWindow3D
{
    public void ShowWelcomePage() { }
}
