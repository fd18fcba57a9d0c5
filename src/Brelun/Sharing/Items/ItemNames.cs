using Platform.Text;

namespace Brelun.Sharing;

/// <summary>What things are called, and what one does with them.</summary>
public static class ItemNames
{
    extension(GameUtils)
    {
        /// <summary>Name of a thing for users: its title if it has one, else what kind of thing it is.</summary>
        public static string NameOf(SceneObject? thing)
        {
            if (thing.OrNull()?.Get<NetworkObject>()?.GetTitle() is { Length: > 0 } title)
                return title.AsLetters();
            if (thing.OrNull()?.Get<NetView>()?.GetSpawnData() is not { } kind || !ItemSystemUtility.itemDatabase.ItemExists(kind.itemId))
                return "Thing";
            return (ItemType)kind.itemType == ItemType.Internal
                ? (InternalItems)kind.itemId switch
                {
                    InternalItems.VoxelVolume => "Voxel model",
                    InternalItems.EmptyGroup => "Group",
                    InternalItems.TextLabel => "Text",
                    InternalItems.ImageObject => "Picture",
                    InternalItems.Youtubeobject => "Video",
                    InternalItems.SketchfabObject => "Model",
                    _ => "Thing",
                }
                : ItemSystemUtility.GetItemOriginal<ItemBase>(kind.itemId, (ItemType)kind.itemType)?.itemName ?? "Thing";
        }

        /// <summary>What one does with a thing that takes keys: nobody drives a wind machine.</summary>
        internal static string DeedWith(SceneObject? thing) =>
            thing.OrNull()?.Get<NetView>()?.GetSpawnData() is { itemType: (int)ItemType.Tools } ? "Use" : "Drive";
    }
}
