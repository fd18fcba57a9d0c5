namespace Brelun.Physics;

/// <summary>Shows the reach of a gravity field, and by its colour whether it pulls or pushes.</summary>
public sealed class ForceFieldVisual : Component
{
    public static readonly Template Sphere = new("Gravity sphere", scope => Build(scope, Primitives.Sphere));
    public static readonly Template Box = new("Gravity box", scope => Build(scope, Primitives.Box));

    [Authored] private Material m_gravityMaterial = null!;
    [Authored] private Material m_antiGravityMaterial = null!;
    [Authored] private Renderer m_meshRenderer = null!;
    private I_ForceField? m_myForceField;

    public void ConfigureWith(I_ForceField field)
    {
        m_myForceField = field;
        UpdateSettings();
    }

    public void UpdateSettings()
    {
        if (m_myForceField is null)
            Log.Error("forceField is null!");
        else
            m_meshRenderer.Material = m_myForceField.GetAntigravity() ? m_antiGravityMaterial : m_gravityMaterial;
    }

    private static void Build(BuildScope scope, Mesh mesh)
    {
        Material pulls = Glow(UiStyle.s_periwinkle), pushes = Glow(UiStyle.s_honey);
        MeshRenderer renderer = scope.Add<MeshRenderer>(made =>
        {
            (made.Mesh, made.Material) = (mesh, pulls);
            made.CastsShadows = false;
        });
        scope.Add<ForceFieldVisual>(visual => (visual.m_meshRenderer, visual.m_gravityMaterial, visual.m_antiGravityMaterial) = (renderer, pulls, pushes));
    }

    /// <summary>Seen from within as well.</summary>
    private static Material Glow(Colour colour) => new(Shading.Rim, colour.WithAlpha(0.25f)) { Accent = colour, IsTransparent = true, IsDoubleSided = true };
}
