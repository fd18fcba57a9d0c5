/*
 * Creates and updates the visible parts of a pointer. InitializeOnDemand calls BuildVisuals once;
 * after that UpdateCursor passes the end of the ray to SetCursorPosition in each frame and then
 * lets FollowUIScale adjust the sizes. Visibility is put together from separate flags in
 * SetCursorVisibility, which the other switches call again after changing theirs. The laser's
 * colour follows the layer that was hit, except while a context menu's colour has precedence.
 */
namespace Brelun.Xr;

/// <summary>What is seen of a pointer: the mark at its end, the laser, and a sign that a context menu is there.</summary>
public sealed partial class BodyPartCursor
{
    [Authored] private Template m_cursorPrefab = null!;
    [Authored(optional: true)] private Template? m_linePrefab;
    [Authored(optional: true)] private SceneObject? m_contextIndicator;
    [Authored(optional: true)] private Transform[] m_visualDecorations = [];

    /// <summary>
    /// Same order and length as m_visualDecorations; FollowUIScale pairs the two by index.
    /// </summary>
    private Vector3[] m_visualDecorationsInitialScale = [];
    private Vector3 m_contextIndicatorInitialScale = Vector3.One;
    private SceneObject m_cursor = null!;
    private LaserLine? m_cursorLaser;
    private Material? m_contextMaterial;
    private bool m_cursorVisible = true;
    private bool m_cursorInvisibleByOverride;
    private bool m_laserVisible = true;
    private bool m_showingContextIndicator;
    /// <summary>
    /// Starts at 1, the scale at which the parts are built, so nothing is written until the UI
    /// scale differs.
    /// </summary>
    private float m_lastUIScale = 1;

    private void BuildVisuals()
    {
        m_cursor = World.Instantiate(m_cursorPrefab, SceneObject);
        m_cursor.Name = $"{SceneObject.Name} cursor";
        // Base sizes, from which each new scale is worked out. A decoration of 0.5 becomes 1 at
        // scale 2 and then 1.5 at scale 3, instead of growing on from its last size.
        m_visualDecorationsInitialScale = Array.ConvertAll(m_visualDecorations, decoration => decoration.LocalScale);
        if (m_linePrefab is not null)
            m_cursorLaser = World.Instantiate(m_linePrefab, SceneObject).Get<LaserLine>();
        if (!m_contextIndicator.IsAlive())
            return;
        m_contextIndicatorInitialScale = m_contextIndicator.Transform.LocalScale;
        // A copy for this pointer alone: SetContextMenuAvailable recolours it, which would
        // otherwise tint the indicators of other pointers too.
        if (m_contextIndicator.Get<Renderer>() is { Material: { } shared } renderer)
            renderer.Material = m_contextMaterial = shared.Clone();
        m_contextIndicator.SetActive(false);
    }

    [Agreed]
    public bool GetActive() => SceneObject.IsActive;
    [Agreed]
    public void SetActive(bool isActive) => SceneObject.SetActive(isActive);

    /// <summary>
    /// Tells what is really shown, so it is false under the override as well. The first test guards
    /// m_cursor, which is null before BuildVisuals.
    /// </summary>
    public bool GetCursorVisibility() => m_initialized && m_cursor.IsActive && SceneObject.IsActiveInHierarchy;

    public void SetCursorVisibility(bool isVisible)
    {
        InitializeOnDemand();
        m_cursorVisible = isVisible;
        // The override reaches only mark and laser. With isVisible and the override both true
        // these two are off, while decorations stay on, as does the indicator if a menu is
        // available.
        m_cursor.SetActive(isVisible && !m_cursorInvisibleByOverride);
        m_contextIndicator.OrNull()?.SetActive(isVisible && m_showingContextIndicator);
        foreach (Transform decoration in m_visualDecorations)
            decoration.SceneObject.SetActive(isVisible);
        m_cursorLaser.OrNull()?.SetActive(isVisible && m_laserVisible && !m_cursorInvisibleByOverride);
    }

    [Agreed]
    public void SetLaserVisible(bool isVisible)
    {
        m_laserVisible = isVisible;
        SetCursorVisibility(m_cursorVisible);
    }

    /// <summary>Hides mark and laser, whatever their own visibility, until it is taken back.</summary>
    public void SetCursorInvisibilityOverride(bool isInvisible)
    {
        if (m_cursorInvisibleByOverride == isInvisible)
            return;
        m_cursorInvisibleByOverride = isInvisible;
        // m_cursorVisible keeps the caller's wish during the override, so lifting it brings back a
        // visible pointer but leaves a hidden one hidden.
        SetCursorVisibility(m_cursorVisible);
    }

    /// <summary>Hides only the mark at the end: the pointer goes on as it is.</summary>
    internal void SetMarkVisible(bool isVisible) => m_cursor.GetAllBelow<MeshRenderer>().ForEach(part => part.IsEnabled = isVisible);

    /// <summary>Moves what is seen. The ray's own end stays as it was cast.</summary>
    public void SetCursorPosition(Vector3 newPos, Vector3 normal, int hitLayer)
    {
        if (m_cursorHitLayer != hitLayer)
        {
            // Stored even while a context menu's colour is shown, so that SetNoContextAvailable
            // can later choose the colour for the current layer.
            m_cursorHitLayer = hitLayer;
            if (!m_showingContextIndicator)
                ColourLaser();
        }
        m_cursor.Transform.Position = newPos;
        // While the view is away both ends lie at the hand, which leaves the beam no length.
        if (m_cursorLaser.OrNull() is { } beam && beam.SceneObject.IsActive)
            // Nobody sees the hands while the view follows a toy.
            SeenBeam.Show(beam, Transform.Position, GameCamera.IsAway ? Transform.Position : newPos);
        if (!m_contextIndicator.IsAlive())
            return;
        Transform indicator = m_contextIndicator.Transform;
        indicator.Position = newPos;
        // Turns step by step towards the surface, so the sign does not jump at edges. The factor
        // grows with frame time: 5 × 0.02 = 0.1 at 50 frames a second.
        indicator.Rotation = Rotation.LookRotation(indicator.Forward.LerpTo(normal, 5 * World.Clock.Delta));
    }

    /// <summary>Ends the ray at an interface part that the pointer router found nearer than the ray's own hit.</summary>
    public void ExternalPrimaryCursorPosition(Vector3 pos, int hitLayer)
    {
        // UpdateCursor overwrites position, distance and layer with its own cast, so this has to
        // be called after it within a frame.
        m_cursorPosition = pos;
        m_lastHitDistance = Vector3.Distance(m_cursorOrigin, pos);
        SetCursorPosition(pos, Vector3.UnitY, hitLayer);
    }

    public void SetContextMenuAvailable(Colour colour)
    {
        m_cursorLaser.OrNull()?.SetColors(colour, colour);
        // From now on SetCursorPosition leaves the laser's colour alone, until
        // SetNoContextAvailable. The flag also lets SetCursorVisibility bring the indicator back
        // after the pointer was hidden.
        m_showingContextIndicator = true;
        m_contextIndicator.OrNull()?.SetActive(m_cursorVisible);
        // The rim is a darker, fainter version of the core: an alpha of 1 gives 0.6 there.
        if (m_contextMaterial is { } material)
            (material.Colour, material.Accent) = (colour, (colour * 0.6f).WithAlpha(colour.A * 0.6f));
    }

    public void SetNoContextAvailable()
    {
        // Needed because the layer may have changed while the menu's colour was held.
        ColourLaser();
        m_showingContextIndicator = false;
        m_contextIndicator.OrNull()?.SetActive(false);
    }

    /// <summary>Colours the laser light blue on things that can be taken.</summary>
    private void ColourLaser()
    {
        bool isOnThing = m_cursorHitLayer is Layers.StaticObj or Layers.DynamicObj;
        if (isOnThing)
            m_cursorLaser.OrNull()?.SetColors(s_beam, s_beam);
        else
            m_cursorLaser.OrNull()?.SetDefaultColors();
        m_cursorLaser.OrNull()?.SetHalo(isOnThing ? s_beamHalo : null);
        // Swaps the whole material, since recolouring the shared one would change the marks of
        // other pointers. The knob matches neither and stays as it is.
        if (m_cursor.GetBelow<MeshRenderer>() is { } dot && (dot.Material == s_dot || dot.Material == s_beamDot))
            dot.Material = isOnThing ? s_beamDot : s_dot;
    }

    private void FollowUIScale()
    {
        // Without a UI manager the scale counts as 1.
        float scale = UIManager.Instance.OrNull()?.GetParentUITransformScale() ?? 1;
        if (Scalar.Approximately(scale, m_lastUIScale))
            return;
        m_lastUIScale = scale;
        m_cursorLaser.OrNull()?.SetScale(scale);
        m_cursor.Transform.LocalScale = new Vector3(scale);
        if (m_contextIndicator.IsAlive())
            m_contextIndicator.Transform.LocalScale = m_contextIndicatorInitialScale * scale;
        for (int i = 0; i < m_visualDecorations.Length; i++)
            m_visualDecorations[i].LocalScale = m_visualDecorationsInitialScale[i] * scale;
    }
}
