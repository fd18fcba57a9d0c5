namespace Brelun.Controls;

/// <summary>
/// The button that looks around. The view turns only once the mouse has gone farther than a shaking hand; before that, it is
/// a click, however long it takes.
/// </summary>
internal sealed class LookButton
{
    /// <summary>Heights of the picture that the mouse may go in a click.</summary>
    private const float k_farthestClick = 0.02f;

    private Vector2 m_offset;
    private bool m_mayBeClick, m_isTurning;

    /// <summary>The mouse's way in this frame while the view goes along with it.</summary>
    internal Vector2? Turn { get; private set; }

    /// <summary>Follows the button, once in each frame.</summary>
    /// <param name="isElsewhere">The mouse is on something that isn't in the room.</param>
    /// <returns>Whether a click has just ended.</returns>
    internal bool Update(KeyUse button, Vector2 way, bool isElsewhere)
    {
        if (button.WentDown)
            (m_offset, m_mayBeClick, m_isTurning) = (Vector2.Zero, !isElsewhere, false);
        m_offset += way;
        m_isTurning |= m_offset.Length() > k_farthestClick;
        Turn = button.IsHeld && m_isTurning ? way : null;
        if (button.IsHeld)
            return false;
        bool isClick = m_mayBeClick && !m_isTurning;
        m_mayBeClick = false;
        return isClick;
    }
}
