/*
 * Keeps a beacon's bounds in step with the content of a flat panel. OnStart makes the beacon with
 * the box that Body gives then; ContentChanged later measures the element that changed, stores its
 * size in m_sizeDelta and hands the beacon a new box. Title, page, observer and theme calls throw,
 * so only the other members can be called.
 */
namespace Brelun.Manipulation;

/// <summary>A flat panel in the room that hands can find and move.</summary>
[Agreed]
public sealed class UIWindow : UICanvasElement, I_UIWindow
{
    private const float k_thickness = 0.01f;

    private Beacon? m_myBeacon;

    public void ContentChanged(I_UIElement? whoChanged)
    {
        if (!m_myBeacon.IsAlive() || whoChanged is null)
            return;
        Rect content = whoChanged.GetRect();
        // Divides by the scale because Body multiplies by it again: a width of 0.6 at scale 0.5 is
        // stored as 1.2 and comes out as 0.6. Must precede SetCustomBounds, as Body reads the
        // stored size.
        m_sizeDelta = new Vector2(content.Width, content.Height) / Transform.LocalScale.X;
        m_myBeacon.SetCustomBounds(Body);
    }

    public override Rect GetRect() => base.GetRect() with { X = 0, Y = 0 };
    public void OnActivate() { }
    public void OnDeactivate() { }

    public void SetTitle(string title) => throw Unsupported("title");
    public string GetTitle() => throw Unsupported("title");
    public void PageTitleChanged(I_UIPage page) => throw Unsupported("title");
    public bool AddPage(I_UIPage page) => throw Unsupported("pages");
    public bool RemovePage(I_UIPage page) => throw Unsupported("pages");
    public bool ShowPage(I_UIPage? page) => throw Unsupported("pages");
    public I_UIPage? GetCurrentActivePage() => throw Unsupported("pages");
    public void AddWindowObserver(I_UIWindowObserver observer) => throw Unsupported("observers");
    public void RemoveWindowObserver(I_UIWindowObserver observer) => throw Unsupported("observers");
    public void SetTheme(WindowTheme? theme) => throw Unsupported("theme");
    public WindowTheme? GetTheme() => throw Unsupported("theme");

    protected override void OnStart() =>
        m_myBeacon = Beacon.GetOrCreateBeacon(SceneObject, nameof(Layers.UI), useCustomBounds: true, customBounds: Body);

    private Bounds Body
    {
        get
        {
            // Until a size is set the box has only its thickness.
            Vector2 size = m_sizeDelta ?? default;
            return Bounds.FromSize(Vector3.Zero, new Vector3(size, k_thickness) * Transform.LocalScale.X);
        }
    }
}
