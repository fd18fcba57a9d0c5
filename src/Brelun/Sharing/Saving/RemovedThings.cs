namespace Brelun.Sharing;

/// <summary>
/// What the local user has removed by hand, how he changed the whole scene, and which placements he pasted. It can be taken
/// back for everybody, the latest first, whatever others do there meanwhile, and again once he comes back into the room.
/// </summary>
public sealed class RemovedThings
{
    /// <summary>By the key of each room, the latest last.</summary>
    private readonly Dictionary<string, List<Removed>> m_byRoom = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>Of the room where the user is, and of the one before.</summary>
    private List<Removed> m_removed = [], m_removedBefore = [];

    /// <summary>What went with one press.</summary>
    public sealed record Removed(List<Thing> Things)
    {
        /// <summary>Takes another change back, for which no thing has to be made again. False when nothing of what was changed is left.</summary>
        internal Func<bool>? WayBack { get; init; }
    }

    /// <summary>A whole scene that was cleared.</summary>
    /// <param name="Name">Under which it is saved.</param>
    /// <param name="RemovedBefore">What was removed from it earlier, the latest last.</param>
    internal sealed record Scene(string Name, Removed[] RemovedBefore, Action BringBack);

    /// <param name="ParentView">0 for the stage.</param>
    /// <param name="OnStage">Where it comes if its parent has gone, too.</param>
    /// <param name="StoodFree">It touched no other thing: if one has taken its place since, it comes beside that.</param>
    public sealed record Thing(DataSave Save, int ParentView, Pose OnStage, bool StoodFree);

    /// <summary>The card that stands for a while where the latest thing was, and offers it.</summary>
    internal Component? CardInRoom { get; set; }

    /// <summary>The scene that was cleared last. It comes back once nothing else can.</summary>
    internal Scene? ClearedScene { get; set; }

    /// <summary>Whether something can come back, but nothing in the room offers it any more.</summary>
    internal bool IsLeftToKeys => !IsEmpty && !CardInRoom.IsAlive();

    /// <summary>Removes the card in the room: what is carried may come to where it stands.</summary>
    internal void LeaveToKeys() => CardInRoom.OrNull()?.SceneObject.Destroy();

    private bool IsEmpty => Latest is null && ClearedScene is null;

    /// <summary>All that can come back, the latest last.</summary>
    internal Removed[] All => [.. m_removed];

    public Removed? Latest => m_removed.LastOrDefault();

    /// <summary>Notes what is about to be removed. Null if none of it can be made again.</summary>
    internal static Removed? Describe(params IEnumerable<SceneObject> things)
    {
        List<Thing> described = [.. things.Select(DescribeThing).OfType<Thing>()];
        return described.Count > 0 ? new Removed(described) : null;
    }

    internal void Add(Removed removed) => m_removed.Add(removed);

    /// <summary>Offers nothing from a room that was left: its scene is gone.</summary>
    internal void Leave()
    {
        (m_removedBefore, m_removed) = (m_removed, []);
        ClearedScene = null;
    }

    /// <summary>Goes on with what was removed in a room earlier.</summary>
    internal void Enter(string room)
    {
        if (!m_byRoom.TryGetValue(room, out List<Removed>? removed))
            m_byRoom.Add(room, removed = []);
        m_removed = removed;
    }

    /// <summary>Takes along what was removed in the room before: its scene goes on in this one.</summary>
    internal void BringAlong()
    {
        m_removed.AddRange(m_removedBefore);
        m_removedBefore.Clear();
    }

    /// <summary>Forgets all: the user himself wants another scene.</summary>
    internal void Forget()
    {
        m_removed.Clear();
        ClearedScene = null;
    }

    /// <summary>Forgets a thing that stands there after all, because others went on with it: it would come twice.</summary>
    internal void Forget(int view)
    {
        m_removed.ForEach(removed => removed.Things.RemoveAll(thing => thing.Save.persistentData.ViewId == view));
        m_removed.RemoveAll(removed => removed is { Things.Count: 0, WayBack: null });
    }

    /// <summary>Takes up again what had been removed from a scene before: it stands once more.</summary>
    internal void TakeUp(Removed[] removed) => m_removed.AddRange(removed);

    /// <summary>Brings back what was removed last, or says that nothing was: who undid other things so elsewhere reads what this is for.</summary>
    public void BringBackLatest()
    {
        while (Latest is { WayBack: { } wayBack } change)
        {
            m_removed.Remove(change);
            if (wayBack())
                return;
        }
        if (IsEmpty)
            FloatingTextManager.Instance.DisplayAnswer("Nothing was removed");
        if (Latest is not { } removed)
        {
            ClearedScene?.BringBack();
            return;
        }
        removed.Things.RemoveAll(ComesBack);
        if (removed.Things.Count == 0)
            m_removed.Remove(removed);
    }

    private static Thing? DescribeThing(SceneObject thing)
    {
        if (GameManager.Instance.m_stage.OrNull() is not { } stage || PersistenceManager.AwaitsChildren(thing)
            || !PersistenceManager.Instance.BuildWithoutWaiting(thing, out DataSave save))
            return null;
        NetworkObject? parent = thing.Get<NetworkObject>()?.GetParent();
        var place = new Pose(GameUtils.WorldToStagePoint(thing.Transform.Position), GameUtils.WorldToStageRotation(thing.Transform.Rotation));
        return new Thing(save, parent.IsAlive() && parent != stage ? parent.GetNetworkViewId() : 0, place,
            thing.Get<I_StandsFree>() is { HasRoom: true });
    }

    private static bool ComesBack(Thing thing)
    {
        PersistentData record = thing.Save.persistentData;
        bool hasParent = thing.ParentView != 0 && NetManager.Instance.FindNetviewById(thing.ParentView) is not null;
        Pose place = hasParent ? new Pose(record.localPosition, record.localRotation) : thing.OnStage;
        int parent = hasParent ? thing.ParentView : 0;
        if (ItemManager.Instance.Spawn(record, thing.Save.binaryDataRepository, place.Position, place.Rotation, parent) is not { } back)
            return false;
        if (thing.StoodFree)
            back.Get<I_StandsFree>()?.FindRoom();
        return true;
    }
}
