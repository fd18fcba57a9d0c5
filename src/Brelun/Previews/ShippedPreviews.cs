using Brelun.Menus;

namespace Brelun.Previews;

/// <summary>Thumbnails that come with the program; builds that ship nothing have none.</summary>
internal static class ShippedPreviews
{
    internal static string PathOf(ItemType type, int id) => $"RuntimeAssets/prev/{type}/{id}";

    /// <summary>The thumbnail of something from the catalogue, or the sign for a missing one.</summary>
    internal static VoxelPreview? Of(ItemType type, int id) => Find(PathOf(type, id)) ?? FindMissingSign();

    /// <summary>The thumbnail of a thing's kind, for what can't be turned into voxels.</summary>
    internal static VoxelPreview? OfKind(SceneObject thing) =>
        thing.Get<NetView>()?.GetSpawnData() is { } kind ? Of((ItemType)kind.itemType, kind.itemId) : FindMissingSign();

    internal static VoxelPreview? FindMissingSign() => Find(InventoryManager.GetMissingPreviewIconFilename());

    private static VoxelPreview? Find(string path) => FileStorageManager.Instance.LoadFromResources<VoxelPreview>(path, isOptional: true);
}
