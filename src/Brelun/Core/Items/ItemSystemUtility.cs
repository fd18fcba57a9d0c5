namespace Brelun.Core;

/// <summary>Answers for the item catalogue. Copies belong to whoever asked; the catalogue's own records never change.</summary>
public sealed class ItemSystemUtility : Component
{
    /// <summary>The world's catalogue, made when first asked for.</summary>
    public static ItemDatabaseV32 itemDatabase =>
        World.Current.ServiceOrNull<ItemDatabaseV32>() ?? World.Current.SetService(Load(World.Current));

    public static VIDItemListsV32 vidLists => itemDatabase.autoVidLists;

    protected override void OnCreated() => LoadItemDatabase();

    public static void LoadItemDatabase() => _ = itemDatabase;

    public static T? GetItemCopy<T>(int id, ItemType itemType) where T : ItemBase, new() => Copy<T>(itemDatabase.GetItem(id, itemType));
    public static T? GetItemCopy<T>(string itemName, ItemType itemType) where T : ItemBase, new() => Copy<T>(itemDatabase.GetItem(itemName, itemType));

    public static ItemBase? GetItemCopy(int id, ItemType itemType) => CopyAs(itemType, itemDatabase.GetItem(id, itemType));
    public static ItemBase? GetItemCopy(string itemName, ItemType itemType) => CopyAs(itemType, itemDatabase.GetItem(itemName, itemType));

    public static T? GetItemOriginal<T>(int id, ItemType itemType) where T : ItemBase => (T?)itemDatabase.GetItem(id, itemType);
    public static T? GetItemOriginal<T>(string itemName, ItemType itemType) where T : ItemBase => (T?)itemDatabase.GetItem(itemName, itemType);

    public static ItemBase? GetRandomItemCopy(ItemType itemType) => CopyAs(itemType, itemDatabase.GetRandomItem(itemType));
    public static ItemBase? GetRandomItemOriginal(ItemType itemType) => itemDatabase.GetRandomItem(itemType);

    /// <summary>A copy of some item of the subtype; an empty record when there is no such subtype.</summary>
    public static ItemBase GetRandomItemCopy(string subtypeName, ItemType mainType) =>
        CopyAs(mainType, GetRandomItemOriginal(subtypeName, mainType)) ?? NewRecord(mainType);

    public static ItemBase GetRandomItemCopy(ItemType mainType, string[] subtypesToCheck) => GetRandomItemCopy(PickOne(subtypesToCheck), mainType);

    public static ItemBase? GetRandomItemOriginal(string subtypeName, ItemType mainType) =>
        FindSubtype(subtypeName, mainType) is { itemIDs.Count: > 0 } subtype
            ? itemDatabase.GetItem(PickOne(subtype.itemIDs), mainType)
            : null;

    public static ItemBase? GetRandomItemOriginal(ItemType mainType, string[] subtypesToCheck) => GetRandomItemOriginal(PickOne(subtypesToCheck), mainType);

    public static List<string> GetAllSubtypes(ItemType mainType) =>
        [.. vidLists.subtypes.Where(subtype => subtype.type == mainType).Select(subtype => subtype.name)];

    public static List<T> GetAllTypeItems<T>(ItemType itemType) where T : ItemBase, new() =>
        [.. (vidLists.ItemsOf(itemType) ?? []).Select(item => Copy<T>(item)!)];

    /// <summary>Copies of all items of one of the subtypes, in the order of the catalogue.</summary>
    public static List<T> GetAllSubtypeItems<T>(ItemType mainType, string[] subtypesToCheck) where T : ItemBase, new() =>
        FindSubtype(PickOne(subtypesToCheck), mainType) is { } subtype
            ? [.. vidLists.ItemsOf(mainType)!.Where(item => subtype.itemIDs.Contains(item.itemID)).Select(item => Copy<T>(item)!)]
            : [];

    private static ItemDatabaseV32 Load(World world)
    {
        var database = new ItemDatabaseV32(Catalogue.Build(world.Options.Templates), world.Random);
        database.ValidateDatabase();
        return database;
    }

    private static ItemSubtypeV25? FindSubtype(string name, ItemType type) =>
        vidLists.subtypes.Find(subtype => subtype.type == type && subtype.name == name);

    private static ItemBase? CopyAs(ItemType type, ItemBase? item) => type is ItemType.Toys or ItemType.Internal ? Copy<ItemToy>(item) : Copy<ItemBase>(item);
    private static ItemBase NewRecord(ItemType type) => type is ItemType.Toys or ItemType.Internal ? new ItemToy() : new ItemBase();

    private static T? Copy<T>(ItemBase? item) where T : ItemBase, new()
    {
        if (item is null)
            return null;
        var copy = new T();
        copy.UpdateGenericProperties(item);
        copy.UpdateUniqueProperties(item);
        return copy;
    }

    private static T PickOne<T>(IReadOnlyList<T> choices) => choices[World.Current.Random.Next(choices.Count)];
}
