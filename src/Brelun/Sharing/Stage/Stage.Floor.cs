namespace Brelun.Sharing;

/// <summary>Floor, centre marker and walls.</summary>
public sealed partial class Stage
{
    [Authored] private StageCenterMarker m_centerMarker = null!;
    [Authored] private StageBoundary m_stageBoundary = null!;

    /// <summary>Carries a collider and a renderer.</summary>
    [Authored] private SceneObject m_floorCollider = null!;

    [Authored] private Material m_vrFloorMaterial = null!;
    [Authored] private Material m_arFloorMaterial = null!;

    private Renderer FloorRenderer => m_floorCollider.Get<Renderer>()!;

    public void LockMarker()
    {
        SetFloorCollision(true);
        m_centerMarker.LockMarker();
    }

    public void UnlockMarker(bool searchForFloorAtStart) => m_centerMarker.UnlockMarker(searchForFloorAtStart);
    public void SetFloorCollision(bool hasCollision) => m_floorCollider.SetActive(hasCollision);

    /// <summary>Shows the grid in place of the floor, or the floor; the grid stays wherever there is no real floor to see.</summary>
    public void SetFloorGridVisibility(bool isVisible)
    {
        FloorRenderer.IsEnabled = !isVisible;
        m_centerMarker.SetGridVisibility(isVisible || !DeviceManager.Instance.IsSeeThroughDisplay() || GameSettings.Instance.IsAtTable);
    }

    [Notice]
    public void SeeThroughDisplayChanged()
    {
        FloorRenderer.Material = DeviceManager.Instance.IsSeeThroughDisplay() ? m_arFloorMaterial : m_vrFloorMaterial;
        SetFloorGridVisibility(!FloorRenderer.IsEnabled);
    }

    /// <summary>Shows the walls always, or only while somebody comes near.</summary>
    public void SetBoundaryVisibility(bool isFullyVisible) => m_stageBoundary.SetBoundaryVisibility(isFullyVisible || GameSettings.Instance.IsAtTable);

    /// <summary>Sets width, height and depth of the walls in metres for every peer; a width of zero takes them away.</summary>
    public void SetBoundarySize(Vector3 size) => m_boundarySize.Set(size);

    public void SetToDefaultBoundarySize() => SetBoundarySize(m_stageBoundary.GetDefaultBoundarySize());

    /// <summary>Width, height and depth of the walls in metres; (-1, -1, -1) while there are none.</summary>
    public Vector3 GetBoundarySize() => m_stageBoundary.GetBoundarySize();

    public Vector3 GetMarkerPosition() => m_centerMarker.GetMarkerPosition();
    public Vector3 GetMarkerHandlePosition() => m_centerMarker.GetMarkerHandlePosition();
    public bool IsMarkerBeingMoved() => m_centerMarker.IsBeingInteractedWith();
}
