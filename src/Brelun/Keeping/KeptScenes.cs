using static Brelun.Keeping.KeptFolders;

namespace Brelun.Keeping;

/// <summary>
/// Nobody loses a scene, whatever ends: what somebody has worked on is left alone on his disk until all of it stands
/// somewhere else. The table in docs/sharing.md, "What is kept", has its states and all ways between them.
/// </summary>
public sealed partial class KeptScenes : Singleton<KeptScenes>
{
    /// <summary>Seconds after the start until the user is told of kept scenes; earlier nobody reads it.</summary>
    private const float k_timeToRead = 3;

    /// <summary>Seconds until a kept scene is compared with the one here. Several may come with the same: the last who became master brings it.</summary>
    private const float k_timeToAgree = 0.5f;

    /// <summary>Seconds in a room after which its owner has told of each thing.</summary>
    private const double k_timeToBeTold = 3;

    /// <summary>Seconds in a room in which large bytes may come. Somebody could promise some for ever.</summary>
    private const double k_timeToBeSent = 10;

    private KeptScene? m_own;
    private KeptScene? m_shared;

    /// <summary>The scene of a room that went into the inventory last. There it may be of use again.</summary>
    private KeptScene? m_stored;

    /// <summary>The scene that lies on the disk, and the frame in which it was recorded so.</summary>
    private (KeptScene Scene, int Frame)? m_written;

    private sealed record KeptScene(DataSave Data, Stage.SceneState State)
    {
        /// <summary>Number of the online stage on which the scene stood. 0 if it was still being loaded: the others have only a part.</summary>
        internal int Id { get; init; }

        /// <summary>What the others may not have heard of. Null when the program has started since.</summary>
        internal UnheardWork? Unheard { get; init; }

        internal SceneCopy? Copy { get; init; }

        /// <summary>Views of what the user would lose of a scene of last time. Null if that isn't known: then it may be all.</summary>
        internal HashSet<int>? Works { get; init; }

        /// <summary>It was loaded when the others may have heard nothing any more.</summary>
        internal bool IsNew { get; init; }

        /// <summary>The scene is a copy: others have stayed there, and heard all of it.</summary>
        internal bool IsCopy { get; init; }
    }

    protected override void OnStart()
    {
        TakeUpLastTime();
        After(k_timeToRead, StoreThoseOfLastTime);
        After(k_timeToFirstCopy, BeginCopy);
        World.Service<Handiwork>().Endangered.Add(Rescue);
        World.Service<Handiwork>().Removing.Add(NoteRemoval);
        World.Service<Handiwork>().Done.Add(FollowWork);
    }

    /// <summary>Puts a kept scene onto a stage that has just been entered. False when nothing comes back.</summary>
    internal bool PutBack(Stage stage)
    {
        if (NetManager.Instance.IsOnline)
        {
            TakeSceneOfRoomAlong();
            CompareSoon();
            return m_shared is not null || IsCleared;
        }
        // Where the host has left, the room goes on here.
        if (NetManager.Instance.Missed is { Reason: RoomFailure.HostLeft } && m_shared is { IsCopy: false } room && m_own is { } before
            && (room.State.HasUnsavedWork || !before.State.HasUnsavedWork) && IsStored(before, k_own, "Your own scene"))
            m_own = null;
        if (m_shared is not null && (m_own is not null || m_shared.IsCopy))
            StoreShared(k_ofRoom);
        if (m_own is { } own)
        {
            m_own = null;
            Load(stage, own, k_own);
            return true;
        }
        if (m_shared is not { } shared)
            return false;
        m_shared = null;
        World.Service<RemovedThings>().BringAlong();
        Load(stage, shared, k_shared);
        return true;
    }

    [Notice]
    private void OnSceneIsKnown(int stage)
    {
        Notes.Set(k_roomOfScene, NetManager.Instance.IsOnline ? NetManager.Instance.RoomKey : "");
        Notes.Set(k_stageOfScene, stage);
        NoteName();
        CompareSoon();
    }

    [Notice]
    private void OnInventoryChanged() => NoteName();

    private void NoteName()
    {
        if (GameManager.Instance.GetStage() is { } stage)
            Notes.Set(k_nameOfScene, stage.State.SavedName ?? "");
    }

    [Notice]
    private void OnMasterClientChanged()
    {
        CompareSoon();
        if (m_toLoadAsMaster is not { } name)
            return;
        m_toLoadAsMaster = null;
        Load(name);
    }

    private void CompareSoon()
    {
        Cancel(Compare);
        if (m_shared is not null && NetManager.Instance.IsOnline)
            After(k_timeToAgree, Compare);
    }

    /// <summary>Chooses the one scene that everybody in the room shall see: the one that stands there, or the kept one.</summary>
    private void Compare()
    {
        if (m_shared is not { } scene || GameManager.Instance.GetStage() is not { SceneIds: [int id, ..] } stage || !NetManager.Instance.IsOnline)
            return;
        bool hasGoneOn = stage.SceneIds.Contains(scene.Id);
        if (stage.IsFree && (!hasGoneOn || scene.IsNew))
        {
            if (!NetManager.Instance.IsMasterClient)
            {
                NetManager.Instance.RequestBecomeMaster();
                return;
            }
            m_shared = null;
            Load(stage, scene, k_shared);
            if (!hasGoneOn)
                stage.ComeFrom(scene.Id, [.. UnheardWork.Below(scene.Data.persistentData).Skip(1)]);
        }
        else if (hasGoneOn && scene.Unheard is not { HasChanged: false } && IsComing(stage))
        {
            CompareSoon();
        }
        else if (hasGoneOn && scene.Unheard?.BringBack(scene.Data, stage, formerViews: id == scene.Id ? null : [.. stage.FormerViews]) == true)
        {
            GoOnWithShared();
            if (scene is { State.HasUnsavedWork: true, Unheard.HasWorked: true })
                GoOnWorking(stage, scene, isSameStage: id == scene.Id);
        }
        else if (hasGoneOn && scene.Unheard is null && IsOnTable(stage, scene))
        {
            GoOnWithShared();
            m_lost.Settle();
            if (!scene.State.HasUnsavedWork)
                return;
            stage.State = stage.State with { Unsaved = scene.State.Unsaved };
            CopySoon();
        }
        else
        {
            StoreShared(k_fromBefore);
        }
    }

    /// <summary>Whether there is more to come with which an earlier scene has to be compared.</summary>
    private static bool IsComing(Stage stage) => stage.AwaitsChildren || PlayerManager.Instance.GetLocalPlayer() is { } player
        && (player.Age < k_timeToBeTold && World.Current.FindAll<NetworkObject>().Exists(UntoldThings.IsUntold)
            || player.Age < k_timeToBeSent && PartsToCome.Find(stage.SceneObject).Count > 0);

    /// <summary>All of the kept scene is on the table again. What was copied there meanwhile is no scene by itself.</summary>
    private void GoOnWithShared()
    {
        m_shared = null;
        if (IsFilled(k_shared))
            Empty(k_now);
        Move(k_shared, k_now);
    }

    private void GoOnWorking(Stage stage, KeptScene scene, bool isSameStage)
    {
        stage.State = stage.State with { Unsaved = Stage.WORK.CHANGED };
        if (!isSameStage)
        {
            scene.Unheard!.GoOnInNewRoom(scene.Copy!, m_lost);
            OnSceneHasCome();
            return;
        }
        m_copy = scene.Copy!;
        scene.Unheard!.GoOn(m_copy, m_lost);
        CopySoon();
    }

    /// <summary>Keeps the scene of a room that is left. The stage still stands, on this peer alone.</summary>
    [Notice]
    private void OnSceneIsBeingLeft(NetManager.SCENE_OF room)
    {
        if (GameManager.Instance.GetStage() is not { } stage)
            return;
        m_hasLeftEmptyTable = false;
        m_toLoadAsMaster = null;
        if (room == NetManager.SCENE_OF.OFFLINE_ROOM)
            Notes.Set(k_nameOfOwn, stage.State.SavedName ?? "");
        var unheard = new UnheardWork(stage);
        bool isCopy = room == NetManager.SCENE_OF.OTHERS && unheard.IsEmpty;
        KeptScene? recorded = Record(stage);
        unheard.Save(stage, m_removed);
        m_lost = new LostThings();
        if ((isCopy && !HasWorked(stage)) || recorded is not { } scene)
        {
            ForgetCopy();
            KeepEmptyTable(stage, room, unheard);
            return;
        }
        scene = scene with { Id = stage.SceneToCome is null ? stage.SceneIds.FirstOrDefault() : 0, Unheard = unheard, Copy = m_copy, IsCopy = isCopy,
            IsNew = m_loaded >= World.Room.HeardUntil };
        if (room == NetManager.SCENE_OF.OFFLINE_ROOM)
        {
            m_own = scene;
            Keep(stage, scene, k_own);
            return;
        }
        if (m_shared is not null)
            StoreShared(k_fromBefore);
        m_shared = scene;
        Keep(stage, scene, k_shared);
        if (scene.State.HasUnsavedWork)
            NoteRoom(NameIn(k_shared));
        else
            NoteSaved(scene);
    }

    private static void Load(Stage stage, KeptScene scene, string folder)
    {
        LoadWithRemoved(stage, scene.Data, World.Current.Service<RemovedThings>().All);
        // With somebody's work in it, it isn't the one any more that came with the program.
        stage.State = scene.State with { IsFirst = scene.State is { IsFirst: true, HasUnsavedWork: false } };
        Move(folder, k_now);
    }

    /// <summary>Loads a scene that comes back, and goes on with what its user had removed there.</summary>
    private static void LoadWithRemoved(Stage stage, DataSave scene, RemovedThings.Removed[] removed)
    {
        stage.LoadStageFromDataSave(scene, loadFast: true);
        World.Current.Service<RemovedThings>().TakeUp(removed);
    }

    private void StoreShared(string what)
    {
        if (m_shared is { } scene && IsStored(scene, k_shared, what))
            (m_stored, m_shared) = (scene, null);
    }

    /// <summary>Puts a scene into the inventory, if it has to be there. False if there is no room: it goes on waiting.</summary>
    private static bool IsStored(KeptScene scene, string folder, string what)
    {
        if (!scene.State.HasUnsavedWork)
            return true;
        if (!IsFilled(folder))
            PersistenceManager.Instance.SaveNow(NameIn(folder), scene.Data);
        if (ClearedScenes.PutIntoInventory(folder, what) is not { } name)
            return false;
        if (folder == k_shared)
            Notes.Set(k_placeOfRoom, name);
        return true;
    }

    private KeptScene? Record(Stage stage)
    {
        if (m_written is var (written, frame) && frame == World.Clock.Frame)
            return written;
        // What is being edited has its latest changes only then.
        ServiceManager.Instance.DisconnectFromAllServices();
        if (stage.SceneToCome is { } loading)
            return new KeptScene(loading, stage.State);
        ForgetUndoneWork(stage);
        var copy = new SceneCopy(stage, m_copy);
        DataSave data = copy.Finish(isPrepared: false);
        KeepWhatOthersRemove(copy, isLast: true);
        m_copy = copy;
        return copy.IsWorthKeeping ? new KeptScene(data, stage.State) : null;
    }

    /// <summary>Writes a scene to the disk. Answers why it isn't there; null when it is.</summary>
    private string? Write(KeptScene scene)
    {
        if (m_written?.Scene.Data == scene.Data)
            return null;
        string? whyNot = PersistenceManager.Instance.SaveNow(NameIn(k_now), scene.Data);
        m_written = whyNot is null ? (scene, World.Clock.Frame) : null;
        Notes.Set(k_viewsOfScene, DescribeViews(scene.Data));
        return whyNot;
    }

    /// <summary>Writes a scene to the disk first, and only then its thumbnail. While it is still loading, the one with a photograph stays.</summary>
    private void Write(Stage stage, KeptScene scene)
    {
        if (Write(scene) is { } whyNot)
            Tell($"Your scene can't be kept.<br>{whyNot}");
        else if (VoxelPreviewController.MakeThumbnail(stage.SceneObject) is { } thumbnail && (thumbnail.m_photo is not null || !HasPhoto(k_now)))
            PersistenceManager.Instance.SaveThumbnailNow(NameIn(k_now), SaveFormat.Write(thumbnail));
    }

    /// <summary>Keeps the scene that ends here in a folder, from now on.</summary>
    /// <param name="scene">Null if there is nothing that isn't saved.</param>
    private void Keep(Stage stage, KeptScene? scene, string folder)
    {
        if (scene is { State.HasUnsavedWork: true })
            Write(stage, scene);
        StopCopying();
        if (folder != k_shared && (IsFilled(k_now) ? NameIn(folder) : stage.State.SavedName) is { } name)
            Notes.Set(k_waiting, name);
        if (folder == k_latest && IsFilled(k_now))
        {
            ForgetRoomOfLatest();
            Notes.Set(k_nameOfLatest, stage.State.SavedName ?? "");
            ClearedScenes.PutLatestAway();
        }
        // At worst it is as it was half a minute ago.
        Move(k_now, folder);
        World.NotifyAll("OnInventoryChanged");
    }
}
