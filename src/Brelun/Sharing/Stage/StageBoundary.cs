/*
 * Keeps the walls and ceiling at a chosen size and decides when they are drawn. SetBoundarySize
 * clamps the size, sends the walls on their way and stores the inner zone against which OnFrame
 * tests the camera and the driven toy. When either is outside that zone, the renderers go on and
 * the lighting is told what comes near. Walls and defaults must be set up before use, so the entry
 * points that need them call InitializeOnDemand before touching them.
 */
namespace Brelun.Sharing;

/// <summary>
/// Four walls and a ceiling that keep things in the room. They are seen always, or only by those who come near.
/// </summary>
public sealed partial class StageBoundary : Component
{
    /// <summary>Metres of the shortest and the longest wall that the room's master can choose.</summary>
    internal const float k_minSize = 3, k_maxSize = 32;

    /// <summary>
    /// Size reported while the boundary is off. Its X is below zero, so handing it back to
    /// SetBoundarySize switches the boundary off again.
    /// </summary>
    private static readonly Vector3 s_hidden = new(-1);

    private readonly List<Renderer> m_wallRenderers = [];

    private StageWall m_rightWall = null!;
    private StageWall m_leftWall = null!;
    private StageWall m_frontWall = null!;
    private StageWall m_backWall = null!;
    private StageWall m_ceilingWall = null!;
    private Vector3 m_defaultBoundarySize;
    private Bounds m_boundarySizeForHidingRenderables;
    private bool m_initialized;
    private bool m_boundaryAwaysVisible;
    private bool m_renderablesActive = true;

    /// <summary>Width, height and depth.</summary>
    [Authored] private Vector3 m_currentBoundarySize = new(16, 5, 16);

    /// <summary>Within this distance of a wall it is seen.</summary>
    [Authored] private float m_fadeDistance = 2;

    [Authored] private Material m_boundaryWallMaterial = null!;
    [Authored] private Material m_boundaryWallInvisibleMaterial = null!;
    [Authored] private PhysicMaterial m_wallPhysicMaterial = null!;

    protected override void OnCreated() => InitializeOnDemand();

    protected override void OnFrame()
    {
        SceneObject? driven = GameManager.Instance.m_localConnectedToy.OrNull();
        TellDriver(driven);
        // Skipped under permanent visibility, or the walls would vanish as soon as nobody is near.
        if (!m_boundaryAwaysVisible)
            SetRenderablesActive(IsNearWall(GameCamera.main.Transform) || driven is not null && IsNearWall(driven.Transform));
        if (m_renderablesActive)
            ShowWhereThingsComeNear(driven);
    }

    public Vector3 GetBoundarySize() => m_currentBoundarySize;

    public Vector3 GetDefaultBoundarySize()
    {
        InitializeOnDemand();
        return m_defaultBoundarySize;
    }

    public void SetBoundarySize(Vector3 size)
    {
        InitializeOnDemand();
        if (size.X <= 0)
        {
            SceneObject.SetActive(false);
            m_currentBoundarySize = s_hidden;
            return;
        }
        // Walls that come back close in from afar.
        if (!SceneObject.IsActive)
            MoveWalls(new Vector3(k_maxSize), instantly: true);
        // A size of (40, 2, 10) becomes (32, 3, 10). Only X can switch the boundary off: a zero Y
        // or Z beside a positive X is raised to 3.
        size = Vector3.Clamp(size, new Vector3(k_minSize), new Vector3(k_maxSize));
        SceneObject.SetActive(true);
        MoveWalls(size, instantly: false);
        m_currentBoundarySize = size;
        m_boundarySizeForHidingRenderables = HidingZone(size);
    }

    public void SetBoundaryVisibility(bool isVisibleAlways)
    {
        // Set before the materials are assigned, since WallMaterial reads it. Without permanent
        // visibility the next OnFrame may switch the renderers off again.
        m_boundaryAwaysVisible = isVisibleAlways;
        InitializeOnDemand();
        SetRenderablesActive(true);
        foreach (Renderer face in m_wallRenderers)
            face.Material = WallMaterial;
    }

    public void SetRenderablesActive(bool renderablesShouldBeActive)
    {
        if (renderablesShouldBeActive == m_renderablesActive)
            return;
        m_renderablesActive = renderablesShouldBeActive;
        foreach (Renderer face in m_wallRenderers)
            face.IsEnabled = renderablesShouldBeActive;
    }

    private Material WallMaterial => m_boundaryAwaysVisible ? m_boundaryWallMaterial : m_boundaryWallInvisibleMaterial;

    private bool IsNearWall(Transform thing) => !m_boundarySizeForHidingRenderables.Contains(Transform.ToLocalPoint(thing.Position));

    /// <summary>
    /// Box in the boundary's own space, inset by the fade distance from the four walls but not from
    /// the ceiling. A size of (16, 5, 16) with a fade of 2 gives 12 by 5 by 12, so a head at X 7
    /// counts as near. For a 3 metre wall 3 - 4 would be negative and is held at 0.
    /// </summary>
    private Bounds HidingZone(Vector3 size) => Bounds.FromSize(
        new Vector3(0, size.Y / 2, 0),
        new Vector3(MathF.Max(size.X - 2 * m_fadeDistance, 0), size.Y, MathF.Max(size.Z - 2 * m_fadeDistance, 0)));

    private void MoveWalls(Vector3 size, bool instantly)
    {
        m_rightWall.MoveTo(new Vector3(size.X / 2, 0, 0), instantly);
        m_leftWall.MoveTo(new Vector3(-size.X / 2, 0, 0), instantly);
        m_frontWall.MoveTo(new Vector3(0, 0, size.Z / 2), instantly);
        m_backWall.MoveTo(new Vector3(0, 0, -size.Z / 2), instantly);
        m_ceilingWall.MoveTo(new Vector3(0, size.Y, 0), instantly);
        FitFaces(size);
    }
}
