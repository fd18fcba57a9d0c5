namespace Brelun.UI;

/// <summary>
/// The body of a window that has a second, larger size. Its upper left corner stays where it is, so that nothing moves under the
/// pointer.
/// </summary>
public sealed class UIWindowBody : Component
{
    internal const string k_back = "Back", k_backField = "Field";

    [Authored] public Vector2 m_size, m_wideSize;

    [Authored] public MeshRenderer m_ground = null!;
    [Authored] public BoxCollider m_box = null!;

    /// <summary>Part that is shown only in the larger size.</summary>
    [Authored(optional: true)] public SceneObject? m_unfolded;

    private readonly List<(Transform Part, Vector2 Share)> m_followers = [];
    private readonly List<(MeshRenderer Plate, Vector2 Size)> m_plates = [];

    /// <summary>How much larger the second size is than the first.</summary>
    private Vector2 m_growth;

    public bool IsWide => m_growth != default;

    internal Vector2 WideGrowth => m_wideSize - m_size;

    /// <summary>Moves a part along with the right or lower edge.</summary>
    public void Follow(SceneObject part, bool right = false, bool down = false) =>
        Follow(part, new Vector2(right ? 1 : 0, down ? 1 : 0));

    /// <param name="share">Of the growth to the right and downwards.</param>
    internal void Follow(SceneObject part, Vector2 share) => m_followers.Add((part.Transform, share));

    /// <summary>Lets a plate take all of the growth.</summary>
    internal void Stretch(MeshRenderer plate, Vector2 size) => m_plates.Add((plate, size));

    /// <summary>The body of any window that has one.</summary>
    internal static BoxCollider? GroundOf(SceneObject window, bool inactiveToo = false)
    {
        if (!inactiveToo && !window.IsActiveInHierarchy)
            return null;
        if (window.Layer == Layers.UI_BACKGROUND && window.Get<BoxCollider>() is { } own)
            return own;
        for (int i = 0; i < window.Children.Count; i++)
            if (GroundOf(window.Children[i], inactiveToo) is { } ground)
                return ground;
        return null;
    }

    /// <summary>What the window may take in its own frame, with the part that unfolds.</summary>
    internal static Rect RoomOf(SceneObject window)
    {
        if (window.Get<UIWindowBody>() is { } body)
            return new Rect(-body.m_size.X / 2, body.m_size.Y / 2 - body.m_wideSize.Y, body.m_wideSize.X, body.m_wideSize.Y);
        Vector3 size = GroundOf(window)?.Size ?? default;
        return new Rect(-size.X / 2, -size.Y / 2, size.X, size.Y);
    }

    /// <summary>What the window may take with the handle below it.</summary>
    internal static Rect RoomWithHandle(SceneObject window)
    {
        const float handle = UiStyle.k_aboveGrabBar + 2 * UiStyle.k_grabBarHeight;
        Rect body = RoomOf(window);
        return body with { Y = body.Y - handle, Height = body.Height + handle };
    }

    /// <summary>What it takes at the moment, with the bar below it.</summary>
    internal static Rect ShownRoomOf(SceneObject window)
    {
        if (GroundOf(window) is not { } ground)
            return default;
        Vector3 middle = window.Transform.ToLocalPoint(ground.Transform.Position);
        var room = new Rect(middle.X - ground.Size.X / 2, middle.Y - ground.Size.Y / 2, ground.Size.X, ground.Size.Y);
        if (window.GetBelow<UIElementGrabHandle>() is not { } bar)
            return room;
        Vector3 below = window.Transform.ToLocalPoint(bar.Transform.Position);
        return room.With(new Rect(below.X, below.Y - UiStyle.k_grabBarHeight / 2, 0, 0));
    }

    /// <summary>Changes a window's ground: front, back and what can be pointed at.</summary>
    internal static void Resize(BoxCollider ground, Vector2 size)
    {
        ground.Size = new Vector3(size, ground.Size.Z);
        SceneObject back = ground.SceneObject.FindChild(k_back)!;
        Shape(ground.SceneObject, UiStyle.Body(size));
        Shape(back, UiStyle.Back(size));
        Shape(back.FindChild(k_backField)!, UiStyle.BackField(size));

        static void Shape(SceneObject part, Slab slab) => part.Get<MeshRenderer>()!.Mesh = part.World.Service<UiAssets>().MeshOf(slab);
    }

    public void SetWide(bool isWide)
    {
        Vector2 size = isWide ? m_wideSize : m_size;
        Vector2 growth = size - m_size, further = (growth - m_growth) * new Vector2(1, -1);
        if (further == default)
            return;
        m_growth = growth;
        Resize(m_box, size);
        m_ground.Transform.LocalPosition = new Vector3(growth.X / 2, -growth.Y / 2, 0);
        foreach ((Transform part, Vector2 share) in m_followers)
            part.LocalPosition += new Vector3(further * share, 0);
        foreach ((MeshRenderer plate, Vector2 own) in m_plates)
        {
            plate.Mesh = World.Service<UiAssets>().MeshOf(UiStyle.Plate(own + growth));
            plate.Transform.LocalPosition += new Vector3(further / 2, 0);
        }
        m_unfolded.OrNull()?.SetActive(IsWide);
    }
}
