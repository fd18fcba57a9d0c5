namespace Brelun.Menus;

/// <summary>
/// Who clears the scene, loads another or closes the window can go on later with what stood there and wasn't saved. One is
/// kept, the latest.
/// </summary>
public sealed partial class KeptScenes : I_PersistenceAsyncCallback
{
    private const string k_latestFolder = "kept/latest";

    /// <summary>
    /// The name, for its thumbnail too, of the scene that the user can go on with here: the one left unsaved or the one
    /// saved last, whichever is newer. Null while there is none, or none but the one that stands here, and for who may not
    /// load any. A notice OnInventoryChanged tells when it may be another.
    /// </summary>
    public string? FindSceneToGoOnWith()
    {
        if (!NetManager.Instance.IsMasterClient || GameManager.Instance.GetStage() is not { } stage)
            return null;
        return Candidates().FirstOrDefault(name => name != stage.State.SavedName && PersistenceManager.Instance.DataFileExists(name));
    }

    /// <summary>Asks first, as the inventory does.</summary>
    public void GoOn()
    {
        if (FindSceneToGoOnWith() is { } name)
            InventoryLayoutButtonSaveLoad.Ask(name, () => PersistenceManager.Instance.LoadDataFromDiskAsync(name, this, null));
    }

    /// <summary>The program ends: what stands here goes with it, unless others stay.</summary>
    internal void KeepForNextTime()
    {
        if (!NetManager.Instance.IsOnline || World.Room.Players.Count == 1)
            KeepLatest();
        PersistenceManager.Instance.FinishWrites();
    }

    void I_PersistenceAsyncCallback.PersistenceLoadOperationComplete(object? result, string filename, object? yourParameters)
    {
        if (result is not DataSave data)
        {
            Tell("Couldn't load<br>that scene");
            return;
        }
        if (GameManager.Instance.GetStage() is not { } stage || !NetManager.Instance.IsMasterClient)
            return;
        bool isReplaced = KeepLatest() && filename == NameIn(k_latestFolder);
        stage.State = default;
        stage.LoadStageFromDataSave(data, loadFast: true);
        // Still in no inventory.
        bool isUnsaved = !filename.StartsWith(InventoryManager.m_scenesIdKey, StringComparison.Ordinal);
        stage.State = new Stage.SceneState(isUnsaved ? Stage.WORK.CHANGED : Stage.WORK.NONE, SavedName: isReplaced ? null : filename);
    }

    /// <summary>To be called when the scene begins to be saved by its user; the answer when that has ended.</summary>
    internal static Action<bool> FollowSave(Stage stage, string name)
    {
        Action end = stage.BeginSaving(name);
        return isWritten =>
        {
            if (!isWritten)
                return;
            if (stage.State.SavedName == NameIn(k_latestFolder))
                FileStorageManager.Instance.Delete(k_latestFolder);
            end();
        };
    }

    private IEnumerable<string> Candidates()
    {
        // Online it waits for the way home, and can be shown to others.
        if (m_own is { State.HasUnsavedWork: true })
            yield return NameIn(k_ownFolder);
        string?[] others = [NameIn(k_latestFolder), new InventoryStorage(InventoryManager.m_scenesIdKey).FindLatest()];
        foreach (string name in others.OfType<string>().OrderByDescending(PersistenceManager.Instance.WhenWritten))
            yield return name;
    }

    [Notice]
    private void OnSceneIsBeingCleared() => KeepLatest();

    private bool KeepLatest() =>
        GameManager.Instance.GetStage() is { State.HasUnsavedWork: true } stage && Record(stage) is { } scene
        && PersistenceManager.Instance.SaveOnDisk(NameIn(k_latestFolder), scene.Data, scene.Thumbnail, _ => World.NotifyAll("OnInventoryChanged"));
}
