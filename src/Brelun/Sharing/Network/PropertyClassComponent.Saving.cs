namespace Brelun.Sharing;

/// <summary>A saved table with the version of its layout and the byte store that it refers to.</summary>
internal readonly record struct PendingSaveData(int SavedDataVersion, PropertyTable? SavedData, BinarySaveDataRepository? BinaryDataRepository);

internal sealed partial class PropertyClassComponent
{
    public int DataModelVersion => m_delegate.GetDataModelVersion();

    /// <summary>The values as they are saved, with what changed in this frame. Byte arrays go to the byte store and leave their key.</summary>
    public PropertyTable ForSaving(BinarySaveDataRepository? repository)
    {
        PropertyTable saved = IsInitialized || firstValues is null ? new PropertyTable(Properties) : firstValues();
        Change(saved, m_outgoingHash);
        m_delegate.AddDrafts(saved);
        foreach ((string key, object? value) in saved.ToArray())
        {
            if ((m_delegate.GetMetadataFlagsFor(key) & PROPERTY_METADATA.DO_NOT_PERSIST) != 0)
                saved.Remove(key);
            else if (repository is null || !IsBlob(key))
                continue;
            else if (value is byte[] bytes)
                saved[key] = repository.AddDataToRepository(bytes);
            else
                Log.Error("You can't mark a property as BINARY_BLOB and not have it be a byte array");
        }
        return saved;
    }

    public void Load(PendingSaveData save)
    {
        if (save.SavedData is null)
        {
            Log.Error("Propertyclass loading error: my data was null!");
            return;
        }
        PropertyTable? loaded = WithBytes(save.SavedData, save.BinaryDataRepository);
        if (save.SavedDataVersion != DataModelVersion)
            loaded = m_delegate.PerformDataModelConversion(save.SavedDataVersion, loaded);
        if (loaded is null)
        {
            Log.Error($"Component {Id} failed to convert his data model from v:{save.SavedDataVersion}");
            return;
        }
        IsInitialized = true;
        // Values for a new object are told when its set starts, to the component as to its peers.
        if (Properties.Count == 0 && !m_owner.HasStarted)
            Cache(loaded);
        else
            Set(loaded);
        m_wasLoadedFromSave = true;
    }

    private PropertyTable WithBytes(PropertyTable saved, BinarySaveDataRepository? repository)
    {
        var restored = new PropertyTable(saved);
        foreach ((string key, object? value) in saved)
            if (repository is not null && value is string storeKey && IsBlob(key))
                restored[key] = repository.RetrieveDataFromRepository(storeKey);
        return restored;
    }
}
