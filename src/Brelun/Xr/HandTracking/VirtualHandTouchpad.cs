namespace Brelun.Xr;

/// <summary>A flat disc on the palm, which the index finger of the other hand touches.</summary>
public sealed partial class VirtualHandTouchpad : Component
{
    private const float k_farthestTouch = 0.01f;
    private const float k_plainHeight = 0.015f;

    private readonly RollingStatisticsFloat m_touchHeightStats = new();

    /// <summary>The disc's collider, of half a metre's radius in its own frame.</summary>
    [Authored] public Collider m_cylinderCollider = null!;

    private bool m_useSkinHeightEstimation = true;

    protected override void OnCreated()
    {
        m_touchHeightStats.Init(60);
        m_touchHeightStats.AddSample(1);
    }

    /// <summary>Tells a finger that rests on the skin from one that hovers, or no longer, by the height of the touches before.</summary>
    public void SetUseSkinHeightEstimation(bool doUse)
    {
        m_useSkinHeightEstimation = doUse;
        Transform disc = m_cylinderCollider.Transform;
        if (!doUse)
            disc.LocalScale = disc.LocalScale with { Y = k_plainHeight };
    }

    /// <param name="touchPosition">In the unit disc.</param>
    public bool GetHandTouchpad(Vector3 otherFingerPos, out Vector2 touchPosition)
    {
        touchPosition = Vector2.Zero;
        if (Vector3.Distance(m_cylinderCollider.ClosestPoint(otherFingerPos), otherFingerPos) >= k_farthestTouch)
            return false;
        Vector3 place = m_cylinderCollider.Transform.ToLocalPoint(otherFingerPos) * 2;
        touchPosition = place.FromAbove();
        float height = place.Y + 10;
        m_touchHeightStats.AddSample(height);
        return !m_useSkinHeightEstimation || height <= 2 * m_touchHeightStats.Average;
    }
}
