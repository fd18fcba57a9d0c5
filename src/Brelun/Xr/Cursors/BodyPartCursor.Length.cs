namespace Brelun.Xr;

/// <summary>How far the ray reaches and where it begins: both may follow what the hand does.</summary>
public sealed partial class BodyPartCursor
{
    /// <summary>Metres a second across the view at which a sweeping hand loses its ray.</summary>
    private const float k_sweepSpeed = 0.6f;

    private static readonly int s_nearFieldLayers = Layers.Mask(Layers.StaticObj, Layers.DynamicObj, Layers.UI_GRAB_ONLY);

    private readonly RollingStatisticsVector m_cursorVelocityStats = new();
    private float m_defaultMaxGazeDistance;
    private bool m_usingCustomRayDistance;

    public float GetMaxRayDistance() => m_maxGazeDistance;
    public float GetDefaultMaxRayDistance() => m_defaultMaxGazeDistance;

    /// <summary>Fixes the length, within 0.1 and 30, until <see cref="SetToDefaultRayDistance"/>.</summary>
    public void SetMaxRayDistance(float newDistance)
    {
        m_maxGazeDistance = Math.Clamp(newDistance, 0.1f, 30);
        m_usingCustomRayDistance = true;
    }

    public void SetToDefaultRayDistance()
    {
        m_usingCustomRayDistance = false;
        if (!m_config.dynamicRayDistance)
            m_maxGazeDistance = m_defaultMaxGazeDistance;
    }

    /// <summary>Called when the part comes or goes: a ray of changing length then grows anew from the hand.</summary>
    public void BodyPartActiveStateChanging(bool isActive)
    {
        if (!m_config.dynamicRayDistance)
            return;
        m_maxGazeDistance = 0;
        m_cursorVelocityStats.Reset();
        m_isRayNew = true;
    }

    private void UpdateDynamicOrigin()
    {
        if (!m_config.dynamicOriginPosition)
            return;
        bool isNear = Pointer is null && (s_nearFieldLayers & 1 << m_cursorHitLayer) != 0
            && m_lastHitDistance < m_config.dynamicOriginPositionNearFieldDistance / GameManager.s_worldScale;
        Vector3 target = isNear ? m_config.dynamicOriginNearFieldTranslation / GameManager.s_worldScale : Vector3.Zero;
        Transform.LocalPosition = Transform.LocalPosition.LerpTo(target, 5 * World.Clock.Delta / GameManager.s_worldScale);
    }

    private void UpdateDynamicLength()
    {
        float delta = World.Clock.Delta;
        if (!m_config.dynamicRayDistance || m_usingCustomRayDistance || delta <= 0)
            return;
        // Mice sweep all the time, and what is under them is pressed at once.
        if (Pointer is not null)
        {
            m_maxGazeDistance = m_defaultMaxGazeDistance;
            return;
        }
        Vector3 velocity = (m_cursorOrigin - m_lastCursorOrigin) * (GameManager.s_worldScale / delta);
        m_cursorVelocityStats.AddSample(GameCamera.main.Transform.ToLocalDirection(velocity));
        Vector3 average = m_cursorVelocityStats.Average;
        if (new Vector2(average.X, average.Y).Length() > k_sweepSpeed && !IsUILayerHit())
            m_maxGazeDistance = 0;
        float reached = m_lastHitDistance * GameManager.s_worldScale;
        if (m_cursorHitLayer != Layers.None)
        {
            m_maxGazeDistance = MathF.Min(m_maxGazeDistance, reached + 0.2f);
            return;
        }
        float growth = reached / m_defaultMaxGazeDistance * 15 + 1;
        m_maxGazeDistance = Math.Clamp(m_maxGazeDistance + delta * growth * growth, 0, m_defaultMaxGazeDistance);
    }
}
