namespace Brelun.UI;

/// <summary>A place for round menus within another window. Those too large for it hang over its lower right.</summary>
public sealed class RoundWindow : UIWindow3D
{
    [Authored] public Vector2 m_room;

    private Vector3? m_middle;

    public override void WindowOrPageTitleChanged()
    {
        base.WindowOrPageTitleChanged();
        if (GetCurrentActivePage() is null)
            return;
        m_middle ??= Transform.LocalPosition;
        // The disc behind a menu holds all of it. Boxes around turned ring pieces would be too large.
        Vector3 size = SceneObject.GetAllBelow<BoxCollider>().FirstOrDefault(box => box.SceneObject.Layer == Layers.UI_BACKGROUND)?.Size ?? default;
        Transform.LocalPosition = m_middle.Value + new Vector3(Excess(size.X, m_room.X), -Excess(size.Y, m_room.Y), 0);

        static float Excess(float size, float room) => MathF.Max(0, size - room) / 2;
    }
}
