/*
 * Hands out one InventorySaveLoadController for each inventory id and keeps it in a dictionary for
 * later requests. The id picks the box template, and the page and back button templates are the
 * same for all three inventories. An asset type can be turned into an id first, and a null id from
 * there ends in a logged error and a null controller.
 */
namespace Brelun.Menus;

/// <summary>The way to the local inventories: items, scenes and brushes.</summary>
public sealed class InventoryManager : Singleton<InventoryManager>
{
    /// <summary>
    /// These ids are also the folder names that InventoryStorage saves under, so changing one
    /// leaves what was saved before out of reach.
    /// </summary>
    public const string m_itemsIdKey = "items";
    public const string m_scenesIdKey = "layouts";
    public const string m_brushesIdKey = "brushes";

    private readonly Dictionary<string, InventorySaveLoadController> m_inventoryPageControllers = [];

    [Authored] public Template m_itemBoxPrefab = InventoryBox.MakeTemplate<InventoryItemButtonSaveLoad>("Items");
    [Authored] public Template m_sceneBoxPrefab = InventoryBox.MakeTemplate<InventoryLayoutButtonSaveLoad>("Scenes");
    [Authored] public Template m_brushBoxPrefab = InventoryBox.MakeTemplate<InventoryBrushButtonSaveLoad>("Brushes");
    [Authored] public Template m_boxSelectPagePrefab = InventoryBoxSelectPage.MakeTemplate();
    [Authored] public Template m_backButtonPrefab = InventoryBox.MakeBackButton();

    /// <summary>The thumbnail of things that have none.</summary>
    public static string GetMissingPreviewIconFilename() => "RuntimeAssets/prev/MissingPreviewIcon";

    /// <summary>The inventory that keeps things of a type; null for what none keeps.</summary>
    public static string? GetInventoryIdFromAssetType(RemoteAssetDetails.RemoteAssetType assetType)
    {
        if (assetType == RemoteAssetDetails.RemoteAssetType.ROOM_SCENE)
            return m_scenesIdKey;
        if (assetType == RemoteAssetDetails.RemoteAssetType.MODEL)
            return m_itemsIdKey;
        // Brushes have no asset type here, so their id is reached only through the constant.
        Log.Error($"Unhandled asset type: {assetType}");
        return null;
    }

    /// <summary>The controller of an inventory, made when first asked for; null when there is no such inventory.</summary>
    public InventorySaveLoadController? GetInventoryController(string? inventoryId)
    {
        // The null check comes first because a dictionary lookup throws on a null key.
        if (inventoryId is not null && m_inventoryPageControllers.TryGetValue(inventoryId, out InventorySaveLoadController? known))
            return known;
        Template? box = inventoryId switch
        {
            m_itemsIdKey => m_itemBoxPrefab,
            m_scenesIdKey => m_sceneBoxPrefab,
            m_brushesIdKey => m_brushBoxPrefab,
            _ => null,
        };
        if (box is null)
        {
            Log.Error($"There is no inventory {inventoryId}");
            return null;
        }
        var controller = World.CreateObject(inventoryId!, SceneObject).Add<InventorySaveLoadController>();
        // Builds the InventoryStorage, which may copy samples to disk, so the first request for an
        // inventory can cost more than later ones.
        controller.ConfigureWith(inventoryId!, m_boxSelectPagePrefab, box, m_backButtonPrefab);
        return m_inventoryPageControllers[inventoryId!] = controller;
    }
}
