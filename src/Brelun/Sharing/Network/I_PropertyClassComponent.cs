namespace Brelun.Sharing;

/// <summary>A component whose shared state lives in its object's <see cref="PropertyClass"/>.</summary>
public interface I_PropertyClassComponent
{
    /// <summary>Takes the values of keys that changed, on every peer alike. A removed key comes with null.</summary>
    void OnPropertiesChanged(PropertyTable propertiesThatChanged);

    /// <summary>Whether what others have sent goes together with the present values.</summary>
    bool Allows(PropertyTable sent) => true;

    /// <summary>Adds to what is saved what the other peers don't know yet.</summary>
    void AddDrafts(PropertyTable saved) { }

    PROPERTY_METADATA GetMetadataFlagsFor(string propertyKey) => PROPERTY_METADATA.NONE;

    /// <summary>Version of the table's layout, saved with it.</summary>
    int GetDataModelVersion();

    int GetComponentId();

    /// <summary>Brings a saved table up to the current version; null when that can't be done.</summary>
    PropertyTable? PerformDataModelConversion(int oldVersion, PropertyTable oldProperties);
}

[Flags]
public enum PROPERTY_METADATA
{
    NONE = 0,

    /// <summary>A large byte array: it travels on the blob channel and is saved in the file's byte store.</summary>
    BINARY_BLOB = 1,

    DO_NOT_PERSIST = 2,
}
