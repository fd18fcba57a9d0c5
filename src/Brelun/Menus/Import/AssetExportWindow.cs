namespace Brelun.Menus;

/// <summary>Publishes an object or a saved slot.</summary>
[Pending]
public sealed class AssetExportWindow : UIWindow3D
{
    public void ExportLiveObject(SceneObject? liveObject) { }
    public void ExportFromSave(InventoryStorage storage, string bagId, string slotId) { }
    public void DismissButtonPressed() { }
}
