namespace Brelun.Menus;

[Pending]
public sealed class InventorySaveLoadController : Component
{
    public UIPage3D GetSavePage(UIWindow3D parentWindow, Action? backAction, Action saveCompleteAction, InventorySaveDataSource dataSource, BPNode triggeringBodyPart) =>
        World.CreateObject("Save", parentWindow.SceneObject).Add<UIPage3D>();
}
