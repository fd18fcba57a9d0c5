namespace Brelun.Menus;

/// <summary>What a save writes.</summary>
[Pending]
public sealed class InventorySaveDataSource(Persistence persistence)
{
    public Persistence m_persistence = persistence;
}
