/*
 * Stretches, aims and colours the beam between this object and a window. StartProjecting measures
 * the window and switches the beam on, OnFrame follows the window while it lives, and
 * StopProjecting ends it. Visibility needs both a projection and m_visualsEnabled, which is
 * remembered while nothing is projected.
 */
namespace Brelun.UI;

/// <summary>A translucent beam from its object to a window, as wide and high as the window is.</summary>
[FrameOrder(FrameOrder.Windows)]
public sealed partial class HologramProjector : Component
{
    private const float k_partOfWindow = 0.9f;

    /// <summary>A pyramid of size 1 with its tip at the origin, that opens along y.</summary>
    [Authored] public SceneObject m_myCone = null!;

    [Authored(optional: true)] public Colour m_defaultColor = Colour.FromBytes(0, 192, 255);

    private Material? m_myMaterial;
    private Transform? m_projectionTarget;
    private float m_projectionWidth = 1, m_projectionHeight = 1;
    private float m_lossyScale = 1;
    private bool m_projecting;
    private bool m_visualsEnabled = true;

    protected override void OnCreated() => InitializeOnDemand();

    protected override void OnFrame()
    {
        if (!m_projecting)
            return;
        UpdateLength();
        if (m_projectionTarget is { } target && target.SceneObject.IsAlive())
            Transform.Rotation = Rotation.LookRotation(target.Position - Transform.Position);
    }

    /// <param name="lossyScale">World scale of what projects.</param>
    public void StartProjecting(SceneObject theUI, float lossyScale)
    {
        // A UI without I_UIWindow has no size to read; it leaves the present projection as it was.
        if (theUI.Get<I_UIWindow>() is not { } window)
        {
            Log.Warning("Cannot CalculateProjectionSize of a UI that has no I_UIWindow");
            return;
        }
        m_projectionTarget = theUI.Transform;
        // The size is read only here, so a window that changes its size needs another call, as
        // UIProjectionSource.OnContentChanged makes.
        Rect size = window.GetRect();
        m_projectionWidth = k_partOfWindow * size.Width;
        m_projectionHeight = k_partOfWindow * size.Height;
        m_lossyScale = lossyScale;
        m_projecting = true;
        UpdateLength();
        m_myCone.SetActive(m_visualsEnabled);
    }

    public void StopProjecting()
    {
        m_projectionTarget = null;
        m_projecting = false;
        m_myCone.SetActive(false);
    }

    public void SetProjectionColor(Colour colour)
    {
        InitializeOnDemand();
        // Only the hue changes: the alpha stays that of the material, so the beam remains as faint
        // as it was built.
        if (m_myMaterial is not null)
            m_myMaterial.Colour = colour.WithAlpha(m_myMaterial.Colour.A);
    }

    public void ResetProjectionColor() => SetProjectionColor(m_defaultColor);

    public void SetVisualsEnabled(bool areEnabled)
    {
        m_visualsEnabled = areEnabled;
        if (m_projectionTarget is not null)
            m_myCone.SetActive(areEnabled);
    }

    /// <summary>
    /// Gives this beam its own copy of the material, so that colouring it leaves others that share
    /// the material alone. SetProjectionColor calls it too, as a colour may come before OnCreated.
    /// The search includes inactive objects because the beam starts inactive.
    /// </summary>
    private void InitializeOnDemand()
    {
        if (m_myMaterial is not null || m_myCone.GetBelow<Renderer>(inactiveToo: true) is not { } renderer)
            return;
        m_myMaterial = renderer.Material?.Clone();
        renderer.Material = m_myMaterial;
    }

    private void UpdateLength()
    {
        if (m_projectionTarget is not { } target || !target.SceneObject.IsAlive())
            return;
        float distance = Vector3.Distance(Transform.Position, target.Position);
        // Dividing by the world scale cancels what the parents multiply in: a distance of 1 under
        // scale 2 gives a local length of 0.5. Width goes to x, length to y and height to z, as
        // the mesh lies before its quarter turn.
        m_myCone.Transform.LocalScale = new Vector3(m_projectionWidth, distance, m_projectionHeight) / m_lossyScale;
    }
}
