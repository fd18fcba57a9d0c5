namespace Brelun.Sharing;

/// <summary>One saved file: an object with all below it, and the byte arrays that they refer to.</summary>
public sealed class DataSave
{
    /// <summary>Most objects that somebody else's file may hold. A thing of 150 bytes may take 60 KB, and a tenth as many are too slow to look at.</summary>
    private const int k_mostForeignThings = 20_000;

    public PersistentData persistentData = new();
    public string gameVersion = "";
    public BinarySaveDataRepository binaryDataRepository = new();

    /// <summary>Every saved object says which version saved it.</summary>
    internal bool IsComplete => persistentData.data?.ContainsKey(Persistence.versionKey) == true;

    /// <summary>Reads what somebody else made, perhaps to fill all memory.</summary>
    /// <exception cref="InvalidDataException">It holds no object, or far too many.</exception>
    internal static DataSave ReadForeign(byte[] bytes) =>
        SaveFormat.Read<DataSave>(bytes) is { IsComplete: true } save && save.persistentData.Count <= k_mostForeignThings
            ? save
            : throw new InvalidDataException("Not a scene to be loaded");
}
