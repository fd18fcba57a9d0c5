using Brelun.Menus;
using Brelun.VoxelEditor;

namespace Brelun.Startup;

/// <summary>
/// Nobody loses a scene by going online or offline, or because the line breaks: what stands in a room that is left waits
/// here. One's own comes back into the offline room. That of an online room comes back there if nothing stands there any
/// more, and otherwise goes along into the offline room.
/// </summary>
public sealed class KeptScenes : Singleton<KeptScenes>
{
    private KeptScene? m_own;
    private KeptScene? m_shared;

    private sealed record KeptScene(DataSave Data, VoxelPreview? Thumbnail);

    /// <summary>For a stage that has just been entered. False when nothing came back.</summary>
    internal bool PutBack(Stage stage)
    {
        bool isOnline = NetManager.Instance.IsOnline;
        if (isOnline && stage.GetItemCount() > 0)
            m_shared = null;
        // Only the master can fill an empty room; until this player leaves it, the scene goes on waiting.
        if ((isOnline ? m_shared : m_own ?? m_shared) is not { } scene || !NetManager.Instance.IsMasterClient)
            return false;
        if (!isOnline && m_own is not null && m_shared is not null)
            PutIntoInventory(m_shared);
        m_shared = null;
        if (!isOnline)
            m_own = null;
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
            m_shared = stage.GetItemCount() > 0 ? null : m_shared;
        else if (Record(stage) is not { } data)
            return;
        else if (room == NetManager.SCENE_OF.OFFLINE_ROOM)
            m_own = new KeptScene(data, null);
        else
            m_shared = new KeptScene(data, m_own is null ? null : MakeThumbnail(stage));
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

    private static void PutIntoInventory(KeptScene scene)
    {
        var scenes = new InventoryStorage(InventoryManager.m_scenesIdKey);
        if (scenes.FindFreeSlot() is not var (box, slot))
        {
            Tell("There is no room in Inventory, Scenes<br>for the scene of the online room");
            return;
        }
        string name = scenes.GetContentFilename(box, slot)!;
        if (!PersistenceManager.Instance.SaveOnDisk(name, scene.Data, scene.Thumbnail, TellWhere))
            TellWhere(false);

        void TellWhere(bool isWritten) => Tell(isWritten
            ? $"The scene of the online room is in<br>Inventory, Scenes: {box} - {slot}"
            : "Couldn't save the scene<br>of the online room");
    }

    private static void Tell(string text) => FloatingTextManager.Instance.OrNull()?.Display(text);
}
