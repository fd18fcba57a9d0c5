namespace Brelun.Xr;

/// <summary>
/// Which scene stands here. Who comes back after a broken line sees by it whether the one that was left has gone on.
/// </summary>
public sealed partial class Stage
{
    /// <summary>That of this stage, then those of the stages on which its scene stood before. Empty until somebody has told.</summary>
    internal int[] SceneIds { get; private set; } = [];

    /// <summary>
    /// Nobody is here who ever knew the scene: a newcomer came when the others were gone already, and sees of their things
    /// only what the relay had kept.
    /// </summary>
    internal bool IsForgotten => SceneIds is [< 0, ..];

    /// <summary>Which things came back with the scene: their views on the stage before.</summary>
    internal int[] FormerViews { get; private set; } = [];

    /// <summary>For a scene that comes back.</summary>
    internal void ComeFrom(int id, int[] views)
    {
        (SceneIds, FormerViews) = ([.. SceneIds, id], views);
        m_networkView!.Call(nameof(OnSceneIds), To.Others, SceneIds, FormerViews);
    }

    [RemoteCall]
    private void OnSceneIds(int[] ids, int[] formerViews)
    {
        (SceneIds, FormerViews) = (ids, formerViews);
        World.NotifyAll("OnSceneIsKnown");
    }

    private static int NewId() => Random.Shared.Next(1, int.MaxValue);

    [Notice]
    private void OnMasterClientChanged()
    {
        if (SceneIds.Length > 0 || !NetManager.Instance.IsMasterClient)
            return;
        SceneIds = [-NewId()];
        if (GetItemCount() > 0)
            FloatingTextManager.Instance.OrNull()?.Display("The scene may lack things:<br>who had them is gone");
    }
}
