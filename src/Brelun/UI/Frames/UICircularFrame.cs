/*
 * Draws a round window's disc and rays and gives them the colours of a theme. OnCreated,
 * ApplyTheme and UpdateData all go through Initialize, so a theme or radius may be set before the
 * frame is created. After changing m_radius, call UpdateData to reshape both parts.
 */
namespace Brelun.UI;

/// <summary>The disc behind a round window, with the rays of its projection.</summary>
[Agreed]
public sealed class UICircularFrame : UIElement3D
{
    private const float k_width = 0.001f;

    /// <summary>Size and height of the rays, in radii of the frame; they are flat.</summary>
    private const float k_raysSize = 2.5f, k_raysHeight = 0.005f;

    [Authored(optional: true)] public float m_radius = 0.137f;
    [Authored(optional: true)] public SceneObject? m_raysObject;

    private Material? m_raysMaterial;
    private UIButton3DModelArc? m_myArc;
    private bool m_isInitialized;

    protected override void OnCreated()
    {
        base.OnCreated();
        Initialize();
    }

    public void Initialize()
    {
        if (m_isInitialized)
            return;
        m_isInitialized = true;
        m_myArc = m_myModel.OrNull()?.Get<UIButton3DModelArc>();
        // The rays get a material of their own, since ApplyTheme changes its colour and would
        // otherwise tint everything that shares it.
        if (m_raysObject.OrNull()?.Get<Renderer>() is { Material: { } shared } rays)
            rays.Material = m_raysMaterial = shared.Clone();
    }

    public override void ApplyTheme(WindowTheme theme)
    {
        Initialize();
        if (m_raysMaterial is not null)
            m_raysMaterial.Colour = theme.GetProjectionColor();
        if (m_myModel.OrNull() is not { } model)
        {
            Log.Error("Can't apply theme with no model!");
            return;
        }
        // One material for all three states, so the frame looks the same under a pointer or a
        // press.
        model.m_defaultMaterial = model.m_highlightedMaterial = model.m_clickedMaterial = theme.GetFrameMaterial();
        model.SetHighlightedState(false);
    }

    /// <summary>Takes over a changed radius.</summary>
    [Agreed]
    public void UpdateData()
    {
        Initialize();
        // An inner radius of 0 makes the arc a full disc without a hole.
        if (m_myArc.IsAlive())
        {
            (m_myArc.segments, m_myArc.innerRadius, m_myArc.outerRadius, m_myArc.width) = (1, 0, m_radius, k_width);
            m_myArc.UpdateData();
        }
        // Only width and depth follow the radius: 0.137 gives 0.3425 for both, while the height
        // stays 0.005.
        if (m_raysObject.IsAlive())
            m_raysObject.Transform.LocalScale = new Vector3(k_raysSize * m_radius, k_raysHeight, k_raysSize * m_radius);
    }
}
