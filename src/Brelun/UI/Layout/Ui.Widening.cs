namespace Brelun.UI;

/// <summary>Windows with a second size, for wide pages or for a part that unfolds.</summary>
public sealed partial class Ui
{
    /// <summary>Parts of the title line at the right edge, which move when the window widens.</summary>
    private readonly List<SceneObject> m_atRightEdge = [];

    private UIWindowBody? m_wideBody;
    private Action? m_placeUnfolded;

    /// <summary>
    /// Right after the frame: the window can become this large, to the right and downwards. The buttons of its title and the grab bar
    /// go along; others do when <see cref="UIWindowBody.Follow(SceneObject, bool, bool)"/> says so.
    /// </summary>
    /// <param name="height">0 leaves it as it is.</param>
    public UIWindowBody Widens(float width, float height)
    {
        m_wideBody = m_root.Add<UIWindowBody>(body => body.m_wideSize = new Vector2(width, height));
        foreach (SceneObject button in m_atRightEdge)
            m_wideBody.Follow(button, right: true);
        return m_wideBody;
    }

    /// <summary>A plate beside the column of a window that <see cref="Widens"/>. It shows only then.</summary>
    public SceneObject Unfolding(string name, Action content)
    {
        UIWindowBody body = m_wideBody!;
        SceneObject plate = body.m_unfolded = Child(name, m_root);
        UiColumn column = MakePlate(plate);
        Fill(column, content);
        plate.SetActive(false);
        m_placeUnfolded = () =>
        {
            const float padding = UiStyle.k_platePadding;
            var corner = new Vector2(body.m_size.X / 2 - padding + UiStyle.k_betweenColumns, body.m_size.Y / 2 - padding - UiStyle.k_widgetHeight - UiStyle.k_belowTitle);
            Vector2 end = new Vector2(-body.m_size.X / 2 + body.m_wideSize.X - padding, body.m_size.Y / 2 - body.m_wideSize.Y + padding);
            PlaceWide(() => column.Place((corner + end) / 2, new Vector2(end.X - corner.X, corner.Y - end.Y)));
        };
        return plate;
    }

    /// <summary>How much larger the window can become.</summary>
    private Vector2 Growth => m_wideBody.OrNull() is { } body ? body.m_wideSize - body.m_size : default;

    /// <summary>Makes parts as if the body had its larger size already: popups find their way by its edges.</summary>
    private void PlaceWide(Action place)
    {
        float floor = m_floor;
        m_floor -= Growth.Y;
        place();
        m_floor = floor;
    }
}
