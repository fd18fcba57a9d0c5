namespace Brelun.Xr;

/// <summary>A joystick on a touchpad. Its centre is where the touch began, and is dragged along by a finger that goes too far.</summary>
public sealed class FloatingVirtualGamepad(float maxMagnitude)
{
    private Vector2 m_startCoord;
    private Vector2 m_virtualAxis;
    private bool m_operating;

    public bool IsOperating() => m_operating;
    public Vector2 GetVirtualAxis() => m_virtualAxis;

    public void TouchBegin(Vector2 startPos) => (m_operating, m_startCoord) = (true, startPos);

    public void TouchUpdate(Vector2 currentPos)
    {
        m_virtualAxis = Vector2.Zero;
        if (!m_operating)
        {
            Log.Error("FloatingVirtualGamepad got a touch update without a previous TouchBegin");
            return;
        }
        Vector2 way = currentPos - m_startCoord;
        float length = way.Length();
        if (length > maxMagnitude)
            m_startCoord += way * ((length - maxMagnitude) / length);
        m_virtualAxis = currentPos - m_startCoord;
    }

    public void TouchEnd() => (m_operating, m_virtualAxis) = (false, Vector2.Zero);
}
