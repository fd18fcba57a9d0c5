namespace Brelun.Core;

/// <summary>What others may make here. Whatever is refused is refused by all peers alike.</summary>
public sealed partial class ItemManager
{
    private const int k_handsPerPlayer = 2;

    private static bool MayMake(RoomPlayer? maker, string path, object?[] data)
    {
        if (data is not [SpawnData spawnData] || spawnData.itemId == 0 || FindTemplatePath(spawnData) != path)
            return false;
        return (InternalItems)spawnData.itemId switch
        {
            InternalItems.Playerprefab => CountOf<Player>(maker) == 0,
            InternalItems.BodyPartmodel => CountOf<PlayerBodyPartModel>(maker) < k_handsPerPlayer,
            _ => true,
        };
    }

    /// <summary>What belongs to a person comes and goes with them.</summary>
    private static int CountOf<T>(RoomPlayer? maker) where T : NetworkObject =>
        maker is null ? int.MaxValue : World.Current.FindAll<T>().Count(model => model.IsAlive() && model.Get<NetView>()?.Owner == maker);
}
