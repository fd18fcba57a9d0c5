namespace Brelun.Sharing;

/// <summary>
/// A large scene comes and goes over several frames, so that the picture goes on. Meanwhile nothing in it moves, and nobody
/// can save it.
/// </summary>
public sealed partial class Stage
{
    /// <summary>Things of a scene that are made in one frame, with what hangs below them. Smaller scenes are there at once.</summary>
    private const int k_newInAFrame = 60;

    /// <summary>
    /// Things that stand already for each new one in a frame. That takes longer the more there is: as much time goes
    /// into new things, or the whole would take its square.
    /// </summary>
    private const int k_standingForOneNew = 25;

    private const int k_removedInAFrame = 150;

    private readonly Queue<PersistentData> m_recordsToCome = new();
    private Queue<NetworkObject> m_thingsToGo = new();

    public override bool AwaitsChildren =>
        IsChanging || (!NetManager.Instance.IsMasterClient && PlayerManager.Instance.GetLocalPlayer() is { AwaitsScene: true });

    /// <summary>This peer itself is clearing or loading it.</summary>
    internal bool IsChanging => base.AwaitsChildren || m_dataSaveToLoad is not null || m_thingsToGo.Count > 0;

    private void RemoveNextThings()
    {
        if (!NetManager.Instance.IsMasterClient)
            m_thingsToGo.Clear();
        for (int i = 0; i < k_removedInAFrame && m_thingsToGo.TryDequeue(out NetworkObject? thing); i++)
            if (thing.IsAlive())
                Remove(thing);
        World.Physics.IsHeld = m_thingsToGo.Count > 0;
        Cancel(RemoveNextThings);
        if (World.Physics.IsHeld)
            After(0, RemoveNextThings);
    }

    private static void Remove(NetworkObject thing)
    {
        // Who has it would be asked to remove it, and may be cut off.
        if (thing.Get<NetView>() is { AllowsTakeover: true } view)
            view.TakeOver();
        NetManager.Instance.DestroyNetworkObject(thing.SceneObject);
    }

    /// <summary>
    /// Makes the next things of a scene. Once the line is broken nothing can be made: the scene stays one to come,
    /// which whoever leaves the room keeps.
    /// </summary>
    private void MakeNextThings()
    {
        if (!World.Room.IsInRoom)
            return;
        var records = new List<PersistentData>();
        int most = Math.Max(k_newInAFrame, GetChildrenCount() / k_standingForOneNew);
        for (int things = 0; things < most && m_recordsToCome.TryDequeue(out PersistentData? record); things += record.Count)
            records.Add(record);
        if (records.Count > 0)
        {
            var works = World.Service<Handiwork>();
            works.IsBringing = true;
            ParseChildrenPersistentData(records, m_dataSaveToLoad!.binaryDataRepository);
            works.IsBringing = false;
        }
        // Large scenes rest until the others see them too.
        World.Physics.IsHeld |= m_recordsToCome.Count > 0;
        if (m_recordsToCome.Count > 0)
        {
            After(0, MakeNextThings);
            return;
        }
        m_dataSaveToLoad = null;
        World.NotifyAll("OnSceneHasCome");
        After(k_settlingTime, LoadStageFinalStep);
    }

    protected override void OnDestroyed()
    {
        World.Physics.IsHeld = false;
        base.OnDestroyed();
    }

    /// <summary>Tells a newcomer which scene stands here and what is coming, so that they wait with the others.</summary>
    protected override void TellNewcomer(Player newcomer)
    {
        base.TellNewcomer(newcomer);
        if (SceneIds.Length > 0)
            m_networkView!.RPC_Player(nameof(OnSceneIds), newcomer, SceneIds, FormerViews);
        if (m_state.IsFirst)
            m_networkView!.RPC_Player(nameof(OnFirstScene), newcomer);
        if (m_knownWork > WORK.NONE)
            m_networkView!.RPC_Player(nameof(OnSceneIsWorkedOn), newcomer, (int)m_knownWork);
        if (m_isLoading)
            newcomer.SceneObject.Notify("OnStageIsLoading");
    }
}
