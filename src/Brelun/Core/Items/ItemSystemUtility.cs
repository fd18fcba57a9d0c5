/*
 * Hands out catalogue items, either the catalogue's own records or fresh copies. Requests go
 * through itemDatabase, which builds the catalogue with Load on first use and keeps it as a
 * service of the current world. The Original methods return shared records that callers must leave
 * unchanged; the Copy methods pass the same finds through Fill into a new record. Requests by
 * subtype first turn a name and type into a list of ids with FindSubtype.
 */
namespace Brelun.Core;

/// <summary>Answers for the item catalogue. Copies belong to whoever asked; the catalogue's own records never change.</summary>
public sealed class ItemSystemUtility : Component
{
    /// <summary>The world's catalogue, made when first asked for.</summary>
    public static ItemDatabaseV32 itemDatabase =>
        World.Current.ServiceOrNull<ItemDatabaseV32>() ?? World.Current.SetService(Load(World.Current));

    public static VIDItemListsV32 vidLists => itemDatabase.autoVidLists;

    protected override void OnCreated() => LoadItemDatabase();

    /// <summary>
    /// Reading the property does the loading; once the service exists, a further call builds
    /// nothing.
    /// </summary>
    public static void LoadItemDatabase() => _ = itemDatabase;

    // One item, by its id or its name.
    public static T? GetItemOriginal<T>(int id, ItemType itemType) where T : ItemBase => (T?)itemDatabase.GetItem(id, itemType);
    /// <summary>
    /// The cast throws if the record found is not a T, while a missing item passes through as null.
    /// </summary>
    [Agreed]
    public static T? GetItemOriginal<T>(string itemName, ItemType itemType) where T : ItemBase => (T?)itemDatabase.GetItem(itemName, itemType);
    [Agreed]
    public static T? GetItemCopy<T>(int id, ItemType itemType) where T : ItemBase, new() => Copy<T>(itemDatabase.GetItem(id, itemType));
    [Agreed]
    public static T? GetItemCopy<T>(string itemName, ItemType itemType) where T : ItemBase, new() => Copy<T>(itemDatabase.GetItem(itemName, itemType));
    /// <summary>
    /// Without a type argument, NewRecord picks the class of the copy from itemType.
    /// </summary>
    public static ItemBase? GetItemCopy(int id, ItemType itemType) => Copy(itemDatabase.GetItem(id, itemType), itemType);
    [Agreed]
    public static ItemBase? GetItemCopy(string itemName, ItemType itemType) => Copy(itemDatabase.GetItem(itemName, itemType), itemType);

    // All of a type, or of one of its subtypes, in the order of the catalogue.
    public static List<string> GetAllSubtypes(ItemType mainType) =>
        [.. vidLists.subtypes.Where(subtype => subtype.type == mainType).Select(subtype => subtype.name)];

    /// <summary>
    /// A type without a list gives an empty result, not null.
    /// </summary>
    public static List<T> GetAllTypeItems<T>(ItemType itemType) where T : ItemBase, new() => CopyAll<T>(vidLists.ItemsOf(itemType) ?? []);

    /// <summary>
    /// Draws one of the given subtypes and returns the items of that one only, in the order of the
    /// type's list. An unknown name gives an empty list.
    /// </summary>
    public static List<T> GetAllSubtypeItems<T>(ItemType mainType, string[] subtypesToCheck) where T : ItemBase, new() =>
        CopyAll<T>(FindSubtype(PickOne(subtypesToCheck), mainType) is { } subtype
            ? vidLists.ItemsOf(mainType)!.Where(item => subtype.itemIDs.Contains(item.itemID))
            : []);

    // Any one of a type, or of one of its subtypes.
    public static ItemBase? GetRandomItemOriginal(ItemType itemType) => itemDatabase.GetRandomItem(itemType);
    /// <summary>
    /// Draws the subtype first, then the item, so items of small subtypes come up more often: with
    /// subtypes of 1 and 9 items, the single one has a chance of 1/2, each of the nine 1/18.
    /// </summary>
    [Agreed]
    public static ItemBase? GetRandomItemOriginal(ItemType mainType, string[] subtypesToCheck) => GetRandomItemOriginal(PickOne(subtypesToCheck), mainType);

    /// <summary>
    /// The count check keeps PickOne away from an empty list; an unknown or empty subtype gives
    /// null.
    /// </summary>
    public static ItemBase? GetRandomItemOriginal(string subtypeName, ItemType mainType) =>
        FindSubtype(subtypeName, mainType) is { itemIDs.Count: > 0 } subtype ? itemDatabase.GetItem(PickOne(subtype.itemIDs), mainType) : null;

    [Agreed]
    public static ItemBase? GetRandomItemCopy(ItemType itemType) => Copy(GetRandomItemOriginal(itemType), itemType);
    [Agreed]
    public static ItemBase GetRandomItemCopy(ItemType mainType, string[] subtypesToCheck) => GetRandomItemCopy(PickOne(subtypesToCheck), mainType);

    /// <summary>An empty record when there is no such subtype.</summary>
    public static ItemBase GetRandomItemCopy(string subtypeName, ItemType mainType) =>
        Copy(GetRandomItemOriginal(subtypeName, mainType), mainType) ?? NewRecord(mainType);

    /// <summary>
    /// Must not read itemDatabase: the service is set only after this returns, so the getter would
    /// call Load again without end.
    /// </summary>
    private static ItemDatabaseV32 Load(World world)
    {
        var database = new ItemDatabaseV32(Catalogue.Build(world.Options.Templates), world.Random);
        database.ValidateDatabase();
        return database;
    }

    private static ItemSubtypeV25? FindSubtype(string name, ItemType type) =>
        vidLists.subtypes.Find(subtype => subtype.type == type && subtype.name == name);

    /// <summary>
    /// Needs at least one choice: on an empty list Next(0) gives 0 and the indexer throws.
    /// </summary>
    private static T PickOne<T>(IReadOnlyList<T> choices) => choices[World.Current.Random.Next(choices.Count)];

    /// <summary>
    /// Matches the lists in VIDItemListsV32, where Toys and Internal hold ItemToy and the others
    /// ItemBase.
    /// </summary>
    private static ItemBase NewRecord(ItemType type) => type is ItemType.Toys or ItemType.Internal ? new ItemToy() : new ItemBase();

    private static List<T> CopyAll<T>(IEnumerable<ItemBase> items) where T : ItemBase, new() => [.. items.Select(item => Fill(new T(), item))];
    private static T? Copy<T>(ItemBase? item) where T : ItemBase, new() => item is null ? null : Fill(new T(), item);
    private static ItemBase? Copy(ItemBase? item, ItemType type) => item is null ? null : Fill(NewRecord(type), item);

    private static T Fill<T>(T record, ItemBase item) where T : ItemBase
    {
        record.UpdateGenericProperties(item);
        record.UpdateUniqueProperties(item);
        return record;
    }
}
