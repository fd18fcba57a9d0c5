using Platform.Storage;
using static Brelun.Keeping.KeptFolders;

namespace Brelun.Keeping;

/// <summary>What becomes of the scenes that lay here when the program ended, however that was.</summary>
public sealed partial class KeptScenes
{
    /// <summary>Settings that say where, on which stage and as what a scene stood. The room's name is empty at home.</summary>
    private const string k_roomOfScene = "SceneStandsIn", k_stageOfScene = "SceneStandsOn", k_nameOfScene = "SceneIsSavedAs", k_viewsOfScene = "SceneHasViews",
        k_roomOfLatest = "LatestSceneStoodIn", k_stageOfLatest = "LatestSceneStoodOn", k_nameOfLatest = "LatestSceneIsSavedAs", k_viewsOfLatest = "LatestSceneHasViews";

    /// <summary>Settings with names: of the scene at home as it was saved, of the one that waited there when the program ended in a room, and of that room's.</summary>
    private const string k_nameOfOwn = "OwnSceneIsSavedAs", k_waiting = "SceneThatWaits", k_placeOfRoom = "SceneOfRoomLiesAt";

    /// <summary>Setting that says when the user saved the scene of a room himself. Empty if he didn't.</summary>
    private const string k_savingOfRoom = "SceneOfRoomWasSaved";

    /// <summary>Before the view of a thing that the user would lose.</summary>
    private const char k_work = '*';

    private static Preferences Notes => World.Current.Data.Preferences;

    /// <summary>The views of all things of a scene that is saved, and which of them the user would lose. No file has these.</summary>
    private static string DescribeViews(DataSave scene)
    {
        int[] views = [.. UnheardWork.Below(scene.persistentData).Skip(1)];
        return views.Contains(0) ? "" : string.Join(' ', views.Select(static view => IsLoss(view) ? $"{k_work}{view}" : $"{view}"));

        static bool IsLoss(int view) => World.Current.Service<Handiwork>().HasWorkedOn(view) || World.Current.Room.FindPerson(RoomView.MakerOf(view)) is null;
    }

    /// <summary>
    /// Makes the scene that stood here last time the latest one, or that from home if the program ended in a room: its user was promised that
    /// it waits. Who begins in the room where it stood finds all as he left it: it was left there, as after a broken line.
    /// </summary>
    private void TakeUpLastTime()
    {
        string room = Notes.Get(k_roomOfScene, "");
        if (room.Length > 0 && room.Equals(NetManager.Instance.KeyOf(NetManager.Instance.StartRoom), StringComparison.OrdinalIgnoreCase)
            && Read(NameIn(k_now), k_stageOfScene, k_viewsOfScene) is { } scene)
        {
            PutAside(k_shared);
            m_shared = scene;
            Move(k_now, k_shared);
            m_own = Read(NameIn(k_own));
            return;
        }
        bool isOfRoom = room.Length > 0;
        string waiting = IsFilled(k_own) || (!isOfRoom && IsFilled(k_now)) ? NameIn(k_latest) : FindWaiting(isOfRoom ? k_nameOfOwn : k_nameOfScene);
        Notes.Set(k_waiting, waiting);
        if (IsFilled(k_now) && isOfRoom)
            NoteRoom(NameIn(waiting.Length > 0 ? PutAside(k_now) : k_latest));
        else if (IsFilled(k_now))
            ForgetRoomOfLatest();
        PutAside(k_shared);
        MakeLatest(k_own, k_nameOfOwn);
        MakeLatest(k_now, k_nameOfScene);
    }

    /// <summary>Whether the user is in the room of which a setting has the key.</summary>
    private static bool IsHere(string room) => Notes.Get(room, "").Equals(NetManager.Instance.RoomKey, StringComparison.OrdinalIgnoreCase);

    /// <summary>Notes where the scene of an online room lies, for when its user opens that again.</summary>
    private static void NoteRoom(string place)
    {
        Notes.Set(k_savingOfRoom, "");
        Notes.Set(k_roomOfLatest, Notes.Get(k_roomOfScene, ""));
        Notes.Set(k_stageOfLatest, Notes.Get(k_stageOfScene, 0));
        Notes.Set(k_viewsOfLatest, Notes.Get(k_viewsOfScene, ""));
        Notes.Set(k_placeOfRoom, place);
    }

    /// <summary>Notes the scene of a room that is left, where its user has saved it: there it stays, and stands in that room again when he comes back.</summary>
    private static void NoteSaved(KeptScene scene)
    {
        if (scene.State.SavedName is not { } name || Notes.Get(k_roomOfScene, "").Length == 0)
            return;
        Notes.Set(k_viewsOfScene, DescribeViews(scene.Data));
        NoteRoom(name);
        Notes.Set(k_savingOfRoom, WhenSaved(name));
    }

    private static string WhenSaved(string name) => $"{PersistenceManager.Instance.WhenWritten(name)?.Ticks}";

    /// <summary>Another scene takes the place of the latest one.</summary>
    private static void ForgetRoomOfLatest()
    {
        if (Notes.Get(k_placeOfRoom, NameIn(k_latest)) == NameIn(k_latest))
            Notes.Set(k_roomOfLatest, "");
    }

    /// <summary>The scene that stood at home and was saved, or the one that has waited since an earlier evening. Empty without one.</summary>
    /// <param name="name">Setting with the name that it was saved under.</param>
    private static string FindWaiting(string name) =>
        Array.Find([Notes.Get(name, ""), Notes.Get(k_waiting, "")], static name => name.Length > 0 && PersistenceManager.Instance.DataFileExists(name)) ?? "";

    private static void MakeLatest(string folder, string nameSetting)
    {
        if (!IsFilled(folder))
            return;
        PutAside(k_latest);
        Notes.Set(k_nameOfLatest, Notes.Get(nameSetting, ""));
        Move(folder, k_latest);
    }

    private void StoreThoseOfLastTime()
    {
        foreach (string folder in FindThoseAside())
            if (NameIn(folder) != Notes.Get(k_placeOfRoom, ""))
                PutIntoInventory(folder, "A scene of last time");
            else if (ClearedScenes.PutIntoInventory(folder, k_ofRoom) is { } name)
                Notes.Set(k_placeOfRoom, name);
    }

    /// <summary>Takes the scene along in which the program ended, or which was left, if the user opens that room again.</summary>
    private void TakeSceneOfRoomAlong()
    {
        if (!IsHere(k_roomOfLatest))
            return;
        Notes.Set(k_roomOfLatest, "");
        string name = Notes.Get(k_placeOfRoom, NameIn(k_latest)), saving = Notes.Get(k_savingOfRoom, "");
        if (m_shared is not null)
            return;
        if (saving.Length > 0)
        {
            if (saving == WhenSaved(name) && Read(name, k_stageOfLatest, k_viewsOfLatest) is { } saved)
                m_shared = saved with { State = new Stage.SceneState(SavedName: name) };
            return;
        }
        if (!ClearedScenes.IsLeftAlone(name))
            return;
        TakeOut(name, k_shared);
        m_shared = Read(NameIn(k_shared), k_stageOfLatest, k_viewsOfLatest);
    }

    /// <summary>Reads a scene of last time; null if there is none, or it is damaged.</summary>
    private KeptScene? Read(string name, string stage = "", string views = "")
    {
        if (!PersistenceManager.Instance.DataFileExists(name) || PersistenceManager.Instance.LoadDataFromDisk(name) is not { } data)
            return null;
        var scene = new KeptScene(data, new Stage.SceneState(Stage.WORK.CHANGED)) { Id = Notes.Get(stage, 0) };
        PersistentData[] things = [.. UnheardWork.RecordsBelow(data.persistentData)];
        string[] notes = Notes.Get(views, "").Split(' ');
        int[] ids = [.. notes.Select(static note => int.TryParse(note.TrimStart(k_work), out int view) ? view : 0)];
        // In the inventory others may have become a part of it.
        if (ids.Length != things.Length || ids.Contains(0))
            return scene;
        if (m_stored is { } stored && stored.Id == scene.Id)
            return stored;
        for (int i = 0; i < ids.Length; i++)
            things[i].ViewId = ids[i];
        return scene with { Works = [.. ids.Where((_, i) => notes[i][0] == k_work)] };
    }

    /// <summary>
    /// Whether all that the user would lose of a scene of last time stands there. It is his work as before. Where somebody has put back an
    /// earlier state of the scene, what that lacked comes now.
    /// </summary>
    private static bool IsOnTable(Stage stage, KeptScene scene)
    {
        List<PersistentData> works = scene.Data.persistentData.childPersistentData ?? [];
        if (scene.Works is { } views)
            works = works.FindAll(thing => UnheardWork.Below(thing).Any(views.Contains));
        PersistentData present = new SceneCopy(stage, before: null).Finish(isPrepared: false).persistentData;
        (List<PersistentData> found, List<PersistentData> missing) = ThingContent.FindAgain(works, present.childPersistentData!);
        if (!missing.TrueForAll(thing => stage.HasNeverHad(scene.Id, thing.ViewId)))
            return false;
        World.Current.Service<Handiwork>().TakeUp(found.SelectMany(UnheardWork.Below));
        return missing.TrueForAll(thing =>
            ItemManager.Instance.Spawn(thing, scene.Data.binaryDataRepository, thing.localPosition, thing.localRotation, parentNetViewId: 0) is not null);
    }
}
