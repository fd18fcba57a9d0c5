/*
 * Turns every request down: it logs an error when created and at each attempt to make an anchor,
 * which gives null. Lookups find nothing and removals do nothing, so callers have to cope with a
 * null anchor.
 */
namespace Brelun.Xr;

/// <summary>Stands for an anchor extension that this build does without.</summary>
[Agreed]
public sealed class SpatialAnchorsOpenXRImpl : Component, I_SpatialAnchorsImplementation
{
    protected override void OnCreated() => Log.Error("the OPENXR_BRELUN define is not set!");

    public SceneObject? CreateSpatialAnchor(string anchorName, Vector3 worldPos, Quaternion worldRotation)
    {
        Log.Error("OPENXR_BRELUN is not defined!");
        return null;
    }

    public bool SpatialAnchorExists(string? anchorName) => false;
    public SceneObject? GetSpatialAnchor(string anchorName) => null;
    public void DisposeOfSpatialAnchor(SceneObject? spatialAnchor) { }
    public void EraseSpatialAnchor(SceneObject? spatialAnchor) { }
}
