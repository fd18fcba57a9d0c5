/*
 * Holds the settings for scanned surfaces and passes a change on at once to those in m_meshes.
 * Display mode and both materials go through ShowSurfaces, which sets them together; physics
 * material and layer go straight to the surfaces. A mesh that arrives later picks up the current
 * values in Request and Take.
 */
namespace Brelun.Xr;

/// <summary>How the surfaces look and feel, and how fine they are.</summary>
public sealed partial class GenericXRSpatialMeshObserver
{
    /// <summary>
    /// Read when a mesh arrives; surfaces already shown keep their normals.
    /// </summary>
    public bool RecalculateNormals { get; set; } = true;

    /// <summary>Set to the level's number with every level but the custom one.</summary>
    public int TrianglesPerCubicMeter { get; set; }

    public SpatialAwarenessMeshDisplayOptions DisplayOption
    {
        get;
        set
        {
            field = value;
            ShowSurfaces();
        }
    } = SpatialAwarenessMeshDisplayOptions.Visible;

    public Material? OcclusionMaterial
    {
        get;
        set
        {
            field = value;
            ShowSurfaces();
        }
    }

    public Material? VisibleMaterial
    {
        get;
        set
        {
            field = value;
            ShowSurfaces();
        }
    }

    public PhysicMaterial? PhysicsMaterial
    {
        get;
        set
        {
            field = value;
            foreach (RoomSurface surface in m_meshes.Values)
                surface.PhysicsMaterial = value;
        }
    }

    public int MeshPhysicsLayer
    {
        get;
        set
        {
            // A bad value is logged and dropped without an exception: after setting 32 the former
            // layer still holds.
            if (value is < 0 or > 31)
            {
                Log.Error("Specified MeshPhysicsLayer is out of bounds. Please set a value between 0 and 31, inclusive.");
                return;
            }
            field = value;
            foreach (RoomSurface surface in m_meshes.Values)
                surface.SceneObject.Layer = value;
        }
    } = 10;

    public SpatialAwarenessMeshLevelOfDetail LevelOfDetail
    {
        get;
        set
        {
            field = value;
            // Custom leaves triangle count and device density as they are.
            if (value == SpatialAwarenessMeshLevelOfDetail.Custom)
                return;
            TrianglesPerCubicMeter = (int)value;
            // Coarse, Medium and Fine give densities 0, 0.5 and 1.
            if (Device is { } device)
                device.Density = (int)value * 0.5f;
        }
    }

    /// <summary>
    /// With None it is the visible material, on surfaces that ShowSurfaces hides.
    /// </summary>
    private Material? PresentMaterial => DisplayOption == SpatialAwarenessMeshDisplayOptions.Occlusion ? OcclusionMaterial : VisibleMaterial;

    private void ShowSurfaces()
    {
        foreach (RoomSurface surface in m_meshes.Values)
        {
            surface.Material = PresentMaterial;
            surface.IsShown = DisplayOption != SpatialAwarenessMeshDisplayOptions.None;
        }
    }
}

public enum SpatialAwarenessMeshDisplayOptions { None, Visible, Occlusion }
/// <summary>
/// LevelOfDetail calculates with these numbers, so their order and the start at 0 matter.
/// </summary>
public enum SpatialAwarenessMeshLevelOfDetail { Custom = -1, Coarse, Medium, Fine }
