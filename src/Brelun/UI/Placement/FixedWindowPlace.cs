namespace Brelun.UI;

/// <summary>On devices with a narrow view: windows open where this object is instead of below the horizon.</summary>
public sealed class FixedWindowPlace : Component
{
    // Even the widest window stays on screen there, and the table stays in sight.
    private static readonly Vector3 s_besideTheView = new(-0.17f, 0.085f, 0.53f);

    /// <summary>Half of the widest window as it stands there, and a little air.</summary>
    private const float k_roomBeside = 0.2f;

    /// <summary>Degrees towards the eyes: half of what would face them, so that rows of letters hardly slant.</summary>
    private const float k_turn = 9;

    private float m_aspect;

    protected override void OnCreated() => UIManager.Instance.OrNull()?.UseFixedUIPlacement(Transform);

    /// <summary>Nearer to the middle in a narrow view.</summary>
    protected override void OnFrame()
    {
        Camera eye = GameCamera.main;
        if (eye.Aspect == m_aspect)
            return;
        m_aspect = eye.Aspect;
        float halfView = s_besideTheView.Z * eye.HalfHeight * m_aspect;
        Transform.LocalPosition = s_besideTheView with { X = -Math.Clamp(halfView - k_roomBeside, 0, -s_besideTheView.X) };
    }

    /// <summary>Below an eye: at its upper left, so that the middle of the view stays free.</summary>
    public static void AddTo(BuildScope eye) =>
        eye.Child("Window place", s_besideTheView, Rotation.FromEuler(0, -k_turn, 0)).Add<FixedWindowPlace>();
}
