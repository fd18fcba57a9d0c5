using Brelun.Menus;
using Brelun.VoxelEditor;

namespace Brelun.Startup;

/// <summary>
/// Nobody loses a scene by going online or offline, or because the line breaks: what stands in a room that is left waits
/// here. One's own comes back into the offline room. That of an online room comes back there if nothing stands there any
/// more, and otherwise goes along into the offline room. Whoever closes the program meanwhile finds them in the inventory
/// at the next start.
/// </summary>
public sealed class KeptScenes : Singleton<KeptScenes>
{
    private const string k_ownFolder = "kept/own", k_sharedFolder = "kept/shared";

    /// <summary>Seconds after the start; earlier nobody reads it.</summary>
    private const float k_timeToRead = 3;

    private KeptScene? m_own;
    private KeptScene? m_shared;

    private sealed record KeptScene(DataSave Data, VoxelPreview? Thumbnail);

    protected override void OnStart() => After(k_timeToRead, FindThoseOfLastTime);

    /// <summary>For a stage that has just been entered. False when nothing came back.</summary>
    internal bool PutBack(Stage stage)
    {
        bool isOnline = NetManager.Instance.IsOnline;
        if (isOnline && stage.GetItemCount() > 0)
            KeepShared(null);
        // Only the master can fill an empty room; until this player leaves it, the scene goes on waiting.
        if ((isOnline ? m_shared : m_own ?? m_shared) is not { } scene || !NetManager.Instance.IsMasterClient)
            return false;
        if (!isOnline && m_own is not null && m_shared is not null)
            PutIntoInventory(m_shared, "The scene of the online room");
        KeepShared(null);
        if (!isOnline)
            KeepOwn(null);
        stage.LoadStageFromDataSave(scene.Data, loadFast: true);
        return true;
    }

    /// <summary>The stage still stands, on this peer alone.</summary>
    [Notice]
    private void OnSceneIsBeingLeft(NetManager.SCENE_OF room)
    {
        if (GameManager.Instance.GetStage() is not { } stage)
            return;
        if (room == NetManager.SCENE_OF.OTHERS)
            KeepShared(stage.GetItemCount() > 0 && stage.SceneToCome is null ? null : m_shared);
        else if (Record(stage) is not { } data)
            return;
        else if (room == NetManager.SCENE_OF.OFFLINE_ROOM)
            KeepOwn(new KeptScene(data, MakeThumbnail(stage)));
        else
            KeepShared(new KeptScene(data, MakeThumbnail(stage)));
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
                PutIntoInventory(new KeptScene(data, PersistenceManager.Instance.LoadPreviewFromDisk(name)), "A scene of last time", folder);
        }
    }

    private static DataSave? Record(Stage stage)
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
                thing.SceneObject.Destroy();
        return PersistenceManager.Instance.BuildDataSave(stage.SceneObject, out DataSave rest) ? rest : null;
    }

    private VoxelPreview? MakeThumbnail(Stage stage)
    {
        VoxelPreviewController scanner = PoolManager.Instance.BorrowVoxelPreview(SceneObject);
        VoxelPreview? thumbnail = null;
        if (scanner.Scan(stage.SceneObject, serializeVolumeToo: true, null))
        {
            scanner.ForceCompleteScan();
            thumbnail = scanner.GetSerializedPreview();
        }
        PoolManager.Instance.ReturnVoxelPreviewToPool(scanner);
        return thumbnail;
    }

    /// <param name="oldFolder">Where it was kept till then.</param>
    private static void PutIntoInventory(KeptScene scene, string what, string? oldFolder = null)
    {
        var scenes = new InventoryStorage(InventoryManager.m_scenesIdKey);
        if (scenes.FindFreeSlot() is not var (box, slot))
        {
            Tell($"{what}<br>finds no room in Inventory, Scenes");
            return;
        }
        string name = scenes.GetContentFilename(box, slot)!;
        if (!PersistenceManager.Instance.SaveOnDisk(name, scene.Data, scene.Thumbnail, TellWhere))
            TellWhere(false);

        void TellWhere(bool isWritten)
        {
            if (isWritten && oldFolder is not null)
                FileStorageManager.Instance.Delete(oldFolder);
            Tell(isWritten ? $"{what} is in<br>Inventory, Scenes: {box} - {slot}" : $"{what}<br>couldn't be saved");
        }
    }

    private static void Tell(string text) => FloatingTextManager.Instance.OrNull()?.Display(text);
}
