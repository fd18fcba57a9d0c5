namespace Brelun.Sharing;

/// <summary>
/// What the local user has removed by hand, and how he changed the whole scene. It can be taken back for everybody, the latest
/// first, as long as the scene stands, and again once that has come back.
/// </summary>
public sealed class RemovedThings
{
    private readonly Stack<Removed> m_removed = [];

    /// <summary>What went with one press.</summary>
    public sealed record Removed(List<Thing> Things)
    {
        /// <summary>Takes another change back, for which no thing has to be made again.</summary>
        internal Action? WayBack { get; init; }
    }

    /// <summary>A whole scene that was cleared.</summary>
    /// <param name="Name">Under which it is saved.</param>
    /// <param name="RemovedBefore">What was removed from it earlier, the latest last.</param>
    internal sealed record Scene(string Name, Removed[] RemovedBefore, Action BringBack);

    /// <param name="ParentView">0 for the stage.</param>
    /// <param name="OnStage">Where it comes if its parent has gone, too.</param>
    public sealed record Thing(DataSave Save, int ParentView, Pose OnStage);

    /// <summary>The card that stands for a while where the latest thing was, and offers it.</summary>
    internal Component? CardInRoom { get; set; }

    /// <summary>The scene that was cleared last. It comes back once nothing else can.</summary>
    internal Scene? ClearedScene { get; set; }

    /// <summary>Whether something can come back, but nothing in the room offers it any more.</summary>
    internal bool IsLeftToKeys => !IsEmpty && !CardInRoom.IsAlive();

    private bool IsEmpty => Latest is null && ClearedScene is null;

    /// <summary>All that can come back, the latest last.</summary>
    internal Removed[] All => [.. m_removed.Reverse()];

    public Removed? Latest => m_removed.TryPeek(out Removed? latest) ? latest : null;

    /// <summary>Notes what is about to be removed. Null if none of it can be made again.</summary>
    internal static Removed? Describe(params IEnumerable<SceneObject> things)
    {
        List<Thing> described = [.. things.Select(DescribeThing).OfType<Thing>()];
        return described.Count > 0 ? new Removed(described) : null;
    }

    internal void Add(Removed removed) => m_removed.Push(removed);

    internal void Forget()
    {
        ForgetThings();
        ClearedScene = null;
    }

    /// <summary>Forgets what belonged to a scene for which another one comes. A cleared scene can still take its place.</summary>
    internal void ForgetThings() => m_removed.Clear();

    /// <summary>Takes up again what had been removed from a scene before: it stands once more.</summary>
    internal void TakeUp(Removed[] removed) => Array.ForEach(removed, Add);

    /// <summary>Brings back what was removed last, or says that nothing was: who undid other things so elsewhere reads what this is for.</summary>
    public void BringBackLatest()
    {
        if (IsEmpty)
            FloatingTextManager.Instance.DisplayAnswer("Nothing was removed");
        if (Latest is not { } removed)
        {
            ClearedScene?.BringBack();
            return;
        }
        removed.WayBack?.Invoke();
        removed.Things.RemoveAll(ComesBack);
        if (removed.Things.Count == 0)
            m_removed.Pop();
    }

    private static Thing? DescribeThing(SceneObject thing)
    {
        if (GameManager.Instance.m_stage.OrNull() is not { } stage || PersistenceManager.AwaitsChildren(thing)
            || !PersistenceManager.Instance.BuildWithoutWaiting(thing, out DataSave save))
            return null;
        NetworkObject? parent = thing.Get<NetworkObject>()?.GetParent();
        var place = new Pose(GameUtils.WorldToStagePoint(thing.Transform.Position), GameUtils.WorldToStageRotation(thing.Transform.Rotation));
        return new Thing(save, parent.IsAlive() && parent != stage ? parent.GetNetworkViewId() : 0, place);
    }

    private static bool ComesBack(Thing thing)
    {
        PersistentData record = thing.Save.persistentData;
        bool hasParent = thing.ParentView != 0 && NetManager.Instance.FindNetviewById(thing.ParentView) is not null;
        Pose place = hasParent ? new Pose(record.localPosition, record.localRotation) : thing.OnStage;
        int parent = hasParent ? thing.ParentView : 0;
        return ItemManager.Instance.Spawn(record, thing.Save.binaryDataRepository, place.Position, place.Rotation, parent) is not null;
    }
}
