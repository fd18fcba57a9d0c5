namespace Brelun.Sharing;

/// <summary>
/// Which scene stands here. Who comes back after a broken line sees by it whether the one that was left has gone on.
/// </summary>
public sealed partial class Stage
{
    /// <summary>Most numbers of scenes and views: a guest may become master and send whatever he likes, and every newcomer is told of it.</summary>
    private const int k_mostIds = 100, k_mostViews = 10_000;

    private readonly OnceAFrame m_telling = new();

    /// <summary>Numbers of this stage, then of those on which its scene stood before. Empty until somebody has told.</summary>
    internal int[] SceneIds { get; private set; } = [];

    /// <summary>Whether nobody has put anything on the stage.</summary>
    internal bool IsFree => GetItemCount() == 0 || State is { IsFirst: true, HasUnsavedWork: false };

    /// <summary>Which things came back with the scene: their views on the stage before. None once it is cleared.</summary>
    internal int[] FormerViews { get; private set; } = [];

    /// <summary>Whether a thing of the scene that stood on another stage was missing already when that came back here: nobody has removed it here.</summary>
    /// <param name="id">Number of that stage.</param>
    internal bool HasNeverHad(int id, int view) => SceneIds is [_, .., var former] && former == id
        && view != 0 && FormerViews.Length is > 0 and < k_mostViews && !FormerViews.Contains(0) && !FormerViews.Contains(view);

    /// <summary>Tells everybody where a scene that comes back stood before, and which things came with it.</summary>
    internal void ComeFrom(int id, int[] views)
    {
        int[] ids = [.. SceneIds, id];
        m_networkView!.Call(nameof(OnSceneIds), To.All, ids, views);
    }

    [RemoteCall(ForNewcomers = true)]
    private void OnSceneIds(int[] ids, int[] formerViews)
    {
        // Of a stage without a number nobody would know what belongs there.
        if (ids.Length == 0)
            return;
        (SceneIds, FormerViews) = ([.. ids.Take(k_mostIds)], [.. formerViews.Take(k_mostViews)]);
        m_telling.Do(() => World.NotifyAll("OnSceneIsKnown", ids[0]), After);
    }

    private static int NewId() => Random.Shared.Next(1, int.MaxValue);

    /// <summary>
    /// Removes things that nobody knows, for the master, when somebody has left. A newcomer may have come when the
    /// others were gone already, and sees of their things only what the relay had kept. What they are nobody can tell
    /// any more; whoever had them has kept them.
    /// </summary>
    internal void RemoveUnknownThings()
    {
        if (SceneIds.Length > 0 || World.Room.Players.Any(player => player.Number < World.Room.LocalPlayer.Number))
            return;
        NetworkObject[] unknown = [.. GetChildren().Where(thing => !thing.IsPartOfPerson && World.Room.FindPlayer(thing.Get<NetView>()!.Maker) is null)];
        if (unknown.Length > 0)
        {
            FloatingTextManager.Instance.OrNull()?.Display("The scene may lack things:<br>who had them is gone");
            World.NotifyAll("OnThingsAreGivenUp", unknown);
        }
        foreach (NetworkObject thing in unknown)
            NetManager.Instance.DestroyNetworkObject(thing.SceneObject);
        int[] ids = [NewId()];
        m_networkView!.Call(nameof(OnSceneIds), To.All, ids, FormerViews);
        World.NotifyAll("OnSceneIsForgotten");
    }
}
