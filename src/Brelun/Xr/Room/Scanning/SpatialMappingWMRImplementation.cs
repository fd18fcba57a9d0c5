/*
 * Translates the mapping calls for a GenericXRSpatialMeshObserver that it adds to its own object:
 * quality becomes a level of detail, visualization a display option, and a pause Suspend or
 * Resume. Whether a scan runs is known to the observer alone, while the last quality and
 * visualization are kept here so that the getters answer in the caller's terms. OnCreated sets
 * m_spatialMeshComponent, so it must have run before anything is passed on.
 */
namespace Brelun.Xr;

/// <summary>Scans the room on devices that answer with meshes of it.</summary>
public sealed class SpatialMappingWMRImplementation : Component, I_SpatialMappingImplementation
{
    /// <summary>
    /// SpatialMappingNRealImplementation draws its planes with this material too, so a change here
    /// shows in both.
    /// </summary>
    internal static readonly Material s_lines = new(Shading.Grid, UiStyle.s_periwinkle.WithAlpha(0.08f))
    {
        Accent = UiStyle.s_cream.WithAlpha(0.75f),
        IsTransparent = true,
        // Before the surfaces that were scanned.
        Sink = -0.01f,
    };

    /// <summary>The material of an unseen mesh. The room draws what is solid itself: drawn before it, this would cut holes into it.</summary>
    internal static readonly Material s_hidden = new(Shading.DepthOnly, Colour.White) { DrawOrder = 2900 };

    [Authored] public Material m_visualizationMaterial = null!, m_occlusionMaterial = null!;
    [Authored(optional: true)] public PhysicMaterial? m_physicsMaterial;

    private GenericXRSpatialMeshObserver m_spatialMeshComponent = null!;
    private SpatialMapVisualization m_currentVisualization;
    /// <summary>
    /// Holds the enum's default until SetQualityLevel is called; nothing is passed to the observer
    /// before that.
    /// </summary>
    private SpatialMappingQuality m_currentQuality;

    internal static readonly Template Template = new("Room meshes", scope => scope.Add<SpatialMappingWMRImplementation>(room =>
        (room.m_visualizationMaterial, room.m_occlusionMaterial) = (s_lines, s_hidden)));

    protected override void OnCreated()
    {
        m_spatialMeshComponent = SceneObject.Add<GenericXRSpatialMeshObserver>(observer =>
        {
            (observer.OcclusionMaterial, observer.VisibleMaterial, observer.PhysicsMaterial) = (m_occlusionMaterial, m_visualizationMaterial, m_physicsMaterial);
            observer.RecalculateNormals = false;
            observer.MeshPhysicsLayer = Layers.SpatialMapping;
            observer.ObservedObjectParent = SceneObject;
        });
        // Scanning begins at once, so the PauseCapture(false) that SpatialManager.EnableMeshing
        // sends afterwards finds the observer running and changes nothing.
        m_spatialMeshComponent.Resume();
    }

    public SpatialMappingQuality GetQualityLevel() => m_currentQuality;
    public bool SupportsMeshQualityChanges() => true;
    public bool IsCapturing() => m_spatialMeshComponent.IsRunning;
    public SpatialMapVisualization GetVisualization() => m_currentVisualization;
    public void SetEnabledState(bool isEnabled) => SceneObject.SetActive(isEnabled);
    public void SetCollisionLayer(int aLayer) => m_spatialMeshComponent.MeshPhysicsLayer = aLayer;
    public Mesh GenerateCombinedMesh() => new();
    public SceneObject GetSceneObject() => SceneObject;

    public void SetQualityLevel(SpatialMappingQuality qualityLevel)
    {
        m_currentQuality = qualityLevel;
        // Whatever is neither LOW nor MEDIUM asks for Fine, so a new quality value would get the
        // finest meshes unless it has its own case.
        m_spatialMeshComponent.LevelOfDetail = qualityLevel switch
        {
            SpatialMappingQuality.LOW => SpatialAwarenessMeshLevelOfDetail.Coarse,
            SpatialMappingQuality.MEDIUM => SpatialAwarenessMeshLevelOfDetail.Medium,
            _ => SpatialAwarenessMeshLevelOfDetail.Fine,
        };
    }

    public void PauseCapture(bool isPaused)
    {
        // There is something to do only if both are equal: a pause (true) while running (true), or
        // an end of the pause (false) while stopped (false). Otherwise the wanted state is there
        // already, and Suspend or Resume would only log a warning.
        if (isPaused != m_spatialMeshComponent.IsRunning)
            return;
        if (isPaused)
            m_spatialMeshComponent.Suspend();
        else
            m_spatialMeshComponent.Resume();
    }

    public void SetVisualization(SpatialMapVisualization visualization)
    {
        m_currentVisualization = visualization;
        // The last case takes VISUALIZATION and any value without a case of its own, so an unknown
        // one is shown rather than hidden.
        m_spatialMeshComponent.DisplayOption = visualization switch
        {
            SpatialMapVisualization.NONE => SpatialAwarenessMeshDisplayOptions.None,
            SpatialMapVisualization.OCCLUSION => SpatialAwarenessMeshDisplayOptions.Occlusion,
            _ => SpatialAwarenessMeshDisplayOptions.Visible,
        };
    }

    /// <summary>Forgets the meshes found so far: the table goes where the scene goes, and what was found of it no longer holds.</summary>
    public void SceneCenterChanged() => m_spatialMeshComponent.ClearObservations();
}
