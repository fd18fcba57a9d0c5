namespace Brelun.Sharing;

/// <summary>
/// A newcomer hears of changes from whoever makes them, and of everything before from the master of the view, who may not
/// have heard of the latest yet. So what changes soon after is told once more.
/// </summary>
public sealed partial class NetView
{
    /// <summary>Seconds for which somebody is a newcomer; every message is older by then.</summary>
    private const double k_newness = 3;

    private readonly List<(Player Player, double Until)> m_newcomers = [];

    public void RPC_Player(string methodName, Player targetPlayer, params object?[] parameters)
    {
        if (targetPlayer.GetRPCPlayer() is not { } player)
            return;
        Call(methodName, player, parameters);
        m_newcomers.RemoveAll(newcomer => newcomer.Player == targetPlayer || HasSettled(newcomer));
        m_newcomers.Add((targetPlayer, World.Clock.Time + k_newness));
    }

    /// <summary>Tells newcomers once more of a change that somebody else has made.</summary>
    internal void RepeatForNewcomers(Action<Player> tell)
    {
        if (m_newcomers.Count == 0)
            return;
        m_newcomers.RemoveAll(HasSettled);
        foreach ((Player player, double _) in m_newcomers.ToArray())
            tell(player);
    }

    private bool HasSettled((Player Player, double Until) newcomer) => World.Clock.Time > newcomer.Until || !newcomer.Player.IsAlive();
}
