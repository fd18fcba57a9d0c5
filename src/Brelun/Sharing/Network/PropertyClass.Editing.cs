namespace Brelun.Sharing;

/// <summary>Whoever edits a thing has the say: what others change of it meanwhile is set back for all.</summary>
public sealed partial class PropertyClass
{
    /// <summary>Seconds in which changes by others gather, however many there are.</summary>
    private const float k_timeToSetBack = 0.2f;

    private readonly HashSet<(int Component, string Key)> m_toSetBack = [];

    /// <summary>Who is new here is still told how things stand.</summary>
    private bool IsKept(int componentId) => Get<I_EditLock>() is { IsEditedHere: true }
        && Find(componentId) is { IsInitialized: true } && PlayerManager.Instance.GetLocalPlayer() is { IsNew: false };

    private void KeepValues(int componentId, PropertyTable changedByOthers)
    {
        Find(componentId)!.Sift(changedByOthers);
        if (changedByOthers.Count == 0)
            return;
        if (m_toSetBack.Count == 0)
            After(k_timeToSetBack, SetBack);
        m_toSetBack.UnionWith(changedByOthers.Keys.Select(key => (componentId, key)));
    }

    private void SetBack()
    {
        foreach (IGrouping<int, string> keys in m_toSetBack.GroupBy(change => change.Component, change => change.Key))
            Find(keys.Key)?.Repeat(keys);
        m_toSetBack.Clear();
    }
}
