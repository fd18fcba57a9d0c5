namespace Brelun.Startup;

/// <summary>Thumbnails of everything in the catalogue that the build menu offers.</summary>
internal static class ItemThumbnails
{
    [Shipped]
    private static IEnumerable<Shipment> Build(Stage stage)
    {
        foreach (ItemType type in (ItemType[])[ItemType.Toys, ItemType.Props, ItemType.Tools])
            foreach (ItemBase item in ItemSystemUtility.GetAllTypeItems<ItemBase>(type).Where(item => item.itemPrefab is not null))
            {
                SceneObject model = ItemManager.Instance.Spawn(item.itemID, type, default, Quaternion.Identity, 0)!;
                yield return new Shipment(ShippedPreviews.PathOf(type, item.itemID), () => Scan(model));
            }
    }

    internal static VoxelPreview Scan(SceneObject model)
    {
        // Users can't turn tools into voxels, but their thumbnails are made that way.
        model.Get<Interactible>()?.GetBeacon()!.AddOperationSupport(Beacon.SUPPORTED_OPERATIONS.SCANNABLE_OBJECT);
        return VoxelPreviewController.MakeThumbnail(model)!;
    }
}
