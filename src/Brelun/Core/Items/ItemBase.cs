namespace Brelun.Core;

/// <summary>What the catalogue knows about one kind of object.</summary>
public class ItemBase
{
    /// <summary>Unique within the type.</summary>
    public string itemName = "";

    public string? itemDescription;
    public int itemID;
    public bool enabled = true;
    public bool unique;

    /// <summary>An arrow shows the way to such a toy while its driver can't see it.</summary>
    public bool trackWhenConnected;

    public float volume = 1;
    public Template? itemPreviewPrefab;
    public Template? itemPrefab;

    /// <summary>Stands before the template's name in its path.</summary>
    public string resourcePath = "";

    public ItemType itemType = ItemType.Toys;

    public void UpdateGenericProperties(ItemBase itemToChangeTo)
    {
        itemName = itemToChangeTo.itemName;
        itemDescription = itemToChangeTo.itemDescription;
        itemID = itemToChangeTo.itemID;
        enabled = itemToChangeTo.enabled;
        unique = itemToChangeTo.unique;
        volume = itemToChangeTo.volume;
        itemType = itemToChangeTo.itemType;
        itemPreviewPrefab = itemToChangeTo.itemPreviewPrefab;
        itemPrefab = itemToChangeTo.itemPrefab;
        resourcePath = itemToChangeTo.resourcePath;
        trackWhenConnected = itemToChangeTo.trackWhenConnected;
    }

    /// <summary>Takes over what a kind of item adds to this class.</summary>
    public virtual void UpdateUniqueProperties(ItemBase itemToChangeTo) { }
}

/// <summary>Toys, and the objects that the system itself makes.</summary>
public sealed class ItemToy : ItemBase;
