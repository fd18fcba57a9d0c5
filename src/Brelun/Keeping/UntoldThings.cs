namespace Brelun.Keeping;

/// <summary>
/// A newcomer hears from the owner of each thing what it holds. If he says nothing, the others are asked, one after the other: else
/// somebody could take things over, and newcomers saw empty ones.
/// </summary>
public sealed class UntoldThings : Component
{
    /// <summary>Seconds in which nothing more is told, after which somebody is asked.</summary>
    private const float k_patience = 3;

    private const int k_mostAsked = 10_000;

    /// <summary>Seconds for each thing that was told until the next answer. Who comes again and again would have everybody say everything each time.</summary>
    private const double k_pause = 0.002;

    private readonly Queue<RoomPlayer> m_toAsk = [];
    private int m_untoldBefore;
    private double m_nextAnswer;

    /// <summary>Views of which newcomers have asked here, by the number of the player. Each is told once.</summary>
    private readonly Dictionary<int, HashSet<int>> m_told = [];

    [Notice]
    private void OnLocalPlayerSpawned(Player player)
    {
        m_toAsk.Clear();
        // Who has just answered somebody else is asked once more.
        foreach (RoomPlayer other in World.Room.Players.Concat(World.Room.Players))
            if (!other.IsLocal)
                m_toAsk.Enqueue(other);
        m_untoldBefore = int.MaxValue;
        Cancel(Look);
        After(k_patience, Look);
    }

    private void Look()
    {
        int[] untold = [.. World.FindAll<NetworkObject>().Where(IsUntold).Select(thing => thing.GetNetworkViewId()).Take(k_mostAsked)];
        if (untold.Length == 0 || m_toAsk.Count == 0)
            return;
        if (untold.Length >= m_untoldBefore)
        {
            Log.Info($"Nobody has told what {untold.Length} things are: {m_toAsk.Peek().Nickname} is asked");
            Get<NetView>()!.Call(nameof(TellOf), m_toAsk.Dequeue(), untold);
        }
        m_untoldBefore = untold.Length;
        After(k_patience, Look);
    }

    /// <summary>Answers a newcomer who wasn't told what some things are.</summary>
    [RemoteCall(OfCaller = true)]
    private void TellOf(int[] views, Sender sender)
    {
        if (World.Clock.Time < m_nextAnswer || PlayerManager.Instance.GetPlayerById(sender.PlayerNumber) is not { } newcomer)
            return;
        foreach (int player in m_told.Keys)
            if (World.Room.FindPlayer(player) is null)
                m_told.Remove(player);
        if (!m_told.TryGetValue(sender.PlayerNumber, out HashSet<int>? told))
            m_told.Add(sender.PlayerNumber, told = []);
        foreach (int id in views.Take(k_mostAsked))
            if (NetManager.Instance.FindNetviewById(id) is { AllowsTakeover: true } view && view.Get<NetworkObject>() is { } thing && IsKnown(thing) && told.Add(id))
            {
                view.TellAllTo(newcomer);
                m_nextAnswer = Math.Max(m_nextAnswer, World.Clock.Time) + k_pause;
            }
    }

    internal static bool IsUntold(NetworkObject thing) =>
        thing.Get<NetView>() is { AllowsTakeover: true, IsMine: false } && !(IsKnown(thing) && thing.Get<Interactible>() is not { m_remoteSyncValuesRCV: false });

    private static bool IsKnown(NetworkObject thing) => !thing.ShowsNothing && thing.Get<PropertyClass>() is not { IsUnknown: true };
}
