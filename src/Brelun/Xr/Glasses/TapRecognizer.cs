namespace Brelun.Xr;

/// <summary>Makes a press of a short touch that hardly moves. Its beginning and its end then last one update each.</summary>
public sealed class TapRecognizer
{
    private const float k_longestWay = 0.025f;
    private const float k_longestTime = 0.25f;

    private Vector2 m_touchDownPos;
    private Vector2 m_currentTouchPos;

    /// <summary>When the touch began. Null once it can't become a tap any more.</summary>
    private double? m_touchDownTime;

    private bool m_touching;

    public bool IsTapActive { get; private set; }
    public bool IsTapDown { get; private set; }
    public bool IsTapUp { get; private set; }

    public Vector2 GetTapPosition() => m_touchDownPos;

    public void TouchActive(Vector2 position)
    {
        m_currentTouchPos = position;
        if (m_touching)
            return;
        (m_touching, m_touchDownPos, m_touchDownTime) = (true, position, World.Current.Clock.Time);
    }

    public void TouchInactive()
    {
        if (m_touching && World.Current.Clock.Time - m_touchDownTime < k_longestTime && Vector2.Distance(m_touchDownPos, m_currentTouchPos) < k_longestWay)
            (IsTapActive, IsTapDown, IsTapUp) = (true, false, false);
        (m_touching, m_touchDownTime) = (false, null);
    }

    public void InvalidateCurrentAction() => m_touchDownTime = null;

    /// <summary>Goes on by one frame, before the touch of that frame is told.</summary>
    public void UpdateInternals()
    {
        if (!IsTapActive)
            return;
        IsTapActive = !IsTapUp;
        (IsTapDown, IsTapUp) = (!IsTapDown && !IsTapUp, IsTapDown);
    }
}
