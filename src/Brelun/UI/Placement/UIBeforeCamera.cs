namespace Brelun.UI;

/// <summary>
/// A window that hangs before the camera, as large as others are half a metre away, and before everything else. It can't
/// be pointed at.
/// </summary>
[FrameOrder(FrameOrder.Windows)]
public sealed class UIBeforeCamera : Component
{
    private const float k_distance = 0.1f, k_asSeenFrom = 0.5f, k_scale = k_distance / k_asSeenFrom;

    /// <summary>So flat that its sides don't show.</summary>
    private const float k_depth = 0.07f;

    private const float k_margin = 0.012f, k_besideThing = 0.014f;

    private Vector2 m_side;
    private Vector2? m_place;
    private Vector2 m_size;

    /// <param name="side">(0, 0) for the middle of the view, (1, 1) for its upper right corner.</param>
    public static UIBeforeCamera Show(Template window, Vector2 side = default)
    {
        SceneObject eye = GameCamera.main.SceneObject;
        UIBeforeCamera shown = eye.World.Instantiate(window, eye).Add<UIBeforeCamera>();
        shown.m_side = side;
        shown.Place();
        return shown;
    }

    /// <summary>Half of what is seen, measured as the window is.</summary>
    public static Vector2 HalfView => k_asSeenFrom * GameCamera.main.HalfHeight * new Vector2(GameCamera.main.Aspect, 1);

    /// <summary>Of the window's body.</summary>
    public Vector2 Size => m_size;

    /// <summary>Puts the window's middle there, from the middle of the view on.</summary>
    public void MoveTo(Vector2 place)
    {
        m_place = place;
        Place();
    }

    /// <summary>Right of a thing, or left of it where the view ends; never over it.</summary>
    public void StandBeside(Bounds thing)
    {
        (Vector2 least, Vector2 most) = GameUtils.FindAreaInView(thing, k_asSeenFrom);
        Vector2 room = HalfView - m_size / 2;
        float right = most.X + k_besideThing + m_size.X / 2, left = least.X - k_besideThing - m_size.X / 2;
        MoveTo(new Vector2(right <= room.X ? right : MathF.Max(left, -room.X), Math.Clamp((least.Y + most.Y) / 2, -room.Y, room.Y)));
    }

    /// <summary>Right of another one.</summary>
    public void StandBeside(UIBeforeCamera other) => MoveTo(other.Middle + new Vector2((other.m_size.X + m_size.X + k_margin) / 2, 0));

    protected override void OnCreated()
    {
        Transform.LocalScale = new Vector3(k_scale, k_scale, k_depth);
        m_size = UIWindowBody.GroundOf(SceneObject)?.Size is { } size ? new Vector2(size.X, size.Y) : default;
        foreach (BoxCollider box in SceneObject.GetAllBelow<BoxCollider>(inactiveToo: true))
            box.Destroy();
    }

    /// <summary>The program's window may change its shape.</summary>
    protected override void OnFrame() => Place();

    private Vector2 Middle => m_place ?? m_side * (HalfView - m_size / 2 - new Vector2(k_margin));

    private void Place() => Transform.LocalPosition = new Vector3(Middle * k_scale, k_distance);
}
