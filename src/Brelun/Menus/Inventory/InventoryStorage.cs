namespace Brelun.Menus;

/// <summary>One of the local inventories.</summary>
[Pending]
public sealed class InventoryStorage;
