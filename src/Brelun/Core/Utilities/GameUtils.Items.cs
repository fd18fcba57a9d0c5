using Brelun.Physics;
using Platform.Text;

namespace Brelun.Core;

public static partial class GameUtils
{
    /// <summary>For users: its title if it has one, else what kind of thing it is.</summary>
    public static string NameOf(SceneObject? thing)
    {
        if (thing.OrNull()?.Get<NetworkObject>()?.GetTitle() is { Length: > 0 } title)
            return title.AsLetters();
        if (thing.OrNull()?.Get<NetView>()?.GetSpawnData() is not { } kind)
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

    /// <summary>A new object falls at once in play mode, and waits a moment for its maker's hand otherwise.</summary>
    public static void HandleNewItemSpawnLogic(SceneObject? newItem)
    {
        if (newItem.OrNull()?.Get<Interactible>() is { } interactible)
            SolidGround.PutDown(interactible);
        if (newItem.OrNull()?.Get<PhysicsComponent>() is not { } physics || physics.IsDestroyed())
            return;
        if (GameSettings.Instance.GetPlayModeEnabled())
        {
            physics.WakeUp();
            return;
        }
        NetManager.Instance.SendRPCsNow();
        physics.PerformTempSleepLocal(1);
    }
}
