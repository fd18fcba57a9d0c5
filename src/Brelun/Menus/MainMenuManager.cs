/*
 * Gives callers one singleton for the menu's operations; the methods here have empty bodies, and
 * MenuButtonPressed returns false for any node.
 */
namespace Brelun.Menus;

[Pending]
public sealed partial class MainMenuManager : Singleton<MainMenuManager>
{
    public void ShowMainMenuInFrontOfPlayer(bool force) { }
    public bool MenuButtonPressed(BPNode node) => false;
    public void SetCurrentMainMenu(SceneObject? menu) { }
    public void OnStageIsBeingCleared() { }
    public void DismissMainMenu() { }
    public void RegisterFreeFloatingWindow(I_FreeFloatingMenuWindow window) { }
    public void UnRegisterFreeFloatingWindow(I_FreeFloatingMenuWindow window) { }
}
