namespace Brelun.Manipulation;

/// <summary>While enabled, shows the beacon's owner through whatever stands before it.</summary>
public sealed class XRayView : Component
{
    private const float k_face = 0.25f, k_rim = 0.9f;

    /// <summary>Seconds before the end: who renews it each frame sees it go as soon as nothing is in the way.</summary>
    private const float k_fadesFrom = 0.95f, k_fadesUntil = 0.7f;

    private readonly Material m_glow = new(Shading.Rim, new Colour(0.3f, 0.75f, 1, k_face))
    {
        Accent = new Colour(0.6f, 0.9f, 1, k_rim),
        IsTransparent = true,
        IgnoresDepth = true,
    };

    private readonly List<MeshRenderer> m_glowing = [];

    /// <summary>Seconds for which the view lasts; null for good.</summary>
    public float? TimeLeft { get; set; }

    protected override void OnEnabled()
    {
        foreach (MeshRenderer renderer in Get<Beacon>()!.GetOwner()?.GetAllBelow<MeshRenderer>() ?? [])
            m_glowing.Add(renderer.SceneObject.Add<MeshRenderer>(glow =>
                (glow.Mesh, glow.Material, glow.CastsShadows) = (renderer.Mesh, m_glow, false)));
    }

    protected override void OnFrame()
    {
        TimeLeft -= World.Clock.Delta;
        float strength = TimeLeft is { } left ? Math.Clamp((left - k_fadesUntil) / (k_fadesFrom - k_fadesUntil), 0, 1) : 1;
        m_glow.Colour = m_glow.Colour with { A = k_face * strength };
        m_glow.Accent = m_glow.Accent with { A = k_rim * strength };
        if (TimeLeft <= 0)
            IsEnabled = false;
    }

    protected override void OnDisabled()
    {
        foreach (MeshRenderer renderer in m_glowing)
            renderer.OrNull()?.Destroy();
        m_glowing.Clear();
    }
}
