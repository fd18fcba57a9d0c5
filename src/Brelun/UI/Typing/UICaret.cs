namespace Brelun.UI;

/// <summary>Where the next letter will stand. Steady while one types, then it blinks slowly.</summary>
public sealed class UICaret : Component
{
    private const float k_width = 0.0006f, k_height = 0.008f;
    private const double k_blink = 1.2, k_shown = 0.8;

    private MeshRenderer m_line = null!;
    private double m_movedAt;

    protected override void OnCreated()
    {
        UiAssets assets = World.Service<UiAssets>();
        m_line = SceneObject.Add<MeshRenderer>();
        m_line.Mesh = assets.MeshOf(new Slab(k_width, k_height, 0) { Thickness = UiStyle.k_letterDepth, Bevel = 0, Shadow = 0, Fade = 0 });
        m_line.Material = assets.Flat(UiStyle.s_honey);
        m_line.CastsShadows = false;
    }

    protected override void OnFrame() => m_line.IsEnabled = (World.Clock.Time - m_movedAt) % k_blink < k_shown;

    /// <param name="pen">Where the letters before it end.</param>
    /// <param name="line">Middle of the line that it stands in.</param>
    internal void StandAt(float pen, float line)
    {
        Transform.LocalPosition = new Vector3(pen, line, -UiStyle.k_letterDepth);
        m_movedAt = World.Clock.Time;
        m_line.IsEnabled = true;
    }
}
