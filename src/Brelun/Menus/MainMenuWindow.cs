namespace Brelun.Menus;

[Pending]
public sealed class MainMenuWindow : Component
{
    public void ShowWelcomePage() { }
}
