namespace Brelun.UI;

/// <summary>On devices with a narrow view: windows open where this object is instead of below the horizon.</summary>
public sealed class FixedWindowPlace : Component
{
    // Even the widest window stays on screen there, and the table stays in sight.
    private static readonly Vector3 s_besideTheView = new(-0.17f, 0.085f, 0.53f);

    /// <summary>Half of the largest window as it stands there, and a little air.</summary>
    private static readonly Vector2 s_roomAround = new(0.178f, 0.15f);

    /// <summary>The menu in its larger size, and the window that opens beside it.</summary>
    private const float k_roomForTwo = 0.64f;

    /// <summary>Degrees towards the eyes: half of what would face them, so that rows of letters hardly slant.</summary>
    private const float k_turn = 9;

    private (float Aspect, int Height, bool IsNear) m_picture;

    /// <summary>A hand that is held out would be behind a nearer window; one that the mouse leads stays before it.</summary>
    private bool m_isLedByMouse;

    protected override void OnCreated() => UIManager.Instance.OrNull()?.UseFixedUIPlacement(Transform);

    /// <summary>Nearer to the middle in a narrow view, and to the eyes in a low one, as far as there is room.</summary>
    protected override void OnFrame()
    {
        Camera eye = GameUtils.Eye;
        m_isLedByMouse |= World.Xr.Rig.IsLedByMouse;
        if (m_picture == (eye.Aspect, eye.Height, m_isLedByMouse))
            return;
        m_picture = (eye.Aspect, eye.Height, m_isLedByMouse);
        Vector2 view = new Vector2(eye.Aspect, 1) * eye.HalfHeight;
        float reading = GameUtils.FindReadingDistance(s_besideTheView.Z, UiStyle.k_smallText);
        float distance = m_isLedByMouse ? MathF.Min(MathF.Max(reading, k_roomForTwo / (2 * view.X)), s_besideTheView.Z) : s_besideTheView.Z;
        Vector2 room = view * distance - s_roomAround;
        Transform.LocalPosition = new Vector3(
            -Math.Clamp(room.X, 0, -s_besideTheView.X), Math.Clamp(room.Y, 0, s_besideTheView.Y), distance);
    }

    /// <summary>Below an eye: at its upper left, so that the middle of the view stays free.</summary>
    public static void AddTo(BuildScope eye) =>
        eye.Child("Window place", s_besideTheView, Rotation.FromEuler(0, -k_turn, 0)).Add<FixedWindowPlace>();
}
