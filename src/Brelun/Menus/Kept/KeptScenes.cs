using Brelun.Services;
using Brelun.VoxelEditor;
using Brelun.VoxelEngine;

namespace Brelun.Menus;

/// <summary>
/// Nobody loses a scene by going online or offline, or because the line breaks: what stands in a room that is left waits
/// here. One's own comes back into the offline room. That of an online room comes back there if it hasn't gone on and
/// nobody has begun another, and otherwise goes into the inventory. Whoever closes the program meanwhile finds them in the
/// inventory at the next start.
/// </summary>
public sealed partial class KeptScenes : Singleton<KeptScenes>
{
    private const string k_ownFolder = "kept/own", k_sharedFolder = "kept/shared";
    private const string k_fromBefore = "The scene from before";

    /// <summary>Seconds after the start; earlier nobody reads it.</summary>
    private const float k_timeToRead = 3;

    /// <summary>Seconds. Several may come back with the same scene: the last of them who became master brings it.</summary>
    private const float k_timeToAgree = 0.5f;

    private KeptScene? m_own;
    private KeptScene? m_shared;

    private sealed record KeptScene(DataSave Data, VoxelPreview? Thumbnail)
    {
        /// <summary>Of the online stage on which it stood. 0 if it was still being loaded: the others have only a part.</summary>
        internal int Id { get; init; }

        internal UnheardWork? Unheard { get; init; }

        internal Stage.SceneState State { get; init; }

        /// <summary>On its way into the inventory. If there is no room it goes on waiting.</summary>
        internal bool IsBeingStored { get; set; }
    }

    protected override void OnStart() => After(k_timeToRead, FindThoseOfLastTime);

    /// <summary>For a stage that has just been entered. False when nothing comes back.</summary>
    internal bool PutBack(Stage stage)
    {
        if (NetManager.Instance.IsOnline)
        {
            CompareSoon();
            return m_shared is not null;
        }
        if ((m_own ?? m_shared) is not { } scene)
            return false;
        if (m_own is not null && m_shared is not null)
            StoreShared(m_shared, "The scene of the online room");
        else
            KeepShared(null);
        KeepOwn(null);
        Load(stage, scene);
        return true;
    }

    [Notice]
    private void OnSceneIsKnown() => CompareSoon();

    [Notice]
    private void OnMasterClientChanged() => CompareSoon();

    private void CompareSoon()
    {
        Cancel(Compare);
        if (m_shared is not null && NetManager.Instance.IsOnline)
            After(k_timeToAgree, Compare);
    }

    /// <summary>Everybody in the room shall see one scene: the one that stands there, or the kept one.</summary>
    private void Compare()
    {
        if (m_shared is not { IsBeingStored: false } scene || GameManager.Instance.GetStage() is not { SceneIds: [int id, ..] } stage || !NetManager.Instance.IsOnline)
            return;
        bool hasGoneOn = stage.SceneIds.Contains(scene.Id);
        if (!hasGoneOn && IsFree(stage))
        {
            if (!NetManager.Instance.IsMasterClient)
            {
                NetManager.Instance.RequestBecomeMaster();
                return;
            }
            stage.ComeFrom(scene.Id, [.. UnheardWork.Below(scene.Data.persistentData)]);
            Load(stage, scene);
        }
        else if (!hasGoneOn || scene.Unheard?.BringBack(scene.Data, formerViews: id == scene.Id ? null : [.. stage.FormerViews]) == false)
        {
            StoreShared(scene, k_fromBefore);
            return;
        }
        KeepShared(null);
    }

    /// <summary>Nobody has put anything there.</summary>
    private static bool IsFree(Stage stage) => stage.GetItemCount() == 0
        || (stage.IsForgotten && !Array.Exists(stage.GetChildren(), static thing =>
            !thing.IsPartOfPerson && World.Current.Room.FindPlayer(thing.Get<NetView>()?.Maker ?? 0) is not null));

    /// <summary>The stage still stands, on this peer alone.</summary>
    [Notice]
    private void OnSceneIsBeingLeft(NetManager.SCENE_OF room)
    {
        if (GameManager.Instance.GetStage() is not { } stage)
            return;
        var unheard = new UnheardWork(stage);
        if ((room == NetManager.SCENE_OF.OTHERS && unheard.IsEmpty) || Record(stage) is not { } scene)
            return;
        unheard.Save();
        scene = scene with { Id = stage.SceneToCome is null ? stage.SceneIds.FirstOrDefault() : 0, Unheard = unheard };
        if (room == NetManager.SCENE_OF.OFFLINE_ROOM)
        {
            KeepOwn(scene);
            return;
        }
        if (m_shared is { IsBeingStored: false } before)
            StoreShared(before, k_fromBefore);
        KeepShared(scene);
    }

    private void KeepOwn(KeptScene? scene) => Keep(ref m_own, scene, k_ownFolder, () => m_own is null);
    private void KeepShared(KeptScene? scene) => Keep(ref m_shared, scene, k_sharedFolder, () => m_shared is null);

    private static void Keep(ref KeptScene? place, KeptScene? scene, string folder, Func<bool> isOver)
    {
        if (place == scene)
            return;
        place = scene;
        if (scene is null)
            FileStorageManager.Instance.Delete(folder);
        else
            PersistenceManager.Instance.SaveOnDisk(NameIn(folder), scene.Data, scene.Thumbnail, _ =>
            {
                if (isOver())
                    FileStorageManager.Instance.Delete(folder);
            });
    }

    private static string NameIn(string folder) => $"{folder}/scene";

    private void FindThoseOfLastTime()
    {
        foreach (string folder in (string[])[k_ownFolder, k_sharedFolder])
        {
            string name = NameIn(folder);
            if ((folder == k_ownFolder ? m_own : m_shared) is null && PersistenceManager.Instance.DataFileExists(name)
                && PersistenceManager.Instance.LoadDataFromDisk(name) is { } data)
                PutIntoInventory(new KeptScene(data, PersistenceManager.Instance.LoadPreviewFromDisk(name)), "A scene of last time", isWritten =>
                {
                    if (isWritten)
                        FileStorageManager.Instance.Delete(folder);
                });
        }
    }

    private static void Load(Stage stage, KeptScene scene)
    {
        stage.LoadStageFromDataSave(scene.Data, loadFast: true);
        stage.State = scene.State;
    }

    private KeptScene? Record(Stage stage)
    {
        // What is being edited has its latest changes only then.
        ServiceManager.Instance.DisconnectFromAllServices();
        Stage.SceneState state = stage.State;
        return RecordData(stage) is { } data ? new KeptScene(data, VoxelPreviewController.MakeThumbnail(stage.SceneObject)) { State = state } : null;
    }

    private static DataSave? RecordData(Stage stage)
    {
        if (stage.SceneToCome is { } loading)
            return loading;
        if (stage.GetItemCount() == 0)
            return null;
        if (PersistenceManager.Instance.BuildDataSave(stage.SceneObject, out DataSave all))
            return all;
        // One thing that can't be saved, or never arrived as a whole, must not cost the others.
        foreach (NetworkObject thing in stage.GetChildren())
            if (thing.Get<Persistence>() is not null && !PersistenceManager.Instance.BuildDataSave(thing.SceneObject, out _))
                NetManager.Instance.DestroyNetworkObject(thing.SceneObject);
        return PersistenceManager.Instance.BuildDataSave(stage.SceneObject, out DataSave rest) ? rest : null;
    }

    private void StoreShared(KeptScene scene, string what)
    {
        scene.IsBeingStored = true;
        PutIntoInventory(scene, what, isWritten =>
        {
            scene.IsBeingStored = false;
            if (isWritten && m_shared == scene)
                KeepShared(null);
        });
    }

    private static void PutIntoInventory(KeptScene scene, string what, Action<bool> onEnd)
    {
        // Another scene on its way there would get the same slot.
        PersistenceManager.Instance.FinishWrites();
        var scenes = new InventoryStorage(InventoryManager.m_scenesIdKey);
        if (scenes.FindFreeSlot() is not var (box, slot))
        {
            Tell($"{what}<br>finds no room in Inventory, Scenes");
            onEnd(false);
            return;
        }
        string name = scenes.GetContentFilename(box, slot)!;
        if (!PersistenceManager.Instance.SaveOnDisk(name, scene.Data, scene.Thumbnail, TellWhere))
            TellWhere(false);

        void TellWhere(bool isWritten)
        {
            Tell(isWritten ? $"{what} is in<br>Inventory, Scenes: {box} - {slot}" : $"{what}<br>couldn't be saved");
            onEnd(isWritten);
        }
    }

    private static void Tell(string text) => FloatingTextManager.Instance.OrNull()?.Display(text);
}
