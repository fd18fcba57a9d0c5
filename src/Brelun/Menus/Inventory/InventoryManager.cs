namespace Brelun.Menus;

[Pending]
public sealed class InventoryManager : Singleton<InventoryManager>
{
    public const string m_itemsIdKey = "items";

    public InventorySaveLoadController? GetInventoryController(string inventoryId) => null;
}
