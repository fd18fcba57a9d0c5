/*
 * Finds catalogue items by id, name or chance and maintains m_typesByID, the index from id to type
 * that it shares with the item lists. GetItem by id asks that index first, so a listed item stays
 * hidden until its id is recorded; lookups by name, by position and by chance read the lists
 * alone. ValidateDatabase closes that gap by recording the ids of listed items.
 */
namespace Brelun.Core;

/// <summary>Finds items in the catalogue and keeps its ids in order.</summary>
public sealed class ItemDatabaseV32(VIDItemListsV32 lists, Random random)
{
    public VIDItemListsV32 autoVidLists { get; } = lists;

    public ItemBase? GetItem(int id, ItemType itemType)
    {
        // The index accepts an id of any type, then the list decides: a prop's id asked for as
        // Toys passes ItemExists but yields null unless a toy has it too.
        ItemBase? item = ItemExists(id) ? autoVidLists.ItemsOf(itemType)?.FirstOrDefault(candidate => candidate.itemID == id) : null;
        if (item is null)
            Log.Error($"Item of Type '{itemType}' and of ID '{id}' Does NOT exist");
        return item;
    }

    public ItemBase? GetItem(string itemName, ItemType itemType)
    {
        ItemBase? item = autoVidLists.ItemsOf(itemType)?.FirstOrDefault(candidate => candidate.itemName == itemName);
        if (item is null)
            Log.Error($"Item of Type '{itemType}' and of Name '{itemName}' Does NOT exist");
        return item;
    }

    public ItemBase? GetRandomItem(ItemType itemType)
    {
        if (autoVidLists.ItemsOf(itemType) is not { } items)
        {
            Log.Error($"{itemType} type was not found, did you forget to add a check for it?");
            return null;
        }
        // Next(0) returns 0, so an empty list would throw at items[0] without this check.
        if (items.Count > 0)
            return items[random.Next(items.Count)];
        Log.Error($"{itemType} has no items in it");
        return null;
    }

    public bool ItemExists(int id) => autoVidLists.m_typesByID.ContainsKey(id);
    public bool ItemExists(ItemBase item) => ItemExists(item.itemID);

    /// <summary>Place of an item in the list of its type, or -1.</summary>
    public int GetItemIndex(int id, ItemType itemType)
    {
        IReadOnlyList<ItemBase> items = autoVidLists.ItemsOf(itemType) ?? [];
        for (int i = 0; i < items.Count; i++)
            if (items[i].itemID == id)
                return i;
        return -1;
    }

    [Agreed]
    public int GetItemIndex(ItemBase item) => GetItemIndex(item.itemID, item.itemType);

    /// <summary>Draws an id that nobody uses and records it.</summary>
    [Agreed]
    public int GetNewID(ItemType IDType)
    {
        int id;
        // Draws again until the id is free. 0 and -1 are barred, and int.MaxValue can't come up
        // because the upper bound is exclusive.
        do
            id = random.Next(int.MinValue, int.MaxValue);
        while (id is -1 or 0 || ItemExists(id));
        AddID(id, IDType);
        return id;
    }

    /// <summary>
    /// The first type recorded for an id stays: after AddID(7, Toys), AddID(7, Props) changes
    /// nothing.
    /// </summary>
    public void AddID(int id, ItemType itemType) => autoVidLists.m_typesByID.TryAdd(id, itemType);
    public void DeleteID(int id) => autoVidLists.m_typesByID.Remove(id);
    [Agreed]
    public void DeleteID(ItemBase item) => DeleteID(item.itemID);

    public void ValidateDatabase() => AddMissingIDs();

    /// <summary>Records every listed item that is not recorded yet.</summary>
    public void AddMissingIDs()
    {
        // A new ItemType needs a list in ItemsOf, or this loop throws on its null.
        foreach (ItemType type in Enum.GetValues<ItemType>())
            foreach (ItemBase item in autoVidLists.ItemsOf(type)!)
                if (!ItemExists(item))
                    AddID(item.itemID, type);
    }

    /// <summary>Forgets every recorded id without an item.</summary>
    [Agreed]
    public void RemoveExtraIDs()
    {
        // Loops over a snapshot, because DeleteID changes the dictionary meanwhile.
        foreach ((int id, ItemType type) in autoVidLists.m_typesByID.ToArray())
            if (GetItemIndex(id, type) < 0)
                DeleteID(id);
    }
}
