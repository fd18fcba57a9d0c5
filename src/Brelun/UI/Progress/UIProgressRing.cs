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

    private int m_percent = -1;

    protected override void OnCreated() => SetProgress(0);

    /// <param name="share">0 to 1.</param>
    public void SetProgress(float share)
    {
        int percent = (int)(100 * Scalar.Clamp01(share));
        if (percent == m_percent)
            return;
        m_percent = percent;
        m_arc.Mesh = World.Service<UiAssets>().ArcOf(m_innerRadius, m_outerRadius, percent);
        m_text.OrNull()?.SetText($"{percent}%");
    }
}
