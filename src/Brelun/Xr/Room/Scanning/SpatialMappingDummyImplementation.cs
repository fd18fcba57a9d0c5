/*
 * Answers the mapping calls without any device: the setters do nothing, and the queries report low
 * quality, no capture and no visualization. GenerateCombinedMesh gives a new Mesh on each call
 * rather than null, so callers can use the result without a check.
 */
namespace Brelun.Xr;

/// <summary>Finds nothing.</summary>
public sealed class SpatialMappingDummyImplementation : Component, I_SpatialMappingImplementation
{
    public void SetQualityLevel(SpatialMappingQuality qualityLevel) { }
    public SpatialMappingQuality GetQualityLevel() => SpatialMappingQuality.LOW;
    public bool SupportsMeshQualityChanges() => false;
    public void PauseCapture(bool isPaused) { }
    public bool IsCapturing() => false;
    public void SetVisualization(SpatialMapVisualization visualization) { }
    public SpatialMapVisualization GetVisualization() => SpatialMapVisualization.NONE;
    public void SetEnabledState(bool isEnabled) { }
    public void SetCollisionLayer(int aLayer) { }
    public void SceneCenterChanged() { }
    public Mesh GenerateCombinedMesh() => new();
    public SceneObject GetSceneObject() => SceneObject;
}
