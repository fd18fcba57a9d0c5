namespace Brelun.Sharing;

/// <summary>
/// What the local user does to the shared scene by hand, and when. What merely rolls, flies or comes with a loaded scene
/// is nobody's work.
/// </summary>
public sealed class Handiwork
{
    /// <summary>What was done to each thing, by its view.</summary>
    private readonly Dictionary<int, Work> m_works = [];

    /// <summary>Views that the scene which is coming has brought.</summary>
    private readonly HashSet<int> m_brought = [];

    private readonly HashSet<int> m_removed = [];

    private readonly HashSet<int> m_forPractice = [];

    /// <summary>What can be done to a thing. What is loose is merely moved: it may roll on by itself. Whoever moves anything else changes the scene.</summary>
    public enum DEED { MOVED, CHANGED, MADE, REMOVED }

    /// <summary>When it was made, and when somebody last changed or removed it.</summary>
    private readonly record struct Work(double Made, double Changed);

    private static readonly Work s_nothing = new(double.NegativeInfinity, double.NegativeInfinity);

    /// <summary>A scene is coming: what it does until it has settled is nobody's work, but what people make beside it is.</summary>
    public bool IsSceneComing
    {
        get;
        set
        {
            field = value;
            m_brought.Clear();
        }
    }

    /// <summary>What is made right now belongs to the scene that is coming.</summary>
    internal bool IsBringing { get; set; }

    /// <summary>What is made right now is there to be tried on: whatever happens to it is nobody's work.</summary>
    public bool IsMakingForPractice { get; set; }

    public ListenerList<DEED> Done { get; } = new();

    /// <summary>
    /// Those who hear when others are about to change or remove what the local user has worked on, and when he last
    /// did. It is still as he left it.
    /// </summary>
    internal ListenerList<(NetView View, double Worked, DEED Deed)> Endangered { get; } = new();

    /// <summary>Those who hear what the local user is about to remove. It is still there.</summary>
    internal ListenerList<NetView> Removing { get; } = new();

    /// <summary>Forgets all work, when views mean something else from now on.</summary>
    public void Forget()
    {
        m_works.Clear();
        m_removed.Clear();
        m_forPractice.Clear();
    }

    /// <summary>Notes as the local user's work what was that before it came here, or came back.</summary>
    internal void TakeUp(IEnumerable<int> views)
    {
        foreach (int view in views)
            m_works.TryAdd(view, s_nothing with { Made = 0 });
    }

    /// <param name="time">In the world's unscaled time.</param>
    public HashSet<int> MadeSince(double time) => [.. from work in m_works where work.Value.Made >= time select work.Key];

    /// <summary>Views of what was changed or removed since a time, but not of what was only made. Where loose things have been thrown doesn't matter.</summary>
    public HashSet<int> ChangedSince(double time) =>
        [.. from work in m_works where work.Value.Changed >= time && work.Value.Changed > work.Value.Made select work.Key];

    public bool HasWorkedOn(int view) => m_works.ContainsKey(view);

    /// <summary>Whether the local user has changed it in the last second.</summary>
    internal bool IsWorkingOn(int view) =>
        m_works.TryGetValue(view, out Work work) && World.Current.Clock.UnscaledTime - work.Changed < 1;

    /// <summary>Whether the local user has removed it, by itself or with what it was a part of.</summary>
    public bool HasRemoved(int view) => m_removed.Contains(view);

    /// <param name="deed">What somebody else is about to do to it.</param>
    internal void WarnOf(NetView view, DEED deed)
    {
        if (m_works.TryGetValue(view.ViewId, out Work work))
            Endangered.Run((view, Math.Max(work.Made, work.Changed), deed));
    }

    /// <summary>Notes what the local user has just done to a thing. May be called in any frame.</summary>
    internal void Note(DEED deed, NetView? view)
    {
        if (!view.IsAlive() || view.Get<NetworkObject>() is { IsPartOfPerson: true } || (IsSceneComing && !IsBesideScene(deed, view)))
            return;
        if (IsMakingForPractice)
            m_forPractice.Add(view.ViewId);
        if (m_forPractice.Contains(view.ViewId))
            return;
        double now = World.Current.Clock.UnscaledTime;
        if (deed == DEED.MADE)
            m_works[view.ViewId] = new Work(now, now);
        else if (deed != DEED.MOVED)
            m_works[view.ViewId] = m_works.GetValueOrDefault(view.ViewId, s_nothing) with { Changed = now };
        if (deed == DEED.REMOVED)
        {
            Removing.Run(view);
            m_removed.UnionWith(view.SceneObject.GetAllBelow<NetView>(inactiveToo: true).Select(part => part.ViewId));
        }
        Done.Run(deed);
    }

    private bool IsBesideScene(DEED deed, NetView view)
    {
        if (deed != DEED.MADE)
            return m_works.GetValueOrDefault(view.ViewId, s_nothing).Made > s_nothing.Made;
        if (!IsBringing && !m_brought.Contains(view.Get<NetworkObject>()?.GetParent()?.GetNetworkViewId() ?? 0))
            return true;
        m_brought.Add(view.ViewId);
        return false;
    }
}
