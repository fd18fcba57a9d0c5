namespace Brelun.Sharing;

/// <summary>One saved file: an object with all below it, and the byte arrays that they refer to.</summary>
public sealed class DataSave
{
    public PersistentData persistentData = new();
    public string gameVersion = "";
    public BinarySaveDataRepository binaryDataRepository = new();

    /// <summary>Every saved object says which version saved it.</summary>
    internal bool IsComplete => persistentData.data?.ContainsKey(Persistence.versionKey) == true;
}
