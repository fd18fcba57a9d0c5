namespace Brelun.UI;

/// <summary>Base of the pages of a window.</summary>
public class UIPage3D : Component, I_UIPage
{
    /// <summary>Where the page itself says its title.</summary>
    [Authored(optional: true)] public UIText3D? m_heading;

    /// <summary>The page takes the second, larger size of its window.</summary>
    [Authored(optional: true)] public bool m_isWide;

    private readonly List<I_UIElement> m_myElements = [];
    private string m_title = "";
    private I_UIWindow? m_myWindow;
    private object? m_metadata1;
    private object? m_metadata2;
    private object? m_metadata3;

    protected override void OnEnabled() => m_myWindow.OrNull()?.ContentChanged(this);
    protected override void OnStart() => m_myWindow.OrNull()?.ContentChanged(this);

    /// <summary>Leaves the window, but for one that is dying: its pages go one by one, and none may be shown for that.</summary>
    protected override void OnDestroyed() => m_myWindow.OrNull()?.RemovePage(this);

    /// <summary>Sets the title, which is also the name of the page's object.</summary>
    public void SetTitle(string title)
    {
        m_title = title;
        SceneObject.Name = title;
        m_heading.OrNull()?.SetText(title);
        m_myWindow.OrNull()?.PageTitleChanged(this);
    }

    public string GetTitle() => m_title;

    public void SetParentWindow(I_UIWindow window)
    {
        m_myWindow = window;
        window.AddPage(this);
    }

    public I_UIWindow? GetParentWindow() => m_myWindow;

    public void RemoveFromWindow()
    {
        I_UIWindow? window = m_myWindow;
        m_myWindow = null;
        window.OrNull()?.RemovePage(this);
    }

    public virtual void OnParentWindowActivated() { }
    public virtual void OnParentWindowHiding() { }

    public virtual void AddUIElement(I_UIElement element) => m_myElements.Add(element);

    /// <summary>The area around its place and all its elements.</summary>
    public virtual Rect GetRect()
    {
        var rect = new Rect(Transform.Position.X, Transform.Position.Y, 0, 0);
        foreach (I_UIElement element in m_myElements)
            rect = rect.With(element.GetRect());
        return rect;
    }

    public virtual void SetActive(bool value) => SceneObject.SetActive(value);
    public bool GetActive() => SceneObject.IsActive;
    public SceneObject GetSceneObject() => SceneObject;
    public void SetInteractionEnabled(bool isEnabled) { }

    /// <summary>Keeps whatever the page's owner wants to remember with it.</summary>
    public void SetMetadata1(object? value) => m_metadata1 = value;

    public void SetMetadata2(object? value) => m_metadata2 = value;
    public void SetMetadata3(object? value) => m_metadata3 = value;
    public object? GetMetadata1() => m_metadata1;
    public object? GetMetadata2() => m_metadata2;
    [Agreed]
    public object? GetMetadata3() => m_metadata3;
}
