namespace Brelun.UI;

/// <summary>A place for round menus within another window.</summary>
public sealed class RoundWindow : UIWindow3D
{
    /// <summary>Before all widgets of the window.</summary>
    private const float k_lift = 0.012f;

    [Authored] public Vector2 m_room;

    /// <summary>Of the page's title, which is within the room.</summary>
    public float m_titleHeight;

    private Vector3? m_middle;

    public override void WindowOrPageTitleChanged()
    {
        base.WindowOrPageTitleChanged();
        if (GetCurrentActivePage() is null)
            return;
        m_middle ??= Transform.LocalPosition;
        // The disc behind a menu holds all of it. Boxes around turned ring pieces would be too large.
        Vector3 size = UIWindowBody.GroundOf(SceneObject)?.Size ?? default;
        Transform.LocalPosition = size.X > m_room.X || size.Y > m_room.Y ? PlaceBeside(Outermost, m_middle.Value, size.Y / 2) : m_middle.Value;
    }

    private UIWindow3D Outermost
    {
        get
        {
            UIWindow3D window = this;
            while (window.SceneObject.Parent?.GetAbove<UIWindow3D>() is { } outer)
                window = outer;
            return window;
        }
    }

    /// <summary>From the upper left corner of its room on, over the window's edges: tabs, title and page buttons stay free.</summary>
    private Vector3 PlaceBeside(UIWindow3D window, Vector3 middle, float radius)
    {
        Vector3 corner = middle + new Vector3(-m_room.X / 2, m_room.Y / 2 - m_titleHeight, 0);
        Vector3 place = window.Transform.ToLocalPoint(Transform.ParentToWorld(corner)) + new Vector3(radius, -radius, 0);
        return Transform.WorldToParent(window.Transform.ToWorldPoint(place with { Z = -k_lift }));
    }
}
