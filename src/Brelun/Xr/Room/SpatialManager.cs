/*
 * Passes the anchor calls on to the implementation that DeviceManager names for the device, which
 * OnCreated instantiates below this object; none of them can be used before that. It also ends a
 * scan once the user is no longer alone, and takes part in the shared properties through m_shared.
 */
namespace Brelun.Xr;

/// <summary>The way to two services of the device: anchors in the room, and the mesh of the room.</summary>
public sealed partial class SpatialManager : Singleton<SpatialManager>, I_PropertyClassComponent
{
    private I_SpatialAnchorsImplementation m_anchors = null!;
    private readonly SharedValues m_shared;

    /// <summary>
    /// Made in the constructor because a field initializer cannot refer to this.
    /// </summary>
    public SpatialManager() => m_shared = new SharedValues(this);

    protected override void OnCreated()
    {
        m_anchors = World.Instantiate(DeviceManager.Instance.GetSpatialAnchorsImplementationPrefab(), SceneObject).Get<I_SpatialAnchorsImplementation>()!;
        if (!m_shared.Join())
            Log.Error("ERROR: MeshingManager missing propertyclass");
    }

    public bool SpatialAnchorExists(string anchorName) => m_anchors.SpatialAnchorExists(anchorName);
    public SceneObject? GetSpatialAnchor(string anchorName) => m_anchors.GetSpatialAnchor(anchorName);
    public void EraseSpatialAnchor(SceneObject spatialAnchor) => m_anchors.EraseSpatialAnchor(spatialAnchor);
    public void DisposeOfSpatialAnchor(SceneObject spatialAnchor) => m_anchors.DisposeOfSpatialAnchor(spatialAnchor);

    /// <summary>
    /// Null where the device's implementation makes no anchors, as with SpatialAnchorsOpenXRImpl.
    /// </summary>
    public SceneObject? CreateSpatialAnchor(string anchorName, Vector3 worldPos, Quaternion worldRotation) =>
        m_anchors.CreateSpatialAnchor(anchorName, worldPos, worldRotation);

    [Notice]
    private void OnLocalPlayerSpawned(Player player)
    {
        // EnableMeshing checks MayScan only when a scan is asked for, so one that began offline
        // has to be ended here.
        if (!MayScan && IsMeshingEnabled())
        {
            Log.Info("went online and we had a mesh visible, destroying it");
            DisableMeshing();
        }
    }

    // The mesh itself is nobody else's business: the component takes part without any property of its own.
    int I_PropertyClassComponent.GetComponentId() => (int)NETWORK_COMPONENT_ID.MESHING_MANAGER_COMPONENT;
    int I_PropertyClassComponent.GetDataModelVersion() => 0;
    void I_PropertyClassComponent.OnPropertiesChanged(PropertyTable propertiesThatChanged) => m_shared.Take(propertiesThatChanged);

    PropertyTable? I_PropertyClassComponent.PerformDataModelConversion(int oldVersion, PropertyTable oldProperties)
    {
        // Version 0 has no older one to convert from, so the table goes back as it came.
        Log.Error("there is something wrong, we were asked to convert data but we are at version zero");
        return oldProperties;
    }
}
