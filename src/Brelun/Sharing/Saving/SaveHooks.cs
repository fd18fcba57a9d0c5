namespace Brelun.Sharing;

/// <summary>Brings up to date what the component is about to save.</summary>
public interface I_BeforeSaveHook
{
    void OnBeforeSaveDataEvent();
}

/// <summary>
/// In place of <see cref="I_BeforeSaveHook"/> when the scene is copied while people go on: nobody may wait for it or see any
/// of it.
/// </summary>
public interface I_KeepHook
{
    /// <summary>Prepares what will be saved. Asked in every frame until it says that all is ready.</summary>
    bool PrepareToBeKept();
}

/// <summary>
/// Writes what the component keeps with <see cref="Persistence.SaveData"/>. An exception refuses the whole save.
/// </summary>
public interface I_SaveHook
{
    void SaveDataEvent(Persistence persistence, BinarySaveDataRepository binaryDataRepository);
}

/// <summary>Reads back what the component wrote, with <see cref="Persistence.LoadData(string)"/>.</summary>
public interface I_LoadHook
{
    void LoadDataEvent(Persistence persistence, BinarySaveDataRepository binaryDataRepository);
}
