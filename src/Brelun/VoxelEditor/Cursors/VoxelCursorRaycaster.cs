namespace Brelun.VoxelEditor;

/// <summary>A guide ray: shows where the straight way from the cursor first meets the model, or leaves its box.</summary>
public sealed class VoxelCursorRaycaster : Component
{
    private const float k_raycastLength = 4;
    private const float k_markerDepth = 0.133333f;
    private const float k_lineWidth = 0.15f;

    private readonly Vector3[] m_points = new Vector3[2];

    [Authored] public SceneObject m_wallMarker = null!;
    [Authored] public LineRenderer m_myLine = null!;

    /// <summary>The cursor that it belongs to.</summary>
    internal VoxelEditCursor m_myOwner = null!;

    protected override void OnCreated()
    {
        m_myLine.IsInWorldSpace = true;
        m_myLine.Points = m_points;
    }

    public void SetSize(Vector3 size)
    {
        m_wallMarker.Transform.LocalScale = size with { Z = size.Z * k_markerDepth };
        m_myLine.StartWidth = m_myLine.EndWidth = size.X * k_lineWidth;
    }

    protected override void OnFrame()
    {
        bool isHit = false;
        Vector3 hit = default, direction = Transform.Forward;
        if (m_myOwner.GetController() is { } controller)
            isHit = controller.VoxelRaycast(m_myOwner.GetSnappedWorldPosition(), direction, k_raycastLength, out hit, exitIsHit: true, startAfterEmpty: true);
        m_myLine.IsEnabled = isHit;
        m_wallMarker.SetActive(isHit);
        if (!isHit)
            return;
        // From the very place of the cursor, in parallel to the way from its voxel.
        Vector3 start = m_myOwner.GetWorldPosition(), aside = m_myOwner.GetSnappedWorldPosition() - start;
        m_points[0] = start;
        m_points[1] = hit - (aside - direction * Vector3.Dot(aside, direction));
        m_wallMarker.Transform.Position = hit;
    }
}
