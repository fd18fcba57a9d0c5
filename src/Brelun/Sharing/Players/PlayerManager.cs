namespace Brelun.Sharing;

/// <summary>Everybody in the room. It makes the local player, announces who comes and goes, and tidies up after those who left.</summary>
public sealed class PlayerManager : Singleton<PlayerManager>
{
    public const int m_playerItemId = (int)InternalItems.Playerprefab;
    public const int m_bodypartModelId = (int)InternalItems.BodyPartmodel;

    /// <summary>Seconds after which the relay has noticed that somebody is gone, with some to spare.</summary>
    private const double k_longestSilence = 15;

    private readonly List<Player> m_playerList = [];

    /// <summary>Hand models by the actor number of their player.</summary>
    private readonly Dictionary<int, List<PlayerBodyPartModel>> m_playerBodyparts = [];

    /// <summary>People who have heard of everything that stands here. Whoever makes his player anew still knows it.</summary>
    private readonly HashSet<RoomPlayer> m_greeted = [];

    public Player? m_localPlayer;

    /// <summary>Where players hang; the stage sets it.</summary>
    public SceneObject? m_playersParent;

    /// <summary>All players in order of arrival.</summary>
    internal IReadOnlyList<Player> Players => m_playerList;

    public Player? GetLocalPlayer() => m_localPlayer.OrNull();
    public Player? GetPlayerById(int actorNumber) => m_playerList.Find(player => player.GetID() == actorNumber);
    public Player? GetPlayerByName(string name) => m_playerList.Find(player => player.GetName() == name);

    public Player? SpawnLocalPlayer()
    {
        int stageViewId = GameManager.Instance.GetStage()?.GetNetworkViewId() ?? 0;
        m_localPlayer = ItemManager.Instance.Spawn(m_playerItemId, ItemType.Internal, Vector3.Zero, Quaternion.Identity, stageViewId)?.Get<Player>();
        return m_localPlayer;
    }

    internal void PlayerSpawned(Player player)
    {
        player.SceneObject.SetParent(m_playersParent);
        player.SetID(player.GetRPCPlayer()?.Number ?? 0);
        player.SetName($"Player{player.GetID()}");
        player.SceneObject.Name = player.GetName();
        if (player.IsLocal())
            NetManager.Instance.SetNickname(player.GetName());
        m_playerList.Add(player);
        if (!IsRemote(player))
            World.NotifyAll("OnLocalPlayerSpawned", player);
        else if (player.GetRPCPlayer() is { } newcomer && m_greeted.Add(newcomer))
            TellScene("OnRemotePlayerSpawned", player);
        m_greeted.IntersectWith(World.Room.Players);
    }

    internal void PlayerDespawned(Player player)
    {
        if (!m_playerList.Contains(player))
        {
            Log.Error("despawned player and it's not tracked");
            return;
        }
        if (IsRemote(player))
            TellScene("OnRemotePlayerDespawned", player);
        else
            World.NotifyAll("OnLocalPlayerDespawned");
        m_playerList.Remove(player);
    }

    /// <summary>
    /// Tidies up after a player who left. The master removes what belongs to the person. What they made stays and is
    /// the master's now: of what nobody owns, nobody says where it rolls.
    /// </summary>
    internal void OnNetworkPlayerDisconnected(int number)
    {
        if (!NetManager.Instance.IsMasterClient)
            return;
        m_playerBodyparts.Remove(number, out List<PlayerBodyPartModel>? models);
        // They may have removed some of it in the moment in which they left.
        foreach (NetworkObject own in m_playerList.Where(player => player.GetID() == number).Concat<NetworkObject>(models ?? []).Where(own => own.IsAlive()).ToArray())
            NetManager.Instance.DestroyNetworkObject(own.SceneObject);
        Player[] newcomers = [.. m_playerList.Where(player => IsRemote(player) && player.Age < k_longestSilence)];
        foreach (NetworkObject left in World.FindAll<NetworkObject>())
        {
            if (left.Get<NetView>() is not { Owner: null } view)
                continue;
            view.TakeOver();
            // Hands may have come so late that nobody knew them yet.
            if (left.IsEmpty || left is PlayerBodyPartModel)
            {
                NetManager.Instance.DestroyNetworkObject(left.SceneObject);
                continue;
            }
            // Who left may have been silent for a while, and only the owner tells those who come.
            foreach (Player newcomer in newcomers)
                left.SceneObject.Notify("OnRemotePlayerSpawned", newcomer);
        }
        GameManager.Instance.GetStage()?.RemoveUnknownThings();
    }

    /// <summary>Tidies up after all who are gone. Several may drop out at once, and then those who were to do it were gone themselves.</summary>
    [Notice]
    private void OnMasterClientChanged()
    {
        foreach (int number in m_playerList.Select(player => player.GetID()).Union(m_playerBodyparts.Keys).ToArray())
            if (World.Room.FindPlayer(number) is null)
                OnNetworkPlayerDisconnected(number);
    }

    internal void BodyPartModelSpawned(PlayerBodyPartModel model)
    {
        model.SceneObject.SetParent(m_playersParent);
        if (!m_playerBodyparts.TryGetValue(model.GetOwnerId(), out List<PlayerBodyPartModel>? models))
            m_playerBodyparts.Add(model.GetOwnerId(), models = []);
        if (models.Contains(model))
            Log.Error("How did we register a bodypart twice?");
        else
            models.Add(model);
    }

    internal void BodyPartModelDespawned(PlayerBodyPartModel model)
    {
        if (!m_playerBodyparts.TryGetValue(model.GetOwnerId(), out List<PlayerBodyPartModel>? models))
            return;
        if (!models.Remove(model))
            Log.Error("How did a bodypart despawn that we didn't know about?");
        else if (models.Count == 0)
            m_playerBodyparts.Remove(model.GetOwnerId());
    }

    /// <summary>Whether a player's hands go through things: they stay at their side and point.</summary>
    internal bool PassesThings(int playerId) =>
        m_playerBodyparts.TryGetValue(playerId, out List<PlayerBodyPartModel>? models) && models.Exists(static model => model.PassesThings);

    /// <summary>Sends a notice to everything below the managers and below the stage.</summary>
    internal static void TellScene(string notice, object? argument = null)
    {
        GameManager.Instance.SceneObject.NotifyBelow(notice, argument);
        GameManager.Instance.GetStage()?.SceneObject.NotifyBelow(notice, argument);
    }

    private bool IsRemote(Player player) => player != m_localPlayer;
}
