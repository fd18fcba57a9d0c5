namespace Brelun.Xr;

/// <summary>The room's mesh is there only while it is wanted, and only offline.</summary>
public sealed partial class SpatialManager
{
    private I_SpatialMappingImplementation? m_mapping;

    /// <summary>Whether the room may be scanned: only at home, not while the user is in a room with others.</summary>
    internal static bool MayScan => !NetManager.Instance.IsOnline;

    public bool SupportsSpatialMapping() => DeviceManager.Instance.GetSpatialMappingImplementationPrefab() is not null;
    public bool IsMeshingEnabled() => m_mapping.IsAlive();

    public void EnableMeshing()
    {
        if (!MayScan)
        {
            Log.Error("Why are you trying to mesh while online?");
            return;
        }
        if (DeviceManager.Instance.GetSpatialMappingImplementationPrefab() is not { } template)
        {
            Log.Error("I don't support spatial mapping, ask that first before enabling it");
            return;
        }
        if (IsMeshingEnabled())
            return;
        m_mapping = World.Instantiate(template, SceneObject).Get<I_SpatialMappingImplementation>()!;
        m_mapping.SetQualityLevel(SpatialMappingQuality.LOW);
        m_mapping.SetVisualization(SpatialMapVisualization.VISUALIZATION);
        m_mapping.SetCollisionLayer(Layers.SpatialMapping);
        StartCapturing();
    }

    public void DisableMeshing()
    {
        m_mapping.OrNull()?.GetSceneObject().Destroy();
        m_mapping = null;
    }

    public void StartCapturing() => m_mapping.OrNull()?.PauseCapture(false);
    public void FinishCapturing() => m_mapping.OrNull()?.PauseCapture(true);
    [Agreed]
    public void CancelCapturing() => m_mapping.OrNull()?.PauseCapture(true);
    public bool IsCapturing() => m_mapping.OrNull()?.IsCapturing() ?? false;
    public bool SupportsMeshQualityChanges() => m_mapping.OrNull()?.SupportsMeshQualityChanges() ?? false;
    public void SetMeshQuality(SpatialMappingQuality quality) => m_mapping.OrNull()?.SetQualityLevel(quality);
    public SpatialMappingQuality GetMeshQuality() => m_mapping.OrNull()?.GetQualityLevel() ?? SpatialMappingQuality.LOW;

    /// <summary>Shows or hides the room's mesh. Unseen, it still hides what lies behind it.</summary>
    public void SetMeshVisibility(bool isVisible) =>
        m_mapping.OrNull()?.SetVisualization(isVisible ? SpatialMapVisualization.VISUALIZATION : SpatialMapVisualization.OCCLUSION);

    public void SceneCenterChanged() => m_mapping.OrNull()?.SceneCenterChanged();
}
