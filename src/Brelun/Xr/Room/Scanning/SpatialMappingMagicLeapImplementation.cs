/*
 * Ties capturing to whether its scene object is active. PauseCapture and SetEnabledState set the
 * same flag, the first with its sense reversed, and IsCapturing reads it back, so the later call
 * wins: SetEnabledState(true) also ends a pause, and PauseCapture(false) also enables the object.
 */
namespace Brelun.Xr;

/// <summary>Scans the room on devices that look after its meshes themselves, as long as this object is active.</summary>
[Agreed]
public sealed class SpatialMappingMagicLeapImplementation : Component, I_SpatialMappingImplementation
{
    private SpatialMappingQuality m_currentQuality = SpatialMappingQuality.LOW;

    public void SetQualityLevel(SpatialMappingQuality qualityLevel) => m_currentQuality = qualityLevel;
    /// <summary>
    /// Tells what was last set, LOW before that.
    /// </summary>
    public SpatialMappingQuality GetQualityLevel() => m_currentQuality;
    public bool SupportsMeshQualityChanges() => true;
    public void PauseCapture(bool isPaused) => SceneObject.SetActive(!isPaused);
    public bool IsCapturing() => SceneObject.IsActive;
    public void SetVisualization(SpatialMapVisualization visualization) { }
    public SpatialMapVisualization GetVisualization() => SpatialMapVisualization.NONE;
    public void SetEnabledState(bool isEnabled) => SceneObject.SetActive(isEnabled);
    public void SetCollisionLayer(int aLayer) { }
    public void SceneCenterChanged() { }
    public Mesh GenerateCombinedMesh() => new();
    public SceneObject GetSceneObject() => SceneObject;
}
