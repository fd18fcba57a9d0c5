namespace Brelun.Sharing;

/// <summary>What others may make here. Whatever is refused is refused by all peers alike.</summary>
public sealed partial class ItemManager
{
    /// <summary>Parts that others see of a person: head and hands.</summary>
    private const int k_bodyPartsPerPlayer = 3;

    private static readonly SpawnData s_player = new() { itemId = (int)InternalItems.Playerprefab, itemType = (int)ItemType.Internal };
    private static readonly SpawnData s_bodyPart = new() { itemId = (int)InternalItems.BodyPartmodel, itemType = (int)ItemType.Internal };

    private static bool MayMake(RoomPlayer? maker, string path, object?[] data)
    {
        if (data is not [SpawnData])
            return false;
        if (path == FindTemplatePath(s_player))
            return CountOf<Player>(maker) == 0;
        return path != FindTemplatePath(s_bodyPart) || CountOf<PlayerBodyPartModel>(maker) < k_bodyPartsPerPlayer;
    }

    /// <summary>How many objects of a kind belong to the person who made something: these come and go with them.</summary>
    private static int CountOf<T>(RoomPlayer? maker) where T : NetworkObject =>
        maker is null ? int.MaxValue : World.Current.FindAll<T>().Count(model => model.IsAlive() && model.Get<NetView>()?.Owner == maker);
}
