namespace Brelun.Core;

/// <summary>The items of the catalogue, one list for each type.</summary>
public sealed class VIDItemListsV32
{
    public readonly List<ItemToy> autoToys = [];
    public readonly List<ItemBase> autoProps = [];
    public readonly List<ItemBase> autoTools = [];
    public readonly List<ItemToy> autoInternal = [];

    /// <summary>Every id in use; an item that is not listed here is not found.</summary>
    public readonly List<int> usedIDs = [];

    /// <summary>The type of each used id, in the same order.</summary>
    public readonly List<ItemType> typesOfUsedIDs = [];

    public readonly List<ItemSubtypeV25> subtypes = [];
    public readonly List<ItemTypeGroup> typeGroups = [];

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

public sealed record ItemTypeGroup(string name, List<ItemType> types);
