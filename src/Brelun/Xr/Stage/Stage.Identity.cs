namespace Brelun.Xr;

/// <summary>
/// Which scene stands here. Who comes back after a broken line sees by it whether the one that was left has gone on.
/// </summary>
public sealed partial class Stage
{
    /// <summary>Null until somebody who knows has told.</summary>
    internal int? SceneId { get; private set; }

    /// <summary>
    /// Nobody is here who ever knew the scene: a newcomer came when the others were gone already, and sees of their things
    /// only what the relay had kept.
    /// </summary>
    internal bool IsForgotten => SceneId < 0;

    /// <summary>For a scene that comes back to a stage of its own.</summary>
    internal void ShareSceneId(int id)
    {
        SceneId = id;
        m_networkView!.Call(nameof(OnSceneId), To.Others, id);
    }

    [RemoteCall]
    private void OnSceneId(int id)
    {
        SceneId = id;
        World.NotifyAll("OnSceneIsKnown");
    }

    private static int NewId() => Random.Shared.Next(1, int.MaxValue);

    [Notice]
    private void OnMasterClientChanged()
    {
        if (NetManager.Instance.IsMasterClient)
            SceneId ??= -NewId();
    }
}
