namespace Brelun.UI;

/// <summary>How to leave what is open here, for who presses no button: the Esc key, and for menus a press beside them.</summary>
public sealed class WayOut : Component
{
    private Action m_leave = null!;

    /// <summary>The object beside which a press leaves.</summary>
    private SceneObject m_whole = null!;

    internal WayOutOf Of { get; private set; }

    /// <summary>The first answer of a question.</summary>
    internal Action? Accept { get; private set; }

    /// <summary>Whether an arrow key was pressed since it opened: Enter is for what those lead to.</summary>
    internal bool HasSeenArrows { get; set; }

    /// <param name="whole">For menus that hang at a widget: the widget.</param>
    internal static void AddTo(SceneObject open, WayOutOf of, Action leave, Action? accept = null, SceneObject? whole = null)
    {
        WayOut way = open.Get<WayOut>() ?? open.Add<WayOut>();
        (way.Of, way.m_leave, way.Accept, way.m_whole) = (of, leave, accept, whole ?? open);
    }

    internal void Leave() => m_leave();

    internal bool IsBeside(SceneObject? pressed) => !pressed.IsAlive() || !m_whole.IsAlive() || !pressed.IsBelow(m_whole);

    protected override void OnEnabled()
    {
        HasSeenArrows = false;
        World.Service<WaysOut>().Add(this);
    }

    protected override void OnDisabled() => World.Service<WaysOut>().Remove(this);
}

/// <summary>What a way out leads from. Menus and questions lie over what else goes on, and are left before it.</summary>
public enum WayOutOf { Window, Question, Menu }
