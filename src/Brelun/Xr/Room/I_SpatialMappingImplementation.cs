namespace Brelun.Xr;

/// <summary>The device's mesh of the real room.</summary>
public interface I_SpatialMappingImplementation
{
    void SetQualityLevel(SpatialMappingQuality qualityLevel);
    SpatialMappingQuality GetQualityLevel();
    bool SupportsMeshQualityChanges();

    /// <summary>Stops and resumes the scan; what was found stays.</summary>
    void PauseCapture(bool isPaused);

    bool IsCapturing();
    void SetVisualization(SpatialMapVisualization visualization);
    SpatialMapVisualization GetVisualization();
    void SetEnabledState(bool isEnabled);
    void SetCollisionLayer(int aLayer);

    /// <summary>Called when the stage has moved.</summary>
    void SceneCenterChanged();

    Mesh GenerateCombinedMesh();

    /// <summary>The object that does the meshing, which ends when it is destroyed.</summary>
    SceneObject GetSceneObject();
}

public enum SpatialMappingQuality { LOW, MEDIUM, HIGH }

public enum SpatialMapVisualization
{
    NONE,

    /// <summary>Unseen, but things behind it are hidden.</summary>
    OCCLUSION,

    VISUALIZATION,
}
