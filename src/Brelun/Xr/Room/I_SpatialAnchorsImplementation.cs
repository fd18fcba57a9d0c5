namespace Brelun.Xr;

/// <summary>Named places that the device keeps fixed to the room.</summary>
public interface I_SpatialAnchorsImplementation
{
    bool SpatialAnchorExists(string? anchorName);

    /// <summary>An object that is kept at the anchor; null when there is no such anchor.</summary>
    SceneObject? GetSpatialAnchor(string anchorName);

    /// <summary>Gives up an object that is no longer needed; the anchor stays.</summary>
    void DisposeOfSpatialAnchor(SceneObject? spatialAnchor);

    /// <summary>Removes the anchor and its object.</summary>
    void EraseSpatialAnchor(SceneObject? spatialAnchor);

    SceneObject? CreateSpatialAnchor(string anchorName, Vector3 worldPos, Quaternion worldRotation);
}
