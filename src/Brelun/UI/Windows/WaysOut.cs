namespace Brelun.UI;

/// <summary>All that is open and can be left, in the order in which it opened.</summary>
public sealed class WaysOut
{
    /// <summary>Seconds: the second half of a double click belongs to what the first half pressed or closed.</summary>
    internal const float k_doubleClick = 0.4f;

    private readonly List<WayOut> m_open = [];
    private double m_lastPress = double.MinValue;
    private double m_lastClosed = double.MinValue;

    /// <summary>The newest is a question.</summary>
    internal bool IsAsking => m_open is [.., { Accept: not null }];

    internal WayOut? NewestMenu => m_open.FindLast(static way => way.Of == WayOutOf.Menu);

    internal void Add(WayOut way) => m_open.Add(way);

    internal void Remove(WayOut way)
    {
        m_open.Remove(way);
        if (way.Of == WayOutOf.Menu)
            m_lastClosed = way.World.Clock.Time;
    }

    /// <summary>Whether Enter gives the first answer of the newest: it is a question, and nobody has chosen anything else since it opened.</summary>
    /// <param name="pointedAt">What the arrows have led to.</param>
    internal bool TakesEnter(SceneObject? pointedAt) => IsAsking && m_open[^1].IsBeside(pointedAt) && !m_open[^1].HasSeenArrows;

    /// <summary>A question that has just come up: the first arrow leads to it.</summary>
    internal WayOut? NewQuestion => m_open is [.., { Of: WayOutOf.Question, HasSeenArrows: false } newest] ? newest : null;

    internal void NoteArrow() => m_open.ForEach(static way => way.HasSeenArrows = true);

    internal void Accept() => m_open[^1].Accept!();

    /// <summary>Leaves the newest of what lies at least so far in front. False if there is nothing.</summary>
    internal bool LeaveNewest(WayOutOf least)
    {
        if (m_open.FindLast(way => way.Of >= least) is not { } newest)
            return false;
        newest.Leave();
        return true;
    }

    /// <summary>
    /// Closes the menus that the press is beside. True when it shall do nothing in the room: it closed a menu, or is the
    /// second half of a double click that did.
    /// </summary>
    internal bool TakePress(SceneObject? pressed, double time)
    {
        bool isSecondHalf = time - m_lastClosed < k_doubleClick && m_lastClosed - m_lastPress < k_doubleClick;
        m_lastPress = time;
        WayOut[] beside = [.. m_open.Where(way => way.Of == WayOutOf.Menu && way.IsBeside(pressed))];
        foreach (WayOut menu in beside.Reverse())
            if (m_open.Contains(menu))
                menu.Leave();
        return isSecondHalf || beside.Length > 0;
    }
}
