namespace Brelun.Xr;

/// <summary>
/// A large scene comes over several frames, so that the picture goes on. Until all of it stands nothing in it moves, and
/// nobody can save it.
/// </summary>
public sealed partial class Stage
{
    /// <summary>With what hangs below them. Smaller scenes are there at once.</summary>
    private const int k_thingsInAFrame = 30;

    private readonly Queue<PersistentData> m_recordsToCome = new();

    public override bool AwaitsChildren =>
        base.AwaitsChildren || m_dataSaveToLoad is not null || (!NetManager.Instance.IsMasterClient && PlayerManager.Instance.GetLocalPlayer() is { AwaitsScene: true });

    private void MakeNextThings()
    {
        var records = new List<PersistentData>();
        for (int things = 0; things < k_thingsInAFrame && m_recordsToCome.TryDequeue(out PersistentData? record); things += Count(record))
            records.Add(record);
        if (records.Count > 0)
            ParseChildrenPersistentData(records, m_dataSaveToLoad!.binaryDataRepository);
        World.Physics.IsHeld = m_recordsToCome.Count > 0;
        if (World.Physics.IsHeld)
        {
            After(0, MakeNextThings);
            return;
        }
        m_dataSaveToLoad = null;
        After(k_settlingTime, EndLoading);
    }

    protected override void OnDestroyed()
    {
        World.Physics.IsHeld = false;
        base.OnDestroyed();
    }

    /// <summary>A newcomer waits with the others.</summary>
    protected override void TellNewcomer(Player newcomer)
    {
        base.TellNewcomer(newcomer);
        if (m_isLoading)
            newcomer.SceneObject.Notify("OnStageIsLoading");
    }

    private static int Count(PersistentData record) => 1 + (record.childPersistentData?.Sum(Count) ?? 0);
}
