namespace Brelun.Core;

/// <summary>Brings up to date what the component is about to save.</summary>
public interface I_BeforeSaveHook
{
    void OnBeforeSaveDataEvent();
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
