namespace Brelun.Physics;

/// <summary>
/// Reaches from the object along one of its directions and pulls what is there back to the plane of its far face, as the
/// ground of a small world does.
/// </summary>
public sealed class FlatGravity : ForceField
{
    private static readonly Vector3[] s_directions =
        [Vector3.UnitY, -Vector3.UnitY, -Vector3.UnitX, Vector3.UnitX, Vector3.UnitZ, -Vector3.UnitZ];

    private ForceField_Orientation m_forceDirection = ForceField_Orientation.UP;
    private Vector3 m_directionVector = Vector3.UnitY;
    private Interactible? m_myInteractible;

    /// <summary>The box in which it works, in the object's own frame; null until its beacon is there.</summary>
    private Bounds? m_influenceBounds;
    private float m_effectiveRange;

    /// <summary>The plane that the field pulls to, by its normal and a point on it.</summary>
    private Vector3 m_normal, m_ground;

    public override ForceField_Type GetFieldType() => ForceField_Type.FLAT;

    public override bool SetRange(float range)
    {
        base.SetRange(range);
        RecalculateInfluenceBounds();
        return true;
    }

    public override ForceField_Orientation GetOrientation() => m_forceDirection;

    public override void SetOrientation(ForceField_Orientation orientation)
    {
        m_forceDirection = orientation;
        if ((int)orientation < s_directions.Length)
            m_directionVector = s_directions[(int)orientation];
        RecalculateInfluenceBounds();
    }

    public override void ScaleChanged(float newScale) => RecalculateInfluenceBounds();
    public override void ObjectReadyStateChanged(bool isReady) => RecalculateInfluenceBounds();

    protected override Template VisualTemplate => GameManager.Instance.m_gravityBoxVisual;
    protected override Bounds? Reach => m_influenceBounds;

    protected override void OnCreated()
    {
        m_myInteractible = Get<Interactible>();
        if (!m_myInteractible.IsAlive())
            Log.Error("no interactible?");
    }

    protected override int FindColliders(Span<Collider?> results, int mask)
    {
        // Texts grow, and so do models that are being drawn.
        RecalculateInfluenceBounds();
        return m_influenceBounds is { } box
            ? World.Physics.OverlapBox(Transform.ToWorldPoint(box.Center), box.Extents, Transform.Rotation, results, mask)
            : 0;
    }

    protected override void BeginStep()
    {
        if (m_influenceBounds is not { } box)
            return;
        m_normal = Transform.ToWorldDirection(m_directionVector);
        m_ground = Transform.ToWorldPoint(box.Center - m_directionVector * box.Extents);
    }

    protected override bool Reaches(Vector3 position, out Vector3 pull)
    {
        float distance = Vector3.Dot(position - m_ground, m_normal);
        bool isInside = m_effectiveRange > 0 && distance <= m_effectiveRange;
        pull = isInside ? -m_normal * GetForceAt(distance, m_effectiveRange) : Vector3.Zero;
        return isInside;
    }

    private void RecalculateInfluenceBounds()
    {
        if (m_myInteractible.OrNull()?.m_myBeacon.OrNull()?.GetBounds() is not { } beacon)
            return;
        float scale = m_myInteractible!.m_currentScale;
        Vector3 size = beacon.Size * scale, along = Vector3.Abs(m_directionVector);
        m_influenceBounds = Bounds.FromSize(beacon.Center * scale + m_directionVector * (m_range / 2), size + along * m_range);
        m_effectiveRange = m_range + Vector3.Dot(size, along);
        PlaceVisual();
    }
}
