using Brelun.Menus;
using Platform.Storage;
using static Brelun.Keeping.KeptFolders;

namespace Brelun.Keeping;

/// <summary>Whoever has cleared the scene, loaded another or closed the window can go on with what stood there and wasn't saved.</summary>
public sealed partial class KeptScenes : I_PersistenceAsyncCallback
{
    /// <summary>The scene to load once this user has become master for it.</summary>
    private string? m_toLoadAsMaster;

    /// <summary>
    /// The name, for its thumbnail too, of the scene that the user can go on with here: what stood here last, else the newest
    /// of those left unsaved and saved. Null while there is none, or none but the one that stands here, and where others have
    /// put something onto the table of which somebody else is master. A notice OnInventoryChanged tells when it may be another.
    /// </summary>
    public string? FindSceneToGoOnWith() =>
        GameManager.Instance.GetStage() is { } stage && (NetManager.Instance.IsMasterClient || stage.GetItemCount() == 0) ? FindOtherThan(stage) : null;

    /// <summary>Loads the scene that the user can go on with. Asks first, as the inventory does, where somebody has worked on what stands here.</summary>
    public void GoOn()
    {
        // Something may have come onto the table since it was offered.
        if (GameManager.Instance.GetStage() is { } stage && FindOtherThan(stage) is { } name)
            GoOnWith(name);
    }

    /// <summary>Where what stands here can be loaded from once it is cleared; null if it would be lost.</summary>
    internal static string? NameAfterClearing(Stage stage) =>
        stage.GetItemCount() == 0 ? null : IsSafe(stage.State) ? stage.State.SavedName : NameIn(k_latest);

    /// <summary>Loads a scene in place of the one that stands here, and becomes master for that.</summary>
    internal void GoOnWith(string name)
    {
        if (GameManager.Instance.GetStage() is { IsFree: false } stage && (stage.State.HasUnsavedWork || !NetManager.Instance.IsMasterClient))
            AskToReplace(name, () => LoadAsMaster(name));
        else
            LoadAsMaster(name);
    }

    private void LoadAsMaster(string name)
    {
        if (NetManager.Instance.IsMasterClient)
        {
            Load(name);
            return;
        }
        m_toLoadAsMaster = name;
        NetManager.Instance.RequestBecomeMaster();
    }

    /// <summary>Asks whether another scene shall take the place of the one that stands here.</summary>
    /// <param name="scene">The name that it was saved under.</param>
    internal void AskToReplace(string scene, Action load)
    {
        PlayerManager.Instance.GetLocalPlayer()?.ShowTwoButtonModalDialog(
            "Load Scene", "Are you sure? your current<br>scene will be replaced",
            "Yes", "No", UIManager.Instance.m_confirmIconPrefab, UIManager.Instance.m_cancelIconPrefab, () => Replace(load), null);
        OptionsMenuGenerator.Instance.GetTwoButtonModal().ShowThing(place => SavedFigure.Show(place, scene));
    }

    /// <summary>Keeps what stands here, loads another scene in its place, and tells where the one before waits if it isn't saved.</summary>
    internal void Replace(Action load) => LetGo(() =>
    {
        bool waits = GameManager.Instance.GetStage() is { State.HasUnsavedWork: true };
        load();
        if (waits)
            Tell("What stood here waits in the menu:<br>Home, Go on with your scene");
    });

    private void Load(string name) => PersistenceManager.Instance.LoadDataFromDiskAsync(name, this, null);

    void I_PersistenceAsyncCallback.PersistenceLoadOperationComplete(object? result, string filename, object? yourParameters)
    {
        if (result is not DataSave data)
        {
            Tell("Couldn't load<br>that scene");
            return;
        }
        if (GameManager.Instance.GetStage() is not { } stage)
            return;
        if (!NetManager.Instance.IsMasterClient)
        {
            Tell(Stage.k_otherIsMaster);
            return;
        }
        string savedName = filename == NameIn(k_latest) ? Notes.Get(k_nameOfLatest, "") : filename;
        string? aside = filename == NameIn(k_latest) ? PutAside(k_latest) : null;
        LoadWithRemoved(stage, data, World.Service<RemovedThings>().ClearedScene is { } cleared && cleared.Name == filename ? cleared.RemovedBefore : []);
        if (aside is not null)
            Move(aside, k_now);
        // Still in no inventory.
        bool isUnsaved = !filename.StartsWith(InventoryManager.m_scenesIdKey, StringComparison.Ordinal);
        stage.State = new Stage.SceneState(isUnsaved ? Stage.WORK.CHANGED : Stage.WORK.NONE, SavedName: savedName.Length > 0 ? savedName : null);
        World.NotifyAll("OnInventoryChanged");
    }

    /// <summary>To be called when the user begins to save the scene. The answer is to be called when that has ended.</summary>
    internal static Action<string?> FollowSave(Stage stage, string name)
    {
        Action end = stage.BeginSaving(name);
        return whyNot =>
        {
            if (whyNot is not null)
                return;
            end();
            if (stage.IsAlive() && !stage.State.HasUnsavedWork)
                Instance.ForgetCopy();
        };
    }

    private string? FindOtherThan(Stage stage) =>
        Candidates().FirstOrDefault(name => name != stage.State.SavedName && PersistenceManager.Instance.DataFileExists(name));

    private IEnumerable<string> Candidates()
    {
        // Online it waits for the way home, and can be shown to others.
        string? own = m_own is { State.HasUnsavedWork: true } ? NameIn(k_own) : null;
        string?[] all = [own, NameIn(k_latest), Inventory.FindLatest()];
        string? waiting = Notes.Get(k_waiting, "") is { Length: > 0 } name ? name : null;
        return all.Append(waiting).OfType<string>().OrderByDescending(name => name == waiting).ThenByDescending(PersistenceManager.Instance.WhenWritten);
    }
}
