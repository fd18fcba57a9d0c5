/*
 * Turns the planes that the device finds into thin boxes below this object, each with a renderer
 * and a collider. TakePlanes does so for all known planes on creation and after
 * SceneCenterChanged, and in each frame without a pause for new ones only. No list of the boxes is
 * kept: SetVisualization and SetCollisionLayer search the children to change those that stand, and
 * the stored look and layer serve those still to come.
 */
using Platform.Xr;

namespace Brelun.Xr;

/// <summary>Scans the room with glasses that find its planes.</summary>
public sealed class SpatialMappingNRealImplementation : Component, I_SpatialMappingImplementation
{
    private const float k_thickness = 0.002f;

    [Authored] public Template m_detectedPlanePrefab = null!;
    [Authored] public Material m_visualizationMaterial = null!, m_occlusionMaterial = null!;
    [Authored(optional: true)] public PhysicMaterial? m_physicsMaterial;

    /// <summary>
    /// Filled anew by each TakePlanes and kept between calls, which spares a new list in every
    /// frame.
    /// </summary>
    private readonly List<FoundPlane> m_newPlanes = [];
    private int m_collisionLayer = Layers.SpatialMapping;
    private SpatialMapVisualization m_visualizationType;
    /// <summary>
    /// Only stops OnFrame from asking for new planes. Those already found stay drawn and solid.
    /// </summary>
    private bool m_isPaused;

    private static readonly Template s_plane = new("Plane", scope =>
    {
        scope.Add<MeshRenderer>(plane =>
            (plane.Mesh, plane.Material, plane.CastsShadows, plane.ReceivesShadows) = (Primitives.Box, SpatialMappingWMRImplementation.s_lines, false, false));
        scope.Add<BoxCollider>();
    });

    internal static readonly Template Template = new("Room planes", scope => scope.Add<SpatialMappingNRealImplementation>(room =>
    {
        // TakePlanes needs the prefab as early as OnCreated, so it has to be set by then.
        room.m_detectedPlanePrefab = s_plane;
        (room.m_visualizationMaterial, room.m_occlusionMaterial) = (SpatialMappingWMRImplementation.s_lines, SpatialMappingWMRImplementation.s_hidden);
    }));

    /// <summary>
    /// NONE gets the occlusion material just as OCCLUSION does; only VISUALIZATION gets the other
    /// one.
    /// </summary>
    private Material Look => m_visualizationType == SpatialMapVisualization.VISUALIZATION ? m_visualizationMaterial : m_occlusionMaterial;

    public void SetQualityLevel(SpatialMappingQuality qualityLevel) { }
    public SpatialMappingQuality GetQualityLevel() => SpatialMappingQuality.LOW;
    public bool SupportsMeshQualityChanges() => false;
    public void PauseCapture(bool isPaused) => m_isPaused = isPaused;
    public bool IsCapturing() => !m_isPaused;
    public SpatialMapVisualization GetVisualization() => m_visualizationType;
    public void SetEnabledState(bool isEnabled) => SceneObject.SetActive(isEnabled);
    public Mesh GenerateCombinedMesh() => new();
    public SceneObject GetSceneObject() => SceneObject;

    public void SetVisualization(SpatialMapVisualization visualization)
    {
        m_visualizationType = visualization;
        // Inactive planes are included, or they would come back with the old look.
        foreach (MeshRenderer plane in SceneObject.GetAllBelow<MeshRenderer>(inactiveToo: true))
            plane.Material = Look;
    }

    public void SetCollisionLayer(int aLayer)
    {
        m_collisionLayer = aLayer;
        foreach (BoxCollider plane in SceneObject.GetAllBelow<BoxCollider>(inactiveToo: true))
            plane.SceneObject.Layer = aLayer;
    }

    /// <summary>Looks for planes anew: the table goes where the scene goes, and what was found of it no longer holds.</summary>
    public void SceneCenterChanged()
    {
        foreach (MeshRenderer plane in SceneObject.GetAllBelow<MeshRenderer>(inactiveToo: true))
            plane.SceneObject.Destroy();
        // Asks for all planes, since those just destroyed are no longer new to the device. This
        // happens during a pause too.
        TakePlanes(onlyNew: false);
    }

    protected override void OnCreated() => TakePlanes(onlyNew: false);

    protected override void OnFrame()
    {
        if (!m_isPaused)
            TakePlanes(onlyNew: true);
    }

    private void TakePlanes(bool onlyNew)
    {
        m_newPlanes.Clear();
        // Without a plane service the list stays empty and the loop below does nothing.
        World.Xr.Planes.OrNull()?.GetPlanes(m_newPlanes, onlyNew);
        foreach (FoundPlane plane in m_newPlanes)
        {
            SceneObject surface = World.Instantiate(m_detectedPlanePrefab, SceneObject);
            surface.Layer = m_collisionLayer;
            surface.Transform.SetPose(plane.Center.Position, plane.Center.Rotation);
            // The plane's second dimension goes along the box's Z, and Y is its thickness: a plane
            // of 1.2 by 0.8 gets the scale (1.2, 0.002, 0.8).
            surface.Transform.LocalScale = new Vector3(plane.Size.X, k_thickness, plane.Size.Y);
            surface.Get<MeshRenderer>()!.Material = Look;
            surface.Get<BoxCollider>()!.Material = m_physicsMaterial;
        }
    }
}
