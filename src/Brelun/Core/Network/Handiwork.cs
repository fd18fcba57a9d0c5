namespace Brelun.Core;

/// <summary>
/// What the local user does to the shared scene by hand, and when. What merely rolls, flies or comes with a loaded scene
/// is nobody's work.
/// </summary>
public sealed class Handiwork
{
    /// <summary>By view.</summary>
    private readonly Dictionary<int, Work> m_works = [];

    public enum DEED { MOVED, CHANGED, MADE, REMOVED }

    /// <summary>Seconds of the world's clock; zero for never.</summary>
    private record struct Work(double Made, double Touched, double Removed);

    /// <summary>A scene is coming or going: meanwhile nobody works on it.</summary>
    public bool IsPaused { get; set; }

    public ListenerList<DEED> Done { get; } = new();

    /// <summary>Views mean something else from now on.</summary>
    public void Forget() => m_works.Clear();

    internal void Note(DEED deed, NetView? view)
    {
        if (IsPaused || !view.IsAlive() || view.Get<NetworkObject>() is { IsPartOfPerson: true })
            return;
        double now = World.Current.Clock.UnscaledTime;
        Work work = m_works.GetValueOrDefault(view.ViewId);
        m_works[view.ViewId] = deed switch
        {
            DEED.MADE => new Work(now, now, 0),
            DEED.REMOVED => work with { Removed = now },
            _ => work with { Touched = now },
        };
        Done.Run(deed);
    }
}
