using Platform.Storage;
using static Brelun.Keeping.KeptFolders;

namespace Brelun.Keeping;

/// <summary>What becomes of the scenes that lay here when the program ended, however that was.</summary>
public sealed partial class KeptScenes
{
    /// <summary>Settings that say where, on which stage and as what a scene stood. The room's name is empty at home.</summary>
    private const string k_roomOfScene = "SceneStandsIn", k_stageOfScene = "SceneStandsOn", k_nameOfScene = "SceneIsSavedAs", k_worksOfScene = "SceneHasWorks",
        k_roomOfLatest = "LatestSceneStoodIn", k_stageOfLatest = "LatestSceneStoodOn", k_nameOfLatest = "LatestSceneIsSavedAs", k_worksOfLatest = "LatestSceneHasWorks";

    /// <summary>Settings with names: of the scene at home as it was saved, of the one that waited there when the program ended in a room, and of that room's.</summary>
    private const string k_nameOfOwn = "OwnSceneIsSavedAs", k_waiting = "SceneThatWaits", k_placeOfRoom = "SceneOfRoomLiesAt";

    /// <summary>Of things of which nobody knows whose work they are, nor their views.</summary>
    private const int k_anyView = -1;

    private static Preferences Notes => World.Current.Data.Preferences;

    /// <summary>
    /// Notes how many things a saved scene has, and which of them the user would lose: their places in it, with their views. No file has
    /// these.
    /// </summary>
    private static void NoteWorks(DataSave scene) => Notes.Set(k_worksOfScene, DescribeThings(scene, static view =>
        World.Current.Service<Handiwork>().HasWorkedOn(view) || World.Current.Room.FindPlayer(RoomView.MakerOf(view)) is null));

    private static string DescribeThings(DataSave scene, Func<int, bool> isMeant)
    {
        List<PersistentData> things = scene.persistentData.childPersistentData ?? [];
        bool areKnown = things.TrueForAll(static thing => thing.ViewId != 0);
        return areKnown ? string.Join(' ', things.Select(Describe).OfType<string>().Prepend($"{things.Count}")) : "";

        string? Describe(PersistentData thing, int place) => UnheardWork.Below(thing).Any(isMeant) ? $"{place}:{thing.ViewId}" : null;
    }

    /// <summary>
    /// Makes the scene that stood here last time the latest one, or that from home if the program ended in a room: its user was promised that
    /// it waits. Who begins in the room where it stood finds all as he left it: it was left there, as after a broken line.
    /// </summary>
    private void TakeUpLastTime()
    {
        string room = Notes.Get(k_roomOfScene, "");
        if (room.Length > 0 && room.Equals(NetManager.Instance.StartRoom, StringComparison.OrdinalIgnoreCase)
            && Read(k_now, k_stageOfScene, k_worksOfScene) is { } scene)
        {
            PutAside(k_shared);
            m_shared = scene;
            Move(k_now, k_shared);
            m_own = Read(k_own);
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

    /// <summary>Whether the user is in the room of which a setting has the name.</summary>
    private static bool IsHere(string room) => Notes.Get(room, "").Equals(NetManager.Instance.Room.roomId, StringComparison.OrdinalIgnoreCase);

    /// <summary>Notes where the scene of an online room lies, for when its user opens that again.</summary>
    private static void NoteRoom(string place)
    {
        Empty(k_seen);
        Notes.Set(k_roomOfLatest, Notes.Get(k_roomOfScene, ""));
        Notes.Set(k_stageOfLatest, Notes.Get(k_stageOfScene, 0));
        Notes.Set(k_worksOfLatest, Notes.Get(k_worksOfScene, ""));
        Notes.Set(k_placeOfRoom, place);
    }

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
        string name = Notes.Get(k_placeOfRoom, NameIn(k_latest));
        if (m_shared is not null || !ClearedScenes.IsLeftAlone(name))
            return;
        TakeOut(name, k_shared);
        m_shared = Read(k_shared, k_stageOfLatest, k_worksOfLatest);
    }

    /// <summary>Reads a scene of last time; null if there is none, or it is damaged.</summary>
    private KeptScene? Read(string folder, string stage = "", string works = "")
    {
        if (!IsFilled(folder) || PersistenceManager.Instance.LoadDataFromDisk(NameIn(folder)) is not { } data)
            return null;
        List<PersistentData> things = data.persistentData.childPersistentData ?? [];
        string[] notes = Notes.Get(works, "").Split(' ');
        // In the inventory others may have become a part of it.
        bool areKnown = notes[0] == $"{things.Count}";
        if (areKnown && folder == k_shared && m_stored is { } stored && stored.Id == Notes.Get(stage, 0))
            return stored;
        things.ForEach(thing => thing.ViewId = areKnown ? 0 : k_anyView);
        foreach (string work in notes)
            if (areKnown && work.Split(':') is [var place, var view] && int.TryParse(view, out int id) && int.TryParse(place, out int i)
                && i >= 0 && i < things.Count)
                things[i].ViewId = id;
        return new KeptScene(data, new Stage.SceneState(Stage.WORK.CHANGED)) { Id = Notes.Get(stage, 0) };
    }

    /// <summary>Whether all that the user would lose of a scene of last time stands there. It is his work as before.</summary>
    private static bool IsOnTable(Stage stage, DataSave scene)
    {
        IEnumerable<PersistentData> works = (scene.persistentData.childPersistentData ?? []).Where(static thing => thing.ViewId != 0);
        PersistentData present = new SceneCopy(stage, before: null).Finish(isPrepared: false).persistentData;
        if (ThingContent.FindAgain(works, present.childPersistentData!) is not { } found)
            return false;
        World.Current.Service<Handiwork>().TakeUp(found.SelectMany(UnheardWork.Below));
        return true;
    }
}
