namespace Brelun.UI;

/// <summary>A place for round menus within another window.</summary>
public sealed class RoundWindow : UIWindow3D
{
    /// <summary>Before all widgets of the window.</summary>
    private const float k_lift = 0.012f;

    [Authored] public Vector2 m_room;

    private Vector3? m_middle;

    public override void WindowOrPageTitleChanged()
    {
        base.WindowOrPageTitleChanged();
        if (GetCurrentActivePage() is null)
            return;
        m_middle ??= Transform.LocalPosition;
        // The disc behind a menu holds all of it. Boxes around turned ring pieces would be too large.
        Vector3 size = UIWindowBody.GroundOf(SceneObject)?.Size ?? default;
        Transform.LocalPosition = size.X > m_room.X || size.Y > m_room.Y ? PlaceOver(Outermost, m_middle.Value, size.Y / 2) : m_middle.Value;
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

    /// <summary>Up from the lower edge of a window, over its widgets: what stands below it, as toys on a table do, stays free.</summary>
    private Vector3 PlaceOver(UIWindow3D window, Vector3 middle, float radius)
    {
        float edge = -(UIWindowBody.GroundOf(window.SceneObject)?.Size.Y ?? 0) / 2;
        Vector3 place = window.Transform.ToLocalPoint(Transform.ParentToWorld(middle)) with { Y = edge + radius, Z = -k_lift };
        return Transform.WorldToParent(window.Transform.ToWorldPoint(place));
    }
}
