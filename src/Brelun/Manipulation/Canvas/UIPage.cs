/*
 * Collects elements, the title being the first, and measures the area around them to place the
 * title at the top. The window given by SetParentWindow is told whenever the page is enabled and
 * when it starts; before one is given, nobody is told.
 */
namespace Brelun.Manipulation;

/// <summary>A title with elements below it, on a <see cref="UIWindow"/>.</summary>
[Agreed]
public sealed class UIPage : UICanvasElement, I_UIPage
{
    [Authored] public UILabel m_title = null!;

    private readonly List<I_UIElement> m_myElements = [];
    private I_UIWindow? m_myWindow;

    public void AddUIElement(I_UIElement element)
    {
        // The element must be able to give its rectangle, because GetRect asks each one; UISlider
        // and UIToggle throw there.
        m_myElements.Add(element);
        // Half the title's height below the top: with an area 2 high and a title 0.2 high, y is
        // 1.9.
        m_title.Transform.LocalPosition = new Vector3(0, GetRect().Height - m_title.GetRect().Height / 2, 0);
    }

    public void SetTitle(string title)
    {
        m_title.SetText(title);
        SceneObject.Name = title;
    }

    public string GetTitle() => m_title.GetText();
    public void SetParentWindow(I_UIWindow window) => m_myWindow = window;
    public void OnParentWindowActivated() => throw Unsupported("window that tells it");
    public void OnParentWindowHiding() => throw Unsupported("window that tells it");

    /// <summary>The area around all its elements.</summary>
    public override Rect GetRect() =>
        m_myElements.Aggregate(new Rect(Transform.Position.X, Transform.Position.Y, 0, 0), (all, element) => all.With(element.GetRect()));

    protected override void OnCreated() => AddUIElement(m_title);
    protected override void OnEnabled() => m_myWindow.OrNull()?.ContentChanged(this);
    protected override void OnStart() => m_myWindow.OrNull()?.ContentChanged(this);
}
