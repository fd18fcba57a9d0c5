namespace Brelun.Xr;

public sealed partial class BodyPartCursor
{
    /// <summary>Where a window opens for this pointer: along its ray, before what stands in the way.</summary>
    /// <param name="uiSize">When given, the window is lifted until its lower edge is free.</param>
    public Vector3 FindSuitableUIPosition(float idealDistance, int excludeLayerMask, Vector2? uiSize = null)
    {
        float worldScale = GameManager.s_worldScale;
        int mask = m_raycastLayerMask & ~excludeLayerMask;
        PerformRaycast(m_cursorOrigin, m_cursorDirection, m_defaultMaxGazeDistance / worldScale, mask, out CursorHit hit, out _);

        Vector3 position;
        if (hit.Distance >= idealDistance)
            position = m_cursorOrigin + m_cursorDirection * idealDistance;
        else if (m_config.inputType == BPInputType.Hand)
            position = m_cursorOrigin + (m_cursorDirection * 0.1f + Vector3.UnitY * 0.12f) / worldScale;
        else
            position = m_cursorOrigin + m_cursorDirection * MathF.Max(hit.Distance - 0.05f, m_config.minUIDistance);

        position.Y = MathF.Min(position.Y, GameCamera.main.Transform.Position.Y);
        if (uiSize is not { } size)
            return position;
        float half = size.Y * 0.5f / worldScale;
        Vector3 toLowerEdge = position - Vector3.UnitY * half - m_cursorOrigin;
        float distance = toLowerEdge.Length();
        if (PerformRaycast(m_cursorOrigin, toLowerEdge.NormalisedOrZero(), distance * 1.1f / worldScale, mask, out _, out _))
            position.Y += half;
        return position;
    }
}
