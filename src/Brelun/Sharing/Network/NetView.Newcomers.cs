namespace Brelun.Sharing;

/// <summary>
/// A newcomer hears of changes from whoever makes them, and of everything before from the master of the view, who may not
/// have heard of the latest yet. So what changes soon after is told once more.
/// </summary>
public sealed partial class NetView
{
    /// <summary>
    /// Seconds for which somebody is a newcomer after each telling, by when every message is older, and at most: however much others change, it ends.
    /// </summary>
    private const double k_newness = 3, k_longestNewness = 10;

    /// <summary>Seconds in which changes gather: newcomers are told how it stands then.</summary>
    private const float k_moment = 0.5f;

    private readonly Dictionary<Player, (double Until, double End)> m_newcomers = [];
    private readonly HashSet<Action<Player>> m_toRepeat = [];

    private Player? m_asker;

    /// <summary>How far the best of those is trusted who have told this peer of the thing, as a newcomer.</summary>
    private int m_trust;

    /// <summary>Whether this peer tells a newcomer how the thing stands.</summary>
    internal bool Tells(Player newcomer) => TellsAsOwner(newcomer) || IsWitness;

    /// <summary>Whether this peer tells a newcomer also what only the owner of the thing says.</summary>
    internal bool TellsAsOwner(Player newcomer) => newcomer == m_asker || IsMasterOfView();

    /// <summary>
    /// Whether this peer tells newcomers how the thing stands, whoever owns it: who made it does, or else who has been here longest. Anybody can own it in a
    /// moment, and tell them something else.
    /// </summary>
    internal bool IsWitness => AllowsTakeover && World.Room.IsInRoom && (World.Room.FindPlayer(Maker) ?? World.Room.Players[0]).IsLocal;

    /// <summary>Whether a word counts. What a newcomer is told alone does unless somebody more trusted has told him of the thing.</summary>
    internal bool Believes(Sender sender)
    {
        if (!sender.IsWhisper)
            return true;
        int trust = sender.PlayerNumber == Maker ? 2 : sender.PlayerNumber == World.Room.Players[0].Number ? 1 : 0;
        if (trust < m_trust)
            return false;
        m_trust = trust;
        return true;
    }

    [Notice]
    private void OnLocalPlayerSpawned(Player player) => m_trust = 0;

    /// <summary>Tells a newcomer everything of the thing, whoever owns it.</summary>
    internal void TellAllTo(Player newcomer)
    {
        m_asker = newcomer;
        SceneObject.Notify("OnRemotePlayerSpawned", newcomer);
        m_asker = null;
    }

    public void RPC_Player(string methodName, Player targetPlayer, params object?[] parameters)
    {
        if (targetPlayer.GetRPCPlayer() is not { } player)
            return;
        Call(methodName, player, parameters);
        foreach (Player other in m_newcomers.Keys)
            if (!other.IsAlive())
                m_newcomers.Remove(other);
        double now = World.Clock.Time;
        double end = m_newcomers.TryGetValue(targetPlayer, out (double, double End) newness) ? newness.End : now + k_longestNewness;
        m_newcomers[targetPlayer] = (Math.Min(now + k_newness, end), end);
    }

    /// <summary>Tells newcomers in a moment how it stands after a change that somebody else has made. False if they wait for that already.</summary>
    internal bool RepeatForNewcomers(Action<Player> tell)
    {
        if (!m_newcomers.Values.Any(newness => World.Clock.Time <= newness.Until))
            return true;
        if (m_toRepeat.Count == 0)
            After(k_moment, Repeat);
        return m_toRepeat.Add(tell);
    }

    private void Repeat()
    {
        Action<Player>[] toRepeat = [.. m_toRepeat];
        m_toRepeat.Clear();
        foreach ((Player player, (double until, _)) in m_newcomers.ToArray())
            if (player.IsAlive() && World.Clock.Time <= until + 2 * k_moment)
                Array.ForEach(toRepeat, tell => tell(player));
    }
}
