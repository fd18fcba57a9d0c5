namespace Brelun.Xr;

/// <summary>An action as the headset reports it: begun, then held, then ended, a sample each at least.</summary>
public sealed class MLGestureState
{
    public bool m_gestureDown { get; private set; }
    public bool m_gestureActive { get; private set; }
    public bool m_gestureUp { get; private set; }
    public float m_gestureStrength => m_gestureDown || m_gestureActive ? 1 : 0;

    /// <summary>Takes what the headset says of the action, once a frame.</summary>
    public void Sample(bool isHeld)
    {
        if (isHeld && !m_gestureUp)
            (m_gestureDown, m_gestureActive) = (!m_gestureDown && !m_gestureActive, m_gestureDown || m_gestureActive);
        else
            (m_gestureDown, m_gestureActive, m_gestureUp) = (false, false, !m_gestureUp && (m_gestureDown || m_gestureActive));
    }
}
