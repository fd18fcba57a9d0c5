namespace Brelun.Controls;

/// <summary>A bare hand that reaches presses widgets with its fingertip.</summary>
internal sealed partial class HandControls
{
    /// <summary>Metres before a widget at which the finger waits: it knows which one it is about to touch.</summary>
    private const float k_gap = 0.02f;

    private const float k_touchSpeed = 0.5f;

    private float m_gap = k_gap;
    private bool m_isPushing;

    /// <summary>Presses a widget with the fingertip, or leaves it.</summary>
    /// <param name="canTouch">A bare hand points at a widget.</param>
    /// <param name="isPressed">The mouse button is held.</param>
    internal void Touch(bool canTouch, bool isPressed, float delta)
    {
        // What begins as a push or as a pinch ends as that.
        if (!isPressed && !m_isPushing)
            Hand.IsTouching = canTouch && IsReaching;
        // A short click goes all the way too.
        m_isPushing = Hand.IsTouching && (isPressed || m_isPushing && m_gap > 0);
        m_gap = Scalar.MoveTowards(m_gap, m_isPushing ? 0 : k_gap, k_touchSpeed * delta);
    }

    /// <summary>Where the hand has to be to touch: the fingertip is where the mouse is, and comes straight to it, so that it passes no other widget.</summary>
    private Vector3 PlaceToTouch(in HandInput input, Quaternion rotation) =>
        input.Aim.Target - input.Aim.Ray.Direction * m_gap - rotation.Rotate(Hand.Fingertip + Hand.LocalLead);
}
