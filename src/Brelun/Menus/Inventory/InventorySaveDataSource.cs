namespace Brelun.Menus;

/// <summary>What a save writes: a live object, or something that is in memory already.</summary>
public sealed class InventorySaveDataSource
{
    public InventorySaveDataSource(Persistence persistence) => m_persistence = persistence;

    public InventorySaveDataSource(VoxelPreview preview, DataSave dataSave) => (m_preview, m_dataSave) = (preview, dataSave);

    public Persistence? m_persistence { get; }
    public VoxelPreview? m_preview { get; }
    public DataSave? m_dataSave { get; }

    /// <summary>Where the thing was saved, once it is: the box and the slot, and the name of what is there.</summary>
    internal (string BoxId, string SlotId, string Name)? SavedTo { get; set; }
}
