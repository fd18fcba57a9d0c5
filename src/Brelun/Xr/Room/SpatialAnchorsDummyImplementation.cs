/*
 * Hands out one scene object for every name. CreateSpatialAnchor makes it if it is missing and
 * otherwise moves it, so whoever got it earlier sees it move as well. Once it stands,
 * SpatialAnchorExists says yes to any name, null included.
 */
namespace Brelun.Xr;

/// <summary>Anchors for devices without any: one place in memory, which a new anchor simply moves.</summary>
public sealed class SpatialAnchorsDummyImplementation : Component, I_SpatialAnchorsImplementation
{
    private const string k_anchorName = "SpatialAnchor_dummy";

    private SceneObject? m_dummySpatialAnchor;

    protected override void OnCreated()
    {
        // With a floor origin the anchor exists from the start, at this component's own pose.
        if (World.Xr.HasFloorOrigin)
            CreateSpatialAnchor(k_anchorName, Transform.Position, Transform.Rotation);
    }

    public SceneObject CreateSpatialAnchor(string anchorName, Vector3 worldPos, Quaternion worldRotation)
    {
        if (!m_dummySpatialAnchor.IsAlive())
            m_dummySpatialAnchor = World.CreateObject(k_anchorName);
        m_dummySpatialAnchor.Transform.SetPose(worldPos, worldRotation);
        return m_dummySpatialAnchor;
    }

    public bool SpatialAnchorExists(string? anchorName) => m_dummySpatialAnchor.IsAlive();
    public SceneObject? GetSpatialAnchor(string anchorName) => m_dummySpatialAnchor.OrNull();
    /// <summary>
    /// Leaves the object standing, as others may hold the same one.
    /// </summary>
    public void DisposeOfSpatialAnchor(SceneObject? spatialAnchor) { }
    public void EraseSpatialAnchor(SceneObject? spatialAnchor) { }
}
