namespace Brelun.Core;

/// <summary>The items of the catalogue, one list for each type.</summary>
public sealed class VIDItemListsV32
{
    public readonly List<ItemToy> autoToys = [];
    public readonly List<ItemBase> autoProps = [];
    public readonly List<ItemBase> autoTools = [];
    public readonly List<ItemToy> autoInternal = [];

    /// <summary>Every id in use, in the order in which they came. An item that is not among them is not found.</summary>
    [Agreed]
    public ICollection<int> usedIDs => m_typesByID.Keys;

    [Agreed]
    public ICollection<ItemType> typesOfUsedIDs => m_typesByID.Values;

    internal readonly OrderedDictionary<int, ItemType> m_typesByID = [];

    public readonly List<ItemSubtypeV25> subtypes = [];
    [Agreed] public readonly List<ItemTypeGroup> typeGroups = [];

    public IReadOnlyList<ItemBase>? ItemsOf(ItemType type) => type switch
    {
        ItemType.Toys => autoToys,
        ItemType.Props => autoProps,
        ItemType.Tools => autoTools,
        ItemType.Internal => autoInternal,
        _ => null,
    };
}

/// <summary>A named part of one type's items.</summary>
public sealed record ItemSubtypeV25(string name, ItemType type, List<int> itemIDs);

[Agreed]
public sealed record ItemTypeGroup(string name, List<ItemType> types);
