namespace Brelun.Keeping;

/// <summary>A table that people have cleared stays clear: the first toys don't come back into that room.</summary>
public sealed partial class KeptScenes
{
    /// <summary>Said once the table is empty, until something comes onto it.</summary>
    internal const string k_cleared = "Scene cleared";

    /// <summary>The user has left an empty table at home: the first toys don't come into the next room, either.</summary>
    private bool m_hasLeftEmptyTable;

    private static string ClearedRoom => $"ClearedRoom/{NetManager.Instance.RoomKey.ToUpperInvariant()}";

    private bool IsCleared => m_hasLeftEmptyTable || Notes.Has(ClearedRoom);

    [Notice]
    private void OnStageIsLoading() => FloatingTextManager.Instance.OrNull()?.Withdraw(k_cleared);

    /// <summary>Notes that this room was cleared, while all of it still stands. The first toys themselves come onto an empty table.</summary>
    private void RememberClearing(Stage stage)
    {
        if (NetManager.Instance.IsOnline && stage.GetItemCount() > 0)
            Notes.Set(ClearedRoom, 1);
    }

    /// <summary>Remembers that the table was empty: whoever comes back after a broken line brings it along, too. At home it takes no place.</summary>
    private void KeepEmptyTable(Stage stage, NetManager.SCENE_OF room, UnheardWork unheard)
    {
        if (stage.AwaitsChildren || stage.GetItemCount() > 0)
            return;
        if (room == NetManager.SCENE_OF.OFFLINE_ROOM)
            m_hasLeftEmptyTable = !GameManager.Instance.IsStartingUp;
        else if (room == NetManager.SCENE_OF.ONLINE_ROOM && m_shared is null && stage.SceneIds is [int id, ..]
            && PersistenceManager.Instance.BuildWithoutWaiting(stage.SceneObject, out DataSave data))
            m_shared = new KeptScene(data, default) { Id = id, IsCopy = true, Unheard = unheard };
    }
}
