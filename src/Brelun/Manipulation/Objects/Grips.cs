namespace Brelun.Manipulation;

/// <summary>
/// What players hold and edit, by their own word. Nobody can have more that way than by hand: one thing in each hand and one in an editor,
/// or the whole scene for the moment in which its tools change it.
/// </summary>
internal sealed class Grips
{
    /// <summary>Seconds that a player may hold several things with the head, from the first one on.</summary>
    private const double k_longestForScene = 5, k_pauseForScene = 20;

    /// <summary>Seconds that a player may keep groups from others, from the first one on.</summary>
    private const double k_longestForGroup = 30, k_pauseForGroup = 90;

    /// <summary>Seconds that it takes by hand to pin a thing, and how many may arrive at once, as after a hitch of the line.</summary>
    private const double k_timeToPin = 1, k_pinsAtOnce = 10;

    private readonly Dictionary<Grip, Interactible> m_held = [];
    private readonly Dictionary<int, EditLock> m_edited = [];

    /// <summary>When a player began to take several things with the head, and to take groups, by the player's number.</summary>
    private readonly Dictionary<int, double> m_scenes = [], m_groups = [];

    /// <summary>Until when a player has been busy with pinning, by the player's number, if all was done by hand.</summary>
    private readonly Dictionary<int, double> m_pinning = [];

    /// <summary>A hand of somebody, which may have a menu open on one thing while it holds another. All that is no hand is the head.</summary>
    internal readonly record struct Grip(int Player, BPNode Hand, bool HasMenu)
    {
        internal static Grip Of(int player, int bodyPart, bool hasMenu) =>
            new(player, BodyPartManager.Instance.GetPrimaryBodypart((BPNode)bodyPart) is var hand and (BPNode.LeftHand or BPNode.RightHand)
                ? hand : BPNode.CenterEye, hasMenu);
    }

    /// <summary>Notes what is taken, and how many seconds what was held before stays there. Null when there was nothing.</summary>
    internal (Interactible Former, double Left)? Take(Interactible thing, Grip grip)
    {
        bool isFirst = !m_held.TryGetValue(grip, out Interactible? former) || former == thing || !former.IsAlive() || former.HeldWith != grip;
        Note(m_held, grip, thing, thing.World, static grip => grip.Player);
        if (isFirst)
            return null;
        return (former!, grip.Hand == BPNode.CenterEye ? TimeLeft(m_scenes, grip.Player, thing.World, k_longestForScene, k_pauseForScene) : 0);
    }

    /// <summary>Notes what a player edits, and answers what it was before.</summary>
    internal EditLock? Edit(int player, EditLock edited)
    {
        EditLock? former = m_edited.GetValueOrDefault(player).OrNull();
        Note(m_edited, player, edited, edited.World, static player => player);
        return former == edited ? null : former;
    }

    /// <summary>Notes that a player pins one more thing. False if that is more than anybody does by hand.</summary>
    internal bool MayPin(int player, World world)
    {
        double now = world.Clock.Time, end = Math.Max(now, m_pinning.GetValueOrDefault(player)) + k_timeToPin;
        if (end > now + k_pinsAtOnce * k_timeToPin)
            return false;
        Note(m_pinning, player, end, world, static player => player);
        return true;
    }

    /// <summary>Notes something under a key, and forgets those of players who have left.</summary>
    private static void Note<TKey, T>(Dictionary<TKey, T> notes, TKey key, T thing, World world, Func<TKey, int> playerOf) where TKey : notnull
    {
        if (!notes.ContainsKey(key))
            foreach (TKey other in notes.Keys)
                if (world.Room.FindPlayer(playerOf(other)) is null)
                    notes.Remove(other);
        notes[key] = thing;
    }

    /// <summary>How many seconds a player may still keep a group from others.</summary>
    internal double TimeForGroup(int player, World world) => TimeLeft(m_groups, player, world, k_longestForGroup, k_pauseForGroup);

    private static double TimeLeft(Dictionary<int, double> beginnings, int player, World world, double longest, double pause)
    {
        double now = world.Clock.Time;
        if (!beginnings.TryGetValue(player, out double since) || now > since + pause)
            beginnings[player] = since = now;
        return Math.Max(0, since + longest - now);
    }
}
