/*
 * Writes the component IDs, then a version and a table for each, and reads them back by those IDs.
 * On loading, a registered component gets its table at once; for others it waits in
 * m_pendingSaveDataMap until RegisterComponent takes it out, or UnregisterComponent drops it.
 * LoadOnly restores chosen values to registered components and parks nothing.
 */
namespace Brelun.Sharing;

public sealed partial class PropertyClass : I_SaveHook, I_LoadHook
{
    private const string k_componentIdsKey = "PC_C_IDs";

    /// <summary>Saved tables that came before their component.</summary>
    private readonly Dictionary<int, PendingSaveData> m_pendingSaveDataMap = [];

    /// <summary>Values that the others may have where there is a newer one here, by the names under which they are saved.</summary>
    internal IEnumerable<(string Component, string Key, object? Value)> FormerValues =>
        m_components.SelectMany(static component => component.FormerValues, static (component, former) => (TableKey(component.Id), former.Key, former.Value));

    public void SaveDataEvent(Persistence persistence, BinarySaveDataRepository binaryDataRepository)
    {
        // Loading starts from this list, since components may not be registered by then and
        // couldn't be asked for their IDs.
        persistence.SaveData(k_componentIdsKey, m_components.Select(component => component.Id).ToArray());
        foreach (PropertyClassComponent component in m_components)
        {
            persistence.SaveData(VersionKey(component.Id), component.DataModelVersion);
            persistence.SaveData(TableKey(component.Id), component.ForSaving(binaryDataRepository));
        }
    }

    public void LoadDataEvent(Persistence persistence, BinarySaveDataRepository binaryDataRepository)
    {
        if (persistence.LoadData(k_componentIdsKey) is not int[] ids)
            return;
        foreach (int id in ids)
        {
            // A component is skipped unless both its version and its table are there; the others
            // still load.
            if (persistence.LoadData(VersionKey(id)) is not int version || persistence.LoadData(TableKey(id)) is not PropertyTable table)
                continue;
            var save = new PendingSaveData(version, table, binaryDataRepository);
            // When a table already waits for this ID, the first one stays and the later one is
            // only logged.
            if (Find(id) is { } component)
                component.Load(save);
            else if (!m_pendingSaveDataMap.TryAdd(id, save))
                Log.Error($"How on earth did we already have pending save data for {id}");
        }
    }

    /// <summary>Takes some of the values that were saved, and leaves all others as they are.</summary>
    internal void LoadOnly(IEnumerable<(string Component, string Key)> values, PropertyTable saved, BinarySaveDataRepository bytes)
    {
        // Grouping gives each component one load with all its keys. A key missing from the saved
        // table is passed as null, and the values count as being of the component's present
        // version.
        foreach (IGrouping<string, string> keys in values.Distinct().GroupBy(value => value.Component, value => value.Key))
            if (m_components.Find(component => TableKey(component.Id) == keys.Key) is { } component && saved.GetValueOrDefault(keys.Key) is PropertyTable table)
                component.Load(new PendingSaveData(component.DataModelVersion, keys.ToDictionary(key => key, key => table.GetValueOrDefault(key)), bytes));
    }

    /// <summary>
    /// Component 7 has its version under "PC_7_V" and its table under "PC_7"; changed names would
    /// no longer find existing saves.
    /// </summary>
    private static string VersionKey(int componentId) => $"PC_{componentId}_V";
    private static string TableKey(int componentId) => $"PC_{componentId}";
}
