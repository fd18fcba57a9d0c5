namespace Brelun.Manipulation;

/// <summary>While enabled, shows the beacon's owner through whatever stands before it.</summary>
public sealed class XRayView : Component
{
    private static readonly Material s_glow = new(Shading.Rim, new Colour(0.3f, 0.75f, 1, 0.25f))
    {
        Accent = new Colour(0.6f, 0.9f, 1, 0.9f),
        IsTransparent = true,
        IgnoresDepth = true,
    };

    private readonly List<MeshRenderer> m_glowing = [];

    /// <summary>Seconds; null for good.</summary>
    public float? TimeLeft { get; set; }

    protected override void OnEnabled()
    {
        foreach (MeshRenderer renderer in Get<Beacon>()!.GetOwner()?.GetAllBelow<MeshRenderer>() ?? [])
            m_glowing.Add(renderer.SceneObject.Add<MeshRenderer>(glow =>
                (glow.Mesh, glow.Material, glow.CastsShadows) = (renderer.Mesh, s_glow, false)));
    }

    protected override void OnFrame()
    {
        TimeLeft -= World.Clock.Delta;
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
