using Platform.Text;

namespace Brelun.UI;

/// <summary>
/// Progress as a ring, for places without room for a bar. <see cref="Template"/> also says the percentage, and stands
/// before anything in the room.
/// </summary>
public sealed class UIProgressRing : Component
{
    /// <summary>Radius of the template; scale it to the size that is wanted.</summary>
    public const float k_radius = 0.02f;

    private const float k_inner = 0.62f, k_outer = 0.88f;

    public static readonly Template Template = Ui.Part<UIProgressRing>("Progress ring", (ring, ui) =>
    {
        ui.AddDisc(ring.SceneObject, k_radius);
        ui.ShapeRing(ring, k_radius * k_inner, k_radius * k_outer);
        ring.m_text = ui.Letters(ring.SceneObject, "0%", k_radius * 0.32f, Vector2.Zero);
        ring.m_text.m_font = Fonts.Round;
        ring.m_text.Transform.LocalPosition = new Vector3(0, 0, -UiStyle.k_plateHeight);
    });

    [Authored] public MeshRenderer m_arc = null!;

    [Authored(optional: true)] public UIText3D? m_text;

    [Authored] public float m_innerRadius, m_outerRadius;

    /// <summary>Percent of the ring that go round, and degrees a second, while nobody knows how long it takes.</summary>
    private const int k_turningPart = 25;
    private const float k_turningSpeed = 200;

    private int m_percent = -1;

    private bool m_isTurning;

    protected override void OnCreated()
    {
        if (m_percent < 0)
            SetProgress(0);
    }

    protected override void OnFrame()
    {
        IsIdle = !m_isTurning;
        if (m_isTurning)
            m_arc.Transform.LocalRotation *= Rotation.AngleAxis(k_turningSpeed * World.Clock.FrameDelta, Vector3.UnitZ);
    }

    /// <summary>Shows that something goes on of which nobody knows how long it takes: a part of the ring goes round.</summary>
    public void Turn()
    {
        SetProgress(k_turningPart / 100f);
        (m_isTurning, IsIdle) = (true, false);
        m_text.OrNull()?.SetText("");
    }

    /// <param name="share">0 to 1.</param>
    public void SetProgress(float share)
    {
        int percent = (int)(100 * Scalar.Clamp01(share));
        if (percent == m_percent && !m_isTurning)
            return;
        (m_percent, m_isTurning) = (percent, false);
        m_arc.Transform.LocalRotation = Quaternion.Identity;
        m_arc.Mesh = World.Service<UiAssets>().ArcOf(m_innerRadius, m_outerRadius, percent);
        m_text.OrNull()?.SetText($"{percent}%");
    }
}
