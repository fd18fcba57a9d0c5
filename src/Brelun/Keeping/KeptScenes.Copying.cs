using static Brelun.Keeping.KeptFolders;

namespace Brelun.Keeping;

/// <summary>
/// Copies the scene again and again while people work on it: neither a power cut nor another user can take away what
/// stood there half a minute before.
/// </summary>
public sealed partial class KeptScenes
{
    /// <summary>Seconds from one copy to the next. A copy takes some more.</summary>
    private const float k_timeBetweenCopies = 20;

    /// <summary>Seconds from one look to the next while nothing is copied yet: else the scene before would count as the latest if the program ends.</summary>
    private const float k_timeToFirstCopy = 3;

    /// <summary>Seconds until it is looked again whether a scene that is being loaded stands.</summary>
    private const float k_timeToCome = 1;

    /// <summary>
    /// Seconds in which people are offered to bring back what they have removed. Only then is the user told that it has gone, or when they leave.
    /// </summary>
    private const float k_timeToRegret = 8;

    /// <summary>Seconds until all parts of what was loaded stand.</summary>
    private const float k_timeToStand = 0.25f;

    /// <summary>Time of each frame in which a copy may go on.</summary>
    private static readonly TimeSpan s_share = TimeSpan.FromMilliseconds(2);

    private SceneCopy? m_copying;

    /// <summary>The last whole copy of this scene.</summary>
    private SceneCopy? m_copy;

    /// <summary>What others have taken away in this room.</summary>
    private LostThings m_lost = new();

    /// <summary>Numbers of those who have removed something since the last copy.</summary>
    private readonly HashSet<int> m_removers = [];

    /// <summary>What the user has removed, as it was, by its view, as long as the others may not have heard of that.</summary>
    private readonly Dictionary<int, UnheardWork.Removal> m_removed = [];

    /// <summary>When somebody else last emptied the scene.</summary>
    private double m_emptied = double.NegativeInfinity;

    /// <summary>When all of a scene last stood that was loaded here.</summary>
    private double m_loaded = double.NegativeInfinity;

    private bool m_hasToldFailure;

    protected override void OnFrame()
    {
        if (m_copying is not { } copy || GameManager.Instance.GetStage() is not { } stage || !copy.Advance(s_share))
            return;
        m_copying = null;
        DataSave data = copy.Finish(isPrepared: true);
        bool isSafe = KeepWhatOthersRemove(copy);
        // A better one follows when the scene ends. What people go on with has one already.
        bool isShown = PersistenceManager.Instance.PreviewFileExists(NameIn(k_now))
            && (ScenePhotographer.Instance.OrNull() is not { HasPhoto: true } || HasPhoto(k_now));
        VoxelPreview? thumbnail = isShown ? null : VoxelPreviewController.FindThumbnail(stage);
        m_copy = copy;
        if (copy.IsWorthKeeping)
        {
            Notes.Set(k_viewsOfScene, DescribeViews(data));
            PersistenceManager.Instance.SaveCopy(NameIn(k_now), data, thumbnail is null ? null : SaveFormat.Write(thumbnail), TellFirstFailure);
        }
        else if (copy.IsOfRoom && isSafe)
        {
            Empty(k_now);
        }
    }

    private void BeginCopy()
    {
        Stage? stage = GameManager.Instance.GetStage();
        bool isComing = stage is not null && (stage.IsChanging || IsComing(stage));
        After(isComing ? k_timeToCome : m_copy is { IsWorthKeeping: true } ? k_timeBetweenCopies : k_timeToFirstCopy, BeginCopy);
        m_removers.Clear();
        if (stage is { State.HasUnsavedWork: true } && !isComing)
            m_copying ??= new SceneCopy(stage, m_copy);
    }

    /// <summary>Notes all that has come back as the user's work: others could spoil it before it is known here.</summary>
    [Notice]
    private void OnSceneHasCome()
    {
        m_loaded = World.Clock.UnscaledTime;
        Stage? stage = GameManager.Instance.GetStage();
        ClearedScenes.Leave(stage?.State.SavedName);
        if (stage is { State.HasUnsavedWork: true })
            World.Service<Handiwork>().TakeUp(stage.GetChildren().Select(thing => thing.GetNetworkViewId()));
        CopySoon();
    }

    private void CopySoon()
    {
        Cancel(BeginCopy);
        After(k_timeToStand, BeginCopy);
    }

    private void Rescue((NetView View, double Worked, Handiwork.DEED Deed) endangered)
    {
        // Whoever made a thing may put it where he likes.
        if (!NetManager.Instance.IsOnline || endangered.Deed == Handiwork.DEED.MOVED && LostThings.IsPresent(endangered.View.Maker))
            return;
        NetworkObject? thing = endangered.View.Get<NetworkObject>();
        while (thing?.GetParent() is { } parent and not Stage)
            thing = parent;
        if (thing?.Get<Persistence>() is not null)
            m_lost.Rescue(thing, endangered.Worked);
        if (endangered.Deed == Handiwork.DEED.REMOVED)
            LookAfterRegret(endangered.View.Owner is { IsLocal: false } owner ? owner : World.Room.Master);
    }

    private void NoteRemoval(NetView view)
    {
        foreach (int heard in m_removed.Keys.Except(World.Service<Handiwork>().ChangedSince(World.Room.HeardUntil)).ToArray())
            m_removed.Remove(heard);
        if (view.Get<NetworkObject>() is { } thing and not Stage && SceneCopy.Take(thing, m_copy?.Things.GetValueOrDefault(view.ViewId), isPrepared: true) is { } taken)
            m_removed[view.ViewId] = new UnheardWork.Removal(taken.Record, UnheardWork.FormerState.Of(thing), World.Clock.UnscaledTime);
    }

    /// <summary>Looks for what is missing once whoever removed it has had time to bring it back.</summary>
    private void LookAfterRegret(RoomPlayer? remover)
    {
        if (m_copy is null || World.Clock.UnscaledTime > m_copy.Begin + k_timeBetweenCopies)
            return;
        m_copying = null;
        Cancel(BeginCopy);
        After(k_timeToRegret, BeginCopy);
        m_removers.Add(remover?.Number ?? 0);
    }

    /// <summary>Looks at once when nobody is left who could bring back what is missing.</summary>
    [Notice]
    private void OnRemotePlayerDespawned(Player player)
    {
        if (m_removers.Remove(player.GetID()) && m_removers.Count == 0)
            CopySoon();
    }

    private void TellFirstFailure(string? whyNot)
    {
        if (whyNot is not null && !m_hasToldFailure)
            Tell($"What you make can't be kept.<br>{whyNot}");
        m_hasToldFailure = whyNot is not null;
    }

    private void StopCopying() => (m_copying, m_copy, m_written) = (null, null, null);

    /// <summary>Deletes the copy: the scene is saved, or nobody's loss.</summary>
    private void ForgetCopy()
    {
        StopCopying();
        Empty(k_now);
    }

    /// <summary>Keeps things that this program is about to remove, because nobody can tell any more what they are.</summary>
    [Notice]
    private void OnThingsAreGivenUp(NetworkObject[] things)
    {
        if (GameManager.Instance.GetStage() is not { } stage || !m_lost.GiveUp(things))
            return;
        var copy = new SceneCopy(stage, m_copy);
        copy.Finish(isPrepared: false);
        SaveLost(copy, () => VoxelPreviewController.MakeThumbnail(stage.SceneObject));
    }

    /// <summary>Keeps the scene when somebody else clears or replaces it. All of it still stands.</summary>
    [Notice]
    private void OnSceneIsBeingEmptied(int player)
    {
        if (GameManager.Instance.GetStage() is not { } stage)
            return;
        RememberClearing(stage);
        KeptScene? scene = IsSafe(stage.State) ? null : Record(stage);
        bool isTheirs = Array.TrueForAll(stage.GetChildren(), thing => thing.IsPartOfPerson || thing.Get<NetView>()!.Maker == player);
        bool isLoss = scene is not null && (!isTheirs || HasWorked(stage));
        m_emptied = World.Clock.UnscaledTime;
        SceneCopy? copy = m_copy;
        bool isComing = isLoss && stage.SceneToCome is not null, isKept = !isComing;
        if (isComing)
            Write(stage, scene!);
        else if (isLoss && m_lost.TakeAll(copy!))
            isKept = SaveLost(copy!, () => VoxelPreviewController.MakeThumbnail(stage.SceneObject));
        else
            TellOfClearing(stage);
        m_lost.LetGo(copy);
        StopCopying();
        if (isKept)
            Empty(k_now);
        else
            PutAway(k_now, "What stood here");
    }

    /// <summary>Whether nobody has worked on a scene that came with the program, or that lies in this inventory.</summary>
    private static bool IsSafe(Stage.SceneState scene) => !scene.HasUnsavedWork
        && (scene.IsFirst || (scene.SavedName is { } name && PersistenceManager.Instance.DataFileExists(name)));

    /// <summary>Says that somebody else has cleared the scene, though nothing of it has to be kept.</summary>
    private void TellOfClearing(Stage stage)
    {
        if (!stage.State.HasUnsavedWork && Describe(stage.State.SavedName) is { } where)
            Tell($"What others took away {where}");
        else if (stage.GetItemCount() > 0)
            After(k_timeToCome, TellOfEmptyTable);
    }

    /// <summary>Where another scene has come or is coming, people see that.</summary>
    private void TellOfEmptyTable()
    {
        if (GameManager.Instance.GetStage() is { AwaitsChildren: false } stage && stage.GetItemCount() == 0)
            Tell(k_cleared);
    }

    /// <summary>Keeps what others have removed since the last copy. False when some of it can't be written.</summary>
    private bool KeepWhatOthersRemove(SceneCopy now, bool isLast = false) =>
        // On a broken line a copy of a room looks like one of home.
        !(now.IsOfRoom || m_copy is { IsOfRoom: true }) || !m_lost.Compare(now, m_copy, isLast)
        || SaveLost(now, () => PersistenceManager.Instance.LoadPreviewFromDisk(NameIn(k_now)));

    private bool SaveLost(SceneCopy now, Func<VoxelPreview?> makeThumbnail)
    {
        string? whyNot = m_lost.Save(now, makeThumbnail);
        TellFirstFailure(whyNot);
        return whyNot is null;
    }

    /// <summary>Whether anything stands there that the local user has made or changed, or lacks what he has removed.</summary>
    private bool HasWorked(Stage stage)
    {
        var works = World.Service<Handiwork>();
        return works.ChangedSince(m_emptied).Any(works.HasRemoved)
            || works.MadeSince(0).Union(works.ChangedSince(0)).Select(NetManager.Instance.FindNetviewById)
                .Any(view => view.IsAlive() && view.SceneObject != stage.SceneObject);
    }
}
