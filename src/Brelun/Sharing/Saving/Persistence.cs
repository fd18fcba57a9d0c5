namespace Brelun.Sharing;

/// <summary>
/// Makes an object savable. It turns the object into a record, to which each component adds what it keeps, and gives
/// a record back to them.
/// </summary>
public sealed class Persistence : Component
{
    public const string versionKey = "APP_V";

    private PersistentData? m_currentData;
    private string m_currentDataVersion = "";

    /// <summary>
    /// Fills an empty record from the object and, through the children, from all below it. False when the object
    /// can't be saved.
    /// </summary>
    public bool Save(PersistentData saveData, BinarySaveDataRepository binaryDataRepository) => Save(saveData, binaryDataRepository, isPrepared: false);

    /// <param name="isPrepared">By <see cref="I_KeepHook"/>.</param>
    internal bool Save(PersistentData saveData, BinarySaveDataRepository binaryDataRepository, bool isPrepared)
    {
        if (!SaveAlone(saveData, binaryDataRepository, isPrepared))
            return false;
        if (Get<NetworkObject>() is { } networkObject)
            saveData.childPersistentData = SaveChildren(networkObject, binaryDataRepository, isPrepared);
        return true;
    }

    /// <summary>Fills a record from this object without what hangs below it.</summary>
    internal bool SaveAlone(PersistentData saveData, BinarySaveDataRepository binaryDataRepository, bool isPrepared)
    {
        if (Get<NetworkObject>() is not null && !SaveSpawnData(saveData))
            return false;
        m_currentData = saveData;
        try
        {
            saveData.localPosition = Transform.LocalPosition;
            saveData.localRotation = Transform.LocalRotation;
            saveData.data = new PropertyTable { [versionKey] = AppVersion.Text };
            foreach (Component component in SceneObject.Components)
                if (!isPrepared)
                    (component as I_BeforeSaveHook)?.OnBeforeSaveDataEvent();
            foreach (Component component in SceneObject.Components)
                (component as I_SaveHook)?.SaveDataEvent(this, binaryDataRepository);
        }
        finally
        {
            m_currentData = null;
        }
        return true;
    }

    /// <summary>Gives the record to the components. Spawn data, pose and children are the spawner's.</summary>
    public void Load(PersistentData? savedData, BinarySaveDataRepository binaryDataRepository)
    {
        if (savedData?.data?.GetValueOrDefault(versionKey) is not string version)
        {
            Log.Error("Loading error: corrupt data");
            return;
        }
        m_currentData = savedData;
        m_currentDataVersion = version;
        try
        {
            // Loading adds components, whose hooks their adder calls: they are not in this snapshot.
            foreach (Component component in SceneObject.Components)
                Load(component as I_LoadHook, binaryDataRepository);
        }
        finally
        {
            m_currentData = null;
        }
    }

    /// <summary>Writes a value, for save hooks: one of a kind that property tables carry, or a record of the save format.</summary>
    public void SaveData(string ownerKey, object? data)
    {
        if (m_currentData?.data is { } table)
            table[ownerKey] = RecordMapper.ToValue(data);
        else
            Log.Error("why are we persisting data without being asked to?");
    }

    /// <summary>Reads a value, for load hooks; null when the record has none under the key.</summary>
    public object? LoadData(string key) => FindTable()?.GetValueOrDefault(key);

    /// <summary>Reads a record that was saved as one value, for load hooks.</summary>
    /// <exception cref="InvalidDataException">The value is something else.</exception>
    public T? LoadRecord<T>(string key) where T : class => (T?)RecordMapper.FromValue(LoadData(key), typeof(T));

    /// <param name="version">Becomes the program version of the record if the record has the key.</param>
    [Agreed]
    public object? LoadData(string key, ref string version)
    {
        if (FindTable() is not { } table || !table.TryGetValue(key, out object? value))
            return null;
        version = m_currentDataVersion;
        return value;
    }

    public bool ContainsData(string key) => FindTable()?.ContainsKey(key) ?? false;

    /// <summary>Lets one component load. A damaged part of a record must not cost the others.</summary>
    private void Load(I_LoadHook? component, BinarySaveDataRepository binaryDataRepository)
    {
        try
        {
            component?.LoadDataEvent(this, binaryDataRepository);
        }
        catch (Exception e)
        {
            Log.Error($"{component} can't read what was saved of it", e);
        }
    }

    private bool SaveSpawnData(PersistentData saveData)
    {
        if (Get<NetView>() is not { } view)
        {
            Log.Error("error: cant' persist a NetworkObject without a NetView");
            return false;
        }
        if (view.GetSpawnData() is not { } spawnData)
        {
            Log.Error("error: cant' persist a network object without spawnData");
            return false;
        }
        // Without its parent: it may return below any.
        saveData.ViewId = view.ViewId;
        saveData.spawnData = new SpawnData { itemId = spawnData.itemId, itemType = spawnData.itemType };
        return true;
    }

    private static List<PersistentData> SaveChildren(NetworkObject parent, BinarySaveDataRepository binaryDataRepository, bool isPrepared)
    {
        var records = new List<PersistentData>();
        foreach (NetworkObject child in parent.GetChildren())
        {
            var record = new PersistentData();
            if (!child.IsEmpty && child.Get<Persistence>() is { } persistence && persistence.Save(record, binaryDataRepository, isPrepared))
                records.Add(record);
        }
        return records;
    }

    private PropertyTable? FindTable()
    {
        if (m_currentData?.data is { } table)
            return table;
        Log.Error("why are asking for data without being asked to?");
        return null;
    }
}
