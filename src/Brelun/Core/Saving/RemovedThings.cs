namespace Brelun.Core;

/// <summary>What the local user has removed by hand. It can come back for everybody, the latest first, as long as the scene stands.</summary>
public sealed class RemovedThings
{
    private readonly Stack<Removed> m_things = [];

    /// <param name="ParentView">0 for the stage.</param>
    /// <param name="OnStage">Where it comes if its parent has gone, too.</param>
    public sealed record Removed(DataSave Save, int ParentView, Pose OnStage);

    public Removed? Latest => m_things.TryPeek(out Removed? latest) ? latest : null;

    /// <summary>Before it goes. Null for what can't be made again.</summary>
    internal static Removed? Describe(SceneObject thing)
    {
        if (GameManager.Instance.m_stage.OrNull() is not { } stage || !PersistenceManager.IsComplete(thing, out _)
            || !PersistenceManager.Instance.BuildDataSave(thing, out DataSave save))
            return null;
        NetworkObject? parent = thing.Get<NetworkObject>()?.GetParent();
        var place = new Pose(GameUtils.WorldToStagePoint(thing.Transform.Position), GameUtils.WorldToStageRotation(thing.Transform.Rotation));
        return new Removed(save, parent.IsAlive() && parent != stage ? parent.GetNetworkViewId() : 0, place);
    }

    internal void Add(Removed thing) => m_things.Push(thing);

    internal void Forget() => m_things.Clear();

    public void BringBackLatest()
    {
        if (Latest is not { } thing)
            return;
        PersistentData record = thing.Save.persistentData;
        bool hasParent = thing.ParentView != 0 && NetManager.Instance.FindNetviewById(thing.ParentView) is not null;
        Pose place = hasParent ? new Pose(record.localPosition, record.localRotation) : thing.OnStage;
        int parent = hasParent ? thing.ParentView : 0;
        if (ItemManager.Instance.Spawn(record, thing.Save.binaryDataRepository, place.Position, place.Rotation, parent) is not null)
            m_things.Pop();
    }
}
