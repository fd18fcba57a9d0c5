namespace Brelun.UI;

/// <summary>
/// Base of every window: shows at most one of its pages and tells its observers when its title or size changes.
/// </summary>
public partial class UIWindow3D : Component, I_UIWindow
{
    /// <summary>Number of the window's theme; -1 for none.</summary>
    [Authored(optional: true)] public int m_windowThemeIndex = -1;

    [Authored(optional: true)] public bool m_showFirstPageWhenActivePageRemoved;

    private readonly Observers<I_UIWindowObserver> m_windowObservers = new();
    private WindowTheme? m_windowTheme;
    private string m_windowTitle = "";
    private Bounds? m_currentBounds;

    /// <summary>The outermost window that a part is in.</summary>
    internal static SceneObject? Around(SceneObject? part)
    {
        SceneObject? window = null;
        for (; part.IsAlive(); part = part.Parent)
            if (part.Get<UIWindow3D>() is not null)
                window = part;
        return window;
    }

    protected override void OnCreated()
    {
        AdoptPages();
        if (m_windowThemeIndex >= 0)
            m_windowTheme = WindowThemeManager.Instance.GetWindowTheme(m_windowThemeIndex);
    }

    public void SetTitle(string windowTitle)
    {
        m_windowTitle = windowTitle;
        WindowOrPageTitleChanged();
    }

    public string GetTitle() => m_windowTitle;

    public virtual void WindowOrPageTitleChanged() => m_windowObservers.Tell(observer => observer.OnTitleChanged());

    /// <summary>Called when something in the window appeared, went or changed its size.</summary>
    public void ContentChanged(I_UIElement? whoChanged)
    {
        m_currentBounds = GameUtils.GetWholeBoundsOfChildren(SceneObject);
        m_windowObservers.Tell(observer => observer.OnContentChanged());
    }

    public virtual void SetActive(bool value)
    {
        if (m_currentlyShowingPage.OrNull() is { } page && page.GetActive())
        {
            if (value)
                page.OnParentWindowActivated();
            else
                page.OnParentWindowHiding();
        }
        SceneObject.SetActive(value);
    }

    public bool GetActive() => SceneObject.IsActive;
    public virtual void OnActivate() => SetActive(true);
    public virtual void OnDeactivate() => SetActive(false);

    public void AddWindowObserver(I_UIWindowObserver observer)
    {
        if (!m_windowObservers.Add(observer))
            Log.Warning($"I already was observing {observer}");
    }

    public void RemoveWindowObserver(I_UIWindowObserver observer)
    {
        if (!m_windowObservers.Remove(observer))
            Log.Warning($"I was not observing {observer}");
    }

    public void SetTheme(WindowTheme? theme) => m_windowTheme = theme;
    public WindowTheme? GetTheme() => m_windowTheme;

    /// <summary>The window's size, at its local place. A deep window counts as a high one.</summary>
    public Rect GetRect()
    {
        Vector3 extents = (m_currentBounds ??= GameUtils.GetWholeBoundsOfChildren(SceneObject)).Extents;
        Vector3 position = Transform.LocalPosition;
        return new Rect(position.X, position.Y, 2 * extents.X, 2 * MathF.Max(extents.Y, extents.Z));
    }

    public SceneObject GetSceneObject() => SceneObject;
    public void SetInteractionEnabled(bool isEnabled) => throw new NotSupportedException("A window is shown and hidden as a whole");
}
